#include "ui/NodeHelpers.h"

#include "core/LanguageUtil.h"
#include "core/Languages.h"
#include "ui/MyView.h"

namespace {

Size shownSize(Node* node) { return MyView::GetRectFromNode(node).size; }

// Mirrors what stands in `place`: x becomes `sum` - x. Buttons that stick out over `edge` stay.
void changeSides(Node* place, float sum, float edge) {
  const bool isMenu = dynamic_cast<Menu*>(place);
  for (const Ptr<Node>& child : place->getChildren()) {
    const float x = child->getPositionX(), anchor = child->getAnchorPoint().x;
    if (dynamic_cast<Menu*>(child.get())) {
      changeSides(child.get(), sum - 2 * x, edge - x);
    } else if (!isMenu || x + (1 - anchor) * child->getContentSize().width <= edge) {
      child->setPosition(sum - x, child->getPositionY());
      child->setAnchorPoint(1 - anchor, child->getAnchorPoint().y);
    }
  }
}

bool isFromRight() { return isRightToLeft(LanguageUtil::Instance().getCurrentLanguageType()); }

}  // namespace

void AlignTop(Node* node, const Point& point, float gap) {
  node->setPosition(point.x, point.y - shownSize(node).height / 2 + gap);
}
void AlignTop(Node* node, Node* other, float gap) {
  AlignTop(node, other->getPosition() - Point{0, shownSize(other).height / 2}, gap);
}
void AlignBot(Node* node, const Point& point, float gap) {
  node->setPosition(point.x, point.y + shownSize(node).height / 2 + gap);
}
void AlignBot(Node* node, Node* other, float gap) {
  AlignBot(node, other->getPosition() + Point{0, shownSize(other).height / 2}, gap);
}
void AlignLeft(Node* node, const Point& point) {
  node->setPosition(point.x + shownSize(node).width / 2, point.y);
}
void AlignLeft(Node* node, Node* other, float gap) {
  AlignLeft(node, other->getPosition() + Point{shownSize(other).width / 2 + gap, 0});
}
void AlignRight(Node* node, const Point& point) {
  node->setPosition(point.x - shownSize(node).width / 2, point.y);
}

Rect GetRectFromNode(Node* node) { return MyView::GetRectFromNode(node); }
Rect GetViewRect(ScrollView* view) { return MyView::GetViewRect(view); }
Rect GetViewRectFromParent(ScrollView* view) {
  return {view->getParent()->getPosition(), view->getViewSize()};
}

void FitSprite(Node* sprite, float length) { FitSprite(sprite, length, length); }
void FitSprite(Node* sprite, float width, float height) {
  const Size& size = sprite->getContentSize();
  if (size.width > 0 && size.height > 0) sprite->setScale(width / size.width, height / size.height);
}

void LoadPVRCCZ(const std::string& name) {
  SpriteFrameCache::instance().add("image/" + name + ".plist", "image/" + name + ".pvr.ccz");
}

namespace {

// The whole frame names behind a base name; an empty one leaves its picture out.
struct Names {
  std::string normal, selected, disabled;
  const char* pressed() const { return selected.c_str(); }
  const char* inactive() const { return disabled.empty() ? nullptr : disabled.c_str(); }
};

Names withPressed(const std::string& name) { return {name + ".png", name + "_pressed.png", ""}; }
Names samePressed(const std::string& name) { return {name + ".png", name + ".png", ""}; }
Names withInactive(const std::string& name) {
  return {name + ".png", name + "_pressed.png", name + "_inactive.png"};
}

MenuItem* plain(const Names& names, const ItemCallback& callback) {
  return MyView::createMenuItem(names.normal.c_str(), names.pressed(), names.inactive(), callback);
}
MenuItem* withFont(const Names& names, const std::string& text, const char* font, float fontSize,
                   const ItemCallback& callback, const Point& label) {
  return MyView::createMenuItem(names.normal.c_str(), names.pressed(), names.inactive(), text, font, fontSize,
                                callback, -1, false, label);
}
MenuItem* withStyle(const Names& names, const std::string& text, cFontDefinition* style,
                    const ItemCallback& callback, bool imageless, const Size& box, const Point& label) {
  return MyView::createMenuItem(names.normal.c_str(), names.pressed(), names.inactive(), text, style,
                                callback, -1, imageless, box, label);
}

}  // namespace

MenuItem* SpriteMenuItem(const std::string& name, const ItemCallback& callback) {
  return plain(withPressed(name), callback);
}
MenuItem* SpriteMenuItem1(const std::string& name, const ItemCallback& callback) {
  return plain(samePressed(name), callback);
}
MenuItem* SpriteMenuItem3(const std::string& name, const ItemCallback& callback) {
  return plain(withInactive(name), callback);
}
MenuItem* SpriteMenuItem(const std::string& name, const std::string& text, const char* font, float fontSize,
                         const ItemCallback& callback, const Point& label) {
  return withFont(withPressed(name), text, font, fontSize, callback, label);
}
MenuItem* SpriteMenuItem1(const std::string& name, const std::string& text, const char* font, float fontSize,
                          const ItemCallback& callback, const Point& label) {
  return withFont(samePressed(name), text, font, fontSize, callback, label);
}
MenuItem* SpriteMenuItem3(const std::string& name, const std::string& text, const char* font, float fontSize,
                          const ItemCallback& callback, const Point& label) {
  return withFont(withInactive(name), text, font, fontSize, callback, label);
}
MenuItem* SpriteMenuItem(const std::string& name, const std::string& text, cFontDefinition* style,
                         const ItemCallback& callback, bool imageless, const Size& box, const Point& label) {
  return withStyle(withPressed(name), text, style, callback, imageless, box, label);
}
MenuItem* SpriteMenuItem1(const std::string& name, const std::string& text, cFontDefinition* style,
                          const ItemCallback& callback, bool imageless, const Size& box, const Point& label) {
  return withStyle(samePressed(name), text, style, callback, imageless, box, label);
}
MenuItem* SpriteMenuItem3(const std::string& name, const std::string& text, cFontDefinition* style,
                          const ItemCallback& callback, bool imageless, const Size& box, const Point& label) {
  return withStyle(withInactive(name), text, style, callback, imageless, box, label);
}

ToggleItem* ToggleItemOf(const char* first, const char* second, const ItemCallback& callback) {
  return ToggleItem::create(
      {MyView::createMenuItem(second, nullptr, nullptr), MyView::createMenuItem(first, nullptr, nullptr)},
      callback);
}
ToggleItem* ToggleItemOf(const char* first, const char* second, const std::string& text, const char* font,
                         float fontSize, const ItemCallback& callback, const Point& label) {
  return ToggleItem::create(
      {MyView::createMenuItem(second, nullptr, text, font, fontSize, nullptr, false, label),
       MyView::createMenuItem(first, nullptr, text, font, fontSize, nullptr, false, label)},
      callback);
}
ToggleItem* ToggleItemOf(const char* first, const char* second, const std::string& text,
                         cFontDefinition* style, const ItemCallback& callback, bool imageless,
                         const Size& box, const Point& label) {
  return MyView::createCheckBox(first, second, text, style, callback, imageless, box, label);
}

MenuItem* EmptyMenuItem(const Size& size, const ItemCallback& callback) {
  return MyView::createEmptyItem(size, callback);
}

void setLabelSpriteStroke(MenuItem* item, const Color& color, float size) {
  MyView::setLabelSpriteStroke(item, color, size);
}
void setLabelSpriteShadow(MenuItem* item, const Size& offset, float opacity, float blur) {
  MyView::setLabelSpriteShadow(item, offset, opacity, blur);
}
void setLabelSpriteFontColor(MenuItem* item, const Color& color) {
  MyView::setLabelSpriteFontColor(item, color);
}
void setLabelSpriteRotation(MenuItem* item, float degrees) { MyView::setLabelSpriteRotation(item, degrees); }
void setLabelSpriteName(MenuItem* item, const std::string& text) { MyView::setLabelSpriteString(item, text); }

void readFromRight(Node* place) {
  const float width = place->getContentSize().width;
  if (isFromRight()) changeSides(place, width, width);
}

void readRowFromRight(Node* row) {
  if (isFromRight()) changeSides(row, 0, row->getContentSize().width);
}

void readPictureFromRight(Sprite* picture) {
  picture->setFlippedX(isFromRight());
  readFromRight(picture);
}

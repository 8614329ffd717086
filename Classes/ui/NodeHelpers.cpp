#include "ui/NodeHelpers.h"

#include "ui/MyView.h"

namespace {

Size shownSize(Node* node) { return MyView::GetRectFromNode(node).size; }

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
  SpriteFrameCache::instance().prepare("image/" + name + ".plist");
  SpriteFrameCache::instance().add("image/" + name + ".plist", "image/" + name + ".pvr.ccz");
}

namespace {

MenuItem* spriteItem(const std::string& name, const std::string& pressed, const std::string& inactive,
                     ButtonLook look, const ItemCallback& callback) {
  const std::string normal = name + ".png", selected = name + pressed;
  const std::string disabled = inactive.empty() ? "" : name + inactive;
  look.normal = normal.c_str();
  look.selected = selected.c_str();
  look.disabled = disabled.c_str();
  return MyView::createMenuItem(look, callback);
}

}  // namespace

MenuItem* SpriteMenuItem(const std::string& name, const ItemCallback& callback) {
  return spriteItem(name, "_pressed.png", "", {}, callback);
}
MenuItem* SpriteMenuItem(const std::string& name, const std::string& text, cFontDefinition* style,
                         const ItemCallback& callback, bool imageless, const Size& box, const Point& label) {
  return spriteItem(name, "_pressed.png", "",
                    {.text = text, .style = style, .imageless = imageless, .box = box, .label = label},
                    callback);
}
MenuItem* SpriteMenuItem1(const std::string& name, const std::string& text, cFontDefinition* style,
                          const ItemCallback& callback, bool imageless, const Size& box, const Point& label) {
  return spriteItem(name, ".png", "",
                    {.text = text, .style = style, .imageless = imageless, .box = box, .label = label},
                    callback);
}
MenuItem* SpriteMenuItem3(const std::string& name, const std::string& text, cFontDefinition* style,
                          const ItemCallback& callback, bool imageless, const Size& box, const Point& label) {
  return spriteItem(name, "_pressed.png", "_inactive.png",
                    {.text = text, .style = style, .imageless = imageless, .box = box, .label = label},
                    callback);
}

ToggleItem* ToggleItemOf(const char* first, const char* second, const ItemCallback& callback) {
  return ToggleItem::create(
      {MyView::createMenuItem({.normal = second}), MyView::createMenuItem({.normal = first})}, callback);
}
ToggleItem* ToggleItemOf(const char* first, const char* second, const std::string& text,
                         cFontDefinition* style, const ItemCallback& callback, bool imageless,
                         const Size& box, const Point& label) {
  return MyView::createCheckBox(first, second, text, style, callback, imageless, box, label);
}

MenuItem* EmptyMenuItem(const Size& size, const ItemCallback& callback) {
  return MyView::createEmptyItem(size, callback);
}
MenuItem* MenuItemLabelEx(Label* label, const ItemCallback& callback) {
  MenuItem* item = MenuItem::create(label, nullptr, nullptr, callback);
  const auto [r, g, b, a] = label->getTextColor();
  item->addChild(ColorLayer::create({r, g, b}, label->getContentSize().width, 2));
  return item;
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

void readPictureFromRight(Sprite* picture) { picture->setFlippedX(Node::mirrored()); }

void readButtonFromRight(MenuItem* button) {
  for (Node* face : {button->getNormalImage(), button->getSelectedImage(), button->getDisabledImage()}) {
    if (auto* picture = dynamic_cast<Sprite*>(face)) readPictureFromRight(picture);
  }
}

#include "gamecenter/widgets/GCFrame.h"

#include "data/DataManager.h"
#include "engine/graphics/Sprite.h"
#include "engine/scene/Action.h"
#include "gamecenter/core/DimHelper.h"
#include "gamecenter/widgets/GCPage.h"
#include "ui/MyView.h"
#include "ui/NodeHelpers.h"

std::optional<Point> AddFrame(Node* page, const std::string& name, const Point& place, float height) {
  constexpr float kButtonRise = 3;
  Sprite* parts[3];
  for (int i = 0; i < 3; ++i) {
    parts[i] = Sprite::createWithFrame(name + "_0" + std::to_string(i) + ".png");
    if (!parts[i]) return std::nullopt;
  }
  auto [top, middle, bottom] = parts;
  middle->setPosition(place);
  FitSprite(middle, middle->getContentSize().width, height);
  AlignBot(top, middle, -2);
  AlignTop(bottom, middle, 2);
  for (Sprite* part : {middle, top, bottom}) page->addChild(part);
  return bottom->getPosition() + Point{0, kButtonRise};
}

bool AddTitle(Node* page, const char* frame, const std::string& title, const Point& place, float width) {
  LabelSprite* ribbon = LabelSprite::createWithSpriteFrameName(
      frame, title, LabelTypeManager::Instance()->labelType1, false, {width, 30});
  if (!ribbon) return false;
  ribbon->setFontFillColor(kTitleColor);
  ribbon->enableStroke(kInk, 2);
  ribbon->setPosition(place);
  page->addChild(ribbon);
  return true;
}

Menu* AddMenu(Node* page, const std::vector<MenuItem*>& items, const Point& place, float gap) {
  Menu* menu = Menu::create(items);
  if (items.size() > 1) menu->alignHorizontally(gap);
  menu->setPosition(place);
  page->addChild(menu);
  return menu;
}

void AddTickBox(Node* page, bool ticked, const ItemCallback& callback, const Point& place) {
  constexpr Size kWords{200, 36};
  ToggleItem* box = ToggleItemOf("gc_checkbox_pressed.png", "gc_checkbox.png", callback);
  box->setSelectedIndex(ticked);
  AddMenu(page, {box}, place);
  MenuItem* words = EmptyMenuItem(kWords, [box](Node*) { box->activate(); });
  AddMenu(page, {words}, place + Point{(box->getContentSize().width + kWords.width) / 2, 0});
}

bool IsTicked(Node* box) { return static_cast<ToggleItem*>(box)->getSelectedIndex() == 1; }

bool AddMessage(Node* page, const std::string& text, const std::vector<MenuItem*>& buttons) {
  constexpr float kTallest = 300;
  const Size view = DimHelper::ViewSize();
  const Point centre{view.width / 2, view.height / 2};
  // Larger than the screen, since popups grow when they open.
  ColorLayer* shade = ColorLayer::create({0, 0, 0, kGCDim}, 2 * view.width, 2 * view.height);
  shade->setPosition(-centre.x, -centre.y);
  page->addChild(shade);
  Label* label = Label::create(text, kTextFont, 18, {245, 0}, HAlign::Center, VAlign::Top);
  if (!label) return false;
  cutLabel(label, {245, kTallest});
  balanceLines(label);
  label->setTextColor(kInk);
  label->setPosition(centre + Point{0, 23});
  const auto row =
      AddFrame(page, "gc_popup_table_confirm", centre + Point{0, 25}, label->getContentSize().height);
  if (!row) return false;
  page->addChild(label);
  AddMenu(page, buttons, *row, 12);
  return true;
}

bool AddQuestion(Node* page, const char* titleFrame, const std::string& title, const std::string& text,
                 const ItemCallback& ok, const ItemCallback& cancel) {
  constexpr int kOk = 73, kCancel = 71;
  LoadPVRCCZ("gc_login_popup");
  const Sprite* ground = AddSprite(page, "gc_table_guestlog.png", FromCentre(0, 0));
  if (!ground || !AddTitle(page, titleFrame, title, FromCentre(0, 122))) return false;
  Label* label = Label::create(text, kTextFont, 17, {ground->getContentSize().width - 50, 0}, HAlign::Center);
  label->setTextColor(kInk);
  label->setPosition(FromCentre(0, 30));
  page->addChild(label);
  const auto button = [](const char* frame, int caption, const ItemCallback& callback) {
    return SpriteMenuItem(frame, DataManager::gameCenterText(caption),
                          LabelTypeManager::Instance()->labelType11, callback);
  };
  // The buttons stand above the option "Delete account", so that a second tap there does not answer.
  AddMenu(page,
          {button("gc_btn_guestlog_confirm", kOk, ok), button("gc_btn_guestlog_cancel", kCancel, cancel)},
          FromCentre(0, -68), 33);
  return true;
}

bool CloseOnBack(Layer* page, Key key, const ItemCallback& close) {
  if (key != Key::Back) return false;
  page->setKeypadEnabled(false);
  page->runAction(Actions::call(close));
  return true;
}

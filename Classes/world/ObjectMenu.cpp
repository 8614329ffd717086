#include "world/ObjectMenu.h"

#include <algorithm>

#include "core/Contract.h"
#include "core/ObjectKinds.h"
#include "data/DataManager.h"
#include "ui/MyView.h"
#include "world/Area.h"

namespace {

constexpr int kHandleZ = -20;
constexpr int kSellCaption = 3;
constexpr int kNone = -1;

struct Button {
  const char* picture;
  Point place;
  int tags[2];  // the button's tag in the menu kInsert, and in kEdit
};
constexpr Button kButtons[] = {
    {"obj_editbtn_ok", {76, -59}, {ObjectMenu::kPlace, ObjectMenu::kMove}},
    {"obj_editbtn_cancel", {-76, -59}, {ObjectMenu::kCancel, ObjectMenu::kCancelMove}},
    {"obj_editbtn_rotate", {0, -95}, {ObjectMenu::kTurn, ObjectMenu::kTurnMoved}},
    {"obj_editbtn_all", {0, 95}, {ObjectMenu::kFillArea, kNone}},
    {"obj_editbtn_sell", {-76, 59}, {kNone, ObjectMenu::kSell}},
    {"obj_editbtn_inven", {76, 59}, {kNone, ObjectMenu::kPutAway}},
};

}  // namespace

ObjectMenu* ObjectMenu::create(FixedObject* object, FixedObjectMenuDelegate* delegate, Kind kind) {
  return make<ObjectMenu>(object, delegate, kind);
}

bool ObjectMenu::init(FixedObject* object, FixedObjectMenuDelegate* delegate, Kind kind) {
  if (!Sprite::init()) return false;
  setFrame("obj_editline.png");
  object_ = object;
  kind_ = kind;
  handle_ = MyView::createSharedSprite(object, "obj_edittable.png", {0.5f, 0.5f}, {}, kHandleZ);
  object->getArea()->getMenuLayer()->addChild(this);
  addButtons(delegate);
  if (kind == kInsert && !object->getIsFromStorage()) addPrice();
  if (kind == kEdit && isOffered(kSell) && !object->getData().getIsStaff()) addSellPrice();
  return true;
}

bool ObjectMenu::isOffered(int tag) const {
  const FixedObjData& data = object_->getData();
  switch (tag) {
    case kFillArea:
      return isTile(data.getType()) && object_->getArea()->isAllInstallObjectEnable(data.getFixedType());
    case kSell:
      return object_->getIsInstalled() && data.getIsSellEnable();
    case kPutAway:
      return object_->getIsInstalled() && data.getIsStoreEnable();
    default:
      return true;
  }
}

void ObjectMenu::addButtons(FixedObjectMenuDelegate* delegate) {
  Menu* menu = Menu::create();
  for (const Button& button : kButtons) {
    const int tag = button.tags[kind_];
    if (tag == kNone) continue;
    auto tapped = [object = object_, delegate, tag](Node*) {
      if (object && delegate) delegate->fixedObjectMenuCallback(object.get(), tag);
    };
    MenuItem* item = MyView::createMenuItem({.frame = button.picture}, tapped);
    item->setPosition(button.place);
    item->setVisible(isOffered(tag));
    if (tag == kFillArea)  // hidden while a request about a tile of the same kind is under way
      item->schedule(
          "offer", [this, item](float) { item->setVisible(isOffered(kFillArea)); }, 0.2f);
    if (tag == kPlace || tag == kMove) tick_ = item;
    menu->addChild(item, 0, tag);
  }
  menu->setPosition(getContentSize().width / 2, getContentSize().height / 2);
  addChild(menu);
}

void ObjectMenu::showTick(bool fits) {
  tick_->setNormalImage(Sprite::createWithFrame(fits ? "obj_editbtn_ok.png" : "obj_editbtn_ok_d.png"));
}

// The price of the next copy, between the buttons.
void ObjectMenu::addPrice() {
  constexpr float kBetweenButtons = 90;
  const FixedObjData& data = object_->getData();
  const auto create = data.getCostType() == CostType::Coupons ? &MyView::createNumberWithIconCoupon
                                                              : &MyView::createNumberWithIconGold;
  BitmapLabel* price = create(data.getCost(), "fonts/numw_14x18.fnt");
  MyView::fitNumber(price, kBetweenButtons);
  MyView::addChildNode(this, price,
                       Point(getContentSize().width / 2, getContentSize().height / 2) + Point{0, -46});
}

void ObjectMenu::addSellPrice() {
  const Point top{getContentSize().width / 2, getContentSize().height};
  LabelSprite* caption = LabelSprite::createWithSpriteFrameName(
      "", DataManager::uiText(kSellCaption), LabelTypeManager::Instance()->labelType0, true, {80, 19});
  caption->setFontFillColor({255, 255, 255});
  caption->enableStroke(kInk, 2);
  MyView::addChildNode(this, caption, top + Point{0, 36});
  MyView::addChildNode(
      this, MyView::createNumberWithIconGold(object_->getData().getSellCostGold(), "fonts/numw_16x20.fnt"),
      top + Point{0, 12});
}

// The buttons fit a finger also where the area is shown small.
float ObjectMenu::scaleFor(float area) { return std::clamp(area, 0.8f, 1.3f); }

void ObjectMenu::setHandlePosition(const Point& position, float above) {
  if (handle_) handle_->setPosition(position);
  if (!getParent()) return;
  const float area = object_->getArea()->getScale(), scale = scaleFor(area) / area;
  // The handle is wider than a tile of the floor.
  if (handle_) handle_->setScale(std::max(scale, object_->isHanging() ? 1.0f : 1.4f));
  setPosition(MyView::getRelativePosition(object_.get(), position, getParent()) + Point{0, above / area});
  setScale(scale);
  setOpacity(above > 0 ? 0 : 255);  // the glow belongs round the object
}

bool ObjectMenu::containsTouch(Touch* touch) const {
  return handle_ && handle_->isVisible() && MyView::containsTouch(handle_, touch, true);
}

void ObjectMenu::setVisible(bool visible) {
  Sprite::setVisible(visible);
  if (handle_) handle_->setVisible(visible);
}

void ObjectMenu::close() {
  removeFromParent();
  if (handle_) handle_->removeFromParent();
}

#include "menu/ObjectStateWindow.h"

#include <algorithm>

#include "core/Marrowgate3.h"
#include "core/MyUtil.h"
#include "core/TextFormat.h"
#include "data/BuddyManager.h"
#include "data/DataManager.h"
#include "data/User.h"
#include "engine/base/Log.h"
#include "ui/MyView.h"
#include "ui/NodeHelpers.h"
#include "ui/UserPhoto.h"
#include "world/Balloon.h"
#include "world/FixedObjectCook.h"
#include "world/FixedObjectGrow.h"
#include "world/FixedObjectKeepTable.h"

namespace {

constexpr float kIconX = 55, kTextX = 111, kNameLine = 26, kLine = 20, kRefresh = 0.2f;
constexpr float kEdge = 14;                               // beside the buttons
constexpr float kCouponButton = 102, kHelperButton = 76;  // the widths of buttons, with a gap
constexpr int kPortionsText = 10003, kCompletedText = 10006, kBefriendText = 95, kMessageText = 97,
              kVisitText = 99, kNoRoomText = 264;
constexpr Color kWhite{255, 255, 255};

bool hasHelper(const FixedObject& object) {
  return object.getCareState() >= FixedObject::kCareRequested &&
         object.getCareState() <= FixedObject::kCareDone;
}

Label* addLine(Node* parent, const std::string& text, float size, const Point& position) {
  Label* line = MyView::createSLabel(parent, text, kTextFont, size, {0, 1}, position);
  line->setTextColor(kWhite);
  return line;
}

MenuItem* createHelperButton(const char* picture, const char* pressed, int textNo) {
  return MyView::createMenuItem({.normal = picture,
                                 .selected = pressed,
                                 .text = DataManager::uiText(textNo),
                                 .style = LabelTypeManager::Instance()->labelType2,
                                 .box = {59, 17},
                                 .label = {35, 11}});
}

std::string growCount(const FixedObjectGrow& plot) {
  if (plot.getCareState() != FixedObject::kCareDone)
    return fillText("%d / %d", {plot.getOutputCount(), plot.getTotalOutputCount()});
  return fillText("%d/%d (+%d)", {plot.getOutputCount(), plot.getTotalOutputCount(),
                                  plot.getData().getMaterialBonusOutput()});
}

std::string cookCount(const FixedObjectCook& stove) {
  return fillText(DataManager::text(kPortionsText), {stove.getTotalOutputCount()});
}

}  // namespace

ObjectStateWindow* ObjectStateWindow::create() { return make<ObjectStateWindow>(); }

bool ObjectStateWindow::init() {
  if (!BaseLayer::init()) return false;
  panel_ = NineSlice::createWithFrame("objectstate_table.png");
  if (!panel_) return false;
  MyView::addChildNode(this, panel_, {0.5f, 0}, {getContentSize().width / 2, 0});
  return true;
}

void ObjectStateWindow::setSelectedObject(FixedObject* object) {
  object_ = object;
  selected_ = kNone;
  completeCost_ = sellCost_ = 0;
  if (content_) panel_->removeChild(content_);
  constexpr Size kCorner{88, 92};  // room for a button in each lower corner of the screen
  const float width = hasHelper(*object) ? 640 : 464;
  panel_->setContentSize({width, panel_->getContentSize().height});
  panel_->setPositionY(getContentSize().width < width + 2 * kCorner.width ? kCorner.height : 5);
  content_ = Node::create();
  content_->setContentSize(panel_->getContentSize());
  panel_->addChild(content_);
  buttons_ = Menu::create();
  content_->addChild(buttons_, 1);
  addControl(buttons_);

  const auto [w, h] = panel_->getContentSize();
  // Catches touches on the panel that hit no button, so that they don't reach the map.
  MenuItem* rest = MyView::createEmptyItem({w, h}, nullptr);
  rest->setAnchorPoint(0, 0);
  buttons_->addChild(rest, -1);
  MyView::createSharedSprite(content_, "objectstate_icon.png", {kIconX, h / 2});
  MyView::addChildNode(content_, object->createIcon(0.5f), {kIconX, h / 2});
  const float top = (h + kNameLine + 3 * kLine) / 2, lines = top - kNameLine;
  Label* name = addLine(content_, object->getData().getName(), 18, {kTextX, top});
  if (hasHelper(*object)) fitLabel(name, {180, 30});
  count_ = addLine(content_, "", 15, {kTextX, lines});
  time_ = addLine(content_, "", 15, {kTextX, lines - kLine});
  progress_ = addLine(content_, "", 15, {kTextX, lines - 2 * kLine});

  auto* plot = dynamic_cast<FixedObjectGrow*>(object);
  auto* stove = dynamic_cast<FixedObjectCook*>(object);
  if (!plot && !stove) {
    const bool works = object->getIsRunabled() || Marrowgate3::isVisiting();
    const std::string text = works ? object->getData().getDesc() : DataManager::uiText(kNoRoomText);
    auto* table = dynamic_cast<FixedObjectKeepTable*>(object);
    const bool hasFood = table && table->getFoodNum() > 0 && !Marrowgate3::isVisiting();
    const float room = w - kTextX - kEdge - (hasFood ? kCouponButton : 0);
    Label* words = MyView::createMLabel(content_, text, {room, 0}, HAlign::Left, kTextFont, 15, {0, 1}, {},
                                        {room, (hasFood ? 2 : 3) * kLine + 2});
    words->setTextColor(kWhite);
    balanceLines(words);
    const float height = words->getContentSize().height;
    const float y = (h + kNameLine + height + (hasFood ? kNameLine : 0)) / 2;
    name->setPosition(kTextX, y);
    words->setPosition(kTextX, y - kNameLine);
    if (hasFood) showFood(*table, y - kNameLine - height);
  } else {
    completeCost_ = plot ? plot->getInstantlyCompleteCoupon() : stove->getInstantlyCompleteCoupon();
    if (!Marrowgate3::isVisiting()) refresh(0);
    if (!Marrowgate3::isVisiting() && completeCost_ > 0 && object->isCtrEnabled() &&
        object->getGrowRemainTime() > 0)
      addButton(MyView::createCouponButtonComplete(completeCost_, nullptr), kFinish, {w - kEdge, h / 2});
  }
  if (hasHelper(*object)) showHelper();
  schedule(&ObjectStateWindow::refresh, kRefresh);
}

void ObjectStateWindow::showFood(const FixedObjectKeepTable& table, float top) {
  const GrowObjData* food = DataManager::Instance().getGrowObjData(table.getFoodNo());
  if (!food) return;
  const auto [w, h] = panel_->getContentSize();
  const float y = top - kNameLine / 2;
  Label* name = addLine(content_, food->getName(), 15, {kTextX, y});
  name->setAnchorPoint(0, 0.5f);
  fitLabel(name, {168, kNameLine});
  BitmapLabel* price = MyView::createNumberWithIconGold(food->getCost(), "fonts/numw_14x18.fnt");
  MyView::addChildNode(content_, price, {0, 0.5f}, {kTextX + name->getContentSize().width + 8, y});
  sellCost_ = table.foodSellCoupon();
  addButton(MyView::createCouponButtonSell(sellCost_, nullptr), kSellFood, {w - kEdge, h / 2});
}

void ObjectStateWindow::showHelper() {
  const auto [w, h] = panel_->getContentSize();
  const std::string &id = object_->getCareUserId(), &name = object_->getCareUserNickname();
  constexpr Size kPhoto{50, 50};
  const bool isOther = id != LoginUser::Instance().getID() && object_->isCtrEnabled();
  const float right = w - kEdge - (buttons_->getChildByTag(kFinish) ? kCouponButton : 0);
  const float x = right - (isOther ? 2 * kHelperButton + 38 : 36);
  MenuItem* photo = MyView::createEmptyItem(kPhoto, nullptr);
  MyView::addChildNode(photo, UserPhoto::create(id, kPhoto), {kPhoto.width / 2, kPhoto.height / 2});
  addButton(photo, kProfile, {x, h / 2 + 9});
  photo->setAnchorPoint(0.5f, 0.5f);
  MyView::createNickname(content_, name, 14, kCentre, {x, h / 2 - 24}, 70)->setTextColor(kWhite);

  if (!isOther) return;
  addButton(createHelperButton("objstate_btn_sendmsg.png", "objstate_btn_sendmsg_p.png", kMessageText),
            kMessage, {right - kHelperButton, h / 2});
  if (BuddyManager::Instance().isBuddy(id))
    addButton(createHelperButton("objstate_btn_visituser.png", "objstate_btn_visituser_p.png", kVisitText),
              kVisit, {right, h / 2});
  else
    addButton(createHelperButton("objstate_btn_addfriend.png", "objstate_btn_addfriend_p.png", kBefriendText),
              kBefriend, {right, h / 2});
}

void ObjectStateWindow::addButton(MenuItem* item, int tag, const Point& position) {
  item->setCallback({this, &ObjectStateWindow::menuCallback});
  item->setAnchorPoint(1, 0.5f);
  item->setPosition(position);
  buttons_->addChild(item, 0, tag);
}

void ObjectStateWindow::menuCallback(Node* item) {
  selected_ = item->getTag();
  returnBack(this);
}

void ObjectStateWindow::refresh(float) {
  auto* plot = dynamic_cast<FixedObjectGrow*>(object_.get());
  auto* stove = dynamic_cast<FixedObjectCook*>(object_.get());
  if (!plot && !stove) return;
  if (plot) count_->setString(growCount(*plot));
  if (stove && !Marrowgate3::isVisiting()) count_->setString(cookCount(*stove));
  time_->setString(MyUtil::secToTimeTTF(std::max<int64_t>(object_->getGrowRemainTime(), 0)));
  progress_->setString(fillText(DataManager::text(kCompletedText), {object_->getCompletePercent()}));
  if (Node* finish = buttons_->getChildByTag(kFinish); finish)
    finish->setVisible(object_->getGrowRemainTime() > 0);
  if (plot && plot->getStateBalloon() && plot->getState() != FixedObject::kDone)
    plot->getStateBalloon()->setNum(plot->getOutputCount());
}

void ObjectStateWindow::onExit() {
  logLine("objectstateexit");
  unscheduleAll();
  if (auto* table = dynamic_cast<FixedObjectKeepTable*>(object_.get())) table->showBalloon();
  if (auto* plot = dynamic_cast<FixedObjectGrow*>(object_.get());
      plot && plot->getState() != FixedObject::kDone)
    plot->endBalloon(FixedObject::kState);
  if (content_) panel_->removeChild(content_);
  content_ = nullptr;
  BaseLayer::onExit();
}

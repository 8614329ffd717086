#include "popup/HelpPopups.h"

#include "core/MyUtil.h"
#include "core/TextFormat.h"
#include "data/DataManager.h"
#include "engine/base/Log.h"
#include "popup/PopupPieces.h"
#include "ui/IconFactory.h"
#include "ui/MyView.h"
#include "world/FixedObject.h"

namespace {

const std::string& rowText(int popupNo) {
  static const std::string none;
  const PopupData* row = DataManager::Instance().getPopupData(popupNo);
  return row ? row->getText() : none;
}

}  // namespace

// --- The visitor offers help

bool PopupCareRequest::init(FixedObject* field) {
  constexpr int kNo = 800;
  if (!field || !initWithRow(kNo)) return false;
  object_ = field;
  const Size& size = body()->getContentSize();
  const Point place{size.width / 2, size.height / 2 + 78};
  if (Sprite* icon = IconFactory::createFixedObjectIcon(field->getNo(), 1)) {
    MyView::addChildNode(body(), icon, place);
  }
  if (ParticleSystem* effect = ParticleFactory::create(ParticleFactory::kCare)) {
    effect->setPosition(place);
    body()->addChild(effect, 100);
  }
  addText(rowText(kNo), 186, HAlign::Left, 20);
  addOk();
  return true;
}

void PopupCareRequest::onExit() {
  logLine("popupcareexit");
  WindowPopup::onExit();
}

bool PopupCrewRequest::init(FixedObject* table) {
  constexpr int kTimeLeft = 1101, kWorkTime = 1100;
  if (!table || !initWithRow(802)) return false;
  object_ = table;
  addCrewReward(body(), table->getData().getCrewRewardGold(), table->getData().getCrewRewardXp());
  addCrewWork(body(), *table, 161, kTimeLeft, kWorkTime);
  addOk();
  return true;
}

// --- The owner decides about a buddy's offer

void OfferPopup::addBuddy(const FixedObject& object, const Point& place, int tag) {
  Node* avatar = createAvatar(object.getCareUserId(), object.getCareUserNickname());
  if (!avatar) return;
  const Size& size = avatar->getContentSize();
  MenuItem* item = MyView::createEmptyItem(size, nullptr);
  MyView::addChildNode(item, avatar, {size.width / 2, size.height / 2});
  addButton(item, place, tag);
}

void OfferPopup::closeByKeyBackManager() { end(kClose); }

void OfferPopup::onEnter() {
  WindowPopup::onEnter();
  GCKeyBackManager::Instance().addKeyBackLayer(this);
}

void OfferPopup::onExit() {
  GCKeyBackManager::Instance().removeKeyBackLayer(this);
  WindowPopup::onExit();
}

bool OfferPopup::onKeyReleased(Key key) {
  return key == Key::Back && GCKeyBackManager::Instance().keyBackAction(this);
}

bool PopupCareAccept::init(FixedObject* field) {
  constexpr int kNo = 801;
  if (!field || !initWithRow(kNo)) return false;
  object_ = field;
  const Size& size = body()->getContentSize();
  addBuddy(*field, {size.width / 2, size.height / 2 + 78}, kAvatar);
  addText(rowText(kNo), 186, HAlign::Left, 20);
  addOk();
  return true;
}

void PopupCareAccept::onExit() {
  logLine("popupacceptexit");
  OfferPopup::onExit();
}

bool PopupCrewAccept::init(FixedObject* table) {
  if (!table || !initWithRow(805)) return false;
  object_ = table;
  addBuddy(*table, fromTop(-100, 124), kAvatar);
  if (Sprite* icon = IconFactory::createFixedObjectIcon(table->getNo(), 1)) {
    MyView::addChildNode(body(), icon, fromTop(100, 124));
  }
  struct Side {
    float aside;
    int captionNo, hintNo;
    int64_t seconds;
    Color hintColor;
  };
  const Side sides[] = {{-1, 1200, 1202, table->getData().getCrewProduceTime(), {255, 78, 0}},
                        {1, 1201, 1203, table->getGrowRemainTime(), {255, 0, 0}}};
  const float height = body()->getContentSize().height;
  const Size room{186, 30};
  for (const Side& side : sides) {
    addLine(body(), {.text = DataManager::text(side.captionNo),
                     .position = fromTop(side.aside * 100, 218),
                     .room = room});
    addLine(body(), {.text = MyUtil::secToTimeTTF(side.seconds),
                     .size = 24,
                     .position = fromTop(side.aside * 100, 244),
                     .room = room});
    addLine(body(), {.text = DataManager::text(side.hintNo),
                     .size = 14,
                     .position = fromTop(side.aside * 96, height - 108),
                     .room = room,
                     .color = side.hintColor});
  }
  auto button = [](const char* frame, int textNo) {
    return MyView::createMenuItem({.frame = frame, .text = DataManager::uiText(textNo)});
  };
  addFootButton(button("popup_btn_accept", 163), kAccept, -96);
  addFootButton(button("popup_btn_reject", 189), kRefuse, 96);
  return true;
}

void PopupCrewAccept::onExit() {
  logLine("popupcrewexit");
  OfferPopup::onExit();
}

// --- The visitor reads that the help was refused, or what it has earned

bool PopupCrewReject::init(const CrewRejectNotify& refusal) {
  constexpr int kNo = 804, kClosed = 2;
  if (!initWithRow(kNo)) return false;
  buddyId_ = refusal.userId;
  if (Node* avatar = createAvatar(buddyId_, refusal.nickname)) {
    MyView::addChildNode(body(), avatar, fromTop(0, 102));
  }
  addText(fillText(rowText(kNo), {refusal.nickname}), 158);
  addFootButton(MyView::createMenuItem({.frame = "popup_btn_close",
                                        .text = DataManager::uiText(172),
                                        .style = LabelTypeManager::Instance()->labelType11}),
                kClosed);
  return true;
}

bool PopupCrewComplete::init(const CrewCompleteNotify& job) {
  constexpr int kNo = 811;
  if (!initWithRow(kNo)) return false;
  addCrewReward(body(), job.gold, job.xp);
  if (Node* avatar = createAvatar(job.userId, job.nickname)) {
    MyView::addChildNode(body(), avatar, fromTop(0, 168));
  }
  const FixedObjData* object = DataManager::Instance().getFixedObjData(job.objectNo);
  addText(fillText(rowText(kNo), {object ? object->getName() : ""}), 222, HAlign::Center, 18);
  addOk();
  return true;
}

void PopupCrewComplete::onExit() {
  logLine("popupcrewcompleteexit");
  WindowPopup::onExit();
}

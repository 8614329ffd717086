#include "popup/HelpPopups.h"

#include "core/MyUtil.h"
#include "core/TextFormat.h"
#include "data/DataManager.h"
#include "engine/base/Log.h"
#include "popup/PopupPieces.h"
#include "ui/IconFactory.h"
#include "ui/MyView.h"
#include "world/FixedObject.h"

// --- The visitor offers help

bool PopupCareRequest::init(FixedObject* field) {
  if (!field || !initWithText(800, {}, 112)) return false;
  object_ = field;
  const Point place = fromTop(0, 98);
  if (Sprite* icon = IconFactory::createFixedObjectIcon(field->getNo(), 1)) {
    MyView::addChildNode(body(), icon, place);
  }
  if (ParticleSystem* effect = ParticleFactory::create(ParticleFactory::kCare)) {
    effect->setPosition(place);
    body()->addChild(effect, 100);
  }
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
  addCrewWork(body(), *table, 190, kTimeLeft, kWorkTime);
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
  if (!field || !initWithText(801, {}, kAvatarRoom)) return false;
  object_ = field;
  addBuddy(*field, fromTop(0, kAvatarMiddle), kAvatar);
  addOk();
  return true;
}

void PopupCareAccept::onExit() {
  logLine("popupacceptexit");
  OfferPopup::onExit();
}

bool PopupCrewAccept::init(FixedObject* table) {
  constexpr float kAside = 92, kPicture = 104;
  if (!table || !initWithRow(805)) return false;
  object_ = table;
  addBuddy(*table, fromTop(-kAside, kPicture), kAvatar);
  if (Sprite* icon = IconFactory::createFixedObjectIcon(table->getNo(), 1)) {
    MyView::addChildNode(body(), icon, fromTop(kAside, kPicture));
  }
  struct Side {
    float aside;
    int captionNo, hintNo;
    int64_t seconds;
    Color hintColor;
  };
  const Side sides[] = {{-1, 1200, 1202, table->getData().getCrewProduceTime(), kRust},
                        {1, 1201, 1203, table->getGrowRemainTime(), kWarning}};
  const Size room{172, 30};
  for (const Side& side : sides) {
    addLine(body(), {.text = DataManager::text(side.captionNo),
                     .size = 16,
                     .position = fromTop(side.aside * kAside, 194),
                     .room = room});
    addLine(body(), {.text = MyUtil::secToTimeTTF(side.seconds),
                     .size = 22,
                     .position = fromTop(side.aside * kAside, 220),
                     .room = room});
    addLine(body(), {.text = DataManager::text(side.hintNo),
                     .size = 13,
                     .position = fromTop(side.aside * kAside, 246),
                     .room = room,
                     .color = side.hintColor});
  }
  auto button = [](const char* frame, int textNo) {
    return MyView::createMenuItem({.frame = frame,
                                   .text = DataManager::uiText(textNo),
                                   .style = LabelTypeManager::Instance()->labelType11});
  };
  addFootButton(button("popup_btn_accept", 163), kAccept, -kAside);
  addFootButton(button("popup_btn_reject", 189), kRefuse, kAside);
  return true;
}

void PopupCrewAccept::onExit() {
  logLine("popupcrewexit");
  OfferPopup::onExit();
}

// --- The visitor reads that the help was refused, or what it has earned

bool PopupCrewReject::init(const CrewRejectNotify& refusal) {
  constexpr int kClosed = 2;
  if (!initWithText(804, {refusal.nickname}, kAvatarRoom)) return false;
  buddyId_ = refusal.userId;
  addAvatar(body(), buddyId_, refusal.nickname);
  addFootButton(MyView::createMenuItem({.frame = "popup_btn_close",
                                        .text = DataManager::uiText(172),
                                        .style = LabelTypeManager::Instance()->labelType11}),
                kClosed);
  return true;
}

bool PopupCrewComplete::init(const CrewCompleteNotify& job) {
  constexpr float kReward = 64;
  const FixedObjData* object = DataManager::Instance().getFixedObjData(job.objectNo);
  if (!initWithText(811, {object ? object->getName() : ""}, kReward + kAvatarRoom)) return false;
  addCrewReward(body(), job.gold, job.xp);
  addAvatar(body(), job.userId, job.nickname, kReward);
  addOk();
  return true;
}

void PopupCrewComplete::onExit() {
  logLine("popupcrewcompleteexit");
  WindowPopup::onExit();
}

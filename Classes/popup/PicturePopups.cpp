#include "popup/PicturePopups.h"

#include "data/DataManager.h"
#include "popup/PopupPieces.h"
#include "ui/IconFactory.h"
#include "ui/MyView.h"
#include "world/FixedObject.h"

bool EventPopup::init(BaseDelegate* screen, PopupDelegate* listener, Sprite* picture) {
  return Popup::init(screen, listener, 103, picture, true);
}

bool AddBuddyCompletePopup::init(BaseDelegate* screen, PopupDelegate* listener, const std::string& buddyId,
                                 const std::string& nickname) {
  if (!initWithRow(screen, listener, 807, {nickname}, {}, kAvatarRoom)) return false;
  addAvatar(panel(), buddyId, nickname);
  return true;
}

bool CrewTimeoutPopup::init(BaseDelegate* screen, PopupDelegate* listener, FixedObject* table) {
  constexpr int kTimeLeft = 1201, kWorkTime = 1200;
  if (!table || !initWithRow(screen, listener, 813, {}, {}, 176)) return false;
  const FixedObjData& data = table->getData();
  addCrewReward(panel(), data.getCrewRewardGold(), data.getCrewRewardXp());
  addCrewWork(panel(), *table, 164, kTimeLeft, kWorkTime);
  if (textLabel()) textLabel()->setTextColor(kWarning);
  return true;
}

bool PromotionEventRewardPopup::initWithReward(BaseDelegate* screen, PopupDelegate* listener, int no,
                                               std::initializer_list<TextArg> values, Sprite* icon) {
  if (!initWithRow(screen, listener, no, values, {}, 158)) return false;
  const Point top{panel()->getContentSize().width / 2, panel()->getContentSize().height};
  MyView::createSharedSprite(panel(), "popup_itemdeco_reward.png", {0.5f, 1}, top - Point{0, 36});
  if (icon) MyView::addChildNode(panel(), icon, top - Point{0, 116});
  return true;
}

bool PromotionEventRewardPopupGold::init(BaseDelegate* screen, PopupDelegate* listener, int64_t amount) {
  return initWithReward(screen, listener, 903, {amount},
                        IconFactory::createChargeIcon(IconFactory::kGold, 1));
}

bool PromotionEventRewardPopupCoupon::init(BaseDelegate* screen, PopupDelegate* listener, int64_t amount) {
  return initWithReward(screen, listener, 904, {amount},
                        IconFactory::createChargeIcon(IconFactory::kCoupons, 1));
}

bool PromotionEventRewardPopupObject::init(BaseDelegate* screen, PopupDelegate* listener, int objectNo,
                                           int count) {
  const FixedObjData* object = DataManager::Instance().getFixedObjData(objectNo);
  return object && initWithReward(screen, listener, 905, {object->getName(), count},
                                  IconFactory::createFixedObjectIcon(objectNo, 1));
}

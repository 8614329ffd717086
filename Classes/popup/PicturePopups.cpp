#include "popup/PicturePopups.h"

#include "core/TextFormat.h"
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
  constexpr int kNo = 807;
  const PopupData* row = DataManager::Instance().getPopupData(kNo);
  if (!row || !Popup::init(screen, listener, kNo, row->getTitle(), "", row->getType(), row->getIsExitBtn())) {
    return false;
  }
  const Size& size = panel()->getContentSize();
  if (Node* avatar = createAvatar(buddyId, nickname)) {
    MyView::addChildNode(panel(), avatar, {size.width / 2, size.height - 102});
  }
  addLine(panel(), {.text = fillText(row->getText(), {nickname}),
                    .size = 24,
                    .anchor = {0.5f, 1},
                    .position = {size.width / 2, size.height - 164},
                    .room = {size.width - 100, 110},
                    .wraps = true});
  return true;
}

bool CrewTimeoutPopup::init(BaseDelegate* screen, PopupDelegate* listener, FixedObject* table) {
  constexpr int kTimeLeft = 1201, kWorkTime = 1200;
  if (!table || !Popup::init(screen, listener, 813)) return false;
  const FixedObjData& data = table->getData();
  addCrewReward(panel(), data.getCrewRewardGold(), data.getCrewRewardXp());
  addCrewWork(panel(), *table, 141, kTimeLeft, kWorkTime);
  Label* text = textLabel();
  if (!text) return true;
  addLine(panel(), {.text = text->getString(),
                    .size = 16,
                    .position = {panel()->getContentSize().width / 2, 124},
                    .room = {panel()->getContentSize().width - 40, 30},
                    .color = {255, 0, 0}});
  text->removeFromParent();
  return true;
}

bool PromotionEventRewardPopup::init(BaseDelegate* screen, PopupDelegate* listener, int no,
                                     const std::string& title, const std::string& text, int type,
                                     bool exitButton, Sprite* icon) {
  if (!Popup::init(screen, listener, no, title, text, type, exitButton)) return false;
  const Size& size = panel()->getContentSize();
  const Point middle{size.width / 2, size.height / 2};
  MyView::createSharedSprite(panel(), "popup_itemdeco_reward.png", {0.5f, 1}, middle + Point{0, 154});
  if (icon) MyView::addChildNode(panel(), icon, middle + Point{0, 74});
  if (textLabel()) textLabel()->setPosition(middle - Point{0, 36});
  return true;
}

bool PromotionEventRewardPopup::initWithReward(BaseDelegate* screen, PopupDelegate* listener, int no,
                                               std::initializer_list<TextArg> values, Sprite* icon) {
  const PopupData* row = DataManager::Instance().getPopupData(no);
  return row && init(screen, listener, no, row->getTitle(), fillText(row->getText(), values), row->getType(),
                     row->getIsExitBtn(), icon);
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

#include "popup/TextPopups.h"

#include "core/Contract.h"
#include "data/DataManager.h"
#include "data/User.h"
#include "popup/PopupPieces.h"
#include "ui/MyView.h"

bool PurchaseCheckPopup::init(BaseDelegate* screen, PopupDelegate* listener, int itemNo,
                              const User* receiver) {
  const ChargeData* item = DataManager::Instance().getChargeData(itemNo);
  const std::string name = item ? DataManager::chargeName(*item) : "";
  if (!item || !initWithRow(screen, listener, 107, {name}, name, receiver ? kAvatarRoom : 0)) return false;
  if (receiver) addAvatar(panel(), receiver->getID(), receiver->getNickname());
  itemNo_ = itemNo;
  return true;
}

Popup* lackPopup(BaseDelegate* screen, int costType) {
  if (costType == CostType::Coupons) return CouponLackPopup::create(screen, nullptr);
  return GoldLackPopup::create(screen, nullptr);
}

bool KeepTableFullPopup::init(BaseDelegate* screen, PopupDelegate* listener, int popularity, int extraTables,
                              bool atMaximum) {
  return atMaximum ? initWithRow(screen, listener, 606, {})
                   : initWithRow(screen, listener, 601, {popularity, extraTables});
}

bool ObjectSellCheckPopup::init(BaseDelegate* screen, PopupDelegate* listener, int objectNo) {
  const FixedObjData* object = DataManager::Instance().getFixedObjData(objectNo);
  constexpr int kThing = 413, kStaff = 417;
  return object && initWithRow(screen, listener, object->getIsStaff() ? kStaff : kThing,
                               {object->getName(), object->getSellCostGold()});
}

bool CouponUseCheckPopup::init(BaseDelegate* screen, PopupDelegate* listener, int64_t coupons) {
  return initWithRow(screen, listener, 1000, {coupons});
}

CouponUseCheckPopup* CouponUseCheckPopup::createWithHandler(BaseDelegate* screen, PopupDelegate* listener,
                                                            int64_t coupons, const ItemCallback& handler) {
  CouponUseCheckPopup* popup = create(screen, listener, coupons);
  if (popup) popup->handler_ = handler;
  return popup;
}

void CouponUseCheckPopup::menuCallback(MenuItem* item) {
  if (item->getTag() != kYes || !handler_) return Popup::menuCallback(item);
  releaseScreen();
  handler_(item);
  removeFromParent();
}

Popup* couponQuestion(BaseDelegate* screen, int64_t coupons) {
  if (LoginUser::Instance().getCoupon() < coupons) return CouponLackPopup::create(screen, nullptr);
  return CouponUseCheckPopup::create(screen, nullptr, coupons);
}

bool CouponGiftCompletePopup::init(BaseDelegate* screen, PopupDelegate* listener, const std::string& nickname,
                                   int64_t amount, int type) {
  return initWithRow(screen, listener, type < 1 ? 414 : 411, {nickname, amount});
}

bool CrewUnconfirmedPopup::init(BaseDelegate* screen, PopupDelegate* listener, const std::string&,
                                const std::string& nickname) {
  return initWithRow(screen, listener, 803, {nickname});
}

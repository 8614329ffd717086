#include "popup/TextPopups.h"

#include "data/DataManager.h"

namespace {
constexpr int kYes = 2;
}

bool TextPopup::initWithRow(BaseDelegate* screen, PopupDelegate* listener, int no,
                            std::initializer_list<TextArg> values) {
  const PopupData* row = DataManager::Instance().getPopupData(no);
  return row && initWithTitle(screen, listener, no, row->getTitle(), values);
}

bool TextPopup::initWithTitle(BaseDelegate* screen, PopupDelegate* listener, int no, const std::string& title,
                              std::initializer_list<TextArg> values) {
  const PopupData* row = DataManager::Instance().getPopupData(no);
  if (!row) return false;
  const std::string text = values.size() == 0 ? row->getText() : fillText(row->getText(), values);
  return Popup::init(screen, listener, no, title, text, row->getType(), row->getIsExitBtn());
}

PurchaseCheckPopup* PurchaseCheckPopup::create(BaseDelegate* screen, PopupDelegate* listener, int itemNo) {
  return make<PurchaseCheckPopup>(screen, listener, itemNo);
}

bool PurchaseCheckPopup::init(BaseDelegate* screen, PopupDelegate* listener, int itemNo) {
  const ChargeData* item = DataManager::Instance().getChargeData(itemNo);
  if (!item || !initWithTitle(screen, listener, 107, item->getName(), {item->getName()})) return false;
  itemNo_ = itemNo;
  return true;
}

KeepTableFullPopup* KeepTableFullPopup::create(BaseDelegate* screen, PopupDelegate* listener, int popularity,
                                               int extraTables, bool atMaximum) {
  return make<KeepTableFullPopup>(screen, listener, popularity, extraTables, atMaximum);
}

bool KeepTableFullPopup::init(BaseDelegate* screen, PopupDelegate* listener, int popularity, int extraTables,
                              bool atMaximum) {
  return atMaximum ? initWithRow(screen, listener, 606, {})
                   : initWithRow(screen, listener, 601, {popularity, extraTables});
}

ObjectSellCheckPopup* ObjectSellCheckPopup::create(BaseDelegate* screen, PopupDelegate* listener,
                                                   int objectNo) {
  return make<ObjectSellCheckPopup>(screen, listener, objectNo);
}

bool ObjectSellCheckPopup::init(BaseDelegate* screen, PopupDelegate* listener, int objectNo) {
  const FixedObjData* object = DataManager::Instance().getFixedObjData(objectNo);
  return object && initWithRow(screen, listener, 413, {object->getName(), object->getSellCostGold()});
}

CouponUseCheckPopup* CouponUseCheckPopup::create(BaseDelegate* screen, PopupDelegate* listener,
                                                 int64_t coupons) {
  return createWithHandler(screen, listener, coupons, nullptr);
}

CouponUseCheckPopup* CouponUseCheckPopup::createWithHandler(BaseDelegate* screen, PopupDelegate* listener,
                                                            int64_t coupons, const ItemCallback& handler) {
  Ptr<CouponUseCheckPopup> popup(new CouponUseCheckPopup);
  if (!popup->initWithHandler(screen, listener, coupons, handler)) return nullptr;
  keepForFrame(popup);
  return popup;
}

bool CouponUseCheckPopup::initWithHandler(BaseDelegate* screen, PopupDelegate* listener, int64_t coupons,
                                          const ItemCallback& handler) {
  handler_ = handler;
  return initWithRow(screen, listener, 1000, {coupons});
}

void CouponUseCheckPopup::menuCallback(Node* item) {
  if (item->getTag() != kYes || !handler_) return TextPopup::menuCallback(item);
  releaseScreen();
  handler_(item);
  removeFromParent();
}

CouponGiftCompletePopup* CouponGiftCompletePopup::create(BaseDelegate* screen, PopupDelegate* listener,
                                                         const std::string& nickname, int64_t amount,
                                                         int type) {
  return make<CouponGiftCompletePopup>(screen, listener, nickname, amount, type);
}

bool CouponGiftCompletePopup::init(BaseDelegate* screen, PopupDelegate* listener, const std::string& nickname,
                                   int64_t amount, int type) {
  return initWithRow(screen, listener, type < 1 ? 414 : 411, {nickname, amount});
}

CrewUnconfirmedPopup* CrewUnconfirmedPopup::create(BaseDelegate* screen, PopupDelegate* listener,
                                                   const std::string& buddyId, const std::string& nickname) {
  return make<CrewUnconfirmedPopup>(screen, listener, buddyId, nickname);
}

bool CrewUnconfirmedPopup::init(BaseDelegate* screen, PopupDelegate* listener, const std::string&,
                                const std::string& nickname) {
  return initWithRow(screen, listener, 803, {nickname});
}

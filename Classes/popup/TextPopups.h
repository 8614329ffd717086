// Popups without pictures. Their texts are in popupT.tsv.
#pragma once

#include <string>

#include "ui/Popup.h"

class User;

// A popup with the texts from row `No` of popupT.tsv. `Values` fill the gaps in its text.
template <class Self, int No, class... Values>
class RowPopup : public PopupKind<Self> {
 public:
  bool init(BaseDelegate* screen, PopupDelegate* listener, const Values&... values) {
    return Popup::initWithRow(screen, listener, No, {TextArg(values)...});
  }
};

// --- Account and purchases

class GuestUserPopup : public RowPopup<GuestUserPopup, 104> {};
class PurchaseFailPopup : public RowPopup<PurchaseFailPopup, 108> {};
class PurchaseThanksPopup : public RowPopup<PurchaseThanksPopup, 111> {};
class FirstPurchaseBonusPopup : public RowPopup<FirstPurchaseBonusPopup, 109, int64_t> {};
class NetResultFailPopup : public RowPopup<NetResultFailPopup, 201, int> {};  // int: the server's result code
class FreeCouponRewardPopup : public RowPopup<FreeCouponRewardPopup, 906, int64_t> {};

class PurchaseCheckPopup : public PopupKind<PurchaseCheckPopup> {
 public:
  // `receiver` gets it as a present.
  bool init(BaseDelegate* screen, PopupDelegate* listener, int itemNo, const User* receiver = nullptr);
  virtual int getItemNo() const { return itemNo_; }

 private:
  int itemNo_ = -1;
};

// --- What the player lacks

class GoldLackPopup : public RowPopup<GoldLackPopup, 300> {};
class CouponLackPopup : public RowPopup<CouponLackPopup, 301> {};
Popup* lackPopup(BaseDelegate* screen, int costType);  // one of the two above
class ItemLackPopup : public RowPopup<ItemLackPopup, 303> {};
class DailyMissionLevelLimitPopup : public RowPopup<DailyMissionLevelLimitPopup, 1102, int> {};

// Tells the player at which `popularity` the restaurant may have `extraTables` more keep tables.
class KeepTableFullPopup : public PopupKind<KeepTableFullPopup> {
 public:
  bool init(BaseDelegate* screen, PopupDelegate* listener, int popularity, int extraTables, bool atMaximum);
};

// --- Questions before something is spent or sold

class ObjectAllInstallCheckGoldPopup : public RowPopup<ObjectAllInstallCheckGoldPopup, 403, int64_t> {};
class ObjectAllInstallCheckCouponPopup : public RowPopup<ObjectAllInstallCheckCouponPopup, 404, int64_t> {};

class ObjectSellCheckPopup : public PopupKind<ObjectSellCheckPopup> {
 public:
  bool init(BaseDelegate* screen, PopupDelegate* listener, int objectNo);
};

class CouponUseCheckPopup : public PopupKind<CouponUseCheckPopup> {
 public:
  // "Yes" calls the handler instead of the listener.
  static CouponUseCheckPopup* createWithHandler(BaseDelegate* screen, PopupDelegate* listener,
                                                int64_t coupons, const ItemCallback& handler);
  bool init(BaseDelegate* screen, PopupDelegate* listener, int64_t coupons);

 protected:
  void menuCallback(MenuItem* item) override;

 private:
  ItemCallback handler_;
};

// A popup for `Popup::ask`. It asks whether to spend the coupons, or says that the player has too few.
Popup* couponQuestion(BaseDelegate* screen, int64_t coupons);

// --- Friends, gifts and crew

class BuddyFullPopup : public RowPopup<BuddyFullPopup, 305, int> {};  // int: how many friends one can have
class BuddyObjectBuySuccessPopup : public RowPopup<BuddyObjectBuySuccessPopup, 412, std::string> {};
class CrewCancelPopup : public RowPopup<CrewCancelPopup, 812> {};
class CrewRejectCheckPopup : public RowPopup<CrewRejectCheckPopup, 814> {};

// Tells that the player `name` has left the game.
template <class Self, int No>
class GoneUserPopup : public PopupKind<Self> {
 public:
  bool init(BaseDelegate* screen, PopupDelegate* listener, const std::string& name) {
    return Popup::initWithRow(screen, listener, No, {}, name);
  }
};
class WithdrawUserPopup : public GoneUserPopup<WithdrawUserPopup, 105> {};
class WithdrawUserWithReloginPopup : public GoneUserPopup<WithdrawUserWithReloginPopup, 106> {};

// Tells the player that a gift was sent: gold if `type` is below 1, otherwise coupons.
class CouponGiftCompletePopup : public PopupKind<CouponGiftCompletePopup> {
 public:
  bool init(BaseDelegate* screen, PopupDelegate* listener, const std::string& nickname, int64_t amount,
            int type);
};

class CrewUnconfirmedPopup : public PopupKind<CrewUnconfirmedPopup> {
 public:
  bool init(BaseDelegate* screen, PopupDelegate* listener, const std::string& buddyId,
            const std::string& nickname);
};

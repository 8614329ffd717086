// Popups that tell something with a picture.
#pragma once

#include "ui/Popup.h"

class FixedObject;

// The picture is the whole popup. The game doesn't open it; other users of the library may.
class EventPopup : public PopupKind<EventPopup> {
 public:
  bool init(BaseDelegate* screen, PopupDelegate* listener, Sprite* picture);
};

class AddBuddyCompletePopup : public PopupKind<AddBuddyCompletePopup> {
 public:
  bool init(BaseDelegate* screen, PopupDelegate* listener, const std::string& buddyId,
            const std::string& nickname);
};

// A buddy's cook table that the player's crew would no longer finish in time.
class CrewTimeoutPopup : public PopupKind<CrewTimeoutPopup> {
 public:
  bool init(BaseDelegate* screen, PopupDelegate* listener, FixedObject* table);
};

// What a promotion code has brought.
class PromotionEventRewardPopup : public Popup {
 public:
  bool init(BaseDelegate* screen, PopupDelegate* listener, int no, const std::string& title,
            const std::string& text, int type, bool exitButton, Sprite* icon);

 protected:
  bool initWithReward(BaseDelegate* screen, PopupDelegate* listener, int no,
                      std::initializer_list<TextArg> values, Sprite* icon);
};
class PromotionEventRewardPopupGold
    : public PopupKind<PromotionEventRewardPopupGold, PromotionEventRewardPopup> {
 public:
  bool init(BaseDelegate* screen, PopupDelegate* listener, int64_t amount);
};
class PromotionEventRewardPopupCoupon
    : public PopupKind<PromotionEventRewardPopupCoupon, PromotionEventRewardPopup> {
 public:
  bool init(BaseDelegate* screen, PopupDelegate* listener, int64_t amount);
};
class PromotionEventRewardPopupObject
    : public PopupKind<PromotionEventRewardPopupObject, PromotionEventRewardPopup> {
 public:
  bool init(BaseDelegate* screen, PopupDelegate* listener, int objectNo, int count);
};

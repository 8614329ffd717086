// Popups that show a picture.
#pragma once

#include "ui/Popup.h"

class FixedObject;

// Shows a picture without a text.
class EventPopup : public PopupKind<EventPopup> {
 public:
  bool init(BaseDelegate* screen, PopupDelegate* listener, Sprite* picture);
};

class AddBuddyCompletePopup : public PopupKind<AddBuddyCompletePopup> {
 public:
  bool init(BaseDelegate* screen, PopupDelegate* listener, const std::string& buddyId,
            const std::string& nickname);
};

// Tells the player that it is too late to help at a buddy's stove.
class CrewTimeoutPopup : public PopupKind<CrewTimeoutPopup> {
 public:
  bool init(BaseDelegate* screen, PopupDelegate* listener, FixedObject* table);
};

// Shows the reward for a promotion code.
class PromotionEventRewardPopup : public Popup {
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

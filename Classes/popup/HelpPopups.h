// Popups for help between buddies: a visitor's offer, the owner's answer, and the outcome.
#pragma once

#include "data/NotifyManager.h"
#include "gamecenter/core/GCKeyBackManager.h"
#include "popup/WindowPopup.h"

class FixedObject;

class HelpPopup : public WindowPopup {
 public:
  // The field or stove to help with; null when it no longer exists.
  FixedObject* getObject() const { return object_.get(); }

 protected:
  WeakPtr<FixedObject> object_;
};

// --- The visitor offers help: OK sends the offer

class PopupCareRequest : public PopupKind<PopupCareRequest, HelpPopup> {
 public:
  bool init(FixedObject* field);
  void onExit() override;
};

class PopupCrewRequest : public PopupKind<PopupCrewRequest, HelpPopup> {
 public:
  bool init(FixedObject* table);
};

// --- The owner decides about a buddy's offer

class OfferPopup : public HelpPopup, public GCKeyBackManagerDelegate {
 public:
  void closeByKeyBackManager() override;
  void onEnter() override;
  void onExit() override;
  bool onKeyReleased(Key key) override;

 protected:
  // Adds a button with the photo of the buddy who offers to help with `object`.
  void addBuddy(const FixedObject& object, const Point& place, int tag);
};

class PopupCareAccept : public PopupKind<PopupCareAccept, OfferPopup> {
 public:
  enum { kAvatar = 2 };
  bool init(FixedObject* field);
  void onExit() override;
};

class PopupCrewAccept : public PopupKind<PopupCrewAccept, OfferPopup> {
 public:
  enum { kRefuse = 1, kAccept, kAvatar };
  bool init(FixedObject* table);
  void onExit() override;
};

// --- The visitor reads that an offered cook was not needed, or what the visitor's cooks have earned

class PopupCrewReject : public PopupKind<PopupCrewReject, WindowPopup> {
 public:
  bool init(const CrewRejectNotify& refusal);
  virtual const std::string& getBuddyId() const { return buddyId_; }

 private:
  std::string buddyId_;
};

class PopupCrewComplete : public PopupKind<PopupCrewComplete, WindowPopup> {
 public:
  bool init(const CrewCompleteNotify& job);
  void onExit() override;
};

// Marks a buddy's plots and stoves where the player can offer help.
#pragma once

#include "data/BuddyManager.h"
#include "data/User.h"

class Game;

class BuddyOffers : public IBuddyObserver, public ICrewObserver {
 public:
  explicit BuddyOffers(Game& game);
  ~BuddyOffers() override;
  void follow(const std::string& buddyId);  // call it when the list of buddies is known
  void onBuddyInfoUpdate(BuddyInfo* buddy) override;
  void onCrewUpdate(int count, int max) override;

 private:
  Game& game_;
  Ptr<BuddyInfo> buddy_;
};

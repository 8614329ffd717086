#include "scene/BuddyOffers.h"

#include "scene/Game.h"
#include "world/AreaFarm.h"
#include "world/AreaStore.h"

BuddyOffers::BuddyOffers(Game& game) : game_(game) { LoginUser::Instance().attachCrew(this); }

BuddyOffers::~BuddyOffers() {
  LoginUser::Instance().detachCrew(this);
  if (buddy_) buddy_->detach(this);
}

void BuddyOffers::follow(const std::string& buddyId) {
  buddy_ = BuddyManager::Instance().get(buddyId);
  if (buddy_) buddy_->attach(this);
}

void BuddyOffers::onBuddyInfoUpdate(BuddyInfo* buddy) {
  Area *farm = game_.getFarm(), *store = game_.getStore();
  if (buddy->getCareEnable()) {
    farm->unlimitCareRequest();
  } else {
    farm->limitCareRequest();
  }
  if (buddy->getCrewEnable() && LoginUser::Instance().isCrewEnable()) {
    store->unlimitCrewRequest();
  } else {
    store->limitCrewRequest();
  }
}

void BuddyOffers::onCrewUpdate(int count, int max) {
  if (game_.getStore() && count >= max) game_.getStore()->limitCrewRequest();
}

// Pages that are still to be built: asking for one gives none, and the player keeps the screen.
#include "gamecenter/pages/GCPages.h"

Layer* GCSocialCenter::Layer() { return nullptr; }
Layer* GCTodayFriendRecommendLayer::Layer() { return nullptr; }
Layer* GCAddFriendsListLayer::Layer() { return nullptr; }

// Pages that are still to be built: asking for one gives none, and the player keeps the screen.
#include "gamecenter/pages/GCPages.h"

using std::string;
Layer* GCGameCenter::Layer(const string&) { return nullptr; }
Layer* GCCustomerCenter::Layer() { return nullptr; }
Layer* GCSocialCenter::Layer() { return nullptr; }
Layer* GCSendMessageLayer::Layer(const string&) { return nullptr; }
Layer* GCTodayFriendRecommendLayer::Layer() { return nullptr; }
Layer* GCAddFriendsListLayer::Layer() { return nullptr; }

// Rewards that jump out of an object.
#pragma once

#include <json/json.h>

class FixedObject;

// Experience jumps out of the object. It is credited when it is picked up, with all that `pickup` tells, the
// counts too: without experience these come from `results` at once.
void rewardXp(const FixedObject& object, const Json::Value& results, const Json::Value& pickup);
bool dropXpInThree(const FixedObject& object, int xp, const Json::Value& pickup);  // false: none
bool dropXp(const FixedObject& object, int xp, const Json::Value& pickup, float delay = 0);
void dropItem(const FixedObject& object, int itemNo, const Json::Value& pickup);
void dropCoins(const FixedObject& object);  // only to be seen: the gold has been added

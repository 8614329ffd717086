// Rewards that jump out of an object.
#pragma once

#include <json/json.h>

class FixedObject;

// Lets experience jump out of the object. When the player picks it up, all that `pickup` tells is credited.
// Without experience the counts in `results` are taken over at once.
void rewardXp(const FixedObject& object, const Json::Value& results, const Json::Value& pickup);
bool dropXpInThree(const FixedObject& object, int xp, const Json::Value& pickup);  // false: none
bool dropXp(const FixedObject& object, int xp, const Json::Value& pickup, float delay = 0);
void dropItem(const FixedObject& object, int itemNo, const Json::Value& pickup);
void dropCoins(const FixedObject& object);  // only for show: the gold has been added already

// Rewards that jump out of an object on the screen. The player gets them when they have landed. `pickup` is
// the part of the server's answer that is read at that time.
#pragma once

#include <json/json.h>

class FixedObject;

void dropRewardXp(const FixedObject& object, const Json::Value& answer);
bool dropXpInThree(const FixedObject& object, int xp, const Json::Value& pickup);  // false if `xp` < 1
bool dropXp(const FixedObject& object, int xp, const Json::Value& pickup, float delay = 0);
void dropItem(const FixedObject& object, int itemNo, const Json::Value& pickup);
void dropCoins(const FixedObject& object);  // only for show: the gold has been added already

// Rewards that jump out of an object on the screen, for the player to pick up.
#pragma once

#include <json/json.h>

class FixedObject;

// Drops the experience in `results`. When the player picks it up, the values in `pickup` are credited.
// Without experience, stores the counts in `results` at once.
void rewardXp(const FixedObject& object, const Json::Value& results, const Json::Value& pickup);
bool dropXpInThree(const FixedObject& object, int xp, const Json::Value& pickup);  // false without experience
bool dropXp(const FixedObject& object, int xp, const Json::Value& pickup, float delay = 0);
void dropItem(const FixedObject& object, int itemNo, const Json::Value& pickup);
void dropCoins(const FixedObject& object);  // only for show: the gold has been added already

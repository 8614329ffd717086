// The lists of a login or visit answer that tell about the player and the buddies.
#pragma once

#include <json/json.h>

void readPushSettings(const Json::Value& answer);
void readBuddies(const Json::Value& answer);  // promotion accounts first; keeps those that are listed already
void addListedBuddy(const Json::Value& entry);
void readAwards(const Json::Value& answer);
void readMissions(const Json::Value& answer);  // in place of all missions
void readUnlockedObjects(const Json::Value& answer);
void readInventories(const Json::Value& answer);
void readItems(const Json::Value& answer);  // "item_list": how many of each there are now

// A return from the background: what changed is told, what has gone is removed, the rest stays as it is.
void patchBuddies(const Json::Value& answer);
void patchInventories(const Json::Value& answer);

// Reads the lists in a login or visit answer that are about the player and the buddies.
#pragma once

#include <json/json.h>

void readPushSettings(const Json::Value& answer);
void readBuddies(const Json::Value& answer);  // adds promotion accounts first, and nobody twice
void addListedBuddy(const Json::Value& entry);
void readAwards(const Json::Value& answer);
void readMissions(const Json::Value& answer);  // replaces all missions
void readUnlockedObjects(const Json::Value& answer);
void readInventories(const Json::Value& answer);
void readItems(const Json::Value& answer);  // reads the new counts in "item_list"

// These update the lists after a return from the background, and report only what has changed.
void patchBuddies(const Json::Value& answer);
void patchInventories(const Json::Value& answer);

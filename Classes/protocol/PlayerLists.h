// Reads the lists about the player and the buddies from the server's answers.
#pragma once

#include <json/json.h>

void readPushSettings(const Json::Value& answer);
void readBuddies(const Json::Value& answer);  // known buddies keep their records
void addListedBuddy(const Json::Value& entry);
void readAwards(const Json::Value& answer);
void readMissions(const Json::Value& answer);
void readUnlockedObjects(const Json::Value& answer);
void readInventories(const Json::Value& answer);
void readItems(const Json::Value& answer);  // reads the new counts in "item_list"

// Updates the lists that `readInventories` has filled.
void patchInventories(const Json::Value& answer);

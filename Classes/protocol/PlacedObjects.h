// Reads placed objects from the server's answers, and writes an object's place into requests.
#pragma once

#include <json/json.h>

#include <functional>
#include <map>
#include <string>

class Area;
class FixedObject;

// Fills farm and restaurant from a login or visit answer. Afterwards call `refreshAStarMapAll` for both
// areas. `rewardSeconds`: how long an object has waited for its touch reward, if the answer does not tell.
void readPlacedObjects(const Json::Value& answer, int64_t rewardSeconds,
                       const std::function<void(int percent)>& progress);
// Takes the objects in "object_list" from the inventory and places them on the area.
void placeFromInventory(const Area& area, const Json::Value& results);
// Updates the food on the keep tables that are already placed.
void patchKeepTables(const Json::Value& answer);

std::map<std::string, Json::Value> placeFields(const FixedObject& object);
// Updates the restaurant's popularity and the area's totals when an object was added or removed.
void updatePopularity(const FixedObject& object, const Json::Value& results);
void usePhotoOf(const std::string& userId);  // makes the game get the player's photo
void putIntoInventory(const FixedObject& object);

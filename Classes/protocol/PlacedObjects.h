// Reads placed objects from the server's answers, and writes an object's place into requests.
#pragma once

#include <json/json.h>

#include <functional>
#include <map>
#include <string>

class Area;
class FixedObject;

// Fills farm and restaurant from a login or visit answer. Logs and skips objects that do not fit their place.
// `rewardSeconds`: how long an object has waited for its touch reward, if the answer does not tell.
// Afterwards the caller must call `refreshAStarMapAll` for both areas.
void readPlacedObjects(const Json::Value& answer, int64_t rewardSeconds,
                       const std::function<void(int percent)>& progress);
// Takes the objects in "object_list" from the inventory and places them on the area.
void placeFromInventory(const Area& area, const Json::Value& results);
// Updates the food on the keep tables after a return from the background.
void patchKeepTables(const Json::Value& answer);

std::map<std::string, Json::Value> placeFields(const FixedObject& object);
// Updates the restaurant's popularity and the area's totals when an object was added or removed.
void updatePopularity(const FixedObject& object, const Json::Value& results);
void usePhotoOf(const std::string& userId);        // makes the game get the photo of a helping player
void putIntoInventory(const FixedObject& object);  // adds an object that has left its area

// What stands on the areas, as answers list it, and what requests tell about one object's place.
#pragma once

#include <json/json.h>

#include <functional>
#include <map>
#include <string>

class Area;
class FixedObject;

// Fills farm and restaurant from a login or visit answer; their grids are still to be refreshed.
// `rewardSeconds`: for how long touch rewards have been running. An entry that cannot stand is skipped with a
// line in the log.
void readPlacedObjects(const Json::Value& answer, int64_t rewardSeconds,
                       const std::function<void(int percent)>& progress);
// "object_list": what stands on an area whose objects of that kind have just gone to the inventory.
void placeFromInventory(const Area& area, const Json::Value& results);
// What guests have left on the keep tables, after a return from the background.
void patchKeepTables(const Json::Value& answer);

std::map<std::string, Json::Value> placeFields(const FixedObject& object);
// An object has come or gone: the restaurant's popularity and the area's totals follow.
void updatePopularity(const FixedObject& object, const Json::Value& results);
void usePhotoOf(const std::string& userId);        // of a player who helps; the game then fetches it
void putIntoInventory(const FixedObject& object);  // it has left its area

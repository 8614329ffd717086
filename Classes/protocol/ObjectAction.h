// A request about a placed object:
//
//   send(stove, {.endpoint = "start_cook.php",
//                .now = [=] { pay(cost); },
//                .undo = [=] { pay(-cost); },
//                .done = [=](const Json::Value& answer) { stove->startCook(...); }});
//
// The functions are only called while the object exists, so they may use a plain pointer to it.
#pragma once

#include <json/json.h>

#include <functional>
#include <map>
#include <string>

class FixedObject;

// The next three functions are for the field `refused` below.
void offerRefresh(int result);  // shows the refresh button
inline void saysNothing(int result) {}
// Shows the text of the popup that `popupByResult` has for a result. `otherwise` is for the other results.
std::function<void(int)> explain(const std::map<int, int>& popupByResult,
                                 const std::function<void(int)>& otherwise = offerRefresh);

struct ObjectAction {
  const char* endpoint = "";
  std::map<std::string, Json::Value> fields = {};  // in addition to the player's and the object's
  std::function<void()> now = {};                  // makes the changes that show at once
  std::function<void()> undo = {};                 // reverses `now` after a refusal or a lost answer
  std::function<void(const Json::Value& answer)> done = {};
  std::function<void(int result)> refused = offerRefresh;
};

// Does nothing while the object has a request under way.
void send(FixedObject* object, const ObjectAction& action);

// The fields that tell the server which object is meant.
std::map<std::string, Json::Value> objectFields(const FixedObject& object);

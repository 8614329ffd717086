// A request about a placed object. `send` adds the key, shows a bar above the object, and handles lost
// answers:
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

// Functions for `refused`. They show the refresh button, nothing, or for some results the text of a popup.
void offerRefresh(int result);
inline void saysNothing(int result) {}
std::function<void(int)> explain(const std::map<int, int>& popupByResult,
                                 const std::function<void(int)>& otherwise = offerRefresh);

struct ObjectAction {
  const char* endpoint = "";
  std::map<std::string, Json::Value> fields = {};  // in addition to the player's and the object's
  std::function<void()> now = {};                  // makes the changes that show at once
  std::function<void()> undo = {};                 // reverses `now` after a refusal or a lost answer
  std::function<void(const Json::Value& answer)> done = {};
  std::function<void(int result)> refused = offerRefresh;  // called after `undo`
};

// Does nothing while the object has a request under way.
void send(FixedObject* object, const ObjectAction& action);

// The fields that tell the server which object is meant.
std::map<std::string, Json::Value> objectFields(const FixedObject& object);

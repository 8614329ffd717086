// One action on a placed object, as the files of this folder write it. Key, bar, waiting and lost answers are
// looked after here.
//
//   send(stove, {.endpoint = "start_cook.php",
//                .now = [=] { pay(cost); },
//                .undo = [=] { pay(-cost); },
//                .done = [=](const Json::Value& answer) { stove->startCook(...); }});
//
// The functions run while the object lives, so they may hold it by a plain pointer.
#pragma once

#include <json/json.h>

#include <functional>
#include <map>
#include <string>

class FixedObject;

// What a refusal shows: the refresh button, nothing, or for some results the text of a popup as a toast.
void offerRefresh(int result);
inline void saysNothing(int result) {}
std::function<void(int)> explain(const std::map<int, int>& popupByResult,
                                 const std::function<void(int)>& otherwise = offerRefresh);

struct ObjectAction {
  const char* endpoint = "";
  std::map<std::string, Json::Value> fields = {};  // beside the player's and the object's
  std::function<void()> now = {};                  // what changes at once
  std::function<void()> undo = {};                 // takes exactly that back, when refused
  std::function<void(const Json::Value& answer)> done = {};
  std::function<void(int result)> refused = offerRefresh;  // after the undo
};

// Does nothing while the object has a request under way.
void send(FixedObject* object, const ObjectAction& action);

// The fields that tell the server which object is meant.
std::map<std::string, Json::Value> objectFields(const FixedObject& object);

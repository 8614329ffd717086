// A request about a placed object:
//
//   ObjectAction action{.endpoint = "start_cook.php"};
//   action.now = [=] { pay(cost); };
//   action.undo = [=] { pay(-cost); };
//   action.done = [=](const Json::Value& answer) { stove->startCook(...); };
//   send(stove, action);
//
// The functions are only called while the object exists, so they may use a plain pointer to it.
#pragma once

#include <json/json.h>

#include <functional>
#include <map>
#include <string>

class FixedObject;

// The next two functions are for the field `refused` below.
void offerRefresh(int result);  // shows the refresh button
inline void saysNothing(int result) {}

struct ObjectAction {
  const char* endpoint = "";
  std::map<std::string, Json::Value> fields = {};  // besides those that name the player and the object
  std::function<void()> now = {};                  // makes the changes that show before the answer comes
  std::function<void()> undo = {};                 // reverses `now` after a refusal or a lost answer
  std::function<void(const Json::Value& answer)> done = {};
  std::map<int, int> refusalPopups = {};  // by result: the number of the popup whose text is shown
  std::function<void(int result)> refused = offerRefresh;  // for all other results
};

// Does nothing while the object has a request under way.
void send(FixedObject* object, const ObjectAction& action);

// The fields that tell the server which object is meant.
std::map<std::string, Json::Value> objectFields(const FixedObject& object);

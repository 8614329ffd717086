// One request to the game server that belongs to no placed object:
//
//   GameRequest::ask({.endpoint = "buy_expand.php", .fields = {{"expand_id", no}}, .busy = Busy::Wheel},
//                    [](int result, const Json::Value& answer) { ... });
//
// The sign that it is under way ends by itself, before the function is called. A lost answer and the results
// that mean the same for every request have been dealt with by then.
#pragma once

#include <json/json.h>

#include <functional>
#include <map>
#include <string>

// What the player sees meanwhile.
enum class Busy {
  Unseen,         // nothing; a lost answer is not told either
  Wheel,          // the scene's wheel, and the scene is switched off
  WheelOver,      // the wheel alone: what lies below stays as it is
  PlatformWheel,  // the application's own, over everything
};

struct GameRequest {
  const char* endpoint = "";
  std::map<std::string, Json::Value> fields;  // beside the player's id
  Busy busy = Busy::Unseen;
  bool hasKey = true;               // "key", a new one each time
  bool hasSession = true;           // "user_key"
  std::function<void()> lost = {};  // in place of the usual message

  using Answered = std::function<void(int result, const Json::Value& answer)>;
  static void ask(const GameRequest& request, const Answered& answered);
};

// Shows what a result from 96 on means to the player: false for those.
bool checkResult(int result);

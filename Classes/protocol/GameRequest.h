// One request to the game server that belongs to no placed object:
//
//   GameRequest::send({.endpoint = "buy_expand.php", .fields = {{"expand_id", no}}, .busy = Busy::Wheel},
//                    [](int result, const Json::Value& answer) { ... });
//
// The wheel ends by itself before the function is called. For a lost answer, and for a result that means the
// same for every request, the player has been told what to do, and the function is not called.
#pragma once

#include <json/json.h>

#include <functional>
#include <map>
#include <string>

#include "core/Contract.h"
#include "protocol/Exchange.h"

// What the player sees until the answer comes.
enum class Busy {
  Unseen,         // nothing
  Wheel,          // the scene's wheel, and the scene is switched off
  WheelOver,      // the wheel alone: what lies below stays as it is
  PlatformWheel,  // the application's own, over everything
};

struct GameRequest {
  const char* endpoint = "";
  std::map<std::string, Json::Value> fields;  // beside the player's id
  Busy busy = Busy::Unseen;
  bool hasKey = true;      // "key"; a change always has one
  bool hasSession = true;  // "user_key"
  bool isChange = true;    // of the player's balances, or of anything else that can be lost
  Patience patience = kAsLongAsOneWaits;
  bool needsAnswer = false;
  std::function<void()> ended = {};  // called first, also for a lost answer
  std::function<void()> lost = {};   // in place of the usual message
  // Results from here on mean the same for every request; 100: none do.
  int commonFrom = Result::SystemCheck;

  using Answered = std::function<void(int result, const Json::Value& answer)>;
  static void send(const GameRequest& request, const Answered& answered);
};

// Shows what a result from SystemCheck on means to the player: false for those.
bool checkResult(int result);
bool isWheelTurning();
// For a change that the server has never answered. Says that the server cannot be reached, and then enters
// the game anew. Until then the player can touch nothing else.
void enterAnew();

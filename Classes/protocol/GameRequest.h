// A request to the game server:
//
//   const GameRequest request{.endpoint = "buy_expand.php", .fields = {{"expand_id", no}}};
//   GameRequest::send(request, [](int result, const Json::Value& answer) { ... });
//
// The function is not called for a lost answer, nor for the results described at `commonFrom`.
#pragma once

#include <json/json.h>

#include <functional>
#include <map>
#include <string>

#include "core/Contract.h"
#include "engine/base/Callback.h"
#include "protocol/Exchange.h"

// What the player sees until the answer comes.
enum class Busy {
  Unseen,         // nothing
  Wheel,          // the game's wheel; the scene ignores touches
  WheelOver,      // the game's wheel; the scene reacts to touches
  PlatformWheel,  // the platform's wheel, above everything; the scene ignores touches
};

struct GameRequest {
  const char* endpoint = "";
  std::map<std::string, Json::Value> fields;  // besides "user_id", "user_key" and "key"
  Busy busy = Busy::Unseen;
  bool hasKey = true;      // sends "key", the request's own number; with `isChange`, "key" is always sent
  bool hasSession = true;  // sends "user_key"
  bool isChange = true;    // changes the player's balances, or other data that must not be lost
  Patience patience = kAsLongAsOneWaits;
  bool needsAnswer = false;
  std::function<void()> ended = {};  // called first, whether the answer comes or is lost
  std::function<void()> lost = {};   // replaces the usual message for a lost answer
  Callback<void()> afterLoss = {};   // called when the player has closed the usual message
  // For the results from this number to LoggedOut, the game shows a message and does not call `answered`.
  int commonFrom = Result::SystemCheck;

  using Answered = std::function<void(int result, const Json::Value& answer)>;
  static void send(const GameRequest& request, const Answered& answered);
};

// For the results from SystemCheck to LoggedOut, shows a message and returns false.
bool checkResult(int result);
bool isWheelTurning();
// Tells the player that the server cannot be reached, and then enters the game again.
void enterAnew();

// Requests to the game server, repeated until they are answered. When an answer gets lost, the game cannot
// know whether the server has done what was asked. So it sends the request again with the same key: the
// server does it only once, and repeats its first answer.
#pragma once

#include <json/json.h>

#include <functional>
#include <string>

// How long a request is repeated while no answer comes. Exchange.cpp has the seconds.
enum Patience {
  kOnce,              // not repeated: the next request of this kind sends everything again
  kForAMoment,        // the player has just come back, and shall not wait
  kAsLongAsOneWaits,  // the player waits for the answer
  kOrNextTime,        // the same; the next request to the endpoint then asks for the lost answer
  kWhileLoading,      // the player looks at the loading page
  kForever,           // with growing pauses, until the scene ends
  kUntilHeard,        // the same; the next request to the endpoint then asks for the lost answer
};

struct Exchange {
  struct Reply {
    bool isLost = false;
    Json::Value answer = {};
  };
  std::string endpoint;
  Json::Value fields;
  bool isChange = true;  // of the player's balances
  Patience patience = kAsLongAsOneWaits;
  std::function<void(const Reply&)> replied;  // once, unless the scene has gone
};
void exchange(Exchange question);

// Whether a request that changes the player's balances waits for its answer. New totals from the server may
// contain the change already, and its answer would then add it a second time.
bool isChangeUnderWay();
// These two are about the answer that is being read. Its totals can be taken over as they are: nothing has
// changed them since the request was sent.
bool areTotalsWhole();
// Newer totals have come since the request was sent. They may contain what this answer brings.
bool isOvertaken();
// Calls `ask` once, as soon as no change is under way.
void whenQuiet(void (*ask)());

// --- For the game scene
void askAgain();        // once a second: repeats requests, and gives up on old ones
void leaveQuestions();  // when the scene ends: drops all requests
// Whether the scene, or the program, ended before a request of this player to the endpoint was answered. The
// next one, if it is not sent during a visit, then uses the old key.
bool isUnheard(const std::string& endpoint);

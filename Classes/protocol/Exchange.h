// Questions to the game server, each until its answer is there. When an answer gets lost nobody knows whether
// the server has done what was asked. So the question goes out again under the same key: the server does it
// once, and repeats its first answer.
#pragma once

#include <json/json.h>

#include <functional>
#include <string>

// How long a question is asked while its answers get lost.
enum Patience {
  kOnce,  // the next one of its kind tells more
  kForAMoment,
  kAsLongAsOneWaits,
  kWhileLoading,
  kForever,     // with growing pauses
  kUntilHeard,  // too, for what is told only once: even after a visit, or when the program was closed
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

// Totals that the server tells hold all that it has done by then: also a change whose answer the game has not
// seen yet, and would count again.
bool isChangeUnderWay();
// Of the answer that is being read: nothing has changed its totals since it was asked for.
bool areTotalsWhole();
// New ones have come meanwhile, and may hold what it tells.
bool isOvertaken();
// As soon as no change is under way; looked after once a second, and after each answer.
void whenQuiet(void (*ask)());

// --- For the game scene
void askAgain();        // once a second
void leaveQuestions();  // it goes
// The answer to a question of this player got lost with the scene, or with the program. At home the next one
// of its kind goes out under the old key.
bool isUnheard(const std::string& endpoint);

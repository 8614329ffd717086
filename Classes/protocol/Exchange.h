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
  kForever,  // with growing pauses, and again after a visit at a friend's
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
void exchange(const Exchange& question);

// Totals that the server tells hold all that it has done by then: also a change whose answer the game has not
// seen yet, and would count again.
bool isChangeUnderWay();
// Of the answer that is being read: nothing has changed its totals since it was asked for.
bool areTotalsWhole();
// As soon as no change is under way; looked after once a second, and after each answer.
void whenQuiet(void (*ask)());

// --- For the game scene
void askAgain();         // once a second
void leaveQuestions();   // it goes
void resumeQuestions();  // the player is at home again

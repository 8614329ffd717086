// Requests to the game server, repeated until they are answered. When an answer gets lost, the game cannot
// know whether the server has done what was asked. So it sends the request again with the same key: the
// server does it only once, and repeats its first answer.
#pragma once

#include <json/json.h>

#include <climits>
#include <functional>
#include <string>

// For how many seconds a request is repeated while no answer comes.
enum Patience : int {
  kForAMoment = 5,         // the player does not wait for the answer, or not for long
  kAsLongAsOneWaits = 16,  // the player waits for the answer
  kWhileLoading = 30,      // the player looks at the loading page
  kForever = INT_MAX,      // with growing pauses, until the scene ends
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
  // The answer tells something that the server tells only once. When it gets lost, the next request to the
  // endpoint asks for it again, even after the program was closed.
  bool needsAnswer = false;
  std::function<void(const Reply&)> replied;  // once, unless the scene has gone
};
void sendRepeatedly(Exchange request);

// Whether a request that changes the player's balances waits for its answer. New totals from the server may
// contain the change already, and its answer would then add it a second time.
bool isChangeUnderWay();
// Calls the function once, as soon as no change is under way.
void afterChanges(void (*function)());
// While an answer is read: whether its totals can be taken over as they are, because nothing has changed them
// since the request was sent.
bool areTotalsCurrent();
// While an answer is read: whether newer totals have come since the request was sent. They may contain what
// the answer brings.
bool isOvertaken();

// --- For the game scene
void repeatRequests();  // once a second; also gives up on old ones
void dropRequests();    // when the scene ends
// Whether an answer of the endpoint that this player needs was lost. The next request to the endpoint then
// asks for it again, unless it is sent during a visit.
bool isAnswerMissing(const std::string& endpoint);

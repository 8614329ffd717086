// Sends requests to the game server and repeats them until they are answered. When an answer is lost, the
// game cannot know whether the server has carried out the request. So it repeats the request with the same
// key: the server carries it out only once, and repeats its first answer.
#pragma once

#include <json/json.h>

#include <climits>
#include <functional>
#include <string>

// For how many seconds a request is repeated if no answer comes.
enum Patience : int {
  kForAMoment = 5,         // the player does not wait for the answer, or not for long
  kAsLongAsOneWaits = 16,  // the player waits for the answer
  kWhileLoading = 30,      // the player looks at the loading page
  kForever = INT_MAX,      // until the scene ends; a change for an hour at most
};

struct Exchange {
  struct Reply {
    bool isLost = false;
    Json::Value answer = {};
  };
  std::string endpoint;
  Json::Value fields;
  bool isChange = true;  // changes the player's balances
  Patience patience = kAsLongAsOneWaits;
  // True for news that the server tells only once. When such an answer is lost, the next request to the
  // endpoint asks for it again, even after the program was closed.
  bool needsAnswer = false;
  std::function<void(const Reply&)> replied;  // called once, unless the game scene has ended
};
void sendRepeatedly(Exchange request);

// Whether a request that changes the player's balances waits for its answer. New totals from the server may
// include the change already, and the answer would then add it a second time.
bool isChangeUnderWay();
// Calls the function once, as soon as no change is under way.
void afterChanges(void (*function)());
// Only while an answer is read: true if its totals are up to date, because nothing has changed them since the
// request was sent.
bool areTotalsCurrent();
// Only while an answer is read: true if newer totals have arrived since the request was sent. They may
// include what this answer brings.
bool isOvertaken();

// --- For the game scene
void repeatRequests();  // called once a second; also ends requests that are too old
void dropRequests();    // called when the scene ends
// Whether an answer with `needsAnswer` was lost. The next request to the endpoint then asks for it again,
// unless the player is visiting a buddy.
bool isAnswerMissing(const std::string& endpoint);

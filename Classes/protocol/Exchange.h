// Sends requests to the game server, and repeats a request that is not answered. When an answer is lost, the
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
  kForever = INT_MAX,      // until the scene ends; `isChange`: an hour at most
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
  // True if the answer must not be lost, as with a reward. When such an answer is lost all the same, the next
  // request to the endpoint asks for it again, even after the program was closed.
  bool needsAnswer = false;
  std::function<void(const Reply&)> replied;  // called once, unless the game scene has ended
};
void sendRepeatedly(Exchange request);

// Whether a request that changes the player's balances waits for its answer. The request no longer counts
// after `kAsLongAsOneWaits` seconds. Don't fetch new totals while this is true: they may include the change
// already, and the answer would add the change a second time.
bool isChangeUnderWay();
// Calls the function once, as soon as no change is under way and the game is running.
void afterChanges(void (*function)());
// Call this only while you read an answer. Returns true if the answer's totals are up to date, because
// nothing has changed the totals since the request was sent.
bool areTotalsCurrent();
// Call this only while you read an answer. Returns true if newer totals have arrived since the request was
// first sent. Those totals may include what this answer brings.
bool isOvertaken();

// --- For the game scene
void repeatRequests();  // called once a second; also ends requests that are too old
void dropRequests();    // called when the scene ends
// Whether the answer to a request with `needsAnswer` was lost. The next request to the endpoint then asks for
// the answer again, unless the player is visiting a buddy.
bool isAnswerMissing(const std::string& endpoint);

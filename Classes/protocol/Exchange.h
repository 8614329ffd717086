// Sends requests to the game server, and repeats a request that is not answered. The server carries out a
// repeated request only once.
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
  kForever = INT_MAX,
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
  // For requests whose answers bring rewards: a lost answer is fetched by the next request to the endpoint.
  bool needsAnswer = false;
  std::function<void(const Reply&)> replied;  // called once, unless the game scene has ended
};
void sendRepeatedly(Exchange request);

// Whether a recent change still lacks its answer. Meanwhile don't fetch the player's totals: they may include
// the change already, and its answer would add it a second time.
bool isChangeUnderWay();
// Calls the function once, as soon as no change is under way and the game is running.
void afterChanges(void (*function)());

// Call areTotalsCurrent and isOvertaken only while you read an answer: they tell about this answer.

// True if no other change was under way between the request and its answer, and isOvertaken() is false.
bool areTotalsCurrent();
// Whether newer totals have arrived since the request was sent. They may include what the answer brings.
bool isOvertaken();

void repeatRequests();  // the game scene calls this once a second
void dropRequests();    // the game scene calls this when it ends
// Whether the answer to a request with `needsAnswer` was lost.
bool isAnswerMissing(const std::string& endpoint);

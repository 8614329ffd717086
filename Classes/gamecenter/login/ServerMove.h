// The player's move to another game server. The settings keep it until the player has signed in there. Until
// then the player can give it up and return to the old restaurant.
#pragma once

#include <json/json.h>

#include <string>

namespace ServerMove {

enum Step {
  None = 0,
  Arrived = 1,     // the player has a restaurant there: only data is to be downloaded
  SignUpThere = 2  // the player is new there
};

void begin(Step step, const std::string& server, const Json::Value& answer);  // `answer`: to the move
Step getStep();
// Sets the new server's addresses again when the login page starts anew. False after a restart of the
// program, which no longer has them: then the account server tells them.
bool goOn();
void end();     // the player has signed in
void giveUp();  // returns to the old server

// After a move the new server's databases are downloaded even when they are older.
bool needsData();
void endData();

}  // namespace ServerMove

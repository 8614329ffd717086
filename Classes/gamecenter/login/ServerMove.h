// The player's move to another game server. It outlives a restart, and is over only once the player has
// signed in there: until then he can give it up and finds his restaurant where it was.
#pragma once

#include <json/json.h>

#include <string>

namespace ServerMove {

enum Step {
  None = 0,
  Arrived = 1,     // he plays there already: only the data is to be fetched
  SignUpThere = 2  // he is new there
};

void begin(Step step, const std::string& server, const Json::Value& answer);  // of the account server
Step getStep();
// The login page begins anew and has forgotten the new server's addresses. False when the whole program has:
// they may have changed since, and the account server knows.
bool goOn();
void end();     // the player has signed in, wherever
void giveUp();  // back to the server where he plays

// After a move the databases become the new server's, newer or not.
bool needsData();
void endData();

}  // namespace ServerMove

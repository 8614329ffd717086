// The player's move to another game server. The settings keep the move until `end` or `giveUp`. A
// player who must first sign up there can still return to the old server.
#pragma once

#include <json/json.h>

#include <string>

namespace ServerMove {

enum Step {
  None = 0,
  Arrived = 1,     // the player already has a restaurant on the new server
  SignUpThere = 2  // the player has no restaurant there yet
};

// `answer`: the account server's answer to the move.
void begin(Step step, const std::string& server, const Json::Value& answer);
Step getStep();
// Sets the addresses of the new server. Returns false after a restart of the program: the addresses are lost
// then, and the account server must send them again.
bool goOn();
void end();     // the player stays on the new server
void giveUp();  // ends the move; a player who has not signed up yet returns to the old server

// True from a move until the new server's databases are installed.
bool needsData();
void endData();

}  // namespace ServerMove

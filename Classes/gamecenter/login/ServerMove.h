// The player's move to another game server. A move lasts until `end` or `giveUp`, even over a restart.
#pragma once

#include <json/json.h>

#include <string>

namespace ServerMove {

enum Step {
  None = 0,
  Arrived = 1,     // the player already has a restaurant on the new server
  SignUpThere = 2  // the player has no restaurant on the new server yet
};

// `answer`: the account server's answer to the move.
void begin(Step step, const std::string& server, const Json::Value& answer);
Step getStep();
// Sets the new server's addresses. Returns false if they are unknown, as after a restart of the game; then
// the account server must send them again.
bool goOn();
void end();     // the player stays on the new server
void giveUp();  // ends the move; a player who has not signed up yet returns to the old server

// True from a move until the new server's databases are installed.
bool needsData();
void endData();

}  // namespace ServerMove

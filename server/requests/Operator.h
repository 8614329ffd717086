// The operator's commands, which apply to all players.
#pragma once

#include "server/Request.h"

// Runs a "give", "gift", "place" or "elsewhere" command, such as "give gold 500"; ../README.md explains them.
// Returns false when the command is wrong or fails for a player.
bool operate(Call& call, const std::string& line);

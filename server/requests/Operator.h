// The operator's commands, which apply to all players. Scripts and tests use them.
#pragma once

#include "server/Request.h"

// Runs a "give", "gift", "place" or "elsewhere" command, such as "give gold 500"; ../README.md explains them.
// Returns false when the command is wrong or cannot be carried out for every player.
bool operate(Call& call, const std::string& line);

// The operator's commands, which apply to all players. They bring scripts and tests to any situation quickly.
#pragma once

#include "server/Request.h"

// Runs a command such as "give gold 500"; ../README.md lists them. False when it makes no sense.
bool operate(Call& call, const std::string& line);

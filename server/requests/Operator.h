// What the operator can do for all players at once, so that scripts and tests come to any situation quickly.
#pragma once

#include "server/Request.h"

// Takes a line as "give gold 500"; ../README.md lists them. False when it makes no sense.
bool operate(Call& call, const std::string& line);

// What the operator can do for all players at once, so that scripts and tests come to any situation quickly.
#pragma once

#include "server/Request.h"

// "give gold 500", "give coupon 5", "give xp 900", "give material 101 40", "give item 111 4", "give object
// 80010 2": is theirs at once. "gift gold 500", "gift coupon 5", "gift object 80010 2": comes with the game's
// next news. "place 60000 15 15", with a direction if need be: stands there when the game starts again.
// "elsewhere": they have all gone on with their games on other devices. False when the line makes no sense.
bool operate(Call& call, const std::string& line);

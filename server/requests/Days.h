// What comes with a new day, for who begins to play and for who never leaves the game.
#pragma once

#include "server/Request.h"

// Today's weather, the weekend's sale, and whether there are new friends.
void giveDay(Call& call);
// The day's present, and one for who comes back after long. False, and nothing happens, when the player has
// been greeted today.
bool greet(Call& call);

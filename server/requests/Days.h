// What a new day brings: a bonus, tasks, and each Monday a festival.
#pragma once

#include "server/Request.h"

// Tells the game today's weather, the weekend's sale, and whether there are new friends.
void giveDay(Call& call);
// Gives the daily bonus, and another one after a long absence. Returns false, and gives nothing, when
// it has been called for the player before on this day.
bool greet(Call& call);

// How many rewards of today's tasks, and of the festival, the player can collect.
int64_t dayRewards(Call& call);
int64_t seasonRewards(Call& call);
// Ends the festivals of earlier weeks that the player has not won, so that later deeds do not count for them.
void endLostSeasons(Call& call);
// Gives the player the day's tasks and the week's festival, which count from now on, and adds
// "dailymission_state" and "eventmission_state" to the answer.
void giveTasks(Call& call);

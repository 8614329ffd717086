// What a new day brings: a bonus, tasks, and each Monday a festival.
#pragma once

#include "server/Request.h"

// Answers with today's weather, the weekend's sale, and whether there are new friends.
void giveDay(Call& call);
// Gives the daily bonus, which grows with every day in a row, and the bonus after a long absence. Returns
// false and gives nothing when it has been called today.
bool greet(Call& call);

// How many of today's tasks are done and not yet rewarded, and whether the festival's reward waits.
int64_t dayRewards(Call& call);
int64_t seasonRewards(Call& call);
// "dailymission_state" and "eventmission_state" of the login.
void giveTasks(Call& call);

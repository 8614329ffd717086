// Missions that pass: a few for every day, and one for every season.
#pragma once

#include "server/Request.h"

// How many of today's rewards wait.
int64_t dayRewards(Call& call);
// Whether the season's reward waits.
int64_t seasonRewards(Call& call);
// "dailymission_state" and "eventmission_state" of the login.
void giveTasks(Call& call);

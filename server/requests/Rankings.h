// The rankings count some deeds, ever and in the latest week.
#pragma once

#include "server/Request.h"

// What `did` has just counted.
void countForWeek(Call& call, const std::string& deed, int64_t count);

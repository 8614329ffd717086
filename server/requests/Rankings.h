// The rankings count some deeds, ever and in the latest week.
#pragma once

#include "server/Request.h"

// The target under which a deed counts for this week, too; 0 when no ranking asks for it. Other weeks are
// forgotten.
int64_t rankedTarget(Call& call, const std::string& deed);

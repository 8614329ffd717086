// The guests of a restaurant. While the owner plays, the game reports what they buy; the rest of the time the
// server works it out.
#pragma once

#include "server/Request.h"

// What the game says about a keep table: sold and tipped since the last settlement, and the servings left (0
// when it does not say). Only what guests can have bought by now counts.
struct Sales {
  int64_t sold, tipped, left;
};
void countSales(Call& call, int64_t table, const Sales& said);

// Sells to the guests who have come while the owner was away.
void serveGuests(Call& call);

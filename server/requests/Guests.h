// The guests of a restaurant. The game reports what they buy while the owner plays; otherwise the server
// calculates it.
#pragma once

#include "server/Request.h"

// What the game reports of a keep table: servings sold and tips since the last settlement, and the servings
// left (0 when not reported). countSales accepts no more than guests can have bought by now.
struct Sales {
  int64_t sold, tipped, left;
};
void countSales(Call& call, int64_t table, const Sales& said);

// Sells to the guests who have come while the owner was away.
void serveGuests(Call& call);

// What guests buy: the game reports it while the owner plays, otherwise the server calculates it.
#pragma once

#include "server/Request.h"

// Servings of a keep table: sold and tipped since the player last collected the income, and left on the
// table (0 when unknown).
struct Sales {
  int64_t sold, tipped, left;
};
// Records the reported sales, but no more than guests can have bought by now.
void countSales(Call& call, int64_t table, const Sales& said);

// Sells to the guests who have come while the owner was away.
void serveGuests(Call& call);

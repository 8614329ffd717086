// What guests buy: the game reports it while the owner plays, otherwise the server calculates it.
#pragma once

#include "server/Request.h"

// What the game reports about a buffet, in servings.
struct Sales {
  int64_t sold;    // since the player last collected the income
  int64_t tipped;  // those of `sold` for which the guest gave a tip
  int64_t left;    // still on the buffet; 0 when unknown
};
// Records the reported sales, but no more than guests can have bought by now.
void countSales(Call& call, int64_t table, const Sales& said);

// Sells to the guests who have come while the owner was away.
void serveGuests(Call& call);

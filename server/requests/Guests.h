// What guests buy: the game reports it while the owner plays, otherwise the server calculates it.
#pragma once

#include "server/Request.h"

struct ReportedSales {
  int64_t sold;  // servings since the income was last collected
  int64_t tipped;
  int64_t left;  // servings on the buffet, 0 when unknown
};
// Records the reported sales, but no more than guests can have bought by now.
void countSales(Call& call, int64_t table, const ReportedSales& said);

// Sells to the guests who have come while the owner was away.
void serveGuests(Call& call);

// The guests of a restaurant. While its owner plays, the game lets them in and tells what they bought; while
// nobody looks, they come here.
#pragma once

#include "server/Request.h"

// What the game says about a keep table: sold and tipped since the last settlement, and the servings left (0
// when it does not say). Only what guests can have bought by now counts.
struct Sales {
  int64_t sold, tipped, left;
};
void countSales(Call& call, int64_t table, const Sales& said);

// Lets those guests eat who came since somebody last looked.
void serveGuests(Call& call);

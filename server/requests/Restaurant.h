// The lists that the login and the visit have in common.
#pragma once

#include "server/Request.h"

// Adds "farm_..._list" and "store_..._list": all things on the owner's farm and in the restaurant.
void giveThings(Call& call, int64_t owner);
// Adds the player's totals to the answer: "gold", "level", the materials and the like.
void giveTotals(Call& call);
// Adds "buddy_list", the friends, and "promotion_list", the neighbours who only show their restaurant.
void giveBuddies(Call& call);
// Adds "inven_list": the objects and items in the player's storage.
void giveStock(Call& call);
// Sends wages, with the news, to all players whose crew work is over.
void payCrews(Call& call);
enum NewsKind { Gift = 0, CrewPaid = 1, CrewSentHome = 2 };
inline constexpr int kLatestGifts = 50;  // the latest gifts, which a player can look at again
// Pays the crews, then adds "current_crew_count" and "max_crew_count" to the answer.
void giveCrewCount(Call& call);
// Adds "mission_list", "award_list", and the state of the day's and the season's missions.
void giveMissions(Call& call);

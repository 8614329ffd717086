// The lists that the login and the visit have in common.
#pragma once

#include "server/Request.h"

// All that stands on the owner's farm and in the owner's restaurant: "farm_..._list" and "store_..._list".
void giveThings(Call& call, int64_t owner);
// What the player has and has reached, without goods: "gold", "level" and the like.
void giveTotals(Call& call);
// The player's friends and the game's own people: "buddy_list" and "promotion_list".
void giveBuddies(Call& call);
// What the player has in store besides the materials: "inven_list".
void giveStock(Call& call);
// Pays the crews whose work is over. Their owners hear of it with the news.
void payCrews(Call& call);
enum NewsKind { Gift = 0, CrewPaid = 1, CrewSentHome = 2 };
inline constexpr int kLatestGifts = 50;  // stay among the news, to be looked at again
// "current_crew_count" and "max_crew_count", after that.
void giveCrewCount(Call& call);
// "mission_list", "award_list", and how the missions of the day and of the season stand.
void giveMissions(Call& call);

// What the login, visits and other requests tell about a restaurant and its owner.
#pragma once

#include "server/Request.h"

// Adds "farm_..._list" and "store_..._list": all things on the owner's farm and in the restaurant.
void giveThings(Call& call, int64_t owner);
// Adds what the player has: money, experience, level, materials, unread messages and so on.
void giveTotals(Call& call);
// Adds "buddy_list" and "promotion_list": the friends and the promotion accounts.
void giveBuddies(Call& call);
// Adds "inven_list": the objects and items in the player's storage.
void giveStock(Call& call);
// Ends the work of all crews whose time is over. The players who sent them get the wages with their news.
void payCrews(Call& call);
enum NewsKind { Gift = 0, CrewPaid = 1, CrewSentHome = 2 };
inline constexpr int kLatestGifts = 50;  // how many of the latest gifts a player can look at again
// Adds "current_crew_count" and "max_crew_count": how many crews the player has sent out, and the limit.
void giveCrewCount(Call& call);
// Adds "mission_list" and "award_list".
void giveMissions(Call& call);

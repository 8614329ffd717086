// How much stays of what players write, to each other and to everybody.
#pragma once

#include "server/Request.h"

// In a statement that reads from `accounts`: who plays at the caller's address, or began at the same one as
// the caller. A crowd that looks in from elsewhere stays one.
#define FROM_ONE_HOUSE                                               \
  " (login_from = :address OR made_from = :address OR made_from = (" \
  "SELECT made_from FROM players JOIN accounts USING (account_id) WHERE user_id = :user_id)) "

// In a statement that reads from `players` and `accounts`, what those have in common whom somebody has made
// up: the address where they have begun, and the day. A carrier's or a school's players share the address
// only.
#define MADE_TOGETHER " made_from, created / 86400 "

// Texts that a page shows below each other. Statements find in `call.in` what `where` names.
struct TextList {
  std::string table;
  std::string with;   // the column that tells who wrote a text, or to whom
  std::string where;  // which of them stand in the list
};

// When :owner has more than so many, the latest hundred stay; of the rest those with friends longest, and of
// others the latest of each: who writes on and on drives out his own.
void keepMost(Call& call, const TextList& list, int64_t owner, int most);

// One page of a list that a crowd could fill, as the numbers of its texts: "(SELECT …)". `list` tells of each
// text its "no", the "id" of what stands in a row, its "writer", and on which "side" it stands: 0 is for
// strangers, 1 for friends, and another one for what matters less. The first page has the latest texts, but
// more than half of it only friends'. Among strangers each address has its turn, since one house can make
// hundreds of players, and a text may have to wait for some turns ("waits"). The next pages have the rest. It
// is noted as the player's `deed` what the first page has shown: who reads on finds each once, whatever is
// deleted meanwhile. Only a talk that goes on then has moved to the front. Where all are strangers, to say so
// (`hasSides`) saves a third of the time.
std::string pageInTurn(Call& call, const char* deed, const std::string& list, bool hasSides = true);

// Guests cost nothing, and one house can make hundreds. So of the latest two hundred texts those of one
// address keep half (and newcomers no more of the latest thousand): a class finds room, and others stay
// in sight. What is older than a week has gathered slowly, as from the players of one carrier, and stays.
// Returns the "no" of each that has to go now that the caller has written another: never that one, and first
// what somebody has written beyond five, then newcomers'. Where everybody writes, most players may share a
// carrier's address: there only those count who look made up, for half of the latest hundred, and as long as
// they are among themselves they keep all.
enum class Crowd { MadeUp, Anybody };
Json::Value beyondCrowd(Call& call, const TextList& list, Crowd crowd);

// Friends, and the neighbours: players whom the server itself plays.
#pragma once

#include "Writing.h"
#include "server/Request.h"

bool isFriend(Call& call, int64_t other);

// Full: the player who asks can have no more friends. Unwelcome: the other one can have no more, or has
// barred the player.
enum class Befriended { Yes, Full, Gone, Unwelcome };
Befriended befriend(Call& call, int64_t other);

// A condition for rows of `players`: whether others can find the player and become friends.
#define CAN_BE_FOUND                                                                                    \
  " (signed_up AND user_type <> 3 AND (account_id, server_num) IN (SELECT account_id, server_num FROM " \
  "accounts "                                                                                           \
  "WHERE state = 0 AND with_reason = 0)) "

// The column "relation" of a friend in `players`: Relation::Following for a neighbour, Relation::Friend for
// anybody else. The game shows their photos in frames of different colours.
#define RELATION " iif(neighbour > 0, 1, 3) AS relation "

// A condition on `visits`: whether the visitor follows the owner. Followers are visitors who are no friends
// and whom the owner has not blocked.
#define BY_FOLLOWER                                                                                        \
  " (NOT EXISTS (SELECT 1 FROM friends WHERE friends.user_id = visits.user_id AND buddy_id = visitor_id) " \
  "AND NOT EXISTS (SELECT 1 FROM blocks WHERE blocks.user_id = visits.user_id AND other_id = visitor_id) " \
  "AND EXISTS (SELECT 1 FROM players JOIN accounts USING (account_id) "                                    \
  "WHERE players.user_id = visitor_id AND with_reason = 0)) "

// How many followers the player of a row of `players` has.
#define FOLLOWERS                                    \
  " (SELECT count(DISTINCT visitor_id) FROM visits " \
  "WHERE visits.user_id = players.user_id AND" BY_FOLLOWER ") "

// A condition on `helps` joined with `players AS owners`: whether :user_id sees the help. On neighbours'
// farms and in their restaurants, players see only their own help.
#define IS_SEEN_HELPING " (helper_id = :user_id OR owners.neighbour = 0) "

// A text of messages.tsv in the player's language.
std::string saying(Call& call, const std::string& name);
// Translates this column into the player's language in the rows that neighbours wrote.
void translateNeighbours(Call& call, Json::Value& rows, const char* column);

void writeMessage(Call& call, int64_t from, int64_t to, const std::string& text);

enum class Barred { FromBoard = 0, FromMessages = 1 };
bool hasBarred(Call& call, int64_t user, int64_t other, Barred from);
// Bars the player "target_id" from writing, or lifts the ban.
Outcome bar(Call& call, Barred from);
Outcome unbar(Call& call, Barred from);
template <Barred from>
Outcome bar(Call& call) {
  return bar(call, from);
}
template <Barred from>
Outcome unbar(Call& call) {
  return unbar(call, from);
}
// Answers with a part of the list of players whom the player has barred.
Outcome giveBarred(Call& call, Barred from, const std::string& columns);

void noteVisit(Call& call, int64_t host, int64_t visitor);
// Lets a neighbour write on the player's board. `text` names a text of messages.tsv.
void postOnBoard(Call& call, int64_t neighbour, const char* text);
// Neighbours write on players' boards and answer messages.
void neighboursChat(Call& call);
// Neighbours write on the boards for everybody.
void neighboursDiscuss(Call& call);

constexpr int64_t kNeighboursThought = 20;  // seconds until neighbours accept help
// Creates missing neighbours, and lets one visit and help the player every few hours.
void neighboursLive(Call& call);
// Restarts the neighbours' fields and dishes some minutes after they are ready.
void neighboursWork(Call& call);

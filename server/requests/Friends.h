// Friends, and the neighbours whom the game brings along.
#pragma once

#include "Writing.h"
#include "server/Request.h"

bool isFriend(Call& call, int64_t other);

enum class Befriended { Yes, Full, Gone, Unwelcome };
// Makes the player and the other friends of each other, unless the other has barred the player.
Befriended befriend(Call& call, int64_t other);

// In a statement that reads from `players`: plays now, and may become a friend. The game's own people of type
// 3 only show their restaurant.
#define CAN_BE_FOUND                                                                                    \
  " (signed_up AND user_type <> 3 AND (account_id, server_num) IN (SELECT account_id, server_num FROM " \
  "accounts "                                                                                           \
  "WHERE state = 0 AND with_reason = 0)) "

// In a statement that reads from `helps` and its `owners`: whether :user_id sees that helper at work. At a
// neighbour's, players see only their own help, so that every player can help there.
#define IS_SEEN_HELPING " (helper_id = :user_id OR owners.neighbour = 0) "

// A text of messages.tsv in the player's language.
std::string saying(Call& call, const char* name);
// Translates the member `text` of the rows that a neighbour has written into the player's language. Takes the
// member "neighbour" out, which is above 0 in those.
void translateNeighbours(Call& call, Json::Value& rows, const char* text);

void writeMessage(Call& call, int64_t from, int64_t to, const std::string& text);

enum class Barred { FromBoard = 0, FromMessages = 1 };
// Whether `user` has barred `other`.
bool hasBarred(Call& call, int64_t user, int64_t other, Barred from);
// Bars "target_id", or does so no longer.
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
// A page of those whom the player has barred, after "index".
Outcome giveBarred(Call& call, Barred from, const std::string& columns);

// Counts a visitor at the host's restaurant.
void noteVisit(Call& call, int64_t host, int64_t visitor);
// A neighbour writes on the player's board: the text of messages.tsv, in the player's language.
void postOnBoard(Call& call, int64_t neighbour, const char* text);
// Neighbours write on boards and answer messages.
void neighboursChat(Call& call);
// Neighbours write on the boards for everybody, in the player's language.
void neighboursDiscuss(Call& call);

constexpr int64_t kNeighboursThought = 20;  // until they accept help
// Neighbours move in when they are missing, and look in on the player now and then.
void neighboursLive(Call& call);
// Lets the neighbours' fields grow and their stoves cook on, as a visitor will see.
void neighboursWork(Call& call);

// Friends, and the neighbours whom the game brings along.
#pragma once

#include "server/Request.h"

bool isFriend(Call& call, int64_t other);

enum class Befriended { Yes, Full, Gone };
// Makes the player and the other friends of each other. Neighbours are always glad and write a line.
Befriended befriend(Call& call, int64_t other);

// A text of messages.tsv in the player's language.
std::string saying(Call& call, const char* name);

void writeMessage(Call& call, int64_t from, int64_t to, const std::string& text);

// Neighbours move in when they are missing, and look in on the player now and then.
void neighboursLive(Call& call);
// They go on with their own fields and stoves, as a visitor will see.
void neighboursWork(Call& call);

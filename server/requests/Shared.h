// What several request families have in common.
#pragma once

#include "Classes/core/Contract.h"
#include "Player.h"
#include "server/Request.h"

// Adds "game_server", "login_server" and "img_server", which are all this server's address.
void giveAddresses(Call& call);

// A request that calls isSignedIn must list this field.
inline constexpr Field kProof = maybe(text("confirm_proof"));
// Whether the platform has signed the caller in as "confirm_id".
bool isSignedIn(Call& call);

// Adds "google_id", "ioscenter_id" and "facebook_id": whether the account has an id of that platform.
void giveLinks(Call& call);

// Adds "msg_isread" and "visit_isread": 1 unless messages, or texts on the player's own board, are unread.
void giveReadFlags(Call& call);

// Gives a new player what everybody starts with. Does nothing for a player who has it already.
void enterGame(Call& call);

struct GameServer {
  int number;
  ServerState state;
};
std::vector<GameServer> gameServers(Call& call);
// Closed when there is no such server.
ServerState serverState(Call& call, int64_t number);

// A text of messages.tsv in the account's language.
std::string messageTo(Call& call, const char* name);

// The operator's text about maintenance; empty while the servers are open.
std::string maintenanceText(Database& db, const Content& content, int64_t language);

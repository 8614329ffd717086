// What several request families have in common.
#pragma once

#include "Classes/core/Contract.h"
#include "Player.h"
#include "server/Request.h"

// "game_server", "login_server" and "img_server": this server is all of them.
void giveAddresses(Call& call);

// Whether the platform has signed the caller in as "confirm_id". The request has the field `kProof`.
inline constexpr Field kProof = maybe(text("confirm_proof"));
bool isSignedIn(Call& call);

// "google_id", "ioscenter_id" and "facebook_id": which platform ids belong to the account, as truth values.
void giveLinks(Call& call);

// At a player's first visit, the game server hands out what everybody starts with. Later it does nothing.
void enterGame(Call& call);

// The game servers that a player can choose from.
struct GameServer {
  int number;
  ServerState state;
};
std::vector<GameServer> gameServers(Call& call);
// Closed when there is no such server.
ServerState serverState(Call& call, int64_t number);

// A text of messages.tsv in the language that the account's player chose last.
std::string messageTo(Call& call, const char* name);

// The operator's text while the servers are being looked after; empty when they are open.
std::string maintenanceText(Database& db, const Content& content, int64_t language);

// What several request families have in common.
#pragma once

#include "Player.h"
#include "server/Request.h"

// "game_server", "login_server" and "img_server": this server is all of them.
void giveAddresses(Call& call);

// Whether the platform has signed the caller in as "confirm_id". The request has the field `kProof`.
inline constexpr Field kProof = maybe(text("confirm_proof"));
bool isSignedIn(Call& call);

// "google_id", "ioscenter_id" and "facebook_id": which platform ids belong to the account, as truth values.
void giveLinks(Call& call);

// The device's own id. Others behind the same address do not know it.
inline constexpr Field kDevice = maybe(text("device_id"));

// The account itself has been opened on this device: from there it may enter the game, until it has; and for
// a day it may move and close. The request has the field `kDevice`.
void noteLogin(Call& call);
// In a statement that reads from `players`: the name has not gone to somebody else, as it does while nobody
// plays. An older server took names without a letter, which look like nothing.
#define KEEPS_NAME " (signed_up OR looks <> '') "
// Whether the player "user_id" may enter from this device: everybody knows that number. An older game does
// not tell its device, and must be quick.
bool isOpenHere(Call& call);

// The game server meets a player for the first time and hands out what everybody starts with.
// Later it does nothing.
void enterGame(Call& call);

// From now on the account plays on "server_num".
void playHere(Call& call);

// The game servers that a player can choose from.
enum class ServerState { Open = 0, NoNewPlayers = 1, Closed = 2 };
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

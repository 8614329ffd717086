#include "Shared.h"

#include <sstream>

void giveAddresses(Call& call) {
  for (const char* name : {"game_server", "login_server", "img_server"}) call.answer[name] = call.home;
}

void giveLinks(Call& call, const std::string& accountId) {
  const char* const names[] = {"google_id", "ioscenter_id", "facebook_id"};
  for (const char* name : names) call.answer[name] = false;
  for (const Json::Value& link :
       call.db.rows("SELECT confirm_type FROM links WHERE account_id = ?", accountId)) {
    int64_t type = numberOf(link["confirm_type"]);
    if (type >= 1 && type <= 3) call.answer[names[type - 1]] = true;
  }
}

void noteLogin(Call& call, const std::string& accountId) {
  call.db.change("UPDATE accounts SET login_time = ?, login_from = ? WHERE account_id = ?", call.now,
                 call.from, accountId);
}

std::vector<GameServer> gameServers(Call& call) {
  std::string list = call.setting("servers");
  if (list.empty()) list = "1:0 2:0 3:1";
  std::vector<GameServer> servers;
  std::istringstream entries(list);
  int number, state;
  for (char colon; entries >> number >> colon >> state;) servers.push_back({number, ServerState(state)});
  return servers;
}

ServerState serverState(Call& call, int64_t number) {
  for (const GameServer& server : gameServers(call)) {
    if (server.number == number) return server.state;
  }
  return ServerState::Closed;
}

int64_t languageOf(Call& call, const std::string& accountId) {
  return numberOf(
      call.db.row("SELECT language_type FROM players WHERE account_id = ? ORDER BY last_login DESC",
                  accountId)["language_type"]);
}

std::string maintenanceText(Database& db, const Content& content, int64_t language) {
  std::string text = textOf(db.row("SELECT value FROM settings WHERE name = 'maintenance'")["value"]);
  return text == "1" ? content.message("maintenance", language) : text;
}

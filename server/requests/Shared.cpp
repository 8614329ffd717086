#include "Shared.h"

#include <sstream>

void giveAddresses(Call& call) {
  for (const char* name : {"game_server", "login_server", "img_server"}) call.answer[name] = call.in["home"];
}

void giveLinks(Call& call) {
  const char* const names[] = {"google_id", "ioscenter_id", "facebook_id"};
  for (const char* name : names) call.answer[name] = false;
  for (const Json::Value& link : call.rows("SELECT confirm_type FROM links WHERE account_id = :account_id")) {
    call.answer[names[numberOf(link["confirm_type"]) - 1]] = true;
  }
}

void noteLogin(Call& call) {
  call.change("UPDATE accounts SET login_time = :now, login_from = :address WHERE account_id = :account_id");
}

void enterGame(Call& call) {
  if (!call.has("SELECT 1 FROM players WHERE user_id = :user_id AND signed_up = 0")) return;
  call.in["start_gold"] = call.in["start_coupon"] = 0;
  for (const Json::Value& rule :
       call.design.rows("SELECT name, value FROM rules.constantT WHERE name IN ('gold', 'coupon')")) {
    call.in["start_" + textOf(rule["name"])] = rule["value"];
  }
  call.change(R"(
      UPDATE players SET signed_up = 1, gold = :start_gold, coupon = :start_coupon WHERE user_id = :user_id)");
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

std::string messageTo(Call& call, const char* name) {
  const Json::Value player =
      call.row("SELECT language_type FROM players WHERE account_id = :account_id ORDER BY last_login DESC");
  return call.content.message(name, numberOf(player["language_type"]));
}

std::string maintenanceText(Database& db, const Content& content, int64_t language) {
  std::string text = textOf(db.row("SELECT value FROM settings WHERE name = 'maintenance'")["value"]);
  return text == "1" ? content.message("maintenance", language) : text;
}

#include "Shared.h"

#include <sstream>

#include "Friends.h"
#include "Player.h"
#include "server/StoreReceipt.h"

void giveAddresses(Call& call) {
  for (const char* name : {"game_server", "login_server", "img_server"}) call.answer[name] = call.in["home"];
}

bool isSignedIn(Call& call) {
  return call.trustsAnyId || isProofOf(call.storeKey, call.text("confirm_proof"), call.number("confirm_type"),
                                       call.text("confirm_id"), call.number("now"));
}

void giveLinks(Call& call) {
  const char* const names[] = {"google_id", "ioscenter_id", "facebook_id"};
  for (const char* name : names) call.answer[name] = false;
  for (const Json::Value& link : call.rows("SELECT confirm_type FROM links WHERE account_id = :account_id")) {
    call.answer[names[numberOf(link["confirm_type"]) - 1]] = true;
  }
}

void giveReadFlags(Call& call) {
  call.give(call.row(R"(
      SELECT NOT EXISTS (SELECT 1 FROM messages WHERE to_id = :user_id AND msg_isread = 0) AS msg_isread,
        NOT EXISTS (SELECT 1 FROM posts WHERE owner_id = :user_id AND visit_isread = 0) AS visit_isread)"));
}

void enterGame(Call& call) {
  const bool isNew = call.change(R"(
      UPDATE players SET signed_up = 1,
        gold = (SELECT value FROM constantT WHERE name = 'gold'),
        coupon = (SELECT value FROM constantT WHERE name = 'coupon')
      WHERE user_id = :user_id AND NOT signed_up)") == 1;
  if (!isNew) return;
  call.change(R"(
      UPDATE accounts SET server_num = players.server_num FROM players
      WHERE user_id = :user_id AND accounts.account_id = players.account_id)");
  openMission(call, MissionNo::First);
  call.change(R"(
      UPDATE players SET batch_count = (SELECT value FROM constantT WHERE name = 'batch_count'),
        bonus_time = :now, guests_time = :now
      WHERE user_id = :user_id)");
  // Fields are ripe when the player first sees them.
  call.change(R"(
      INSERT INTO things (user_id, object_no, x, y, direction, start_time, end_time, goods_no, goods_count)
      SELECT :user_id, objectNo, x, y, direction,
        iif(materialNo > 0, :now - materialOutput * materialProduceTime, 0), iif(materialNo > 0, :now, 0),
        foodNo, foodCount
      FROM startObjectT JOIN fixedObjectT ON fixedObjectT.no = objectNo ORDER BY startObjectT.no)");
  call.change("INSERT INTO stock SELECT :user_id, itemType, itemNo, count, '' FROM startItemT");
  neighboursLive(call);
  neighboursChat(call);
  befriend(call, call.count("SELECT user_id FROM players WHERE neighbour = 1"));
}

std::vector<GameServer> gameServers(Call& call) {
  std::string list = call.setting("servers");
  if (list.empty()) list = "1:0 2:0";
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
  return text == "1" ? content.message("maintenance", language) : text == "0" ? "" : text;
}

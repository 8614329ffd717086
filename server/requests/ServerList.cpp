// The game servers, and moving an account from one to another.
#include "Families.h"
#include "Shared.h"

namespace {

Outcome list(Call& call) {
  Json::Value& servers = call.answer["server_list"] = Json::Value(Json::arrayValue);
  for (const GameServer& server : gameServers(call)) {
    const Json::Value player =
        call.db.row("SELECT level, nickname FROM players WHERE account_id = ? AND server_num = ?",
                    call.text("account_id"), server.number);
    Json::Value entry;
    entry["server_num"] = server.number;
    entry["server_state"] = static_cast<int>(server.state);
    entry["level"] = numberOf(player["level"]);
    entry["nickname"] = textOf(player["nickname"]);
    servers.append(entry);
  }
  return 1;
}

Outcome move(Call& call) {
  enum { Moved = 1, SignUpThere = 2, Closed = 3, NoNewPlayers = 4 };
  std::string accountId = call.text("account_id");
  auto sorry = [&](int result, const char* message) {
    call.answer["msg"] = call.content.message(message, languageOf(call, accountId));
    return refuse(result);
  };
  int64_t server = call.number("server_num");
  ServerState state = serverState(call, server);
  if (state == ServerState::Closed) return sorry(Closed, "server_closed");
  const Json::Value player =
      call.db.row("SELECT user_id FROM players WHERE account_id = ? AND server_num = ? AND signed_up = 1",
                  accountId, server);
  if (player.isNull() && state == ServerState::NoNewPlayers) return sorry(NoNewPlayers, "server_full");
  giveAddresses(call);
  call.answer["user_id"] = textOf(player["user_id"]);
  if (player.isNull()) return SignUpThere;  // until then the account stays where it is
  call.db.change("UPDATE accounts SET server_num = ? WHERE account_id = ?", server, accountId);
  return Moved;
}

}  // namespace

std::vector<Request> serverListRequests() {
  return {
      {"get_server_list.php", Caller::Account, {}, list},
      {"user_server_move.php", Caller::LoggedInAccount, {number("server_num")}, move},
  };
}

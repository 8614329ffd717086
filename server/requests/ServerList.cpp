// The game servers, and moving an account from one to another.
#include "Families.h"
#include "Shared.h"

namespace {

Outcome list(Call& call) {
  Json::Value& servers = call.answer["server_list"] = Json::Value(Json::arrayValue);
  for (const GameServer& server : gameServers(call)) {
    servers.append(call.row(R"(
        SELECT :number AS server_num, :state AS server_state, ifnull(max(level), 0) AS level,
          ifnull(max(nickname), '') AS nickname
        FROM players WHERE account_id = :account_id AND server_num = :number)",
                            {{"number", server.number}, {"state", static_cast<int>(server.state)}}));
  }
  return Ok;
}

Outcome move(Call& call) {
  enum { SignUpThere = 2, Closed = 3, NoNewPlayers = 4 };
  const auto sorry = [&](int result, const char* message) {
    call.answer["msg"] = messageTo(call, message);
    return refuse(result);
  };
  const ServerState state = serverState(call, call.number("server_num"));
  if (state == ServerState::Closed) return sorry(Closed, "server_closed");
  const Json::Value player = call.row(
      "SELECT user_id FROM players WHERE account_id = :account_id AND server_num = :server_num AND "
      "signed_up");
  if (player.isNull() && state == ServerState::NoNewPlayers) return sorry(NoNewPlayers, "server_full");
  giveAddresses(call);
  call.answer["user_id"] = textOf(player["user_id"]);
  if (player.isNull()) return SignUpThere;  // the account moves when its new player enters the game there
  call.change("UPDATE accounts SET server_num = :server_num WHERE account_id = :account_id");
  return Ok;
}

}  // namespace

std::vector<Request> serverListRequests() {
  return {
      {"get_server_list.php", Caller::Account, {}, list},
      {"user_server_move.php", Caller::Account, {number("server_num")}, move},
  };
}

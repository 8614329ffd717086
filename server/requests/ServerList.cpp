// The game servers, and moving an account from one to another.
#include "Families.h"
#include "Shared.h"

namespace {

Outcome list(Call& call) {
  Json::Value& servers = call.answer["server_list"] = Json::Value(Json::arrayValue);
  for (const GameServer& server : gameServers(call)) {
    call.in["server_num"] = server.number;
    const Json::Value player = call.row(
        "SELECT level, nickname FROM players WHERE account_id = :account_id AND server_num = :server_num");
    Json::Value entry;
    entry["server_num"] = server.number;
    entry["server_state"] = static_cast<int>(server.state);
    entry["level"] = numberOf(player["level"]);
    entry["nickname"] = textOf(player["nickname"]);
    servers.append(entry);
  }
  return 1;
}

// The game asks until it hears an answer. A question may still be on its way when the player has come back,
// or plays elsewhere; but who has not entered the new server yet may choose another.
bool isLate(Call& call) {
  return call.has(R"(
      SELECT 1 FROM accounts JOIN players AS here USING (account_id, server_num) JOIN players AS before USING (account_id)
      WHERE account_id = :account_id AND here.server_num <> :server_num
        AND before.left_in = :user_key AND before.left_in <> '' AND here.last_login >= before.last_login)");
}

Outcome move(Call& call) {
  enum { Refused = 0, Moved = 1, SignUpThere = 2, Closed = 3, NoNewPlayers = 4 };
  if (isLate(call)) return refuse(Refused);
  auto sorry = [&](int result, const char* message) {
    call.answer["msg"] = messageTo(call, message);
    return refuse(result);
  };
  ServerState state = serverState(call, call.number("server_num"));
  if (state == ServerState::Closed) return sorry(Closed, "server_closed");
  const Json::Value player = call.row(R"(
      SELECT user_id FROM players WHERE account_id = :account_id AND server_num = :server_num AND signed_up = 1)");
  if (player.isNull() && state == ServerState::NoNewPlayers) return sorry(NoNewPlayers, "server_full");
  giveAddresses(call);
  call.answer["user_id"] = textOf(player["user_id"]);
  if (player.isNull()) return SignUpThere;  // until then the account stays where it is
  playHere(call);
  return Moved;
}

}  // namespace

std::vector<Request> serverListRequests() {
  return {
      {"get_server_list.php", Caller::Account, {}, list},
      {"user_server_move.php", Caller::LoggedInAccount, {number("server_num")}, move},
  };
}

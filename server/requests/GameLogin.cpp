// The game server's login: it opens the session that all further game requests belong to.
#include "Families.h"
#include "Shared.h"

namespace {

enum From { Start = 1, Background = 2 };
enum { Failed = 0, Ok = 1, LoginNoLongerValid = 99 };

Outcome login(Call& call) {
  if (call.number("from") == Background) {
    const Json::Value player = call.row(R"(
        SELECT account_id FROM players WHERE user_id = :user_id AND user_key = :user_key AND user_key <> '')");
    if (player.isNull()) return refuse(LoginNoLongerValid);
    call.in["account_id"] = player["account_id"];
    noteLogin(call);  // a game may stay open for days, and then move or close its account
  } else {
    // A session begins soon after the account's own login and gets a key of its own, which ends the one
    // before.
    bool justLoggedIn = call.has(R"(
        SELECT 1 FROM players JOIN accounts USING (account_id)
        WHERE user_id = :user_id AND login_from = :address AND login_time > :now - 60 * 60)");
    if (!justLoggedIn) return refuse(Failed);
    call.in["user_key"] = randomText();
    enterGame(call);
  }
  call.change(R"(
      UPDATE players SET user_key = :user_key, pushid = :pushid, push_type = :push_type, last_login = :now
      WHERE user_id = :user_id)");
  call.give(call.row(R"(
      SELECT user_id, user_key, nickname, gold, coupon, xp, level FROM players WHERE user_id = :user_id)"));
  call.answer["unix_time"] = call.in["now"];
  return Ok;
}

}  // namespace

std::vector<Request> gameLoginRequests() {
  return {{"login.php",
           Caller::User,
           {number("from"), maybe(text("pushid", 4096)), maybe(number("push_type")), maybe(text("user_key"))},
           login}};
}

// The game server's login: it opens the session that all further game requests belong to.
#include "Families.h"
#include "Shared.h"

namespace {

enum From { Start = 1, Background = 2 };
enum { Failed = 0, Ok = 1, LoginNoLongerValid = 99 };

// A new session begins shortly after the account's own login and gets a key of its own, which ends the old
// one.
bool openSession(Call& call) {
  return call.db.change(
             "UPDATE players SET user_key = ? WHERE user_id = ? AND signed_up = 1 AND account_id IN"
             " (SELECT account_id FROM accounts WHERE login_time > ? AND login_from = ?)",
             randomText(), call.number("user_id"), call.now - kHour, call.from) == 1;
}

bool continueSession(Call& call) {
  return call.db.change(
             "UPDATE players SET user_key = user_key WHERE user_id = ? AND user_key = ? AND user_key <> ''",
             call.number("user_id"), call.text("user_key")) == 1;
}

Outcome login(Call& call) {
  if (call.number("from") == Background ? !continueSession(call) : !openSession(call)) {
    return refuse(call.number("from") == Background ? LoginNoLongerValid : Failed);
  }
  call.db.change("UPDATE players SET pushid = ?, push_type = ?, last_login = ? WHERE user_id = ?",
                 call.text("pushid"), call.number("push_type"), call.now, call.number("user_id"));
  call.give(call.db.row(
      "SELECT user_id, user_key, nickname, gold, coupon, xp, level FROM players WHERE user_id = ?",
      call.number("user_id")));
  call.answer["unix_time"] = Json::Int64(call.now);
  return Ok;
}

}  // namespace

std::vector<Request> gameLoginRequests() {
  return {{"login.php",
           Caller::User,
           {number("from"), maybe(text("pushid", 4096)), maybe(number("push_type")), maybe(text("user_key"))},
           login}};
}

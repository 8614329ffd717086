// Enters an account, and links platform ids to accounts.
#include "Classes/core/Languages.h"
#include "Families.h"
#include "Shared.h"

namespace {

enum State { Fine, Barred, Withdrawn, NoPlayer, ServerClosed, Unknown };
constexpr int kNotSignedIn = 8;

State enter(Call& call) {
  const Json::Value account = call.row(R"(
      SELECT account_id, server_num AS last_playserver, state AS account_state, with_reason, user_id
      FROM accounts LEFT JOIN players USING (account_id, server_num) WHERE account_id = :account_id)");
  if (account.isNull()) return Unknown;
  call.give(account);
  if (numberOf(account["account_state"]) != 0) return Barred;
  if (numberOf(account["with_reason"]) != 0) return Withdrawn;
  giveLinks(call);
  giveAddresses(call);
  if (serverState(call, numberOf(account["last_playserver"])) == ServerState::Closed) {
    call.answer["noti_msg"] = messageTo(call, "server_closed");
    return ServerClosed;
  }
  return account["user_id"].isNull() ? NoPlayer : Fine;
}

Outcome connectCheck(Call& call) {
  static const int codes[] = {1, 2, 3, 4, 5, kNotSignedIn};
  return codes[enter(call)];
}

Outcome platformLogin(Call& call) {
  static const int codes[] = {1, 4, 5, 6, 7, 2};
  if (!isSignedIn(call)) return refuse(kNotSignedIn);
  const Json::Value link = call.row(
      "SELECT account_id FROM links WHERE confirm_type = :confirm_type AND confirm_id = :confirm_id");
  call.in["account_id"] = textOf(link["account_id"]);
  // The player may have signed in on a device with another language.
  call.change("UPDATE players SET language_type = :language_type WHERE account_id = :account_id");
  return codes[enter(call)];
}

// Tells which player has this "kakao_id".
Outcome loginConfirm(Call& call) {
  enum { UnknownUser = 2, Closed = 3, NoGameUser = 4 };
  call.answer["friend_limit"] = constant(call, "buddy_limit");
  call.answer["invite_limit"] = constant(call, "invites_a_day");
  call.answer["day_limit"] = constant(call, "invites_a_friend");
  call.answer["fb_day_limit"] = 1;
  const Json::Value user = call.row(R"(
      SELECT user_id, signed_up, with_reason
      FROM links JOIN accounts USING (account_id) JOIN players USING (account_id, server_num)
      WHERE confirm_type = :service AND confirm_id = :kakao_id AND state = 0)",
                                    {{"service", kConfirmGameService}});
  if (user.isNull()) return UnknownUser;
  call.answer["user_id"] = call.in["user_id"] = user["user_id"];
  call.answer["with_reason"] = user["with_reason"];
  giveReadFlags(call);
  if (numberOf(user["with_reason"]) != 0) return Closed;
  if (numberOf(user["signed_up"]) == 0) return NoGameUser;
  return Ok;
}

const std::vector<Field> kPlatformId = {number("confirm_type", 1, 3), text("confirm_id", 256, 1),
                                        number("market_id"), kProof};

Outcome linkAnyway(Call& call) {
  if (!isSignedIn(call)) return refuse(kNotSignedIn);
  call.change("DELETE FROM links WHERE confirm_type = :confirm_type AND account_id = :account_id");
  call.change("INSERT OR REPLACE INTO links VALUES (:confirm_type, :confirm_id, :account_id)");
  return Ok;
}

Outcome linkIfFree(Call& call) {
  constexpr int kBelongsToAnother = 2;
  if (!isSignedIn(call)) return refuse(kNotSignedIn);
  const Json::Value owner = call.row(R"(
      SELECT nickname FROM links JOIN accounts USING (account_id) LEFT JOIN players USING (account_id, server_num)
      WHERE confirm_type = :confirm_type AND confirm_id = :confirm_id AND account_id <> :account_id)");
  if (owner.isNull()) return linkAnyway(call);
  call.give(owner);
  return refuse(kBelongsToAnother);
}

}  // namespace

std::vector<Request> loginRequests() {
  return {
      {"user_cover_confirm.php", Caller::Account, kPlatformId, linkIfFree},
      {"user_overlap_confirm.php", Caller::Account, kPlatformId, linkAnyway},
      {"user_connect_check.php", Caller::Anyone, {text("app_version"), text("account_id")}, connectCheck},
      {"user_login.php",
       Caller::Anyone,
       {number("confirm_type"), text("confirm_id"), number("market_id"), text("app_version"),
        number("language_type", 1, kLanguageCount), kProof},
       platformLogin},
      {"newlogin_confirm.php", Caller::Anyone, {text("kakao_id")}, loginConfirm},
  };
}

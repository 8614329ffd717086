// Making and closing accounts, and the players that an account has on the game servers.
#include "Classes/core/Languages.h"
#include "Families.h"
#include "Photos.h"
#include "Shared.h"
#include "Writing.h"
#include "engine/base/Utf8.h"

namespace {

enum SignUp {
  Failed = 0,
  SignedUp = 1,
  NicknameTaken = 2,
  ForbiddenWord = 3,
  NicknameTooShort = 4,
  NicknameTooLong = 5,
  NicknameNotAllowed = 6,
  NoFurtherAccount = 7,
};

const std::vector<Field> kProfile = {
    text("nickname"),
    number("user_sex", 0, 2),
    number("user_age", 0, 9999),
    text("user_state"),
    text("user_area"),
    number("nation_type"),
    number("language_type", 1, kLanguageCount),
    number("market_id"),
    text("app_version"),
    number("push_type"),
    maybe(text("pushid", 4096)),
    number("confirm_type", 0, 3),
    text("confirm_id", 256, 1),
    text("photo", kLongestPhoto),
    maybe(text("device_id")),
    kProof,
};

SignUp checkNickname(Call& call) {
  constexpr size_t kShortest = 2;
  const std::string name = call.text("nickname");
  if (Utf8::length(name) < kShortest || isBlank(name)) return NicknameTooShort;
  if (Utf8::length(name) > kLongestNickname) return NicknameTooLong;
  if (!isNickname(name)) return NicknameNotAllowed;
  if (soundsOfficial(name)) return ForbiddenWord;
  const bool isTaken = call.has("SELECT 1 FROM players WHERE looks = :looks AND account_id <> :account_id");
  return isTaken ? NicknameTaken : SignedUp;
}

Outcome makePlayer(Call& call) {
  call.in["looks"] = looksOf(call.text("nickname"));
  if (const SignUp name = checkNickname(call); name != SignedUp) return refuse(name);
  for (const char* text : {"user_state", "user_area"})
    call.in[text] = oneParagraph(call.text(text), kLongestText);
  call.change(
      "INSERT OR IGNORE INTO players (account_id, server_num, created) VALUES (:account_id, :server_num, "
      ":now)");
  call.change(R"(
      UPDATE players SET nickname = :nickname, looks = :looks, user_sex = :user_sex, user_age = :user_age,
          user_state = :user_state, user_area = :user_area, nation_type = :nation_type,
          language_type = :language_type, pushid = :pushid, push_type = :push_type
      WHERE account_id = :account_id AND server_num = :server_num)");
  call.in["user_id"] = call.answer["user_id"] = call.row(
      "SELECT user_id FROM players WHERE account_id = :account_id AND server_num = :server_num")["user_id"];
  giveAddresses(call);
  return keepPhoto(call) ? Outcome(SignedUp) : refuse(Failed);
}

// Finds the account that an earlier try of the same sign-up has made, if nobody has played on it yet.
std::string findBegunAccount(Call& call) {
  call.in["looks"] = looksOf(call.text("nickname"));
  return textOf(call.row(R"(
      SELECT account_id FROM accounts
      WHERE (account_id IN (SELECT account_id FROM links WHERE confirm_type = :confirm_type AND confirm_id = :confirm_id)
          OR device = :device_id AND device <> '' AND account_id NOT IN (SELECT account_id FROM links)
            AND account_id IN (SELECT account_id FROM players WHERE looks = :looks))
        AND account_id NOT IN (SELECT account_id FROM players WHERE signed_up) AND state = 0 AND with_reason = 0)")
                    ["account_id"]);
}

Outcome signUp(Call& call) {
  if (call.number("confirm_type") != 0 && !isSignedIn(call)) return refuse(Failed);
  call.in["server_num"] = 0;
  for (const GameServer& server : gameServers(call)) {
    if (call.number("server_num") == 0 && server.state == ServerState::Open)
      call.in["server_num"] = server.number;
  }
  if (call.number("server_num") == 0) return refuse(Failed);
  std::string account = findBegunAccount(call);
  if (account.empty()) account = randomText();
  call.in["account_id"] = call.answer["account_id"] = account;
  call.answer["server_num"] = call.in["server_num"];
  call.change(
      "INSERT OR IGNORE INTO accounts (account_id, server_num, device) VALUES (:account_id, :server_num, "
      ":device_id)");
  if (call.number("confirm_type") != 0) {
    call.change("INSERT OR IGNORE INTO links VALUES (:confirm_type, :confirm_id, :account_id)");
    if (!call.has(R"(
            SELECT 1 FROM links
            WHERE confirm_type = :confirm_type AND confirm_id = :confirm_id AND account_id = :account_id)"))
      return refuse(NoFurtherAccount);
  }
  giveLinks(call);
  return makePlayer(call);
}

// Creates the account's player on a game server to which the account moves.
Outcome signUpOnServer(Call& call) {
  const bool playsThere = call.has(
      "SELECT 1 FROM players WHERE account_id = :account_id AND server_num = :server_num AND signed_up");
  if (playsThere) return refuse(NoFurtherAccount);
  if (serverState(call, call.number("server_num")) == ServerState::Closed) return refuse(Failed);
  return makePlayer(call);
}

Outcome signUpInGame(Call& call) {
  enterGame(call);
  return Ok;
}

// Closes an account.
Outcome withdraw(Call& call) {
  constexpr int kAtOwnersWish = 1;
  const Json::Value account =
      call.row("SELECT with_reason FROM accounts WHERE account_id = :account_id AND state = 0");
  if (numberOf(account["with_reason"]) == kAtOwnersWish) return Ok;
  if (account.isNull() || numberOf(account["with_reason"]) != 0) return refuse();
  call.change("DELETE FROM links WHERE account_id = :account_id");
  call.change("UPDATE accounts SET with_reason = 1 WHERE account_id = :account_id");
  call.change(R"(
      WITH theirs AS (SELECT user_id FROM players WHERE account_id = :account_id)
      DELETE FROM friends WHERE user_id IN theirs OR buddy_id IN theirs)");
  call.change(R"(
      WITH theirs AS (SELECT user_id FROM players WHERE account_id = :account_id)
      DELETE FROM helps WHERE start_time = 0 AND (helper_id IN theirs OR owner_id IN theirs))");
  call.change(R"(  -- unseen gifts go back to their senders
      UPDATE news SET user_id = other_id
      WHERE told = 0 AND kind = 0 AND msg_type = 0
        AND user_id IN (SELECT user_id FROM players WHERE account_id = :account_id)
        AND other_id NOT IN (SELECT user_id FROM players WHERE neighbour > 0))");
  // Texts on boards go with their writer, who could no longer erase them.
  call.change(R"(
      WITH theirs AS (SELECT user_id FROM players WHERE account_id = :account_id)
      DELETE FROM posts WHERE writer_id IN theirs)");
  call.change(R"(
      WITH theirs AS (SELECT user_id FROM players WHERE account_id = :account_id)
      DELETE FROM topics
      WHERE writer_id IN theirs OR answers IN (SELECT no FROM topics WHERE writer_id IN theirs))");
  call.change("DELETE FROM photos WHERE name IN (SELECT photo FROM players WHERE account_id = :account_id)");
  call.change(R"(
      UPDATE players SET nickname = '—', looks = '', photo = '', pushid = '',
          user_sex = 0, user_age = 0, user_state = '', user_area = ''
      WHERE account_id = :account_id)");
  return Ok;
}

}  // namespace

std::vector<Request> accountRequests() {
  std::vector<Field> onServer = kProfile;
  onServer.push_back(number("server_num"));
  return {
      {"user_sign_up.php", Caller::Anyone, kProfile, signUp},
      {"user_new_signup.php", Caller::Account, onServer, signUpOnServer},
      {"signup.php", Caller::User, {}, signUpInGame},
      {"user_sign_out.php", Caller::Anyone, {text("account_id")}, withdraw},
  };
}

// Making and closing accounts, and the players that an account has on the game servers.
#include <algorithm>

#include "Classes/core/Languages.h"
#include "Families.h"
#include "Friends.h"
#include "Photos.h"
#include "Shared.h"
#include "Writing.h"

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

constexpr int kLongestNickname = 10;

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
    kDevice,
    kProof,
};

SignUp checkNickname(Call& call) {
  const std::string name = call.text("nickname"), looks = looksOf(name);
  if (countCharacters(name) < 2 || isBlank(name)) return NicknameTooShort;
  if (countCharacters(name) > kLongestNickname) return NicknameTooLong;
  if (!isNickname(name)) return NicknameNotAllowed;
  if (soundsOfficial(name)) return ForbiddenWord;
  call.in["looks"] = looks;
  // Who has never begun to play keeps the name only for some days: see `enter`.
  call.change(R"(
      UPDATE players SET nickname = '', looks = ''
      WHERE looks = :looks AND account_id <> :account_id AND signed_up = 0 AND created < :now - 3 * 24 * 60 * 60)");
  // Players of all servers meet.
  const bool isTaken = call.has("SELECT 1 FROM players WHERE looks = :looks AND account_id <> :account_id");
  return isTaken ? NicknameTaken : SignedUp;
}

// The player of "account_id" on "server_num".
SignUp makePlayer(Call& call) {
  if (SignUp name = checkNickname(call); name != SignedUp) return name;
  for (const char* text : {"user_state", "user_area"})
    call.in[text] = oneParagraph(call.text(text), kLongestText);
  call.change(
      "INSERT OR IGNORE INTO players (account_id, server_num, created) VALUES (:account_id, :server_num, "
      ":now)");
  call.change(R"(
      UPDATE players SET created = :now, nickname = :nickname, looks = :looks, user_sex = :user_sex, user_age = :user_age,
          user_state = :user_state, user_area = :user_area, nation_type = :nation_type,
          language_type = :language_type, pushid = :pushid, push_type = :push_type
      WHERE account_id = :account_id AND server_num = :server_num)");
  playHere(call);
  const Json::Value player =
      call.row("SELECT user_id FROM players WHERE account_id = :account_id AND server_num = :server_num");
  call.in["user_id"] = call.answer["user_id"] = player["user_id"];
  giveAddresses(call);
  return keepPhoto(call) ? SignedUp : Failed;
}

// A player whose sign-up answer got lost sends it again: then it is the same account, not a second one.
// Nobody has played on it yet, and it is of the same platform id, or of none and was made under this name on
// this device, however long ago; an older game does not tell its device, and must be quick.
std::string halfMadeAccount(Call& call) {
  call.in["looks"] = looksOf(call.text("nickname"));
  const Json::Value account = call.row(R"(
      WITH begun AS (
        SELECT account_id, 1 AS is_linked FROM links WHERE confirm_type = :confirm_type AND confirm_id = :confirm_id
        UNION ALL SELECT account_id, 0 FROM players CROSS JOIN openings USING (account_id)
        WHERE :looks <> '' AND looks = :looks AND nickname = :nickname AND device = :device_id
          AND (device <> '' OR (address = :address AND time > :now - 60 * 60))
          AND NOT EXISTS (SELECT 1 FROM links WHERE links.account_id = players.account_id))
      SELECT account_id FROM begun JOIN accounts USING (account_id)
      WHERE state = 0 AND with_reason = 0 AND NOT EXISTS (
        SELECT 1 FROM players AS played WHERE played.account_id = accounts.account_id AND signed_up = 1)
      ORDER BY is_linked DESC)");
  return textOf(account["account_id"]);
}

Outcome signUp(Call& call) {
  if (call.number("confirm_type") != 0 && !isSignedIn(call)) return refuse(Failed);
  std::string accountId = halfMadeAccount(call);
  if (accountId.empty()) accountId = randomText();
  call.in["account_id"] = call.answer["account_id"] = accountId;
  call.change("INSERT OR IGNORE INTO accounts (account_id) VALUES (:account_id)");
  if (call.number("confirm_type") != 0) {
    if (call.has(R"(
            SELECT 1 FROM links
            WHERE confirm_type = :confirm_type AND confirm_id = :confirm_id AND account_id <> :account_id)"))
      return refuse(NoFurtherAccount);
    call.change("INSERT OR IGNORE INTO links VALUES (:confirm_type, :confirm_id, :account_id)");
  }
  call.in["server_num"] = 0;
  for (const GameServer& server : gameServers(call)) {
    if (call.number("server_num") == 0 && server.state == ServerState::Open)
      call.in["server_num"] = server.number;
  }
  if (call.number("server_num") == 0) return refuse(Failed);
  call.answer["server_num"] = call.in["server_num"];
  noteLogin(call);
  giveLinks(call);
  SignUp result = makePlayer(call);
  return result == SignedUp ? Outcome(SignedUp) : refuse(result);
}

// An account that moved to a server where it had no player yet. The move has asked whether the server takes
// new players; since then days may have passed, and another device may have signed up there.
Outcome signUpOnServer(Call& call) {
  const bool playsThere = call.has(R"(
      SELECT 1 FROM players WHERE account_id = :account_id AND server_num = :server_num AND signed_up = 1)");
  if (playsThere) return refuse(NoFurtherAccount);
  if (serverState(call, call.number("server_num")) == ServerState::Closed) return refuse(Failed);
  noteLogin(call);
  SignUp result = makePlayer(call);
  return result == SignedUp ? Outcome(SignedUp) : refuse(result);
}

Outcome signUpInGame(Call& call) {
  if (!isOpenHere(call)) return refuse(Failed);
  enterGame(call);
  return 1;
}

// The platform ids and the nickname come free, so that their owner can start anew. What the player told goes,
// and so do the friendships and offers of help. An owner whose answer got lost may ask again.
Outcome withdraw(Call& call) {
  const int refused = 0, atOwnersWish = 1;
  const Json::Value account = call.row(
      "SELECT with_reason FROM accounts WHERE account_id = :account_id AND state = 0 AND" IN_USE_HERE);
  if (numberOf(account["with_reason"]) == atOwnersWish) return 1;
  if (account.isNull() || numberOf(account["with_reason"]) != 0) return refuse(refused);
  call.change("DELETE FROM links WHERE account_id = :account_id");
  call.change("UPDATE accounts SET with_reason = 1 WHERE account_id = :account_id");
  call.change(R"(
      WITH theirs AS (SELECT user_id, buddy_id FROM friends JOIN players USING (user_id) WHERE account_id = :account_id)
      DELETE FROM friends WHERE (user_id, buddy_id) IN (SELECT * FROM (  -- finds them by their key
        SELECT user_id, buddy_id FROM theirs UNION ALL SELECT buddy_id, user_id FROM theirs)))");
  call.change(R"(
      WITH theirs AS (SELECT user_id FROM players WHERE account_id = :account_id)
      DELETE FROM helps
      WHERE start_time = 0 AND (helper_id IN theirs OR owner_id IN theirs))");
  call.change(R"(  -- friends get back the gifts that nobody has seen
      UPDATE news SET user_id = other_id
      WHERE told = 0 AND kind = 0 AND msg_type = 0
        AND user_id IN (SELECT user_id FROM players WHERE account_id = :account_id)
        AND other_id NOT IN (SELECT user_id FROM players WHERE neighbour > 0))");
  call.change("DELETE FROM photos WHERE name IN (SELECT photo FROM players WHERE account_id = :account_id)");
  call.change(R"(
      UPDATE players SET nickname = '(' || user_id || ')', looks = '', photo = '', pushid = '',
          user_sex = 0, user_age = 0, user_state = '', user_area = ''
      WHERE account_id = :account_id)");
  return 1;
}

std::vector<Field> with(std::vector<Field> fields, const Field& more) {
  fields.push_back(more);
  return fields;
}

}  // namespace

std::vector<Request> accountRequests() {
  return {
      {"user_sign_up.php", Caller::Anyone, kProfile, signUp},
      {"user_new_signup.php", Caller::Account, with(kProfile, number("server_num")), signUpOnServer},
      {"signup.php", Caller::User, {kDevice}, signUpInGame},
      {"user_sign_out.php", Caller::Anyone, {text("account_id"), maybe(text("user_key")), kDevice}, withdraw},
  };
}

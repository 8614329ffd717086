// Making and closing accounts, and the players that an account has on the game servers.
#include "Families.h"
#include "Photos.h"
#include "Shared.h"

namespace {

enum SignUp {
  Failed = 0,
  SignedUp = 1,
  NicknameTaken = 2,
  NicknameTooLong = 3,
  NicknameTooShort = 4,
  NicknameNotAllowed = 5,
  IdTaken = 6,
  ServerFull = 7,
};

constexpr int kLongestNickname = 10;
constexpr int kWithdrawnByPlayer = 1;

const std::vector<Field> kProfile = {
    text("nickname"),    number("language_type"),      number("user_sex"),          number("user_age"),
    text("user_area"),   text("user_state"),           maybe(text("pushid", 4096)), number("push_type"),
    number("market_id"), text("app_version"),          number("nation_type"),       number("confirm_type"),
    text("confirm_id"),  text("photo", kLongestPhoto),
};

// Letters, digits and blanks inside; no control characters and nothing that a label cannot show.
bool isNickname(const std::string& name) {
  if (name.front() == ' ' || name.back() == ' ') return false;
  for (unsigned char c : name) {
    if (c < ' ' || c == 127) return false;
  }
  return true;
}

SignUp checkNickname(Call& call, int64_t server, const std::string& accountId) {
  std::string name = call.text("nickname");
  int length = countCharacters(name);
  if (length < 2) return NicknameTooShort;
  if (length > kLongestNickname) return NicknameTooLong;
  if (!isNickname(name)) return NicknameNotAllowed;
  bool taken = !call.db
                    .row("SELECT 1 FROM players WHERE server_num = ? AND nickname = ? AND account_id <> ?",
                         server, name, accountId)
                    .isNull();
  return taken ? NicknameTaken : SignedUp;
}

// A player whose sign-up answer got lost sends it again: then it is the same account, not a second one.
std::string halfMadeAccount(Call& call) {
  return textOf(
      call.db.row("SELECT account_id FROM players JOIN accounts USING (account_id)"
                  " WHERE nickname = ? AND signed_up = 0 AND login_from = ? AND login_time > ?",
                  call.text("nickname"), call.from, call.now - kHour)["account_id"]);
}

SignUp makePlayer(Call& call, const std::string& accountId, int64_t server) {
  if (serverState(call, server) != ServerState::Open) return ServerFull;
  if (SignUp name = checkNickname(call, server, accountId); name != SignedUp) return name;
  call.db.change("INSERT OR IGNORE INTO players (account_id, server_num, created) VALUES (?, ?, ?)",
                 accountId, server, call.now);
  call.db.change(
      "UPDATE players SET nickname = ?, user_sex = ?, user_age = ?, user_state = ?, user_area = ?, "
      "nation_type = ?,"
      " language_type = ?, pushid = ?, push_type = ? WHERE account_id = ? AND server_num = ?",
      call.text("nickname"), call.number("user_sex"), call.number("user_age"), call.text("user_state"),
      call.text("user_area"), call.number("nation_type"), call.number("language_type"), call.text("pushid"),
      call.number("push_type"), accountId, server);
  call.db.change("UPDATE accounts SET server_num = ? WHERE account_id = ?", server, accountId);
  const Json::Value player =
      call.db.row("SELECT user_id FROM players WHERE account_id = ? AND server_num = ?", accountId, server);
  if (player.isNull() || !keepPhoto(call, numberOf(player["user_id"]))) return Failed;
  call.give(player);
  giveAddresses(call);
  return SignedUp;
}

Outcome signUp(Call& call) {
  int64_t type = call.number("confirm_type");
  std::string id = call.text("confirm_id"), accountId = halfMadeAccount(call);
  if (type < 0 || type > 3) return refuse(Failed);
  if (accountId.empty()) {
    accountId = randomText();
    call.db.change(
        "INSERT INTO accounts (account_id, server_num, login_time, login_from) VALUES (?, 0, 0, '')",
        accountId);
  }
  if (type != 0) {
    call.db.change("INSERT OR IGNORE INTO links VALUES (?, ?, ?)", type, id, accountId);
    const Json::Value owner =
        call.db.row("SELECT account_id FROM links WHERE confirm_type = ? AND confirm_id = ?", type, id);
    if (textOf(owner["account_id"]) != accountId) return refuse(IdTaken);
  }
  int64_t server = 0;
  for (const GameServer& each : gameServers(call)) {
    if (server == 0 && each.state == ServerState::Open) server = each.number;
  }
  if (SignUp result = makePlayer(call, accountId, server); result != SignedUp) return refuse(result);
  noteLogin(call, accountId);
  giveLinks(call, accountId);
  call.answer["account_id"] = accountId;
  call.answer["server_num"] = Json::Int64(server);
  return SignedUp;
}

// An account that moved to a server where it has no player yet.
Outcome signUpOnServer(Call& call) {
  std::string accountId = call.text("account_id");
  int64_t server = call.number("server_num");
  bool exists = !call.db
                     .row("SELECT 1 FROM players WHERE account_id = ? AND server_num = ? AND signed_up = 1",
                          accountId, server)
                     .isNull();
  SignUp result = exists ? Failed : makePlayer(call, accountId, server);
  return result == SignedUp ? Outcome(SignedUp) : refuse(result);
}

// The game server meets the player for the first time.
Outcome gameSignUp(Call& call) {
  const int gold = 5000, coupons = 20;  // what everybody starts with
  call.db.change("UPDATE players SET signed_up = 1, gold = ?, coupon = ? WHERE user_id = ? AND signed_up = 0",
                 gold, coupons, call.number("user_id"));
  return 1;
}

// The platform ids come free, so that their owner can start anew.
Outcome withdraw(Call& call) {
  std::string accountId = call.text("account_id");
  call.db.change("DELETE FROM links WHERE account_id = ?", accountId);
  call.db.change("UPDATE accounts SET with_reason = ? WHERE account_id = ?", kWithdrawnByPlayer, accountId);
  call.db.change(
      "UPDATE players SET user_key = '', nickname = nickname || ' ' || user_id WHERE account_id = ?",
      accountId);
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
      {"user_new_signup.php", Caller::LoggedInAccount, with(kProfile, number("server_num")), signUpOnServer},
      {"signup.php", Caller::User, {}, gameSignUp},
      {"user_sign_out.php", Caller::LoggedInAccount, {}, withdraw},
  };
}

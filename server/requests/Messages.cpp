// Messages from player to player.
#include "Families.h"
#include "Friends.h"
#include "Photos.h"
#include "Player.h"
#include "TextList.h"

namespace {

enum { Refused = 0, Ok = 1 };
constexpr int kLongestMessage = 120;      // characters
constexpr int kMostAMinute = 200;         // those to all friends, and as many as anybody can type
constexpr int kLongestTalk = 500;         // messages that a page can show
constexpr int kMostFromStrangers = 1000;  // in one player's mail, however many write
constexpr int kMostStrangers = 100;       // there: all friends that nobody has answered, and others
constexpr int kMostOfOne = 10'000;        // that one player has sent, or got, friends or not

// Strangers are whom the receiver has neither written to nor chosen as a friend. Of each the latest letters
// stay longest; and when too many write, those of one address make way for others.
void limitStrangers(Call& call, int64_t from, int64_t to) {
  if (call.has("SELECT 1 FROM friends WHERE user_id = :to AND buddy_id = :from AND is_chosen "
               "UNION ALL SELECT 1 FROM messages WHERE from_id = :to AND to_id = :from",
               {{"from", from}, {"to", to}}))
    return;
  call.change(R"(
      WITH strange AS (
        SELECT idx_message_id AS no, from_id, made_from, created,
          row_number() OVER (PARTITION BY from_id ORDER BY idx_message_id DESC) AS nth
        FROM messages JOIN players ON players.user_id = from_id JOIN accounts USING (account_id)
        WHERE to_id = :to AND from_id NOT IN (
          SELECT buddy_id FROM friends WHERE user_id = :to AND is_chosen
          UNION SELECT to_id FROM messages WHERE from_id = :to)),
      heard AS (
        SELECT from_id FROM strange WHERE nth = 1
        ORDER BY row_number() OVER (PARTITION BY)" MADE_TOGETHER R"(ORDER BY no DESC), no DESC LIMIT :writers)
      DELETE FROM messages WHERE idx_message_id IN (SELECT no FROM strange WHERE from_id NOT IN heard)
        OR idx_message_id IN (
          SELECT no FROM strange WHERE from_id IN heard ORDER BY nth, no DESC LIMIT -1 OFFSET :most))",
              {{"most", kMostFromStrangers}, {"writers", kMostStrangers}, {"to", to}});
}

// Whoever has hundreds of players here could fill the disk with what they write to each other.
bool isFlood(Call& call) {
  constexpr int kMany = 1000;  // of all players' messages; hardly ever does a minute bring as many
  if (!call.has("SELECT 1 FROM (SELECT time FROM messages ORDER BY idx_message_id DESC LIMIT 1 OFFSET :many) "
                "WHERE time > :now - 60",
                {{"many", kMany}}))
    return false;
  // Only those count together who look made up: who has long played at that address may write on. And so may
  // whoever has written no more than his share of what they all may.
  const Json::Value theirs =
      call.row(R"(
      SELECT count(*) AS n, count(DISTINCT from_id) AS writers, ifnull(sum(from_id = :user_id), 0) AS own
      FROM (SELECT from_id, time FROM messages ORDER BY idx_message_id DESC LIMIT :all)
        JOIN players ON user_id = from_id JOIN accounts USING (account_id)
      WHERE time > :now - 60 AND ()" MADE_TOGETHER ") = (SELECT" MADE_TOGETHER
               "FROM players JOIN accounts USING (account_id) WHERE user_id = :user_id)",
               {{"all", 5 * kMany}});
  constexpr int kMost = kMany / 2;
  return numberOf(theirs["n"]) > kMost && (numberOf(theirs["own"]) + 1) * numberOf(theirs["writers"]) > kMost;
}

bool hasWritten(Call& call, int some, int seconds) {
  return call.has(
      "SELECT 1 FROM messages WHERE from_id = :user_id AND time > :now - :seconds LIMIT 1 OFFSET :some - 1",
      {{"some", some}, {"seconds", seconds}});
}

Outcome write(Call& call) {
  enum { Gone = 1, Sent = 2, NotWanted = 3, TooSoon = 4 };
  const int64_t player = call.number("user_id"), other = call.number("buddy_id");
  const std::string text = call.text("text");
  if (other == player || isBlank(text)) return refuse(Refused);
  if (!call.has(R"(
          SELECT 1 FROM players JOIN accounts USING (account_id)
          WHERE user_id = :buddy_id AND signed_up AND with_reason = 0)"))
    return refuse(Gone);
  if (hasBarred(call, other, player, Barred::FromMessages)) return refuse(NotWanted);
  // Whoever writes little floods nothing, with whomever he has begun.
  if (hasWritten(call, kMostAMinute, 60) || (hasWritten(call, 10, 60 * 60) && isFlood(call)))
    return refuse(TooSoon);
  writeMessage(call, player, other, oneParagraph(text, kLongestMessage));
  keepMost(call, {"messages", "to_id", "from_id = :owner"}, player, kMostOfOne);
  call.change("UPDATE friends SET is_chosen = 1 WHERE user_id = :user_id AND buddy_id = :buddy_id");
  return Sent;
}

// With whom something was exchanged that the player has not thrown away, and the last of it.
Outcome partners(Call& call) {
  neighboursChat(call);
  call.in["few"] = 2 * kMostStrangers;  // among whom friends are, too
  const std::string page = pageInTurn(call, "SEES_MAIL", R"(
      SELECT no, id, id AS writer, side, (:now - time) / 86400 AS waits
      FROM (
        SELECT max(idx_message_id) AS no, partner AS id, iif(min(is_read), 2, partner IN (
          SELECT buddy_id FROM friends WHERE user_id = :user_id AND is_chosen)) AS side
        FROM (
          SELECT idx_message_id, from_id AS partner, msg_isread AS is_read
          FROM messages WHERE to_id = :user_id AND NOT to_gone
          UNION ALL SELECT idx_message_id, to_id, 1 FROM messages WHERE from_id = :user_id AND NOT from_gone)
        GROUP BY partner ORDER BY no DESC LIMIT iif(:index = 0, :few, -1))
      JOIN messages ON idx_message_id = no)");
  Json::Value& list = call.answer["msg_list"];
  list = call.rows((R"(
      SELECT idx_message_id, players.user_id AS buddy_id, nickname, iif(from_id = :user_id, 0, neighbour) AS neighbour, )" USER_PHOTO
                    R"(, msg_content, time AS msg_date, 0 AS msg_type,
        NOT EXISTS (SELECT 1 FROM messages AS theirs
          WHERE theirs.from_id = players.user_id AND to_id = :user_id AND +msg_isread = 0) AS msg_isread,
        EXISTS (SELECT 1 FROM blocks
          WHERE user_id = :user_id AND kind = 1 AND other_id = players.user_id) AS flag_reject
      FROM messages JOIN players ON players.user_id = iif(from_id = :user_id, to_id, from_id)
      WHERE idx_message_id IN )" +
                    page + " ORDER BY idx_message_id DESC")
                       .c_str());
  hearNeighbours(call, list, "msg_content");
  return Ok;
}

// The latest messages with one player, the oldest of them first.
Outcome conversation(Call& call) {
  neighboursChat(call);
  call.answer["msg_list"] = call.rows(R"(
      SELECT * FROM (
        SELECT idx_message_id, msg_content, time AS msg_date, from_id = :buddy_id AS from_to, msg_isread, neighbour
        FROM messages JOIN players ON players.user_id = from_id
        WHERE (from_id = :buddy_id AND to_id = :user_id AND NOT to_gone)
          OR (from_id = :user_id AND to_id = :buddy_id AND NOT from_gone)
        ORDER BY idx_message_id DESC LIMIT :count)
      ORDER BY idx_message_id)");
  hearNeighbours(call, call.answer["msg_list"], "msg_content");
  call.change("UPDATE messages SET msg_isread = 1 WHERE to_id = :user_id AND from_id = :buddy_id");
  return Ok;
}

Outcome throwAway(Call& call) {
  call.change("UPDATE messages SET from_gone = 1 WHERE from_id = :user_id AND to_id = :buddy_id");
  call.change(
      "UPDATE messages SET to_gone = 1, msg_isread = 1 WHERE to_id = :user_id AND from_id = :buddy_id");
  call.change(R"(
      DELETE FROM messages WHERE from_gone AND to_gone
        AND (from_id = :user_id AND to_id = :buddy_id OR from_id = :buddy_id AND to_id = :user_id))");
  return Ok;
}

Outcome whoIsIt(Call& call) {
  const Json::Value buddy = call.row(R"(
      SELECT nickname, iif(photo = '', '', :home || 'photo/' || photo) AS buddy_photo FROM players
      WHERE user_id = :buddy_id AND signed_up)");
  if (buddy.isNull()) return refuse(Refused);
  call.give(buddy);
  call.answer["flag_reject"] =
      hasBarred(call, call.number("user_id"), call.number("buddy_id"), Barred::FromMessages) ? 1 : 0;
  return Ok;
}

Outcome allRead(Call& call) {
  call.answer["isread_flag"] =
      call.has("SELECT 1 FROM messages WHERE to_id = :user_id AND msg_isread = 0") ? 0 : 1;
  return Ok;
}

Outcome whatIsNew(Call& call) {
  neighboursChat(call);
  allRead(call);
  call.answer["msg_isread"] = call.answer["isread_flag"];
  call.answer["visit_isread"] =
      call.has("SELECT 1 FROM posts WHERE owner_id = :user_id AND visit_isread = 0") ? 0 : 1;
  return Ok;
}

Outcome barSender(Call& call) { return bar(call, Barred::FromMessages); }
Outcome unbarSender(Call& call) { return unbar(call, Barred::FromMessages); }
Outcome barredSenders(Call& call) {
  return giveBarred(call, Barred::FromMessages, "block_no AS idx_reject, other_id AS buddy_id");
}

}  // namespace

void writeMessage(Call& call, int64_t from, int64_t to, const std::string& text, bool makesRoom) {
  call.change("INSERT INTO messages (from_id, to_id, msg_content, time) VALUES (:from, :to, :text, :now)",
              {{"from", from}, {"to", to}, {"text", text}});
  // What no page shows any more would make every look into the mail slower. Most are short.
  if (!makesRoom || !call.has("SELECT 1 FROM messages WHERE to_id = :to LIMIT 1 OFFSET :few",
                              {{"to", to}, {"few", kMostStrangers}}))
    return;
  call.change(R"(
      DELETE FROM messages WHERE from_id = :from AND to_id = :to AND idx_message_id <= (
        SELECT idx_message_id FROM messages WHERE from_id = :from AND to_id = :to
        ORDER BY idx_message_id DESC LIMIT 1 OFFSET :longest))",
              {{"longest", kLongestTalk}, {"from", from}, {"to", to}});
  limitStrangers(call, from, to);
  keepMost(call, {"messages", "from_id", "to_id = :owner"}, to, kMostOfOne);
}

std::vector<Request> messageRequests() {
  const Field buddy = number("buddy_id"), target = number("target_id"), index = number("index", 0);
  return {
      {"newmsg_write.php", Caller::Player, {buddy, text("text", kLongestText)}, write},
      {"newmsg_userlist.php", Caller::Player, {index, number("count", 1, 50)}, partners, false},
      {"newmsg_list.php", Caller::Player, {buddy, number("count", 1, kLongestTalk)}, conversation},
      {"newmsg_userdelete.php", Caller::Player, {buddy}, throwAway},
      {"newmsg_block.php", Caller::Player, {target}, barSender},
      {"newmsg_unblock.php", Caller::Player, {target}, unbarSender},
      {"newmsg_blocklist.php", Caller::Player, {index, number("count", 1, 50)}, barredSenders},
      {"newmsg_getisread.php", Caller::Player, {}, allRead},
      {"newget_readflag.php", Caller::Player, {}, whatIsNew},
      {"buddy_msg_info.php", Caller::Player, {buddy}, whoIsIt},
  };
}

// Messages from player to player.
#include "Families.h"
#include "Friends.h"
#include "Photos.h"
#include "Player.h"
#include "Shared.h"

namespace {

constexpr int kLongestTalk = 500;  // how many messages of a conversation the game may ask for at once

Outcome write(Call& call) {
  enum { Gone = 1, Sent = 2, NotWanted = 3 };
  const int64_t player = call.number("user_id"), other = call.number("buddy_id");
  const std::string text = call.text("text");
  if (other == player || isBlank(text)) return refuse();
  if (!call.has(R"(
          SELECT 1 FROM players JOIN accounts USING (account_id)
          WHERE user_id = :buddy_id AND signed_up AND with_reason = 0)"))
    return refuse(Gone);
  if (hasBarred(call, other, player, Barred::FromMessages)) return refuse(NotWanted);
  writeMessage(call, player, other, oneParagraph(text, kLongestMessage));
  return Sent;
}

// Lists the players with whom the player has exchanged messages, each with the latest message.
Outcome partners(Call& call) {
  neighboursChat(call);
  Json::Value& list = call.answer["msg_list"];
  list = call.rows(R"(
      WITH talks AS (
        SELECT max(no) AS no, partner FROM (
          SELECT idx_message_id AS no, from_id AS partner FROM messages WHERE to_id = :user_id AND NOT to_gone
          UNION ALL SELECT idx_message_id, to_id FROM messages WHERE from_id = :user_id AND NOT from_gone)
        GROUP BY partner HAVING :index = 0 OR max(no) < :index ORDER BY no DESC LIMIT :count)
      SELECT idx_message_id, partner AS buddy_id, nickname, iif(from_id = :user_id, 0, neighbour) AS neighbour, )" USER_PHOTO
                   R"(, msg_content, time AS msg_date, 0 AS msg_type,
        NOT EXISTS (SELECT 1 FROM messages AS theirs
          WHERE theirs.from_id = partner AND to_id = :user_id AND +msg_isread = 0) AS msg_isread,
        EXISTS (SELECT 1 FROM blocks WHERE user_id = :user_id AND kind = 1 AND other_id = partner) AS flag_reject
      FROM talks JOIN messages ON idx_message_id = no JOIN players ON players.user_id = partner
      ORDER BY no DESC)");
  translateNeighbours(call, list, "msg_content");
  return Ok;
}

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
  translateNeighbours(call, call.answer["msg_list"], "msg_content");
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
  if (buddy.isNull()) return refuse();
  call.give(buddy);
  call.answer["flag_reject"] =
      hasBarred(call, call.number("user_id"), call.number("buddy_id"), Barred::FromMessages) ? 1 : 0;
  return Ok;
}

Outcome allRead(Call& call) {
  giveReadFlags(call);
  call.answer["isread_flag"] = call.answer["msg_isread"];
  return Ok;
}

Outcome whatIsNew(Call& call) {
  neighboursChat(call);
  return allRead(call);
}

Outcome barredSenders(Call& call) {
  return giveBarred(call, Barred::FromMessages, "block_no AS idx_reject, other_id AS buddy_id");
}

}  // namespace

void writeMessage(Call& call, int64_t from, int64_t to, const std::string& text) {
  call.change("INSERT INTO messages (from_id, to_id, msg_content, time) VALUES (:from, :to, :text, :now)",
              {{"from", from}, {"to", to}, {"text", text}});
}

std::vector<Request> messageRequests() {
  const Field buddy = number("buddy_id"), target = number("target_id"), index = number("index", 0);
  return {
      {"newmsg_write.php", Caller::Player, {buddy, text("text", kLongestText)}, write},
      {"newmsg_userlist.php", Caller::Player, {index, number("count", 1, 50)}, partners, false},
      {"newmsg_list.php", Caller::Player, {buddy, number("count", 1, kLongestTalk)}, conversation},
      {"newmsg_userdelete.php", Caller::Player, {buddy}, throwAway},
      {"newmsg_block.php", Caller::Player, {target}, bar<Barred::FromMessages>},
      {"newmsg_unblock.php", Caller::Player, {target}, unbar<Barred::FromMessages>},
      {"newmsg_blocklist.php", Caller::Player, {index, number("count", 1, 50)}, barredSenders},
      {"newmsg_getisread.php", Caller::Player, {}, allRead},
      {"newget_readflag.php", Caller::Player, {}, whatIsNew},
      {"buddy_msg_info.php", Caller::Player, {buddy}, whoIsIt},
  };
}

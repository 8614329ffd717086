// Each player's own board, on which visitors write, and who may write there.
#include "Families.h"
#include "Friends.h"
#include "Photos.h"
#include "Player.h"

namespace {

Outcome list(Call& call) {
  enum { Others = 2 };
  const int64_t owner = call.number("owner_id"), player = call.number("user_id");
  neighboursChat(call);
  call.answer["visitor_list"] = call.rows(R"(
      SELECT idx_visitor, writer_id AS user_id, nickname, neighbour, text, )" USER_PHOTO
                                          R"(, time AS visitor_date, visit_isread,
        EXISTS (SELECT 1 FROM blocks WHERE user_id = :user_id AND kind = 0 AND other_id = writer_id) AS flag_reject
      FROM posts JOIN players ON players.user_id = writer_id
      WHERE owner_id = :owner_id AND (:index = 0 OR idx_visitor < :index) ORDER BY idx_visitor DESC LIMIT :count)");
  translateNeighbours(call, call.answer["visitor_list"], "text");
  if (owner == player) {
    call.change("UPDATE posts SET visit_isread = 1 WHERE owner_id = :user_id AND visit_isread = 0");
    return Ok;
  }
  call.answer["flag_reject"] = hasBarred(call, owner, player, Barred::FromBoard) ? 1 : 0;
  return Others;
}

Outcome write(Call& call) {
  enum { NotHere = 2, TooSoon = 3 };
  const int64_t owner = call.number("owner_id"), player = call.number("user_id");
  const std::string text = call.text("text");
  const Json::Value host = call.row("SELECT neighbour FROM players WHERE user_id = :owner_id AND signed_up");
  if (host.isNull() || isBlank(text)) return refuse();
  if (hasBarred(call, owner, player, Barred::FromBoard)) return refuse(NotHere);
  if (call.has("SELECT 1 FROM posts WHERE writer_id = :user_id AND time > :now - 60")) return refuse(TooSoon);
  call.in["text"] = oneParagraph(text, kLongestPost);
  call.change(R"(
      INSERT INTO posts (owner_id, writer_id, text, time, visit_isread)
      VALUES (:owner_id, :user_id, :text, :now, :owner_id = :user_id))");
  if (numberOf(host["neighbour"]) > 0 && !hasBarred(call, player, owner, Barred::FromBoard) && !call.has(R"(
          SELECT 1 FROM posts WHERE owner_id = :user_id AND writer_id = :owner_id AND time > :now - 86400)"))
    postOnBoard(call, owner, "board_thanks");
  return Ok;
}

Outcome erase(Call& call) {
  call.change(
      "DELETE FROM posts WHERE idx_visitor = :index AND (owner_id = :user_id OR writer_id = :user_id)");
  return call.has("SELECT 1 FROM posts WHERE idx_visitor = :index") ? refuse() : Outcome(Ok);
}

Outcome barredWriters(Call& call) {
  return giveBarred(call, Barred::FromBoard, "block_no AS idx_visitor_reject, other_id AS target_id");
}

}  // namespace

std::vector<Request> boardRequests() {
  const Field index = number("index", 0), count = number("count", 1, 50);
  return {
      {"newvisitor_list.php", Caller::Player, {number("owner_id"), index, count}, list},
      {"newvisitor_write.php", Caller::Player, {number("owner_id"), text("text", kLongestText)}, write},
      {"newvisitor_delete.php", Caller::Player, {index}, erase},
      {"newvisitor_reject.php", Caller::Player, {number("target_id")}, bar<Barred::FromBoard>},
      {"newvisitor_reject_lift.php", Caller::Player, {number("target_id")}, unbar<Barred::FromBoard>},
      {"newvisitor_reject_list.php", Caller::Player, {index, count}, barredWriters},
  };
}

// Who has the most experience, gold, tips, harvests and friends helped: ever, this week, and among friends.
#include "Rankings.h"

#include "Families.h"
#include "Photos.h"
#include "Player.h"

namespace {

enum { Ok = 1 };
constexpr int kCodes[] = {0, 1, 2, 3, 5};

// Neighbours get on steadily, the faster the higher their level, each better at something else: one after the
// other is a rival to who plays a little every day.
#define POINTS                                                                                              \
  "SELECT players.user_id, neighbour, CASE WHEN neighbour > 0 THEN "                                        \
  "(xp + max(0, :moment - created) / 3600 * players.level * players.level * "                               \
  "(2 + neighbour * (:code % 5 + 2) % 7) / 64) * "                                                          \
  "CASE :code WHEN 0 THEN 1024 WHEN 1 THEN 8192 WHEN 2 THEN 768 WHEN 3 THEN 512 ELSE 6 END / 1024 "         \
  "WHEN :code = 0 THEN xp ELSE coalesce((SELECT sum(count) FROM deeds "                                     \
  "WHERE deeds.user_id = players.user_id AND target = 0 AND deed = CASE :code WHEN 1 THEN 'EARN_GOLD' "     \
  "WHEN 2 THEN 'TIPS' WHEN 3 THEN 'HARVEST' ELSE 'CARE' END), 0) END AS points FROM players JOIN accounts " \
  "USING (account_id) WHERE signed_up AND with_reason = 0"

void giveOwnRank(Call& call, const Json::Value& row) {
  call.answer["my_id"] = call.in["user_id"];
  call.answer["my_photo"] = row["user_photo"];
  for (const char* name : {"rank", "nickname", "level", "point"})
    call.answer[std::string("my_") + name] = row[name];
}

Outcome rank(Call& call) {
  enum { OwnRow = 1 };
  beginWeek(call);
  Json::Value& list = call.answer["rank_list"] = Json::Value(Json::arrayValue);
  call.answer["myrank_flag"] = OwnRow;
  int64_t place = 0;
  const int64_t first = call.number("index"), count = call.number("count");
  // Whoever has come during the week began it with nothing.
  for (Json::Value& row : call.rows("WITH all_points AS (" POINTS R"()
      SELECT players.user_id, nickname, level, )" USER_PHOTO R"(,
        all_points.points - iif(:flag = 1, ifnull(week_starts.points, 0), 0) AS point
      FROM all_points JOIN players USING (user_id)
      LEFT JOIN week_starts ON week_starts.user_id = players.user_id AND code = :code AND week = :week
      WHERE point > 0 AND (:flag <> 2 OR players.user_id = :user_id OR players.user_id IN
        (SELECT buddy_id FROM friends WHERE friends.user_id = :user_id))
      ORDER BY point DESC, players.user_id LIMIT 1000)",
                                    {{"moment", call.in["now"]},
                                     {"week", Json::Int64(weekNumber(call))},
                                     {"code", call.in["idx_code"]},
                                     {"flag", call.in["flag"]}})) {
    row["rank"] = Json::Int64(++place);
    if (numberOf(row["user_id"]) == call.number("user_id")) giveOwnRank(call, row);
    if (place > first && place - first <= count) list.append(row);
  }
  if (!call.answer.isMember("my_id"))  // no points yet: stands without a place
    giveOwnRank(call, call.row("SELECT nickname, level, " USER_PHOTO
                               ", 0 AS rank, 0 AS point FROM players WHERE user_id = :user_id"));
  return Ok;
}

}  // namespace

void beginWeek(Call& call) {
  const Json::Value week = Json::Int64(weekNumber(call));
  if (!call.row("SELECT 1 FROM week_starts WHERE week = :week LIMIT 1", {{"week", week}}).isNull()) return;
  call.change("DELETE FROM week_starts");
  for (int code : kCodes) {
    call.change("INSERT OR IGNORE INTO week_starts SELECT :week, :code, user_id, points FROM (" POINTS ")",
                {{"week", week}, {"code", code}, {"moment", Json::Int64(startOfWeek(call))}});
  }
}

std::vector<Request> rankingRequests() {
  return {
      {"newrank_data.php",
       Caller::Player,
       {number("flag", 0, 2), number("idx_code", 0, 5), number("index", 0), number("count", 1, 50)},
       rank},
  };
}

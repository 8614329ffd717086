// Who has the most experience, gold, tips, harvests and friends helped: ever, this week, and among friends.
#include "Rankings.h"

#include <algorithm>

#include "Families.h"
#include "Photos.h"
#include "Player.h"

namespace {

// What counts, by "idx_code".
constexpr const char* kDeeds[] = {"XP", "EARN_GOLD", "TIPS", "HARVEST", "CARE", "CARE"};

// What was done in one week stands beside a deed's other counts, under a target that nothing else has.
int64_t thisWeek(Call& call) { return -weekNumber(call); }

// Neighbours get on steadily, the faster the higher their level, each better at something else: one after the
// other is a rival to who plays a little every day.
std::string neighboursPoints(const std::string& moment) {
  return "(xp + max(0, " + moment +
         R"( - created) / 3600 * level * level * (2 + neighbour * (:code % 5 + 2) % 7) / 64)
      * CASE :code WHEN 0 THEN 1024 WHEN 1 THEN 8192 WHEN 2 THEN 768 WHEN 3 THEN 512 ELSE 6 END / 1024)";
}

// However many play, only the first thousand are looked at: an index has them in their order.
std::string ranking(const std::string& deeds, const std::string& whichNeighbours) {
  return R"(
      WITH friend AS (
        SELECT :user_id AS user_id UNION ALL SELECT buddy_id FROM friends WHERE friends.user_id = :user_id),
      best AS (
        SELECT user_id, count AS point
        FROM )" +
         deeds + R"( JOIN players USING (user_id) JOIN accounts USING (account_id)
        WHERE deed = :deed AND target = :period AND state = 0 AND with_reason = 0 ORDER BY count DESC LIMIT 1000),
      everybody AS (
        SELECT * FROM best UNION ALL
        SELECT user_id, )" +
         neighboursPoints(":now") + " - iif(:period < 0, " + neighboursPoints(":monday") + R"(, 0)
        FROM players WHERE neighbour > 0 )" +
         whichNeighbours + R"(),
      places AS (SELECT *, row_number() OVER (ORDER BY point DESC, user_id) AS rank FROM everybody
        WHERE point > 0)
      SELECT players.user_id, nickname, level, )" USER_PHOTO R"(, point, rank
      FROM places JOIN players USING (user_id)
      WHERE rank BETWEEN :index + 1 AND :index + :count OR players.user_id = :user_id ORDER BY rank)";
}

void giveOwnRank(Call& call, const Json::Value& row) {
  call.answer["my_id"] = call.in["user_id"];
  call.answer["my_photo"] = row["user_photo"];
  for (const char* name : {"rank", "nickname", "level", "point"})
    call.answer[std::string("my_") + name] = row[name];
}

Outcome rank(Call& call) {
  enum { Ever, Week, AmongFriends };
  enum { OwnRow = 1 };
  const int64_t of = call.number("flag"), first = call.number("index"), count = call.number("count");
  call.in["code"] = call.in["idx_code"];
  call.in["deed"] = kDeeds[call.number("idx_code")];
  call.in["period"] = Json::Int64(of == Week ? thisWeek(call) : 0);
  call.in["monday"] = startOfWeek(call);
  call.answer["myrank_flag"] = OwnRow;
  Json::Value& list = call.answer["rank_list"] = Json::Value(Json::arrayValue);
  static const std::string everybody = ranking("deeds", ""),
                           friends =
                               ranking("friend CROSS JOIN deeds USING (user_id)", "AND user_id IN friend");
  for (const Json::Value& row : call.rows((of == AmongFriends ? friends : everybody).c_str())) {
    const int64_t place = numberOf(row["rank"]);
    if (numberOf(row["user_id"]) == call.number("user_id")) giveOwnRank(call, row);
    if (place > first && place <= first + count) list.append(row);
  }
  if (!call.answer.isMember("my_id"))  // too few points for a place
    giveOwnRank(call, call.row("SELECT nickname, level, " USER_PHOTO R"(, 0 AS rank, ifnull((
        SELECT count FROM deeds WHERE deeds.user_id = :user_id AND deed = :deed AND target = :period), 0) AS point
      FROM players WHERE user_id = :user_id)"));
  return Ok;
}

}  // namespace

int64_t rankedTarget(Call& call, const std::string& deed) {
  if (std::ranges::find(kDeeds, deed) == std::end(kDeeds)) return 0;
  const int64_t week = thisWeek(call);
  call.change(
      "DELETE FROM deeds WHERE user_id = :user_id AND deed = :deed AND target < 0 AND target <> :week",
      {{"deed", deed}, {"week", week}});
  return week;
}

std::vector<Request> rankingRequests() {
  return {
      {"newrank_data.php",
       Caller::Player,
       {number("flag", 0, 2), number("idx_code", 0, 5), number("index", 0), number("count", 1, 50)},
       rank},
  };
}

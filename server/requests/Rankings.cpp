// Ranks players by experience, gold, tips, harvests or friends helped.

#include <algorithm>

#include "Families.h"
#include "Photos.h"
#include "Player.h"

namespace {

// The deeds that the rankings count. The request names a ranking by its index here, "idx_code".
constexpr const char* kDeeds[] = {"XP", "EARN_GOLD", "TIPS", "HARVEST", "CARE", "CARE"};

int64_t thisWeek(Call& call) { return -weekNumber(call); }

// The server plays the neighbours, so it makes up their points: they grow steadily with time.
#define NEIGHBOURS_POINTS(moment)                                                         \
  "(xp + max(0, " moment                                                                  \
  " - created) / 3600 * level * level * (2 + neighbour * (:idx_code % 5 + 2) % 7) / 64) " \
  "* CASE :idx_code WHEN 0 THEN 1024 WHEN 1 THEN 8192 WHEN 2 THEN 768 WHEN 3 THEN 512 ELSE 6 END / 1024"

const char kRanking[] = R"(
    WITH everybody AS (
      SELECT user_id, count AS point FROM deeds JOIN players USING (user_id) JOIN accounts USING (account_id)
      WHERE deed = :deed AND target = :period AND state = 0 AND with_reason = 0
      UNION ALL SELECT user_id, )" NEIGHBOURS_POINTS(":now") " - iif(:period < 0, " NEIGHBOURS_POINTS(
    ":monday") R"(, 0)
      FROM players WHERE neighbour > 0),
    places AS (
      SELECT *, row_number() OVER (ORDER BY point DESC, user_id) AS rank FROM everybody
      WHERE point > 0 AND (:flag <> 2 OR user_id = :user_id
        OR user_id IN (SELECT buddy_id FROM friends WHERE friends.user_id = :user_id)))
    SELECT players.user_id, nickname, level, )" USER_PHOTO R"(, point, rank
    FROM places JOIN players USING (user_id)
    WHERE rank BETWEEN :index + 1 AND :index + :count OR players.user_id = :user_id ORDER BY rank)";

void giveOwnRank(Call& call, const Json::Value& row) {
  call.answer["my_id"] = call.in["user_id"];
  call.answer["my_photo"] = row["user_photo"];
  for (const char* name : {"rank", "nickname", "level", "point"})
    call.answer[std::string("my_") + name] = row[name];
}

Outcome rank(Call& call) {
  enum { Ever, Week, AmongFriends };  // the values of "flag"
  constexpr int kOwnRow = 1;
  const int64_t first = call.number("index"), count = call.number("count");
  call.in["deed"] = kDeeds[call.number("idx_code")];
  call.in["period"] = call.number("flag") == Week ? thisWeek(call) : int64_t{0};
  call.answer["myrank_flag"] = kOwnRow;
  Json::Value& list = call.answer["rank_list"] = Json::Value(Json::arrayValue);
  for (const Json::Value& row : call.rows(kRanking, {{"monday", startOfWeek(call)}})) {
    const int64_t place = numberOf(row["rank"]);
    if (numberOf(row["user_id"]) == call.number("user_id")) giveOwnRank(call, row);
    if (place > first && place <= first + count) list.append(row);
  }
  if (!call.answer.isMember("my_id"))  // players without points have no place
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

#include "Restaurant.h"

#include "Classes/core/Rules.h"
#include "Friends.h"
#include "Player.h"
#include "Things.h"

namespace {

const char kPlace[] = "object_no, object_key, x AS pos_x, y AS pos_y, direction AS object_direction";
const char kBuilt[] = ", installed AS object_installed";
#define TEXT                                                                              \
  ", installed AS object_installed, message AS object_text, present_time AS bonus_time, " \
  "(SELECT neighbour FROM players WHERE players.user_id = placed.user_id) AS neighbour"
const char kWithText[] = TEXT;
const char kWithGoods[] = TEXT ", goods_no, goods_count, sales_volume, tip_count";
// Something that takes its time. Fields can be cared for at any time, a cook table takes a crew while it
// cooks.
const char kTimed[] = R"(
    , installed AS object_installed, start_time AS grow_start_time, done_time AS grow_end_time,
    CASE WHEN done_time = 0 THEN 0 WHEN done_time > :now THEN 1 ELSE 2 END AS object_state,
    CASE WHEN help_start > 0 THEN iif(help_end > :now, 3, 4)
      WHEN groupType = 1 AND (crewEnable = 0 OR done_time <= :now) THEN 0
      ELSE iif(helper_id IS NULL, 1, 2) END AS care_state,
    ifnull(helper_id, '') AS care_user_id, ifnull(helper, '') AS care_nickname, ifnull(help_start, 0) AS care_start_time)";

// What stands somewhere, with the friend who helps there. Who cooks with a neighbour sees the dish done by
// then.
const char kTended[] = R"((
    SELECT placed.*, helper_id, helpers.nickname AS helper, helps.start_time AS help_start, helps.end_time AS help_end,
      iif(helps.kind > 0 AND helps.start_time > 0, min(placed.end_time, helps.end_time), placed.end_time) AS done_time
    FROM placed JOIN players AS owners ON owners.user_id = placed.user_id
      LEFT JOIN helps ON helps.object_key = placed.object_key AND)" IS_SEEN_HELPING R"(
      LEFT JOIN players AS helpers ON helpers.user_id = helper_id))";

const struct {
  const char *name, *columns, *from, *which;
} kLists[] = {
    {"store_b_list", "", "placed", "groupType = 1 AND fixedType = 1"},
    {"store_w_list", "", "placed", "groupType = 1 AND fixedType = 2"},
    {"store_wd_list", "", "placed", "groupType = 1 AND fixedType = 3"},
    {"store_o_list", kWithGoods, "placed", "groupType = 1 AND fixedType = 4 AND NOT is_cook_table(type)"},
    {"store_f_list", kTimed, kTended, "is_cook_table(type)"},
    {"farm_b_list", kBuilt, "placed", "groupType = 0 AND fixedType = 1"},
    {"farm_o_list", kWithText, "placed", "groupType = 0 AND fixedType = 4 AND NOT is_field(type)"},
    {"farm_f_list", kTimed, kTended, "is_field(type)"},
};

}  // namespace

void giveThings(Call& call, int64_t owner) {
  for (const auto& [name, columns, from, which] : kLists) {
    const std::string statement = std::string("SELECT ") + kPlace + columns + " FROM " + from +
                                  " WHERE user_id = :owner AND " + which + " ORDER BY object_key";
    call.answer[name] = call.rows(statement.c_str(), {{"owner", owner}});
    hearNeighbours(call, call.answer[name], "object_text");
  }
}

void giveTotals(Call& call) {
  call.give(call.row(R"(
      SELECT gold, coupon, xp, level, material1, material2, material3, material4, batch_count,
        (SELECT count(*) FROM messages WHERE to_id = user_id AND msg_isread = 0) AS msg_count
      FROM players WHERE user_id = :user_id)",
                     {}));
  givePopularity(call, call.answer);
}

void giveBuddies(Call& call) {
  // "care" and "crew": whether the player may offer that. One offer of care in a while, one crew at a time,
  // and only to who has a stove for it. The "+" has few helps looked through: a neighbour has many.
  call.answer["buddy_list"] = call.rows(R"(
      SELECT buddy_id, nickname, 1 AS relation, visited = 0 AS visit,
        NOT EXISTS (SELECT 1 FROM cares WHERE helper_id = friends.user_id AND owner_id = buddy_id
          AND time + (SELECT value FROM constantT WHERE name = 'care_pause') > :now) AS care,
        NOT EXISTS (SELECT 1 FROM helps WHERE kind = 1 AND helper_id = friends.user_id AND +owner_id = buddy_id)
          AND EXISTS (SELECT 1 FROM things WHERE things.user_id = buddy_id
            AND object_no IN (SELECT no FROM fixedObjectT WHERE crewEnable)) AS crew
      FROM friends JOIN players ON players.user_id = buddy_id
      WHERE friends.user_id = :user_id ORDER BY is_chosen DESC, level DESC, buddy_id)",
                                        {});
  call.answer["promotion_list"] = call.rows(
      "SELECT user_id AS promotion_id, nickname FROM players WHERE user_type = 3 AND neighbour > 0 ORDER BY "
      "neighbour",
      {});
}

void giveStock(Call& call) {
  call.answer["inven_list"] = call.rows(
      "SELECT item_type, item_no, count FROM stock WHERE user_id = :user_id ORDER BY item_type, item_no", {});
}

void noteMissedCrews(Call& call) {
  constexpr int64_t mostBehind = 5;  // of the game's clock
  for (const Json::Value& dish : call.rows(R"(
           SELECT * FROM placed
           WHERE user_id = :user_id AND is_cook_table(type) AND crewEnable AND end_time > :now
             AND NOT EXISTS (SELECT 1 FROM helps WHERE helps.object_key = placed.object_key AND at_work))",
                                           {})) {
    const int64_t left = numberOf(dish["end_time"]) - call.number("now");
    if (!rules::hasTimeForCrew(left + mostBehind, numberOf(dish["crewProduceTime"])))
      call.change("UPDATE things SET crew_missed = 1 WHERE object_key = :key", {{"key", dish["object_key"]}});
  }
}

void giveMissingRestaurant(Call& call) {
  const bool isMissing = call.has(R"(
      SELECT 1 FROM missions JOIN missionGoalT ON no = mission_no
      WHERE user_id = :user_id AND state > 1 AND goal = 'OWN_NO' AND target = :no
        AND NOT EXISTS (SELECT 1 FROM things WHERE things.user_id = :user_id AND object_no = :no)
        AND NOT EXISTS (SELECT 1 FROM stock
                        WHERE stock.user_id = :user_id AND item_type = 0 AND item_no = :no AND count > 0))",
                                  {{"no", ObjectNo::Restaurant}});
  if (!isMissing) return;
  const Json::Value record = objectRecord(call, ObjectNo::Restaurant);
  const std::optional<Spot> spot = findRoom(call, record);
  if (spot) place(call, record, *spot, true);
  if (!spot) addStock(call, Objects, ObjectNo::Restaurant, 1);
}

// Whoever asks next sees to the neighbours' payments: many a helper never comes back.
void payCrews(Call& call) {
  for (const Json::Value& work : call.rows(R"(
           SELECT help_no, helper_id, object_no, owner_id, nickname, neighbour, crewRewardGold, crewRewardXp, end_time
           FROM helps JOIN players ON user_id = owner_id JOIN fixedObjectT ON no = object_no
           WHERE helper_id = :user_id AND helps.kind = 1 AND end_time <= :now AND start_time > 0
             OR owner_id IN (SELECT user_id FROM players WHERE neighbour > 0) AND helps.kind = 1 AND end_time <= :now)",
                                           {})) {
    call.change(R"(
        INSERT INTO news (user_id, kind, other_id, nickname, object_no, gold, xp, time)
        VALUES (:helper, 1, :owner, :nickname, :object_no, :gold, :xp, :time))",
                {{"helper", work["helper_id"]},
                 {"owner", work["owner_id"]},
                 {"nickname", work["nickname"]},
                 {"object_no", work["object_no"]},
                 {"gold", work["crewRewardGold"]},
                 {"xp", work["crewRewardXp"]},
                 {"time", work["end_time"]}});
    // A neighbour's dish goes on for others, and the player has had a part in it.
    const bool goesOn = call.change(R"(
        UPDATE helps SET kind = 2 WHERE help_no = :no AND EXISTS (
          SELECT 1 FROM things JOIN players USING (user_id)
          WHERE neighbour > 0 AND object_key = helps.object_key AND things.end_time > :now AND things.start_time <= asked))",
                                    {{"no", work["help_no"]}}) > 0;
    if (!goesOn) call.change("DELETE FROM helps WHERE help_no = :no", {{"no", work["help_no"]}});
  }
}

void giveCrewCount(Call& call) {
  payCrews(call);
  call.answer["current_crew_count"] =
      call.row("SELECT count(*) AS n FROM helps WHERE kind = 1 AND helper_id = :user_id", {})["n"];
  const Json::Value area = call.row(R"(
      SELECT crewLimitCount FROM players JOIN expandT ON type = 1 AND expandT.level = store_level
      WHERE user_id = :user_id)",
                                    {});
  call.answer["max_crew_count"] =
      Json::Int64(numberOf(area["crewLimitCount"]) + staff(call, ObjectKind::Headhunter));
}

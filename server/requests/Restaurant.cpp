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
// Columns for fields and stoves: the state of the crop or dish, and of a friend's help.
const char kTimed[] = R"(
    , installed AS object_installed, start_time AS grow_start_time, done_time AS grow_end_time,
    CASE WHEN done_time = 0 THEN 0 WHEN done_time > :now THEN 1 ELSE 2 END AS object_state,
    CASE WHEN help_start > 0 THEN iif(help_end > :now, 3, 4)
      WHEN groupType = 1 AND (crewEnable = 0 OR done_time <= :now) THEN 0
      ELSE iif(helper_id IS NULL, 1, 2) END AS care_state,
    ifnull(helper_id, '') AS care_user_id, ifnull(helper, '') AS care_nickname, ifnull(help_start, 0) AS care_start_time)";

// A friend's help can finish a dish before its `end_time`.
const char kPlacedWithHelp[] = R"((
    SELECT placed.*, helper_id, helpers.nickname AS helper, helps.start_time AS help_start, helps.end_time AS help_end,
      iif(helps.kind = 1 AND helps.start_time > 0, min(placed.end_time, helps.end_time), placed.end_time) AS done_time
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
    {"store_f_list", kTimed, kPlacedWithHelp, "is_cook_table(type)"},
    {"farm_b_list", kBuilt, "placed", "groupType = 0 AND fixedType = 1"},
    {"farm_o_list", kWithText, "placed", "groupType = 0 AND fixedType = 4 AND NOT is_field(type)"},
    {"farm_f_list", kTimed, kPlacedWithHelp, "is_field(type)"},
};

}  // namespace

void giveThings(Call& call, int64_t owner) {
  for (const auto& [name, columns, from, which] : kLists) {
    const std::string statement = std::string("SELECT ") + kPlace + columns + " FROM " + from +
                                  " WHERE user_id = :owner AND " + which + " ORDER BY object_key";
    call.answer[name] = call.rows(statement.c_str(), {{"owner", owner}});
    translateNeighbours(call, call.answer[name], "object_text");
  }
}

void giveTotals(Call& call) {
  call.give(call.row(R"(
      SELECT gold, coupon, xp, level, material1, material2, material3, material4, batch_count,
        (SELECT count(*) FROM messages WHERE to_id = user_id AND msg_isread = 0) AS msg_count
      FROM players WHERE user_id = :user_id)"));
  givePopularity(call, call.answer);
}

void giveBuddies(Call& call) {
  call.answer["buddy_list"] = call.rows(R"(
      SELECT buddy_id, nickname, )" RELATION R"(, visited = 0 AS visit,
        NOT EXISTS (SELECT 1 FROM cares WHERE helper_id = friends.user_id AND owner_id = buddy_id
          AND time + (SELECT value FROM constantT WHERE name = 'care_pause') > :now) AS care,
        NOT EXISTS (SELECT 1 FROM helps WHERE kind = 1 AND helper_id = friends.user_id AND owner_id = buddy_id)
          AND EXISTS (SELECT 1 FROM placed WHERE placed.user_id = buddy_id AND crewEnable
            AND (neighbour > 0 OR end_time > :now + crewProduceTime)) AS crew
      FROM friends JOIN players ON players.user_id = buddy_id
      WHERE friends.user_id = :user_id ORDER BY level DESC, buddy_id)");
  call.answer["promotion_list"] = call.rows(
      "SELECT user_id AS promotion_id, nickname FROM players WHERE user_type = 3 AND neighbour > 0 ORDER BY "
      "neighbour");
}

void giveStock(Call& call) {
  call.answer["inven_list"] = call.rows(
      "SELECT item_type, item_no, count FROM stock WHERE user_id = :user_id ORDER BY item_type, item_no");
}

void payCrews(Call& call) {
  call.change(R"(
      INSERT INTO news (user_id, kind, other_id, nickname, object_no, gold, xp, time)
      SELECT helper_id, :paid, owner_id, nickname, object_no, crewRewardGold, crewRewardXp, end_time
      FROM helps JOIN players ON user_id = owner_id JOIN fixedObjectT ON no = object_no
      WHERE helps.kind = 1 AND start_time > 0 AND end_time <= :now)",
              {{"paid", CrewPaid}});
  call.change("DELETE FROM helps WHERE kind = 1 AND start_time > 0 AND end_time <= :now");
}

void giveCrewCount(Call& call) {
  payCrews(call);
  call.answer["current_crew_count"] =
      call.count("SELECT count(*) FROM helps WHERE kind = 1 AND helper_id = :user_id");
  const int64_t limit = call.count(R"(
      SELECT crewLimitCount FROM players JOIN expandT ON type = 1 AND expandT.level = store_level
      WHERE user_id = :user_id)");
  call.answer["max_crew_count"] = limit + staff(call, ObjectKind::Headhunter);
}

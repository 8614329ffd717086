#include "Restaurant.h"

#include "Player.h"

namespace {

const char kPlace[] = "object_no, object_key, x AS pos_x, y AS pos_y, direction AS object_direction";
const char kBuilt[] = ", installed AS object_installed";
const char kWithText[] = ", installed AS object_installed, message AS object_text";
const char kWithGoods[] = R"(
    , installed AS object_installed, message AS object_text, goods_no, goods_count, sales_volume, tip_count)";
// Something that takes its time. Fields can be cared for at any time, a cook table takes a crew while it
// cooks.
const char kTimed[] = R"(
    , installed AS object_installed, start_time AS grow_start_time, end_time AS grow_end_time,
    CASE WHEN end_time = 0 THEN 0 WHEN end_time > :now THEN 1 ELSE 2 END AS object_state,
    CASE WHEN help_start > 0 THEN iif(help_end > :now, 3, 4)
      WHEN groupType = 1 AND (crewEnable = 0 OR end_time <= :now) THEN 0
      ELSE iif(helper_id IS NULL, 1, 2) END AS care_state,
    ifnull(helper_id, '') AS care_user_id, ifnull(helper, '') AS care_nickname, ifnull(help_start, 0) AS care_start_time)";

const struct {
  const char *name, *columns, *from, *which;
} kLists[] = {
    {"store_b_list", "", "placed", "groupType = 1 AND fixedType = 1"},
    {"store_w_list", "", "placed", "groupType = 1 AND fixedType = 2"},
    {"store_wd_list", "", "placed", "groupType = 1 AND fixedType = 3"},
    {"store_o_list", kWithGoods, "placed", "groupType = 1 AND fixedType = 4 AND NOT is_cook_table(type)"},
    {"store_f_list", kTimed, "tended", "is_cook_table(type)"},
    {"farm_b_list", kBuilt, "placed", "groupType = 0 AND fixedType = 1"},
    {"farm_o_list", kWithText, "placed", "groupType = 0 AND fixedType = 4 AND NOT is_field(type)"},
    {"farm_f_list", kTimed, "tended", "is_field(type)"},
};

}  // namespace

void giveThings(Call& call, int64_t owner) {
  for (const auto& [name, columns, from, which] : kLists) {
    const std::string statement = std::string("SELECT ") + kPlace + columns + " FROM " + from +
                                  " WHERE user_id = :owner AND " + which + " ORDER BY object_key";
    call.answer[name] = call.rows(statement.c_str(), {{"owner", owner}});
  }
}

void giveBuddies(Call& call) {
  // "care" and "crew": whether the player may offer that. One offer of care in a while, one crew at a time,
  // and only to who has a stove for it.
  call.answer["buddy_list"] = call.rows(R"(
      SELECT buddy_id, nickname, 1 AS relation, visited = 0 AS visit,
        care_time + (SELECT value FROM constantT WHERE name = 'care_pause') <= :now AS care,
        NOT EXISTS (SELECT 1 FROM helps WHERE kind = 1 AND helper_id = friends.user_id AND owner_id = buddy_id)
          AND EXISTS (SELECT 1 FROM placed WHERE placed.user_id = buddy_id AND crewEnable) AS crew
      FROM friends JOIN players ON players.user_id = buddy_id
      WHERE friends.user_id = :user_id ORDER BY level DESC, buddy_id)",
                                        {});
  call.answer["promotion_list"] = call.rows(
      "SELECT user_id AS promotion_id, nickname FROM players WHERE user_type = 3 ORDER BY user_id", {});
}

void giveStock(Call& call) {
  call.answer["inven_list"] = call.rows(
      "SELECT item_type, item_no, count FROM stock WHERE user_id = :user_id ORDER BY item_type, item_no", {});
}

void payCrews(Call& call) {
  for (const Json::Value& work : call.rows(R"(
           SELECT help_no, object_no, owner_id, nickname, crewRewardGold, crewRewardXp, end_time
           FROM helps JOIN players ON user_id = owner_id JOIN fixedObjectT ON no = object_no
           WHERE helps.kind = 1 AND helper_id = :user_id AND start_time > 0 AND end_time <= :now)",
                                           {})) {
    call.change(R"(
        INSERT INTO news (user_id, kind, other_id, nickname, object_no, gold, xp, time)
        VALUES (:user_id, 1, :owner, :nickname, :object_no, :gold, :xp, :time))",
                {{"owner", work["owner_id"]},
                 {"nickname", work["nickname"]},
                 {"object_no", work["object_no"]},
                 {"gold", work["crewRewardGold"]},
                 {"xp", work["crewRewardXp"]},
                 {"time", work["end_time"]}});
    call.change("DELETE FROM helps WHERE help_no = :no", {{"no", work["help_no"]}});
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

#include "Restaurant.h"

#include "Player.h"

namespace {

// What the columns of a list are, by the kind of things in it.
#define PLACE "things.object_no, things.object_key, x AS pos_x, y AS pos_y, direction AS object_direction"
#define BUILT PLACE ", installed AS object_installed"
// Something that takes its time, and the friend who helps with it. Fields can be cared for at any time; a
// cook table takes a crew while it cooks.
#define TIMED                                                                                            \
  BUILT                                                                                                  \
  ", things.start_time AS grow_start_time, things.end_time AS grow_end_time,"                            \
  " CASE WHEN things.end_time = 0 THEN 0 WHEN things.end_time > :now THEN 1 ELSE 2 END AS object_state," \
  " ifnull(helper_id, '') AS care_user_id, ifnull(nickname, '') AS care_nickname,"                       \
  " ifnull(helps.start_time, 0) AS care_start_time,"                                                     \
  " CASE WHEN helps.start_time > 0 THEN iif(helps.end_time > :now, 3, 4)"                                \
  "   WHEN groupType = 0 THEN iif(helper_id IS NULL, 1, 2)"                                              \
  "   WHEN crewEnable = 0 OR things.end_time <= :now THEN 0"                                             \
  "   ELSE iif(helper_id IS NULL, 1, 2) END AS care_state"
#define FROM_THINGS \
  " FROM things JOIN fixedObjectT ON no = things.object_no WHERE things.user_id = :owner AND "
#define FROM_TIMED                                                                                 \
  " FROM things JOIN fixedObjectT ON no = things.object_no LEFT JOIN helps ON helps.object_key = " \
  "things.object_key"                                                                              \
  " LEFT JOIN players ON players.user_id = helper_id WHERE things.user_id = :owner AND "

struct List {
  const char *name, *statement;
};
const List kLists[] = {
    {"store_b_list",
     "SELECT " PLACE FROM_THINGS "groupType = 1 AND fixedType = 1 ORDER BY things.object_key"},
    {"store_w_list",
     "SELECT " PLACE FROM_THINGS "groupType = 1 AND fixedType = 2 ORDER BY things.object_key"},
    {"store_wd_list",
     "SELECT " PLACE FROM_THINGS "groupType = 1 AND fixedType = 3 ORDER BY things.object_key"},
    {"store_o_list",
     "SELECT " BUILT ", goods_no, goods_count, sales_volume, tip_count, message AS object_text" FROM_THINGS
     "groupType = 1 AND fixedType = 4 AND type NOT IN (9, 10, 11) ORDER BY things.object_key"},
    {"store_f_list", "SELECT " TIMED FROM_TIMED "type IN (9, 10, 11) ORDER BY things.object_key"},
    {"farm_b_list", "SELECT " BUILT FROM_THINGS "groupType = 0 AND fixedType = 1 ORDER BY things.object_key"},
    {"farm_o_list", "SELECT " BUILT ", message AS object_text" FROM_THINGS
                    "groupType = 0 AND fixedType = 4 AND type > 4 ORDER BY things.object_key"},
    {"farm_f_list", "SELECT " TIMED FROM_TIMED "type <= 4 ORDER BY things.object_key"},
};

}  // namespace

void giveThings(Call& call, int64_t owner) {
  for (const List& list : kLists) call.answer[list.name] = call.rows(list.statement, {{"owner", owner}});
}

void giveBuddies(Call& call) {
  // "care" and "crew": whether the player may offer that. One offer of care in a while, one crew at a time.
  call.answer["buddy_list"] = call.rows(R"(
      SELECT buddy_id, nickname, 1 AS relation, visited = 0 AS visit,
        care_time + (SELECT value FROM constantT WHERE name = 'care_pause') <= :now AS care,
        NOT EXISTS (SELECT 1 FROM helps WHERE kind = 1 AND helper_id = friends.user_id AND owner_id = buddy_id)
          AS crew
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

void giveCrewCount(Call& call) {
  call.answer["current_crew_count"] =
      call.row("SELECT count(*) AS n FROM helps WHERE kind = 1 AND helper_id = :user_id", {})["n"];
  const Json::Value area = call.row(R"(
      SELECT crewLimitCount FROM players JOIN expandT ON type = 1 AND expandT.level = store_level
      WHERE user_id = :user_id)",
                                    {});
  call.answer["max_crew_count"] = Json::Int64(numberOf(area["crewLimitCount"]) + staff(call, Staff::Crews));
}

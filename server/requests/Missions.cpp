// Missions and awards: what counts for them is what the player has really done.
#include "Families.h"
#include "Player.h"

bool openMission(Call& call, int64_t no) {
  const Json::Value goal = call.row("SELECT goal, target FROM missionGoalT WHERE no = :no", {{"no", no}});
  if (goal.isNull()) return false;
  std::string kind = textOf(goal["goal"]);
  int64_t before = isState(kind) ? 0 : progress(call, kind, numberOf(goal["target"]));
  return call.change("INSERT OR IGNORE INTO missions VALUES (:user_id, :no, 0, :before)",
                     {{"no", no}, {"before", before}}) == 1;
}

namespace {

// The running missions whose reward waits, in the order of their numbers.
std::vector<Json::Value> reachedMissions(Call& call) {
  std::vector<Json::Value> reached;
  for (const Json::Value& mission : call.rows(R"(
           SELECT * FROM missions JOIN missionGoalT ON no = mission_no
           WHERE user_id = :user_id AND state IN (1, 2) ORDER BY no)",
                                              {})) {
    int64_t count = progress(call, textOf(mission["goal"]), numberOf(mission["target"]));
    if (numberOf(mission["state"]) == 2 ||
        count - numberOf(mission["done_before"]) >= numberOf(mission["goalCount"])) {
      reached.push_back(mission);
    }
  }
  return reached;
}

// The awards whose next medal waits.
std::vector<Json::Value> reachedAwards(Call& call) {
  std::vector<Json::Value> reached;
  for (const Json::Value& award : call.rows(R"(
           SELECT awardT.*, goal, target, ifnull(level, 0) AS medals,
             CASE ifnull(level, 0) WHEN 0 THEN targetCount0 WHEN 1 THEN targetCount1
               WHEN 2 THEN targetCount2 WHEN 3 THEN targetCount3 END AS next
           FROM awardT JOIN awardGoalT USING (no) LEFT JOIN awards ON award_no = no AND user_id = :user_id
           WHERE ifnull(level, 0) < 4 ORDER BY no)",
                                            {})) {
    if (progress(call, textOf(award["goal"]), numberOf(award["target"])) >= numberOf(award["next"]))
      reached.push_back(award);
  }
  return reached;
}

}  // namespace

void giveCounts(Call& call, Json::Value& into) {
  into["mission_count"] = Json::Int64(reachedMissions(call).size());
  into["award_count"] = Json::Int64(reachedAwards(call).size());
  into["dailymission_count"] = 0;
  into["eventmission_count"] = 0;
}

void giveMissions(Call& call) {
  Json::Value& missions = call.answer["mission_list"] = call.rows(
      "SELECT mission_no, state FROM missions WHERE user_id = :user_id AND state < 3 ORDER BY mission_no",
      {});
  for (const Json::Value& reached : reachedMissions(call)) {
    for (Json::Value& mission : missions) {
      if (mission["mission_no"] == reached["mission_no"]) mission["state"] = 2;
    }
  }
  Json::Value& awards = call.answer["award_list"] = Json::Value(Json::arrayValue);
  for (const Json::Value& row : call.rows(R"(
           SELECT no AS award_no, min(ifnull(level, 0) + 1, 4) AS level, iif(ifnull(level, 0) < 4, 1, 2) AS state,
             goal, target
           FROM awardGoalT LEFT JOIN awards ON award_no = no AND user_id = :user_id ORDER BY no)",
                                          {})) {
    Json::Value award;
    for (const char* name : {"award_no", "level", "state"}) award[name] = row[name];
    award["count"] = Json::Int64(progress(call, textOf(row["goal"]), numberOf(row["target"])));
    awards.append(award);
  }
  call.answer["dailymission_state"] = 0;
  call.answer["eventmission_state"] = 0;
}

// Missions and awards, which count what the player has done.
#include <algorithm>

#include "Days.h"
#include "Families.h"
#include "Player.h"
#include "Restaurant.h"

namespace {

struct Standing {
  int64_t count, total;
};
Standing standing(Call& call, const Json::Value& mission) {
  const std::string goal = textOf(mission["goal"]);
  const int64_t count = progress(call, goal, numberOf(mission["target"])),
                total = numberOf(mission["goalCount"]), before = numberOf(mission["done_before"]);
  if (goal == "LEVEL") return {count - before, total - before};
  if (isState(goal)) return {count, total};
  return {count - before, total};
}

}  // namespace

// What the player does counts from now on, also before the mission is read.
bool openMission(Call& call, int64_t no) {
  const Json::Value mission = call.row("SELECT * FROM missionGoalT WHERE no = :no", {{"no", no}});
  if (mission.isNull()) return false;
  const std::string goal = textOf(mission["goal"]);
  int64_t before = progress(call, goal, numberOf(mission["target"]));
  if (goal == "LEVEL") before = std::min(before, numberOf(mission["goalCount"]) - 1);
  return call.change("INSERT OR IGNORE INTO missions VALUES (:user_id, :no, 0, :before)",
                     {{"no", no}, {"before", before}}) == 1;
}

namespace {

std::vector<Json::Value> reachedMissions(Call& call) {
  std::vector<Json::Value> reached;
  for (const Json::Value& mission : call.rows(R"(
           SELECT * FROM missions JOIN missionGoalT ON no = mission_no
           WHERE user_id = :user_id AND state IN (1, 2) ORDER BY no)")) {
    const Standing now = standing(call, mission);
    if (numberOf(mission["state"]) == 2 || now.count >= now.total) reached.push_back(mission);
  }
  return reached;
}

std::vector<Json::Value> reachedAwards(Call& call) {
  std::vector<Json::Value> reached;
  for (const Json::Value& award : call.rows(R"(
           SELECT awardT.*, goal, target, ifnull(level, 0) AS medals,
             CASE ifnull(level, 0) WHEN 0 THEN targetCount0 WHEN 1 THEN targetCount1
               WHEN 2 THEN targetCount2 WHEN 3 THEN targetCount3 END AS next
           FROM awardT JOIN awardGoalT USING (no) LEFT JOIN awards ON award_no = no AND user_id = :user_id
           WHERE ifnull(level, 0) < 4 ORDER BY no)")) {
    if (progress(call, textOf(award["goal"]), numberOf(award["target"])) >= numberOf(award["next"]))
      reached.push_back(award);
  }
  return reached;
}

}  // namespace

void giveCounts(Call& call, Json::Value& into) {
  into["mission_count"] = reachedMissions(call).size();
  into["award_count"] = reachedAwards(call).size();
  into["dailymission_count"] = dayRewards(call);
  into["eventmission_count"] = seasonRewards(call);
}

namespace {

void giveAwards(Call& call) {
  Json::Value& awards = call.answer["award_list"] = Json::Value(Json::arrayValue);
  for (const Json::Value& row : call.rows(R"(
           SELECT no AS award_no, min(ifnull(level, 0) + 1, 4) AS level, iif(ifnull(level, 0) < 4, 1, 2) AS state,
             goal, target
           FROM awardGoalT LEFT JOIN awards ON award_no = no AND user_id = :user_id ORDER BY no)")) {
    Json::Value award;
    for (const char* name : {"award_no", "level", "state"}) award[name] = row[name];
    award["count"] = progress(call, textOf(row["goal"]), numberOf(row["target"]));
    awards.append(award);
  }
}

}  // namespace

void giveMissions(Call& call) {
  // New missions come first, and then those that the player can fulfil soon. A cut-off story counts as new.
  Json::Value& missions = call.answer["mission_list"] = call.rows(R"(
      SELECT mission_no, iif(state = 1 AND bStory1 AND mission_no NOT IN (
          SELECT target FROM deeds WHERE user_id = :user_id AND deed = 'TOLD'), 0, state) AS state
      FROM missions JOIN missionGoalT AS mission ON mission.no = mission_no JOIN missionT ON missionT.no = mission_no
        JOIN players USING (user_id)
      WHERE user_id = :user_id AND state < 3
      ORDER BY state, goal IN ('LEVEL', 'POPULARITY'), goal IN ('OWN_NO', 'COOK') AND NOT EXISTS (
          SELECT 1 FROM fixedObjectT AS thing
          WHERE iif(goal = 'COOK', foodNo1, thing.no) = target
            AND (thing.no IN (SELECT object_no FROM things WHERE things.user_id = :user_id)
              OR (enabledLevel <= level AND cost <= iif(costType = 0, gold, coupon)))),
        mission_no)");
  for (const Json::Value& reached : reachedMissions(call)) {
    for (Json::Value& mission : missions) {
      if (mission["mission_no"] == reached["mission_no"]) mission["state"] = 2;
    }
  }
  giveAwards(call);
}

namespace {

enum { NoSuchMission = 2 };
enum MissionState { New = 0, Running = 1, BoughtOff = 2, Over = 3 };

Json::Value findMission(Call& call) {
  return call.row(R"(
      SELECT * FROM missions JOIN missionGoalT ON no = mission_no
      WHERE user_id = :user_id AND mission_no = :mission_no AND state < 3)");
}

bool isReached(Call& call, int64_t no) {
  const std::vector<Json::Value> reached = reachedMissions(call);
  return std::any_of(reached.begin(), reached.end(),
                     [no](const Json::Value& mission) { return numberOf(mission["no"]) == no; });
}

Outcome startMission(Call& call) {
  const int64_t no = call.number("mission_no");
  if (findMission(call).isNull()) return refuse(NoSuchMission);
  call.change("UPDATE missions SET state = 1 WHERE user_id = :user_id AND mission_no = :no AND state = 0",
              {{"no", no}});
  call.answer["mission_no"] = no;
  call.answer["state"] = isReached(call, no) ? 2 : 1;
  return Ok;
}

Outcome tellMission(Call& call) {
  const Json::Value mission = findMission(call);
  call.answer["mission_no"] = call.in["mission_no"];
  if (mission.isNull()) return refuse(NoSuchMission);
  did(call, "TOLD", numberOf(mission["no"]));  // the game asks when the mission's story is over
  const bool reached = isReached(call, numberOf(mission["no"]));
  const auto [count, value] = standing(call, mission);
  call.answer["state"] = reached ? Json::Value(2) : mission["state"];
  call.answer["count"] = Json::Int64(reached ? value : std::clamp<int64_t>(count, 0, value));
  call.answer["value"] = value;
  call.answer["coupon"] = mission["finishCoupon"];
  call.answer["reward_xp"] = mission["rewardXp"];
  call.answer["reward_gold"] = mission["rewardGold"];
  call.answer["reward_coupon"] = mission["rewardCoupon"];
  giveCounts(call, call.answer);
  return Ok;
}

Outcome buyOffMission(Call& call) {
  enum { TooFewCoupons = 2 };
  const Json::Value mission = findMission(call);
  const int64_t price = numberOf(mission["finishCoupon"]);
  if (numberOf(mission["state"]) != Running || price <= 0) return refuse();
  if (!pay(call, CostType::Coupons, price)) return refuse(TooFewCoupons);
  call.change("UPDATE missions SET state = 2 WHERE user_id = :user_id AND mission_no = :mission_no");
  call.answer["mission_no"] = call.in["mission_no"];
  call.answer["state"] = 2;
  call.answer["coupon"] = price;
  giveCounts(call, call.answer);
  return Ok;
}

Outcome collectMission(Call& call) {
  const std::vector<Json::Value> reached = reachedMissions(call);
  if (reached.empty()) return refuse(NoSuchMission);
  const Json::Value& mission = reached.front();
  call.change("UPDATE missions SET state = 3 WHERE user_id = :user_id AND mission_no = :no",
              {{"no", mission["no"]}});
  Json::Value opened(Json::arrayValue);
  for (const char* next : {"next1", "next2"}) {
    if (openMission(call, numberOf(mission[next]))) opened.append(mission[next]);
  }
  const int64_t unlocked = numberOf(mission["unlockObjectNo"]);
  if (unlocked > 0) call.change("INSERT OR IGNORE INTO unlocked VALUES (:user_id, :no)", {{"no", unlocked}});
  call.give(reward(call, {numberOf(mission["rewardXp"]), numberOf(mission["rewardGold"]),
                          numberOf(mission["rewardCoupon"])}));
  for (const Json::Value& no : opened) call.answer["mission_list"].append(no);
  call.answer["mission_no"] = mission["no"];
  call.answer["reward_xp"] = mission["rewardXp"];
  call.answer["reward_gold"] = mission["rewardGold"];
  call.answer["reward_coupon"] = mission["rewardCoupon"];
  call.answer["unlock_object_no"] = std::max<int64_t>(unlocked, 0);
  return Ok;
}

Outcome collectAward(Call& call) {
  const std::vector<Json::Value> reached = reachedAwards(call);
  if (reached.empty()) return refuse(NoSuchMission);
  const Json::Value& award = reached.front();
  const int64_t medals = numberOf(award["medals"]);
  call.change("INSERT OR REPLACE INTO awards VALUES (:user_id, :no, :medals)",
              {{"no", award["no"]}, {"medals", medals + 1}});
  const std::string column = std::to_string(medals);
  const int64_t object = medals == 3 ? numberOf(award["rewardFixedObjectNo"]) : 0;
  const Reward medal{medals < 3 ? numberOf(award["rewardXp" + column]) : 0,
                     medals < 3 ? numberOf(award["rewardGold" + column]) : 0, 0};
  if (object > 0) addStock(call, Objects, object, 1);
  call.give(reward(call, medal));
  call.answer["award_no"] = award["no"];
  call.answer["award_level"] = medals + 1;
  call.answer["target_count"] = award["next"];
  call.answer["reward_xp"] = medal.xp;
  call.answer["reward_gold"] = medal.gold;
  call.answer["reward_coupon"] = 0;
  call.answer["reward_object"] = object;
  return Ok;
}

Outcome tellAwards(Call& call) {
  giveAwards(call);
  return Ok;
}

}  // namespace

std::vector<Request> missionRequests() {
  const std::vector<Field> mission = {number("mission_no")};
  return {
      {"start_mission.php", Caller::Player, mission, startMission},
      {"get_mission_info.php", Caller::Player, mission, tellMission},
      {"instantly_mission.php", Caller::Player, mission, buyOffMission},
      {"get_complete_mission.php", Caller::Player, {}, collectMission},
      {"get_complete_award.php", Caller::Player, {}, collectAward},
      {"get_award_list.php", Caller::Player, {}, tellAwards},
  };
}

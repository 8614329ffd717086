#include "Tasks.h"

#include <algorithm>

#include "Classes/core/Languages.h"
#include "Families.h"
#include "Player.h"
#include "Shared.h"

namespace {

enum { Refused = 0, Ok = 1 };
enum Kind { OfTheDay = 0, OfTheSeason = 1 };
enum State { New = 0, Running = 1, Rewarded = 2 };
constexpr int64_t kDay = 24 * 60 * 60;
constexpr int64_t kWeek = 7 * kDay;
constexpr int64_t kFirstMonday = 4 * kDay;

// Puts a task on the player's list, from where the player stands now.
void take(Call& call, Kind kind, int64_t period, const Json::Value& goal, State state) {
  const std::string name = textOf(goal["goal"]);
  const int64_t before = isState(name) ? 0 : progress(call, name, numberOf(goal["target"]));
  call.change("INSERT OR IGNORE INTO tasks VALUES (:user_id, :kind, :period, :no, :state, :before)",
              {{"kind", kind}, {"period", period}, {"no", goal["no"]}, {"state", state}, {"before", before}});
}

int64_t doneFor(Call& call, const Json::Value& task) {
  const int64_t count =
      progress(call, textOf(task["goal"]), numberOf(task["target"])) - numberOf(task["done_before"]);
  return std::clamp<int64_t>(count, 0, numberOf(task["goalCount"]));
}
bool isReached(Call& call, const Json::Value& task) {
  return doneFor(call, task) >= numberOf(task["goalCount"]);
}

// --- The day

// Which three tasks a day has; null below the level for them.
Json::Value dayMission(Call& call) {
  return call.row(R"(
      SELECT * FROM dailyMissionT WHERE no = :now / 86400 % 7 + 1 AND
        (SELECT level FROM players WHERE user_id = :user_id) >= (SELECT value FROM constantT WHERE name = 'dailymission_level'))",
                  {});
}

Json::Value dayTasks(Call& call) {
  const int64_t today = call.number("now") / kDay;
  const char* const tasks = R"(
      SELECT * FROM tasks JOIN dailyGoalT USING (no) WHERE user_id = :user_id AND kind = 0 AND period = :today ORDER BY no)";
  const Json::Value known = call.rows(tasks, {{"today", today}}), mission = dayMission(call);
  if (!known.empty() || mission.isNull()) return known;
  for (const char* sub : {"sub1", "sub2", "sub3"}) {
    const Json::Value goal = call.row("SELECT * FROM dailyGoalT WHERE no = :no", {{"no", mission[sub]}});
    if (!goal.isNull()) take(call, OfTheDay, today, goal, Running);
  }
  return call.rows(tasks, {{"today", today}});
}

Outcome tellDay(Call& call) {
  enum { RewardReady = 2, RewardTaken = 3 };
  const Json::Value mission = dayMission(call);
  if (mission.isNull()) return refuse(Refused);
  call.answer["reward_gold"] = mission["rewardGold"];
  call.answer["reward_coupon"] = mission["rewardCoupon"];
  call.answer["end_time"] = Json::Int64(kDay - call.number("now") % kDay);
  Json::Value& list = call.answer["submission_list"] = Json::Value(Json::arrayValue);
  for (const Json::Value& task : dayTasks(call)) {
    Json::Value entry;
    entry["no"] = task["no"];
    entry["state"] = numberOf(task["state"]) == Rewarded ? RewardTaken
                     : isReached(call, task)             ? RewardReady
                                                         : 1;
    entry["count"] = Json::Int64(doneFor(call, task));
    entry["total"] = task["goalCount"];
    entry["reward_gold"] = task["rewardGold"];
    entry["reward_coupon"] = task["rewardCoupon"];
    list.append(entry);
  }
  return Ok;
}

Outcome collectOfTheDay(Call& call) {
  const Json::Value mission = dayMission(call), tasks = dayTasks(call);
  const auto task = std::find_if(tasks.begin(), tasks.end(),
                                 [&](const Json::Value& each) { return each["no"] == call.in["no"]; });
  if (mission.isNull() || task == tasks.end() || !isReached(call, *task)) return refuse(Refused);
  // Who has lost the answer asks again, and gets it again: nothing is paid twice.
  const bool isNew = numberOf((*task)["state"]) != Rewarded;
  call.change(
      "UPDATE tasks SET state = 2 WHERE user_id = :user_id AND kind = 0 AND period = :today AND no = :no",
      {{"today", (*task)["period"]}, {"no", (*task)["no"]}});
  const bool isLast = std::none_of(tasks.begin(), tasks.end(), [&](const Json::Value& each) {
    return each["no"] != (*task)["no"] && numberOf(each["state"]) != Rewarded;
  });
  const Reward one{0, numberOf((*task)["rewardGold"]), numberOf((*task)["rewardCoupon"])};
  const Reward all =
      isLast ? Reward{0, numberOf(mission["rewardGold"]), numberOf(mission["rewardCoupon"])} : Reward{};
  if (isNew) credit(call, {0, one.gold + all.gold, one.coupon + all.coupon});
  call.give(call.row("SELECT gold, coupon FROM players WHERE user_id = :user_id"));
  call.answer["no"] = (*task)["no"];
  call.answer["dailymission_end"] = isLast ? 1 : 0;
  call.answer["sub_reward_gold"] = Json::Int64(one.gold);
  call.answer["sub_reward_coupon"] = Json::Int64(one.coupon);
  call.answer["main_reward_gold"] = Json::Int64(all.gold);
  call.answer["main_reward_coupon"] = Json::Int64(all.coupon);
  return Ok;
}

// --- The season

struct Season {
  Json::Value mission;  // null while none runs
  int64_t no = 0, start = 0, end = 0;
};
// A festival begins every Monday; who is new in the valley has other things to do.
Season thisSeason(Call& call) {
  Season season;
  season.no = (call.number("now") - kFirstMonday) / kWeek;
  season.start = season.no * kWeek + kFirstMonday;
  season.mission = call.row("SELECT * FROM eventMissionT ORDER BY no LIMIT 1", {});
  season.end = season.start + numberOf(season.mission["days"]) * kDay;
  if (call.number("now") >= season.end || progress(call, "LEVEL", 0) < constant(call, "dailymission_level"))
    season.mission = Json::Value();
  return season;
}

// The player's part in it; null when there is none yet.
Json::Value seasonTask(Call& call, const Season& season) {
  return call.row(
      "SELECT * FROM tasks JOIN eventMissionT USING (no) WHERE user_id = :user_id AND kind = 1 AND period = "
      ":season",
      {{"season", season.no}});
}

Outcome startSeason(Call& call) {
  const Season season = thisSeason(call);
  if (season.mission.isNull()) {
    call.answer["err_msg"] = messageTo(call, "no_festival");
    return refuse(Refused);
  }
  take(call, OfTheSeason, season.no, season.mission, Running);
  call.answer["state"] = seasonTask(call, season)["state"];
  return Ok;
}

Outcome tellSeason(Call& call) {
  const Season season = thisSeason(call);
  if (season.mission.isNull()) return refuse(Refused);
  const Json::Value task = seasonTask(call, season);
  const std::string language = languageCode(call.number("language_type")),
                    picture = call.text("home") + "pictures/event_" + textOf(season.mission["no"]);
  call.answer["icon_image_url"] = picture + "_icon.png";
  call.answer["table_image_url"] = picture + "_table.png";
  call.answer["mark_type"] = season.mission["mark"];
  call.answer["npc_type"] = season.mission["npc"];
  for (const std::string text : {"title", "desc"})
    call.answer[text + "_text"] = season.mission[text + "_" + language];
  call.answer["marketlink_type"] = season.mission["marketLinkType"];
  call.answer["marketlink_no"] = season.mission["marketLinkNo"];
  call.answer["state"] = task.isNull() ? Json::Value(New) : task["state"];
  call.answer["target_count"] = Json::Int64(task.isNull() ? 0 : doneFor(call, task));
  call.answer["target_total"] = season.mission["goalCount"];
  call.answer["start_time"] = Json::Int64(season.start);
  call.answer["end_time"] = Json::Int64(season.end);
  call.answer["reward_gold"] = season.mission["rewardGold"];
  call.answer["reward_coupon"] = season.mission["rewardCoupon"];
  call.answer["reward_object_no"] = season.mission["rewardObjectNo"];
  call.answer["reward_object_count"] = season.mission["rewardObjectCount"];
  return Ok;
}

Outcome collectOfTheSeason(Call& call) {
  enum { NotYet = 2 };
  if (seasonRewards(call) == 0) return refuse(NotYet);
  const Season season = thisSeason(call);
  call.change("UPDATE tasks SET state = 2 WHERE user_id = :user_id AND kind = 1 AND period = :season",
              {{"season", season.no}});
  const int64_t object = numberOf(season.mission["rewardObjectNo"]),
                count = numberOf(season.mission["rewardObjectCount"]);
  if (object > 0 && count > 0) addStock(call, Objects, object, count);
  credit(call, {0, numberOf(season.mission["rewardGold"]), numberOf(season.mission["rewardCoupon"])});
  call.answer["reward_gold"] = season.mission["rewardGold"];
  call.answer["reward_coupon"] = season.mission["rewardCoupon"];
  call.answer["reward_object_no"] = Json::Int64(object);
  call.answer["reward_object_count"] = Json::Int64(count);
  giveCounts(call, call.answer);
  return Ok;
}

}  // namespace

int64_t dayRewards(Call& call) {
  const Json::Value tasks = dayTasks(call);
  return std::count_if(tasks.begin(), tasks.end(), [&](const Json::Value& task) {
    return numberOf(task["state"]) != Rewarded && isReached(call, task);
  });
}

int64_t seasonRewards(Call& call) {
  const Season season = thisSeason(call);
  const Json::Value task = seasonTask(call, season);
  return !season.mission.isNull() && !task.isNull() && numberOf(task["state"]) == Running &&
         isReached(call, task);
}

void giveTasks(Call& call) {
  const Json::Value tasks = dayTasks(call);
  const bool isOver = std::all_of(tasks.begin(), tasks.end(), [](const Json::Value& task) {
    return numberOf(task["state"]) == Rewarded;
  });
  const bool isBegun = std::any_of(tasks.begin(), tasks.end(),
                                   [&](const Json::Value& task) { return doneFor(call, task) > 0; });
  call.answer["dailymission_state"] = tasks.empty() ? 0 : isOver ? 2 : isBegun ? 1 : 0;
  const Season season = thisSeason(call);
  const Json::Value task = seasonTask(call, season);
  const int64_t state = numberOf(task["state"]);
  call.answer["eventmission_state"] =
      season.mission.isNull() ? Json::Int64(0) : Json::Int64(state + 1);  // 0 hides it
}

std::vector<Request> taskRequests() {
  return {
      {"get_dailymission_info.php", Caller::Player, {}, tellDay},
      {"get_dailymission_subreward.php", Caller::Player, {number("no")}, collectOfTheDay},
      {"start_eventmission.php", Caller::Player, {}, startSeason},
      {"get_eventmission_info.php", Caller::Player, {number("language_type")}, tellSeason},
      {"get_complete_eventmission.php", Caller::Player, {}, collectOfTheSeason},
  };
}

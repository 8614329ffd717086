// The tasks of the day and the festival of the week.
#include <algorithm>
#include <map>

#include "Classes/core/Languages.h"
#include "Classes/core/ObjectKinds.h"
#include "Classes/core/Rules.h"
#include "Days.h"
#include "Families.h"
#include "Friends.h"
#include "Player.h"

namespace {

enum Kind { OfTheDay = 0, OfTheSeason = 1 };
enum State { New = 0, Running = 1, Rewarded = 2 };

// Gives the player a task. Deeds from before do not count for it, so their number is stored.
void take(Call& call, Kind kind, int64_t period, const Json::Value& goal) {
  const std::string name = textOf(goal["goal"]);
  const int64_t before = isState(name) ? 0 : progress(call, name, numberOf(goal["target"]));
  call.change("INSERT OR IGNORE INTO tasks VALUES (:user_id, :kind, :period, :no, :state, :before, :level)",
              {{"kind", kind},
               {"period", period},
               {"no", goal["no"]},
               {"state", New},
               {"before", before},
               {"level", progress(call, "LEVEL", 0)}});
}

void markRead(Call& call, Kind kind, int64_t period) {
  call.change(R"(
      UPDATE tasks SET state = 1
      WHERE user_id = :user_id AND kind = :kind AND period = :period AND state = 0)",
              {{"kind", kind}, {"period", period}});
}

// A task's goal and reward depend on the level that the player had when the task began.
int64_t totalOf(const Json::Value& task) {
  return numberOf(task["goalCount"]) + numberOf(task["goalGrowth"]) * numberOf(task["level"]);
}
int64_t goldOf(Call& call, const Json::Value& task) {
  return incomeOf(call, numberOf(task["rewardMinutes"]), numberOf(task["level"]));
}

int64_t doneFor(Call& call, const Json::Value& task) {
  const int64_t count =
      progress(call, textOf(task["goal"]), numberOf(task["target"])) - numberOf(task["done_before"]);
  return std::clamp<int64_t>(count, 0, totalOf(task));
}
bool isReached(Call& call, const Json::Value& task) { return doneFor(call, task) >= totalOf(task); }

// --- The tasks of the day

bool canBeDone(Call& call, const Json::Value& goal) {
  static const std::string restaurant = R"(
      SELECT 1 FROM things WHERE user_id = :user_id AND installed AND object_no = :restaurant)";
  static const std::string friends = "SELECT 1 FROM friends WHERE user_id = :user_id";
  static const std::map<std::string, std::string> needs = {
      {"HARVEST", R"(
        SELECT 1 FROM placed WHERE user_id = :user_id AND is_field(type) AND :target IN (0, materialNo))"},
      {"COOK", restaurant},
      {"SELL", restaurant},
      {"EARN_GOLD", restaurant},
      {"VISIT", friends},
      {"CARE", friends},
      {"CREW", friends + " AND EXISTS (" + restaurant + ")"},
      {"TOUCH", "SELECT 1 FROM placed WHERE user_id = :user_id AND installed AND touchRewardNo > 0"},
      {"BATCH", "SELECT 1 FROM things WHERE user_id = :user_id AND installed AND object_no = :harvest_house"},
      {"TRADE", R"(
        SELECT 1 FROM collectionT JOIN players ON user_id = :user_id
        WHERE collectionT.no > 0 AND level >= enabledLevel AND NOT EXISTS (
          SELECT 1 FROM itemT WHERE itemT.no IN (requiredItemNo1, requiredItemNo2, requiredItemNo3, requiredItemNo4)
            AND itemT.no NOT IN (SELECT item_no FROM stock WHERE stock.user_id = :user_id AND item_type = 2 AND count > 0)))"},
  };
  const auto need = needs.find(textOf(goal["goal"]));
  return need == needs.end() || call.has(need->second.c_str(), {{"target", goal["target"]},
                                                                {"restaurant", ObjectNo::Restaurant},
                                                                {"harvest_house", ObjectNo::HarvestHouse}});
}

Json::Value dayTasks(Call& call) {
  const int64_t today = dayNumber(call);
  const char* const tasks = R"(
      SELECT * FROM tasks JOIN dailyGoalT USING (no) WHERE user_id = :user_id AND kind = 0 AND period = :today ORDER BY no)";
  const Json::Value known = call.rows(tasks, {{"today", today}});
  if (!known.empty() || progress(call, "LEVEL", 0) < constant(call, "dailymission_level")) return known;
  const Json::Value sets = call.rows(R"(
      SELECT dailyMissionT.* FROM dailyMissionT JOIN players ON user_id = :user_id
      WHERE level >= enabledLevel ORDER BY no)");
  if (sets.empty()) return known;
  const Json::Value& set = sets[static_cast<int>(today % sets.size())];
  // Takes the first three goals that `canBeDone` allows, beginning with those of `set`.
  int left = 3;
  for (const Json::Value& goal :
       call.rows(R"(
           SELECT * FROM dailyGoalT ORDER BY no IN (:sub1, :sub2, :sub3) DESC, (no + :today) % 5, no)",
                 {{"sub1", set["sub1"]}, {"sub2", set["sub2"]}, {"sub3", set["sub3"]}, {"today", today}})) {
    if (left == 0 || !canBeDone(call, goal)) continue;
    take(call, OfTheDay, today, goal);
    --left;
  }
  return call.rows(tasks, {{"today", today}});
}

// The extra reward for doing all three tasks.
Reward rewardOfTheDay(Call& call, const Json::Value& tasks) {
  return {0, incomeOf(call, constant(call, "daily_minutes"), numberOf(tasks[0]["level"])),
          constant(call, "daily_coupon")};
}

Outcome tellDay(Call& call) {
  enum { RewardReady = 2, RewardTaken = 3 };
  const Json::Value tasks = dayTasks(call);
  if (tasks.empty()) return refuse();
  markRead(call, OfTheDay, dayNumber(call));
  const Reward all = rewardOfTheDay(call, tasks);
  call.answer["reward_gold"] = all.gold;
  call.answer["reward_coupon"] = all.coupon;
  call.answer["end_time"] = kDay - rules::wallTime(call.number("now")) % kDay;
  Json::Value& list = call.answer["submission_list"] = Json::Value(Json::arrayValue);
  for (const Json::Value& task : tasks) {
    Json::Value entry;
    entry["no"] = task["no"];
    entry["state"] = numberOf(task["state"]) == Rewarded ? RewardTaken
                     : isReached(call, task)             ? RewardReady
                                                         : 1;
    entry["count"] = doneFor(call, task);
    entry["total"] = totalOf(task);
    entry["reward_gold"] = goldOf(call, task);
    entry["reward_coupon"] = task["rewardCoupon"];
    list.append(entry);
  }
  return Ok;
}

Outcome collectOfTheDay(Call& call) {
  const Json::Value tasks = dayTasks(call);
  const auto task = std::find_if(tasks.begin(), tasks.end(),
                                 [&](const Json::Value& each) { return each["no"] == call.in["no"]; });
  if (task == tasks.end() || numberOf((*task)["state"]) == Rewarded || !isReached(call, *task))
    return refuse();
  call.change(
      "UPDATE tasks SET state = 2 WHERE user_id = :user_id AND kind = 0 AND period = :today AND no = :no",
      {{"today", (*task)["period"]}, {"no", (*task)["no"]}});
  const bool isLast = std::none_of(tasks.begin(), tasks.end(), [&](const Json::Value& each) {
    return each["no"] != (*task)["no"] && numberOf(each["state"]) != Rewarded;
  });
  const Reward one{0, goldOf(call, *task), numberOf((*task)["rewardCoupon"])};
  const Reward all = isLast ? rewardOfTheDay(call, tasks) : Reward{};
  credit(call, {0, one.gold + all.gold, one.coupon + all.coupon});
  call.give(call.row("SELECT gold, coupon FROM players WHERE user_id = :user_id"));
  call.answer["no"] = (*task)["no"];
  call.answer["dailymission_end"] = isLast ? 1 : 0;
  call.answer["sub_reward_gold"] = one.gold;
  call.answer["sub_reward_coupon"] = one.coupon;
  call.answer["main_reward_gold"] = all.gold;
  call.answer["main_reward_coupon"] = all.coupon;
  return Ok;
}

// --- The festival, called "season" in names

struct Season {
  Json::Value mission;  // null without a festival
  int64_t no = 0, start = 0, end = 0;
};
// The player's task in the festival; null when the player has not played since it began.
Json::Value seasonTask(Call& call, const Season& season) {
  return call.row(
      "SELECT * FROM tasks JOIN eventMissionT USING (no) WHERE user_id = :user_id AND kind = 1 AND period = "
      ":season AND no = :no",
      {{"season", season.no}, {"no", numberOf(season.mission["no"])}});
}

// The festivals of this week and the last one that the player has not been paid for.
Json::Value runningSeasons(Call& call) {
  return call.rows(R"(
      SELECT * FROM tasks JOIN eventMissionT USING (no)
      WHERE user_id = :user_id AND kind = 1 AND state < 2 AND period >= :last ORDER BY period)",
                   {{"last", weekNumber(call) - 1}});
}
void endSeason(Call& call, const Json::Value& task) {
  call.change("UPDATE tasks SET state = 2 WHERE user_id = :user_id AND kind = 1 AND period = :season",
              {{"season", task["period"]}});
}

Season thisSeason(Call& call) {
  Season season;
  season.no = weekNumber(call);
  season.start = startOfWeek(call);
  season.mission = call.row(R"(
      SELECT eventMissionT.*, level FROM eventMissionT JOIN players ON user_id = :user_id
      ORDER BY no LIMIT 1 OFFSET :season % (SELECT count(*) FROM eventMissionT))",
                            {{"season", season.no}});
  season.end = season.start + numberOf(season.mission["days"]) * kDay;
  const int64_t now = call.number("now");
  const int64_t halfTime = season.start + (numberOf(season.mission["days"]) + 1) / 2 * kDay;
  const bool isTooLate = now >= halfTime && seasonTask(call, season).isNull();
  if (now >= season.end || isTooLate || progress(call, "LEVEL", 0) < constant(call, "dailymission_level"))
    season.mission = Json::Value();
  return season;
}

void describe(Call& call, const Json::Value& mission, int64_t language) {
  const std::string picture = call.text("home") + "pictures/event_" + textOf(mission["no"]);
  call.answer["icon_image_url"] = picture + "_icon.png";
  call.answer["table_image_url"] = picture + "_table.png";
  for (const std::string text : {"title", "desc"})
    call.answer[text + "_text"] = mission[text + "_" + languageCode(language)];
}

Outcome startSeason(Call& call) {
  const Season season = thisSeason(call);
  if (season.mission.isNull()) {
    call.answer["err_msg"] = saying(call, "no_festival");
    return refuse();
  }
  take(call, OfTheSeason, season.no, season.mission);
  markRead(call, OfTheSeason, season.no);
  call.answer["state"] = seasonTask(call, season)["state"];
  return Ok;
}

Outcome tellSeason(Call& call) {
  const Season season = thisSeason(call);
  if (season.mission.isNull()) return refuse();
  const Json::Value task = seasonTask(call, season);
  const Json::Value& begun = task.isNull() ? season.mission : task;
  describe(call, season.mission, call.number("language_type"));
  call.give(call.row(R"(
      SELECT mark AS mark_type, npc AS npc_type, marketLinkType AS marketlink_type, marketLinkNo AS marketlink_no,
        rewardCoupon AS reward_coupon, rewardObjectNo AS reward_object_no, rewardObjectCount AS reward_object_count
      FROM eventMissionT WHERE no = :no)",
                     {{"no", season.mission["no"]}}));
  call.answer["state"] = task.isNull() ? Json::Value(New) : task["state"];
  call.answer["target_count"] = Json::Int64(task.isNull() ? 0 : doneFor(call, task));
  call.answer["target_total"] = totalOf(begun);
  call.answer["start_time"] = season.start;
  call.answer["end_time"] = season.end;
  call.answer["reward_gold"] = goldOf(call, begun);
  return Ok;
}

// A festival that the player has won, perhaps last week, and whose reward is still to be collected.
Json::Value wonSeason(Call& call) {
  for (const Json::Value& task : runningSeasons(call)) {
    if (isReached(call, task)) return task;
  }
  return {};
}

Outcome collectOfTheSeason(Call& call) {
  enum { NotYet = 2 };
  const Json::Value won = wonSeason(call);
  if (won.isNull()) return refuse(NotYet);
  const int64_t gold = goldOf(call, won);
  endSeason(call, won);
  const int64_t object = numberOf(won["rewardObjectNo"]), count = numberOf(won["rewardObjectCount"]);
  if (object > 0 && count > 0) addStock(call, Objects, object, count);
  credit(call, {0, gold, numberOf(won["rewardCoupon"])});
  describe(call, won, call.count("SELECT language_type FROM players WHERE user_id = :user_id"));
  const Season season = thisSeason(call);
  call.answer["state"] =
      season.mission.isNull() ? Json::Int64(Rewarded) : numberOf(seasonTask(call, season)["state"]);
  call.answer["reward_gold"] = gold;
  call.answer["reward_coupon"] = won["rewardCoupon"];
  call.answer["reward_object_no"] = object;
  call.answer["reward_object_count"] = count;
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

int64_t seasonRewards(Call& call) { return wonSeason(call).isNull() ? 0 : 1; }

void endLostSeasons(Call& call) {
  for (const Json::Value& task : runningSeasons(call)) {
    if (numberOf(task["period"]) < weekNumber(call) && !isReached(call, task)) endSeason(call, task);
  }
}

void giveTasks(Call& call) {
  const Json::Value tasks = dayTasks(call);
  const bool isOver = std::all_of(tasks.begin(), tasks.end(), [](const Json::Value& task) {
    return numberOf(task["state"]) == Rewarded;
  });
  const bool isNew = tasks.empty() || numberOf(tasks[0]["state"]) == New;
  call.answer["dailymission_state"] = isNew ? 0 : isOver ? 2 : 1;
  const Season season = thisSeason(call);
  // What the player does counts from now on, also before the festival is opened.
  if (!season.mission.isNull()) take(call, OfTheSeason, season.no, season.mission);
  const int64_t state = numberOf(seasonTask(call, season)["state"]);
  // In the answer, 0 hides the festival.
  call.answer["eventmission_state"] = season.mission.isNull() ? Json::Int64(0) : state + 1;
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

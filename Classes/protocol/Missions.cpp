// Starts missions and events, shows their progress, and collects the rewards of missions, awards and events.
#include <algorithm>

#include "app/GameCenterAdaptor.h"
#include "core/Contract.h"
#include "core/TextFormat.h"
#include "data/AwardManager.h"
#include "data/DataManager.h"
#include "data/Inven.h"
#include "data/MissionManager.h"
#include "data/NotifyManager.h"
#include "engine/base/Log.h"
#include "engine/base/Value.h"
#include "minigame/MiniGameNote.h"
#include "mission/MissionDescWindow.h"
#include "platform/PlatformCalls.h"
#include "protocol/GameRequest.h"
#include "protocol/GameRequests.h"
#include "protocol/Rewards.h"
#include "scene/Game.h"

namespace {

constexpr int kEventMission = 100, kEventDone = 2;

void takeState(const Json::Value& answer) {
  Mission* mission = MissionManager::Instance().getMissionByNo(Value::integer(answer, "mission_no"));
  if (mission) mission->setState(Value::integer(answer, "state"));
}

MissionProgress progress(const Json::Value& answer) {
  return {.no = Value::integer(answer, "mission_no"),
          .state = Value::integer(answer, "state"),
          .count = Value::integer(answer, "count"),
          .total = Value::integer(answer, "value"),
          .coupon = Value::integer(answer, "coupon"),
          .rewardXp = Value::integer(answer, "reward_xp"),
          .rewardGold = Value::integer(answer, "reward_gold"),
          .rewardCoupon = Value::integer(answer, "reward_coupon")};
}

void warn(const char* text, int value) { messageBox(fillText(text, {value}), "Warning"); }

void refuseStart(const char* title, int result, const Json::Value& answer) {
  messageBox("ERR_MSG : " + Value::text(answer, "err_msg"), fillText(title, {result}));
}

void takeReward(const Json::Value& answer) {
  addGold(Value::number(answer, "reward_gold"));
  addCoupons(Value::number(answer, "reward_coupon"));
  openMissions(answer);
}

void completeMission(int result, const Json::Value& answer) {
  if (result == 0) return warn("get_complete_mission : %d", result);
  if (result != Result::Ok) return;
  const int no = Value::integer(answer, "mission_no");
  MissionManager::Instance().removeMissionByNo(no);
  takeReward(answer);
  NotifyManager& news = NotifyManager::Instance();
  news.add(MissionClearNotify{no, Value::number(answer, "reward_xp"), Value::number(answer, "reward_gold"),
                              Value::number(answer, "reward_coupon")});
  const MissionData* mission = DataManager::Instance().getMissionData(no);
  if (mission && mission->getIsStory3()) news.add(MissionClearStoryNotify{no});
  creditLevel(answer);
  const int unlocked = Value::integer(answer, "unlock_object_no");
  if (unlocked > 0) {
    ScriptMenuManager::Instance().add(unlocked);
    news.add(UnlockObjectNotify{unlocked});
  }
  storeCounts(answer);
}

void completeAward(int result, const Json::Value& answer) {
  if (result == 0) return warn("get_complete_award : %d", result);
  if (result != Result::Ok) return;
  const int object = Value::integer(answer, "reward_object");
  if (object > 0) ObjectInven::Instance().add(object, 1);
  takeReward(answer);
  NotifyManager::Instance().add(
      AwardClearNotify{Value::integer(answer, "award_no"), Value::integer(answer, "award_level"),
                       Value::integer(answer, "target_count"), Value::number(answer, "reward_xp"),
                       Value::number(answer, "reward_gold"), object});
  creditLevel(answer);
  storeCounts(answer);
}

void completeEventMission(int result, const Json::Value& answer) {
  if (result == 0) return warn("get_complete_mission : %d", result);
  if (result != Result::Ok) return;
  EventMissionManager::Instance().removeMissionByNo(kEventMission);
  // The reward can be last week's, while a new event waits.
  EventMissionManager::Instance().notifyForced(Value::integer(answer, "state", kEventDone));
  const EventMissionClearNotify won{std::max<int64_t>(Value::number(answer, "reward_gold"), 0),
                                    std::max<int64_t>(Value::number(answer, "reward_coupon"), 0),
                                    Value::integer(answer, "reward_object_no"),
                                    Value::integer(answer, "reward_object_count"),
                                    Value::text(answer, "title_text"),
                                    Value::text(answer, "icon_image_url")};
  addGold(won.gold);
  addCoupons(won.coupon);
  if (won.objectCount > 0) ObjectInven::Instance().add(won.objectNo, won.objectCount);
  NotifyManager::Instance().add(won);
  storeCounts(answer);
}

// Only shows the prizes. The balances and inventories that the game fetches from the server include them.
void tellPrizes(int result, const Json::Value& answer) {
  if (result != Result::Ok) return;
  for (const Prize& prize : readPrizes(answer)) NotifyManager::Instance().add(prize);
  Game::getInstance()->checkNotify();
}

void collect(const char* endpoint, const GameRequest::Answered& collected) {
  GameRequest::send({.endpoint = endpoint, .patience = kForever, .needsAnswer = true}, collected);
}

}  // namespace

void requests::startMission(int no) {
  const GameRequest request{
      .endpoint = "start_mission.php", .fields = {{"mission_no", no}}, .busy = Busy::WheelOver};
  GameRequest::send(request, [](int result, const Json::Value& answer) {
    constexpr int kStartedAlready = 2;
    if (result == kStartedAlready) return;
    if (result != Result::Ok) return refuseStart("start_mission : %d", result, answer);
    takeState(answer);
    const int started = Value::integer(answer, "mission_no");
    const MissionData* mission = DataManager::Instance().getMissionData(started);
    if (!mission || !mission->getIsStory1()) return getMissionInfo(started);
    Game::getInstance()->startStory(started);
  });
}

void requests::getMissionInfo(int no) {
  const GameRequest request{.endpoint = "get_mission_info.php",
                            .fields = {{"mission_no", no}},
                            .busy = Busy::Wheel,
                            .hasKey = false,
                            .isChange = false};
  GameRequest::send(request, [](int result, const Json::Value& answer) {
    constexpr int kNoMission = 2;
    if (result == kNoMission) {
      getCompleteMission();  // collects a reward that may be ready
      return Game::getInstance()->checkNotify();
    }
    if (result != Result::Ok) return warn("get_mission_info : %d", result);
    takeState(answer);
    Game::getInstance()->startMissionDescWindow(progress(answer));
    storeCounts(answer);
  });
}

void requests::getCompleteMission() { collect("get_complete_mission.php", completeMission); }
void requests::getCompleteAward() { collect("get_complete_award.php", completeAward); }
void requests::getCompleteEventMission() { collect("get_complete_eventmission.php", completeEventMission); }

void requests::collectMissedRewards() {
  while (isAnswerMissing("get_complete_mission.php")) getCompleteMission();
  while (isAnswerMissing("get_complete_award.php")) getCompleteAward();
  while (isAnswerMissing("get_complete_eventmission.php")) getCompleteEventMission();
  for (const char* play : {"play_bingo.php", "play_gacha.php", "roulette_play.php", "treasure_move_spot.php",
                           "treasure_arrival_reward.php", "treasure_trade_reward.php"}) {
    // Fetches the missing answer without playing again.
    while (isAnswerMissing(play)) collect(play, tellPrizes);
  }
}

void requests::startEventMission() {
  const GameRequest request{.endpoint = "start_eventmission.php", .busy = Busy::WheelOver};
  GameRequest::send(request, [](int result, const Json::Value& answer) {
    if (result != Result::Ok) return refuseStart("start_eventmission : %d", result, answer);
    EventMissionManager::Instance().notifyForced(Value::integer(answer, "state"));
    Game::getInstance()->startEventMissionWindow();
  });
}

// Gets the coupons for rating the game, and opens the rating page in the browser.
void requests::evaluateGame() {
  const GameRequest request{.endpoint = "free_event1.php",
                            .fields = {{"market_id", getMarketIdPLT()}},
                            .busy = Busy::PlatformWheel};
  GameRequest::send(request, [](int result, const Json::Value& answer) {
    if (result != Result::Ok) return warn("game_evaluate : %d", result);
    addCoupons(std::max<int64_t>(Value::number(answer, "reward_coupon"), 0));
    openURLPLT(GameCenterAdaptor::GetGameServerURL() +
               "free_event1_page.php?market_id=" + std::to_string(getMarketIdPLT()));
    getNotify();  // brings the thanks for the rating
  });
}

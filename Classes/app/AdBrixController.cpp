#include "app/AdBrixController.h"

#include "core/MyUtil.h"
#include "platform/PlatformCalls.h"

void AdBrixController::agreeTryTime() { traceUserFirstTimePLT("agree_try"); }
void AdBrixController::agreeCompleteTime() { traceUserFirstTimePLT("agree_complete"); }
void AdBrixController::levelTime(int level) { traceUserFirstTimePLT(fmtStr("level_time_%d", level)); }
void AdBrixController::buy(int productNo) { traceUserBuyPLT(fmtStr("buy_charge_%d", productNo)); }
void AdBrixController::giftBuy(int productNo) { traceUserBuyPLT(fmtStr("gift_charge_%d", productNo)); }
void AdBrixController::immediateCommitRetention(int place) {
  traceUserRetentionPLT(place == 1 ? "market_immediate_commit" : place == 0 ? "farm_immediate_commit" : "");
}
void AdBrixController::retention(int kind, int number, int64_t, int64_t currency) {
  constexpr const char* kWords[][2] = {
      {"", ""}, {"", ""}, {"extend", "extend"}, {"item", "item"}, {"build", "fixed"}};
  const auto& words = kWords[kind >= 2 && kind <= 4 ? kind : 0];
  traceUserRetentionPLT(fmtStr("%s_%s_%d_%s", words[0], words[1], number, currency >= 1 ? "egg" : "gold"));
}
void AdBrixController::bingoRetention() { traceUserRetentionPLT("bingo_fishing"); }
void AdBrixController::gachaRetention(int n) { traceUserRetentionPLT(fmtStr("gacha_%d", n)); }
void AdBrixController::missionRetention() { traceUserRetentionPLT("mission_instantly"); }
void AdBrixController::harvestRetention() { traceUserRetentionPLT("batch_harvest"); }

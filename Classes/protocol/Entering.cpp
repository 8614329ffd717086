// Enters a player's farm and restaurant, and updates the game after a return from the background.
#include "app/AdBrixController.h"
#include "app/GameAdaptor.h"
#include "app/GameCenterAdaptor.h"
#include "app/GameCenterManager.h"
#include "core/Contract.h"
#include "core/MyUtil.h"
#include "core/ServerDefine.h"
#include "data/BuddyManager.h"
#include "data/MissionManager.h"
#include "data/NotifyManager.h"
#include "data/Totals.h"
#include "data/User.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Value.h"
#include "engine/services/SettingsStore.h"
#include "gamecenter/core/GCGameCenterInfo.h"
#include "platform/PlatformCalls.h"
#include "popup/TextPopups.h"
#include "protocol/GameRequest.h"
#include "protocol/GameRequests.h"
#include "protocol/NewDay.h"
#include "protocol/PlacedObjects.h"
#include "protocol/PlayerLists.h"
#include "scene/Game.h"
#include "world/AreaFarm.h"
#include "world/AreaStore.h"

namespace {

constexpr const char* kMaterials[] = {"material1", "material2", "material3", "material4"};

void showProgress(int percent) { Game::getInstance()->setLoadingProgress(percent); }

void offerWay(void (Game::*way)()) {
  Game::getInstance()->removeLoadingBar();
  GameCenterAdaptor::NetworkErrorPopup({Game::getInstance(), way});
}

// Called when the game server refuses the login.
void signInAgain() {
  static int64_t last = 0;
  constexpr int64_t kPause = 60;
  const int64_t now = Clock::epochSeconds();
  if (now > std::exchange(last, now) + kPause) return Game::getInstance()->relogin();
  Game::getInstance()->removeLoadingBar();
  GameCenterAdaptor::LoginErrorPopup();
}

int64_t clockDifference(const Json::Value& answer) {
  constexpr int kTolerated = 5;
  const int64_t difference = Value::number(answer, "unix_time") - Clock::epochSeconds();
  return difference >= 1 && difference <= kTolerated ? 0 : difference;
}

void readConstants(const Json::Value& answer) {
  auto number = [&](const char* name, int fallback = 0) { return Value::integer(answer, name, fallback); };
  auto flag = [&](const char* name, int fallback = 0) { return number(name, fallback) > 0; };
  ServerDefine& define = ServerDefine::Instance();
  define.set({.careTimeSec = number("care_time"),
              .batchHarvestFillCost = number("batch_coupon"),
              .batchHarvestFillCount = number("batch_charge"),
              .batchHarvestHelpFillCost = number("batch_help_count"),
              .batchHarvestHelpFillCount = number("batch_help_charge"),
              .sellSaveTimeSec = number("sellsave_time", 30),
              .minSalesSettlementCount = number("min_settlement"),
              .promotion = flag("coupon_flag"),
              .facebookShare = flag("facebook_invite_flag", 1),
              .differenceServerTime = clockDifference(answer)});
  define.setOld(flag("promotion_flag"), flag("quizpromotion_flag"));
  logLine("serverUnixTime %s", Value::text(answer, "unix_time").c_str());
  logLine("diffrenceServerTime %d", static_cast<int>(define.getDiffrenceServerTime()));
}

User::Values readUser(const Json::Value& answer) {
  User::Values values;
  values.userType = Value::integer(answer, "user_type");
  values.coupon = Value::number(answer, "coupon");
  values.level = Value::integer(answer, "level");
  values.maxPopular = Value::integer(answer, "max_popular");
  values.customerTime = Value::integer(answer, "customer_time");
  values.farmLevel = Value::integer(answer, "farm_level");
  values.storeLevel = Value::integer(answer, "store_level");
  return values;
}

void readPlayer(const Json::Value& answer) {
  User::Values values = readUser(answer);
  values.id = Value::text(answer, "user_id");
  values.nickname = Value::text(answer, "nickname");
  if (GameCenterAdaptor::IsGuestUser()) values.userType = UserType::Guest;
  values.gold = Value::number(answer, "gold");
  values.xp = Value::number(answer, "xp");
  for (int i = 0; i < 4; ++i) values.materials[i] = Value::integer(answer, kMaterials[i]);
  values.batchHarvestCount = Value::integer(answer, "batch_count");
  values.messageCount = Value::integer(answer, "msg_count");
  values.crewCount = Value::integer(answer, "current_crew_count");
  values.maxCrewCount = Value::integer(answer, "max_crew_count");
  const NewTotals totals;
  LoginUser::Instance().set(values);
  LoginUser::Instance().setUserKey(Value::text(answer, "user_key"));
  traceUserSetIdPLT(values.id);
}

void readHost(const Json::Value& answer) {
  User::Values values = readUser(answer);
  values.id = Value::text(answer, "buddy_id");
  values.nickname = Value::text(answer, "buddy_nickname");
  values.followerCount = Value::integer(answer, "followers");
  BuddyUser::Instance().set(values);
}

void limitHelp() {
  Game* game = Game::getInstance();
  const BuddyInfo* host = BuddyManager::Instance().get(BuddyUser::Instance().getID());
  if (!host || !host->getCareEnable()) game->getFarm()->limitCareRequest();
  if (!host || !host->getCrewEnable() || !LoginUser::Instance().isCrewEnable()) {
    game->getStore()->limitCrewRequest();
  }
}

void openAreas(const Json::Value& answer) {
  readPlacedObjects(answer, MyUtil::gettimeofdaysec() - Value::number(answer, "bonus_time"), showProgress);
  Game* game = Game::getInstance();
  for (Area* area : {game->getArea(Area::kFarm), game->getArea(Area::kStore)}) {
    area->refreshAStarMapAll();
    area->updateAreaInfo();
    area->setWeather(ServerDefine::Instance().getWeather());
  }
  game->setIsStore(game->getFarm()->calcFixedObjectCountByNo(ObjectNo::Restaurant) > 0);
  const User& shown = game->getGameUser();
  game->showUser(shown.getUserType() == UserType::Guest ? "" : shown.getID(), shown.getNickname());
  showProgress(97);
  if (game->isVisiting()) limitHelp();
  game->arrive();
  game->updatePhoto();
}

void queueInvitations(const Json::Value& answer) {
  NotifyManager& news = NotifyManager::Instance();
  if (Value::integer(answer, "event1") > 0)
    news.add(GameEvaluateNotify{Value::integer(answer, "event1_coupon")});
  const Mission* first = MissionManager::Instance().getMissionByNo(MissionNo::First);
  if (first && first->getState() == 0) news.add(MissionInstantlyOpenNotify{MissionNo::First});
}

void showNotices() {
  static bool shown = false;
  GameCenterManager& center = GameCenterManager::Instance();
  const bool wanted = GameCenterAdaptor::IsNotice() && GameCenterAdaptor::IsShowNoticeToday();
  if (shown || !wanted) return center.returnGame(/*checkNotifications=*/true);
  shown = true;
  center.goGCNoticePage(Game::getInstance(), /*showAll=*/false, nullptr);
}

void enterOwn(int result, const Json::Value& answer) {
  logLine("GAME LOGIN : %d", result);
  if (result == 0) return signInAgain();
  readConstants(answer);
  readPushSettings(answer);
  readPlayer(answer);
  readBuddies(answer);
  showProgress(50);
  readAwards(answer);
  readMissions(answer);
  readUnlockedObjects(answer);
  readInventories(answer);
  DailyMissionManager::Instance().setEnabledLevel(Value::integer(answer, "dailymission_level"));
  openAreas(answer);
  Game::getInstance()->showNoticeButton(GameCenterAdaptor::IsNotice());
  NotifyManager::Instance().addUnread();
  requests::collectMissedRewards();
  requests::getNotify();
  requests::getOfferWallRewards();
  readDay(answer);
  queueInvitations(answer);
  Game* game = Game::getInstance();
  GameCenterManager::Instance().goGCTargetNoticePage(game, {game, showNotices});
  const int level = LoginUser::Instance().getLevel();
  constexpr int kTracedFrom = 7;
  if (level >= kTracedFrom) AdBrixController::levelTime(level);
}

void enterBuddys(int result, const Json::Value& answer) {
  constexpr int kWithdrawn = 3;
  Game* game = Game::getInstance();
  if (result == kWithdrawn) {
    game->removeLoadingBar();
    const std::string nickname = Value::text(answer, "buddy_nickname");
    Popup* notice = WithdrawUserWithReloginPopup::create(game, nullptr, nickname);
    return notice ? Popup::ask(game, notice, [game](int) { game->relogin(); }) : game->returnHome();
  }
  if (result != Result::Ok && result != 2) {
    messageBox(fmtStr("visit_user : %d", result), "Warning");
    return game->returnHome();
  }
  LoginUser::Instance().setCrew(Value::integer(answer, "current_crew_count"),
                                Value::integer(answer, "max_crew_count"));
  readHost(answer);
  readBuddies(answer);
  showProgress(50);
  readInventories(answer);
  openAreas(answer);
  if (BuddyUser::Instance().getUserType() == UserType::Promotion) game->hideGifts();
  game->checkNotify();
}

void patchPlayer(const Json::Value& answer) {
  auto number = [&](const char* name) { return Value::integer(answer, name); };
  User& player = LoginUser::Instance();
  player.setGold(Value::number(answer, "gold"));
  player.setCoupon(Value::number(answer, "coupon"));
  player.setLevel(number("level"));
  player.setXp(Value::number(answer, "xp"));
  player.setBatchHarvestCount(number("batch_count"));
  player.setPopular(number("max_popular"), number("customer_time"));
  for (int i = 0; i < 4; ++i) player.setMaterialNum(i, number(kMaterials[i]));
  player.setMessageCount(number("msg_count"));
  player.setFollowerCount(0);
  player.setCrew(number("current_crew_count"), number("max_crew_count"));
}

std::map<std::string, Json::Value> pushFields(int from) {
  return {{"pushid", SettingsStore::instance().getText("pushid")},
          {"push_type", GameAdaptor::GetPushType()},
          {"from", from}};
}

GameRequest refresh() {
  GameRequest request{.endpoint = "login.php",
                      .fields = pushFields(LoadKind::Refresh),
                      .isChange = false,
                      .patience = kForever};
  if (!Game::getInstance()->isVisiting()) return request;
  request.endpoint = "visit_user.php";
  request.fields = {{"buddy_id", BuddyUser::Instance().getID()}, {"from", LoadKind::Refresh}};
  return request;
}

void readRefreshed(int result, const Json::Value& answer) {
  Game* game = Game::getInstance();
  const bool isVisit = game->isVisiting();
  if (result == 0 || (isVisit && result > 2)) return game->showRefreshButton();
  readBuddies(answer);
  game->updatePhoto();
  // Older servers don't send the player's totals (gold and so on) during a visit.
  if (isVisit && Value::member(answer, "gold").isNull()) return;
  const std::string key = Value::text(answer, "user_key");
  if (!key.empty()) LoginUser::Instance().setUserKey(key);
  if (!areTotalsCurrent()) return requests::catchUp();
  const NewTotals totals;
  patchPlayer(answer);
  patchInventories(answer);
  if (isVisit) return;
  patchKeepTables(answer);
  requests::getNotify();
}

}  // namespace

void requests::login() {
  auto fields = pushFields(LoadKind::Start);
  fields["user_id"] = GameCenterAdaptor::GetLoginId();
  fields["account_id"] = GCGameCenterInfo::Instance().GetClientAccountID();
  GameRequest::send({.endpoint = "login.php",
                     .fields = fields,
                     .isChange = false,
                     .patience = kWhileLoading,
                     .lost = [] { offerWay(&Game::reconnect); }},
                    enterOwn);
}

void requests::visit(const std::string& userId) {
  GameRequest::send({.endpoint = "visit_user.php",
                     .fields = {{"buddy_id", userId}, {"from", LoadKind::Start}},
                     .isChange = false,
                     .patience = kWhileLoading,
                     .lost = [] { offerWay(&Game::returnHome); }},
                    enterBuddys);
}

void requests::resynchronise() {
  if (isChangeUnderWay() || isWheelTurning()) return catchUp();
  GameRequest request = refresh();
  request.busy = Busy::PlatformWheel;
  request.patience = kForAMoment;
  request.ended = [] {
    Game* game = Game::getInstance();
    if (game->getState() == Game::kEntering) game->setState(Game::kRunning);
  };
  request.lost = catchUp;
  GameRequest::send(request, readRefreshed);
  // Not before `send`: without the wheel that `send` shows, `setState` would hide the game's buttons and
  // counters.
  Game::getInstance()->setState(Game::kEntering);
}

void requests::catchUp() {
  afterChanges([] { GameRequest::send(refresh(), readRefreshed); });
}

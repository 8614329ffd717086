// Requests that the game sends by itself: for news, and for the photos of other players.
#include <algorithm>

#include "core/Contract.h"
#include "core/MyUtil.h"
#include "data/AwardManager.h"
#include "data/Inven.h"
#include "data/NotifyManager.h"
#include "data/PhotoDB.h"
#include "data/Totals.h"
#include "data/User.h"
#include "engine/base/Log.h"
#include "gamecenter/core/HttpClientHelper.h"
#include "protocol/AnswerList.h"
#include "protocol/GameHttpClientHelper.h"
#include "protocol/GameRequest.h"
#include "protocol/GameRequests.h"
#include "protocol/NewDay.h"
#include "protocol/Rewards.h"
#include "scene/Game.h"

namespace {

bool bringsObjects(const Json::Value& answer) {
  bool found = false;
  forEachEntry(answer, "gift_list",
               [&](const Json::Value& entry) { found |= Value::integer(entry, "type") == GiftType::Object; });
  return found;
}

void readGifts(const Json::Value& answer, bool addsObjects) {
  forEachEntry(answer, "gift_list", [addsObjects](const Json::Value& entry) {
    GiftNotify gift{.kind = Value::integer(entry, "type"),
                    .title = Value::text(entry, "title"),
                    .message = Value::text(entry, "msg"),
                    .userId = Value::text(entry, "other_id"),
                    .nickname = Value::text(entry, "nickname"),
                    .date = Value::text(entry, "date_time"),
                    .objectNo = Value::integer(entry, "object_no"),
                    .count = Value::integer(entry, "count"),
                    .fromAdmin = Value::integer(entry, "msg_type") > 0};
    if (gift.kind < GiftType::Gold || gift.kind > GiftType::Object) return;
    // Presents of gold and coupons are in the answer's totals already.
    if (gift.kind == GiftType::Object && addsObjects) ObjectInven::Instance().add(gift.objectNo, gift.count);
    NotifyManager::Instance().add(std::move(gift));
  });
}

void readCrewNews(const Json::Value& answer) {
  forEachEntry(answer, "complete_list", [](const Json::Value& entry) {
    NotifyManager::Instance().add(CrewCompleteNotify{
        Value::text(entry, "other_id"), Value::text(entry, "nickname"), Value::integer(entry, "object_no"),
        Value::number(entry, "gold"), Value::number(entry, "xp"), Value::text(entry, "date_time")});
  });
  forEachEntry(answer, "reject_list", [](const Json::Value& entry) {
    NotifyManager::Instance().add(CrewRejectNotify{
        Value::text(entry, "other_id"), Value::text(entry, "nickname"), Value::text(entry, "date_time")});
  });
}

void readMiniGames(const Json::Value& answer) {
  Game* game = Game::getInstance();
  const auto number = [&](const std::string& name) { return Value::integer(answer, name.c_str(), 1); };
  const std::pair<Game::MiniGame, std::string> games[] = {
      {Game::kBingo, "minibingo"}, {Game::kEggMachine, "minigacha"}, {Game::kTreasure, "minitreasure"}};
  for (const auto& [kind, name] : games) {
    game->setMiniGame(kind, number(name + "_flag") > 0, number(name + "_level"), number(name + "_new") > 0);
  }
  game->setMiniGameMenu(number("minigame_flag") > 0, number("minigame_new") > 0);
}

void readTotals(const Json::Value& answer) {
  if (!areTotalsCurrent()) return afterChanges(requests::getNotify);
  const NewTotals totals;
  User& player = LoginUser::Instance();
  player.setLevel(Value::integer(answer, "level"));
  player.setXp(Value::number(answer, "xp"));
  player.setGold(Value::number(answer, "gold"));
  player.setCoupon(Value::number(answer, "coupon"));
  player.setPopular(Value::integer(answer, "max_popular"), Value::integer(answer, "customer_time"));
  player.setBatchHarvestCount(Value::integer(answer, "batch_count", player.getBatchHarvestCount()));
}

void readNews(const Json::Value& answer, bool addsObjects) {
  if (!Value::member(answer, "weather").isNull()) {  // a new day has begun
    readDay(answer);
    requests::getNotify();  // shows the server that the new day's values have arrived
  }
  NotifyManager& news = NotifyManager::Instance();
  const int64_t ratingReward = Value::number(answer, "event1_coupon");
  if (ratingReward > 0) {
    logLine("evaluateCoupon %d", static_cast<int>(ratingReward));
    news.add(GameEvaluateResultNotify{ratingReward});
  }
  readGifts(answer, addsObjects);
  readCrewNews(answer);
  if (Value::integer(answer, "level_up") > 0) {
    news.add(LevelupNotify{Value::integer(answer, "level"), Value::number(answer, "level_up_gold"),
                           Value::number(answer, "level_up_coupon")});
  }
  openMissions(answer);
  readMiniGames(answer);
  storeCounts(answer);
}

int64_t dayOfNews = 0;

// The number of the server's day. It changes ten seconds late, so that the new day has begun there by then.
int64_t today() {
  constexpr int64_t kDay = 24 * 60 * 60, kDelay = 10;
  // Sales begin at midnight where the server stands, perhaps in another time zone than the player's.
  const int64_t midnight = SaleMarketManager::Instance().getStart() % kDay;
  return (MyUtil::gettimeofdaysec() - midnight - kDelay) / kDay;
}

// Stores a downloaded photo. The response's tag is the user's id, a comma and the photo's date.
void keepPhoto(const HttpResponse& response) {
  std::string image, tag;
  if (!GameHttpClientHelper::ParseGetPhotoData(response, image, tag)) return;
  const size_t comma = std::min(tag.find(','), tag.size());
  PhotoInfo info{.date = 0, .dateText = tag.substr(std::min(comma + 1, tag.size())), .loaded = true};
  PhotoDB::Instance().setInfoWithImage(tag.substr(0, comma), info, image);
}

}  // namespace

void requests::getNotify() {
  dayOfNews = today();
  const GameRequest request{
      .endpoint = "get_notify.php", .isChange = false, .patience = kForever, .needsAnswer = true};
  GameRequest::send(request, [](int result, const Json::Value& answer) {
    if (result == 0) return Game::getInstance()->showRefreshButton();
    // Another answer may have brought these presents already. So the game does not add them, but fetches
    // the player's balances and inventories anew.
    const bool fetchesAgain = isOvertaken() && bringsObjects(answer);
    if (fetchesAgain) {
      requests::catchUp();
    } else {
      readTotals(answer);
    }
    readNews(answer, !fetchesAgain);
  });
}

void requests::greetNewDay() {
  if (today() != dayOfNews) getNotify();
}

void requests::getPhotos(const std::vector<std::string>& userIds) {
  constexpr size_t kAtOnce = 10;
  if (userIds.empty()) return;
  const auto next = userIds.begin() + static_cast<ptrdiff_t>(std::min(userIds.size(), kAtOnce));
  Json::Value users(Json::arrayValue);
  for (auto id = userIds.begin(); id != next; ++id) {
    PhotoInfo known;
    PhotoDB::Instance().getInfo(*id, known);
    Json::Value user;
    user["user_id"] = *id;
    user["photo_date"] = known.loaded ? known.date : 0;
    users.append(user);
  }
  const GameRequest request{.endpoint = "get_photo.php", .fields = {{"user_list", users}}, .isChange = false};
  GameRequest::send(
      request, [later = std::vector(next, userIds.end())](int result, const Json::Value& answer) {
        if (result != Result::Ok) return Game::getInstance()->showRefreshButton();
        forEachEntry(answer, "photo_list", [](const Json::Value& entry) {
          if (Value::integer(entry, "photo_isupdate") < 1) return;
          const std::string tag = Value::text(entry, "user_id") + "," + Value::text(entry, "photo_date");
          HttpClientHelper::GetPlayersPhoto(Value::text(entry, "photo_img"), keepPhoto, tag);
        });
        getPhotos(later);
      });
}

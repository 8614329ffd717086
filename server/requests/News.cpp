// News, photos of players, offers of help, and the notice after the login.
#include "Days.h"
#include "Families.h"
#include "Friends.h"
#include "Photos.h"
#include "Player.h"
#include "Restaurant.h"
#include "server/Frame.h"

namespace {

void forgetNews(Call& call) {
  call.change("UPDATE news SET told = 1 WHERE user_id = :user_id");
  call.change(R"(
      DELETE FROM news WHERE user_id = :user_id AND news_no NOT IN (
        SELECT news_no FROM news WHERE user_id = :user_id AND kind = :gift ORDER BY news_no DESC LIMIT :latest))",
              {{"gift", Gift}, {"latest", kLatestGifts}});
}

void fetchGiftsFromOtherServers(Call& call) {
  call.change(R"(
      UPDATE news SET user_id = :here
      WHERE told = 0 AND kind = :gift AND msg_type = 0 AND user_id IN (
        SELECT others.user_id FROM players JOIN players AS others USING (account_id)
        WHERE players.user_id = :here AND others.user_id <> :here))",
              {{"here", playsAs(call)}, {"gift", Gift}});
}

// Thanks the player for rating the game. The coupons are in the totals already.
void giveThanks(Call& call) {
  const bool hasRated = call.change(R"(
      UPDATE players SET rating_time = :thanked WHERE user_id = :user_id AND rating_time = :rated)",
                                    {{"thanked", kThanked}, {"rated", kRated}}) == 1;
  call.answer["event1_coupon"] = hasRated ? constant(call, "evaluate_coupon") : 0;
}

// A mini-game is marked as new until the player has played it.
void giveMiniGames(Call& call) {
  const std::pair<std::string, const char*> games[] = {
      {"minibingo", "FISH"}, {"minigacha", "EGG"}, {"minitreasure", "ISLAND"}};
  call.answer["minigame_flag"] = 1;
  call.answer["minigame_new"] = 0;
  for (const auto& [game, deed] : games) {
    const int64_t fromLevel = constant(call, (game + "_level").c_str());
    const bool isNew = progress(call, deed, 0) == 0;
    call.answer[game + "_flag"] = 1;
    call.answer[game + "_level"] = fromLevel;
    call.answer[game + "_new"] = isNew ? 1 : 0;
    if (isNew && progress(call, "LEVEL", 0) >= fromLevel) call.answer["minigame_new"] = 1;
  }
}

Outcome tellNews(Call& call) {
  neighboursLive(call);
  payCrews(call);
  fetchGiftsFromOtherServers(call);
  const char* const lists[] = {"gift_list", "complete_list", "reject_list"};
  for (const char* list : lists) call.answer[list] = Json::Value(Json::arrayValue);
  Reward wages;
  for (Json::Value& news : call.rows(R"(
           SELECT *, strftime('%Y-%m-%d %H:%M', time, 'unixepoch', 'localtime') AS date_time FROM news
           WHERE user_id = :user_id AND told = 0 ORDER BY news_no)")) {
    const int64_t kind = numberOf(news["kind"]);
    if (kind == Gift) {
      givePresent(call, numberOf(news["type"]), numberOf(news["object_no"]), numberOf(news["count"]));
      if (isSelf(call, news["other_id"])) news["title"] = saying(call, "gift_back");
    }
    Json::Value& list = call.answer[lists[kind]];
    if (kind == CrewPaid) {  // one window shows the sum of all wages
      news["gold"] = wages.gold += numberOf(news["gold"]);
      news["xp"] = wages.xp += numberOf(news["xp"]);
      list.clear();
    }
    list.append(news);
  }
  forgetNews(call);
  // Logins must not announce the last daily bonus again.
  call.change("DELETE FROM answers WHERE user_id = :user_id AND endpoint = 'greeting'");
  if (greet(call)) {  // a new day has begun while the game was open
    giveDay(call);
    giveTasks(call);
  }
  call.give(reward(call, wages));
  call.give(call.row("SELECT gold, coupon, batch_count FROM players WHERE user_id = :user_id"));
  giveThanks(call);
  giveMiniGames(call);
  return Ok;
}

// The "date" of a photo, made from its random name. The game loads a photo again when the date changes.
int64_t dateOf(const std::string& photo) {
  return photo.empty() ? 0 : std::stoll(photo.substr(0, 7), nullptr, 16);
}

Outcome tellPhotos(Call& call) {
  Json::Value& list = call.answer["photo_list"] = Json::Value(Json::arrayValue);
  for (const Json::Value& asked : call.in["user_list"]) {
    const Json::Value user = call.row("SELECT photo, " USER_PHOTO " FROM players WHERE user_id = :other",
                                      {{"other", numberOf(asked["user_id"])}});
    const int64_t date = dateOf(textOf(user["photo"]));
    Json::Value entry;
    entry["user_id"] = textOf(asked["user_id"]);
    entry["photo_isupdate"] = date != 0 && date != numberOf(asked["photo_date"]) ? 1 : 0;
    entry["photo_img"] = textOf(user["user_photo"]);
    entry["photo_date"] = date;
    list.append(entry);
  }
  return Ok;
}

// Lists the offers of help to the player "user_id". Every visitor may see them.
Outcome tellOffers(Call& call) {
  giveCrewCount(call);
  for (const auto& [list, kind] : {std::pair{"care_list", 0}, std::pair{"crew_list", 1}}) {
    call.answer[list] = call.rows(R"(
        SELECT object_key, object_no, helper_id AS buddy_id, nickname
        FROM helps JOIN players ON user_id = helper_id
        WHERE owner_id = :user_id AND kind = :kind AND start_time = 0 AND (kind = 0 OR end_time > :now)
        ORDER BY end_time, help_no)",
                                  {{"kind", kind}});
  }
  return Ok;
}

// The notice after the login. The operator's setting "notice" holds its fields as JSON: "notify_type",
// "title", "comment", "time_notify", "image_array", "img_url", "sales_flag", "inapp_no".
Outcome tellNotice(Call& call) {
  call.answer["notify_type"] = 0;
  call.give(readJson(call.setting("notice")));
  call.answer["friend_limit"] = constant(call, "buddy_limit");
  return Ok;
}

}  // namespace

std::vector<Request> newsRequests() {
  return {
      {"get_notify_info.php", Caller::User, {number("market_id")}, tellNotice},
      {"get_notify.php", Caller::Player, {}, tellNews},
      {"get_photo.php", Caller::Player, {list("user_list", 50)}, tellPhotos},
      {"get_request_info.php", Caller::User, {}, tellOffers},
  };
}

// What has happened to a player since the game asked last, and what friends look like and ask for.
#include "Days.h"
#include "Families.h"
#include "Friends.h"
#include "Photos.h"
#include "Player.h"
#include "Restaurant.h"
#include "Tasks.h"

namespace {

enum { Ok = 1 };
enum NewsKind { Gift = 0, CrewPaid = 1, CrewSentHome = 2 };
enum GiftType { GoldGift = 1, CouponGift = 2, ObjectGift = 3 };

// What has been told goes, but for the gifts that the player can still look at.
void forgetNews(Call& call, const Json::Value& last) {
  call.change("UPDATE news SET told = 1 WHERE user_id = :user_id AND told = 0 AND news_no <= :last",
              {{"last", last}});
  call.change(R"(
      DELETE FROM news WHERE user_id = :user_id AND told = 1 AND (kind <> :gift OR news_no <= (
        SELECT news_no FROM news WHERE user_id = :user_id AND kind = :gift
        ORDER BY news_no DESC LIMIT 1 OFFSET :latest)))",
              {{"gift", Gift}, {"latest", kLatestGifts}});
}

// They may have come to the player whom the account had on another server. The operator's come to each.
void fetchGifts(Call& call) {
  call.change(R"(
      UPDATE news SET user_id = :here
      WHERE told = 0 AND kind = :gift AND msg_type = 0 AND user_id IN (
        SELECT others.user_id FROM players JOIN players AS others USING (account_id)
        WHERE players.user_id = :here AND others.user_id <> :here))",
              {{"here", Json::Int64(playsAs(call))}, {"gift", Gift}});
}

Outcome tellNews(Call& call) {
  constexpr int kMostAtOnce = 100;  // the game soon asks again
  neighboursLive(call);
  payCrews(call);
  fetchGifts(call);
  const char* const lists[] = {"gift_list", "complete_list", "reject_list"};
  for (const char* list : lists) call.answer[list] = Json::Value(Json::arrayValue);
  Reward all;
  Json::Value last;
  for (Json::Value& news : call.rows(R"(
           SELECT *, strftime('%Y-%m-%d %H:%M', time, 'unixepoch') AS date_time FROM news
           WHERE user_id = :user_id AND told = 0 ORDER BY news_no LIMIT :most)",
                                     {{"most", kMostAtOnce}})) {
    last = news["news_no"];
    const int64_t kind = numberOf(news["kind"]), type = numberOf(news["type"]),
                  count = numberOf(news["count"]);
    all.xp += numberOf(news["xp"]);
    all.gold += numberOf(news["gold"]) + (type == GoldGift ? count : 0);
    all.coupon += type == CouponGift ? count : 0;
    if (type == ObjectGift) addStock(call, Objects, numberOf(news["object_no"]), count);
    if (kind < Gift || kind > CrewSentHome) continue;
    if (kind == Gift && isSelf(call, news["other_id"])) news["title"] = saying(call, "gift_back");
    Json::Value& list = call.answer[lists[kind]];
    if (kind == CrewPaid && !list.empty()) {  // one window shows what all of them bring home
      for (const char* pay : {"gold", "xp"})
        news[pay] = Json::Int64(numberOf(news[pay]) + numberOf(list[0][pay]));
      list.clear();
    }
    list.append(news);
  }
  if (!last.isNull()) forgetNews(call, last);
  // Whoever asks again has heard the greeting before.
  call.change("DELETE FROM answers WHERE user_id = :user_id AND endpoint = 'login.php'");
  if (greet(call)) {  // the day began while the game was open
    giveDay(call);
    giveTasks(call);
  }
  call.give(reward(call, all));
  call.give(call.row("SELECT gold, coupon, batch_count FROM players WHERE user_id = :user_id"));
  call.answer["event1_coupon"] = 0;
  call.answer["minigame_flag"] = 1;
  call.answer["minigame_new"] = 0;
  for (const std::string game : {"minibingo", "minigacha", "minitreasure"}) {
    call.answer[game + "_flag"] = 1;
    call.answer[game + "_level"] = Json::Int64(constant(call, (game + "_level").c_str()));
    call.answer[game + "_new"] = 0;
  }
  return Ok;
}

// The game keeps a picture until it has another date; a new picture has a new name, and so another number.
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
    entry["photo_date"] = Json::Int64(date);
    list.append(entry);
  }
  return Ok;
}

// Whoever looks at a restaurant may see which friends have offered their help there.
Outcome tellOffers(Call& call) {
  constexpr int kMostOffers = 200;  // nobody has as many fields, but neighbours have work for everybody
  giveCrewCount(call);
  for (const auto& [list, kind] : {std::pair{"care_list", 0}, std::pair{"crew_list", 1}}) {
    call.answer[list] = call.rows(R"(
        SELECT object_key, object_no, helper_id AS buddy_id, nickname
        FROM helps JOIN players ON user_id = helper_id WHERE help_no IN (
          SELECT help_no FROM helps
          WHERE owner_id = :user_id AND kind = :kind AND start_time = 0 AND at_work AND (kind = 0 OR end_time > :now)
          ORDER BY end_time DESC LIMIT :most)
        ORDER BY end_time, help_no)",
                                  {{"kind", kind}, {"most", kMostOffers}});
  }
  return Ok;
}

}  // namespace

std::vector<Request> newsRequests() {
  return {
      {"get_notify.php", Caller::Player, {}, tellNews},
      {"get_photo.php", Caller::Player, {list("user_list", 50)}, tellPhotos},
      {"get_request_info.php", Caller::User, {}, tellOffers},
  };
}

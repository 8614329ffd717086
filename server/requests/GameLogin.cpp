// The game server's login: it opens the session that all further game requests belong to, and tells the game
// everything about the player.
#include "Families.h"
#include "Friends.h"
#include "Guests.h"
#include "Player.h"
#include "Restaurant.h"
#include "Shared.h"
#include "server/Frame.h"

namespace {

enum From { Start = 1, Background = 2 };
enum { Failed = 0, Ok = 1, LoginNoLongerValid = 99 };
constexpr int64_t kDay = 24 * 60 * 60;

// Every fourth day it rains, and in winter it snows instead; but nobody arrives in the rain.
int64_t weatherOf(Call& call) {
  enum { Clouds = 1, Rain = 2, Snow = 3 };
  const bool isNew = call.has("SELECT 1 FROM players WHERE user_id = :user_id AND created > :now - 86400");
  if (isNew || dayNumber(call) % 4 != 2) return Clouds;
  const bool isWinter = call.has("SELECT 1 WHERE strftime('%m', :now, 'unixepoch') IN ('12', '01', '02')");
  return isWinter ? Snow : Rain;
}

// Every weekend cash items come with a bonus.
void giveSale(Call& call) {
  constexpr int64_t kFirstSaturday = 2 * kDay, kWeek = 7 * kDay;
  const int64_t now = call.number("now"), start = now - (now - kFirstSaturday) % kWeek,
                end = start + 2 * kDay;
  call.answer["discount_flag"] = now < end ? 1 : 0;
  call.answer["discount_start"] = Json::Int64(start);
  call.answer["discount_end"] = Json::Int64(end);
}

void giveConstants(Call& call) {
  for (const char* name : {"care_time", "batch_coupon", "batch_charge", "batch_help_count",
                           "batch_help_charge", "sellsave_time", "min_settlement", "dailymission_level"}) {
    call.answer[name] = Json::Int64(constant(call, name));
  }
  call.answer["new_buddy_flag"] =
      call.has("SELECT 1 FROM friends WHERE user_id = :user_id AND is_new = 1") ? 1 : 0;
  const char* const promotions[] = {"coupon_flag", "promotion_flag", "quizpromotion_flag"};
  for (int event = 0; event < 3; ++event)
    call.answer[promotions[event]] = call.row("SELECT count(*) AS codes FROM promotionT WHERE event = :event",
                                              {{"event", event}})["codes"];
  giveSale(call);
  call.answer["weather"] = Json::Int64(weatherOf(call));
  call.answer["facebook_invite_flag"] = 1;
  call.answer["unix_time"] = call.in["now"];
}

// A present for every day, larger from day to day until one is missed, and one for who comes back after long.
void greet(Call& call) {
  const char* const names[] = {"comeback_gold",   "comeback_coupon",   "daily_count",
                               "daily_max",       "daily_gold",        "daily_coupon",
                               "daily_next_gold", "daily_next_coupon", "daily_next_day"};
  for (const char* name : names) call.answer[name] = 0;
  const Json::Value player = call.row("SELECT day, days FROM players WHERE user_id = :user_id");
  const int64_t today = dayNumber(call), last = numberOf(player["day"]);
  if (today == last) {  // told again while the game has not asked for news: then the login's answer got lost
    const Json::Value told = call.row(
        "SELECT answer FROM answers WHERE user_id = :user_id AND endpoint = 'login.php' AND time > :now - "
        "600");
    return call.give(readJson(textOf(told["answer"])));
  }
  const int64_t most = numberOf(call.row("SELECT max(no) AS most FROM dailyBonusT")["most"]);
  // The first day of all has surprises enough.
  const int64_t days = last == 0           ? 0
                       : today == last + 1 ? numberOf(player["days"]) % std::max<int64_t>(most, 1) + 1
                                           : 1;
  call.change(R"(
      UPDATE players SET day = :today, days = :days,
        batch_count = max(batch_count, (SELECT value FROM constantT WHERE name = 'batch_count'))
      WHERE user_id = :user_id)",
              {{"today", today}, {"days", days}});
  if (last > 0 && today - last >= constant(call, "comeback_days")) {
    Reward welcome{0, incomeOf(call, constant(call, "comeback_minutes")), constant(call, "comeback_coupon")};
    credit(call, welcome);
    call.answer["comeback_gold"] = Json::Int64(welcome.gold);
    call.answer["comeback_coupon"] = Json::Int64(welcome.coupon);
  }
  const Json::Value bonus = call.row("SELECT * FROM dailyBonusT WHERE no = :days", {{"days", days}});
  if (bonus.isNull()) return;
  const int64_t gold = incomeOf(call, numberOf(bonus["minutes"]));
  credit(call, {0, gold, numberOf(bonus["coupon"])});
  const Json::Value next =
      call.row("SELECT * FROM dailyBonusT WHERE no = :next", {{"next", days % most + 1}});
  const Json::Value coupons = call.row(
      "SELECT no FROM dailyBonusT WHERE coupon > 0 ORDER BY no <= :days, no LIMIT 1", {{"days", days}});
  call.answer["daily_count"] = Json::Int64(days);
  call.answer["daily_max"] = Json::Int64(most);
  call.answer["daily_gold"] = Json::Int64(gold);
  call.answer["daily_coupon"] = bonus["coupon"];
  call.answer["daily_next_gold"] = Json::Int64(incomeOf(call, numberOf(next["minutes"])));
  call.answer["daily_next_coupon"] = next["coupon"];
  call.answer["daily_next_day"] = coupons["no"];
  Json::Value greeting;
  for (const char* name : names) greeting[name] = call.answer[name];
  call.change("INSERT OR REPLACE INTO answers VALUES (:user_id, 'login.php', '', :greeting, :now)",
              {{"greeting", writeJson(greeting)}});
}

// Once in a while a player who has come back for some days is asked to rate the game.
void askForRating(Call& call) {
  bool ask = call.change(R"(
      UPDATE players SET rating_time = :now + :pause
      WHERE user_id = :user_id AND level >= 5 AND created < :now - 3 * 86400 AND rating_time < :now)",
                         {{"pause", 14 * kDay}}) == 1;
  call.answer["event1"] = ask ? 1 : 0;
  call.answer["event1_coupon"] = ask ? Json::Int64(constant(call, "evaluate_coupon")) : 0;
}

void givePlayer(Call& call) {
  call.give(
      call.row("SELECT user_id, user_key, nickname, user_type, farm_level, store_level, bonus_time "
               "FROM players WHERE user_id = :user_id"));
  giveTotals(call);
  giveCounts(call, call.answer);
  giveCrewCount(call);
  giveBuddies(call);
  giveStock(call);
  giveThings(call, call.number("user_id"));
}

Outcome login(Call& call) {
  const bool isStart = call.number("from") != Background;
  if (isStart) {
    // A session begins within an hour after the account's own login, or goes on from the one before: a player
    // may rest long at a friend's. It gets a key of its own, which ends the one before; but when that answer
    // got lost, the player has only the old key to ask again.
    const bool goesOn = call.has(R"(
        SELECT 1 FROM players
        WHERE user_id = :user_id AND :user_key <> ''
          AND (user_key = :user_key OR key_before = :user_key AND last_login > :now - 60 * 60))");
    const bool mayBegin = call.has(R"(
        SELECT 1 FROM players JOIN accounts USING (account_id)
        WHERE user_id = :user_id AND opened_from = :address AND opened_time > :now - 60 * 60)");
    if (!goesOn && !mayBegin) return refuse(Failed);
    call.change("UPDATE players SET key_before = :before WHERE user_id = :user_id",
                {{"before", goesOn ? call.text("user_key") : ""}});
    call.change(
        "UPDATE accounts SET entered = 1 WHERE account_id = (SELECT account_id FROM players WHERE user_id = "
        ":user_id)");
    call.in["user_key"] = randomText();
    enterGame(call);
  } else {
    const bool isPlaying = call.has(
        "SELECT 1 FROM players WHERE user_id = :user_id AND user_key = :user_key AND user_key <> ''");
    if (!isPlaying) return refuse(LoginNoLongerValid);
    noteSession(call);
  }
  call.change(R"(
      UPDATE players SET user_key = :user_key, pushid = :pushid, push_type = :push_type, last_login = :now
      WHERE user_id = :user_id)");
  serveGuests(call);
  neighboursLive(call);
  if (isStart) {
    noteMissedCrews(call);
    giveMissingRestaurant(call);
    giveConstants(call);
    greet(call);
    askForRating(call);
    call.answer["options_list"] =
        call.rows("SELECT push_no, push_state FROM push_options WHERE user_id = :user_id");
    call.answer["menu_list"] =
        call.rows("SELECT object_no AS item_no FROM unlocked WHERE user_id = :user_id");
    giveMissions(call);
  }
  givePlayer(call);
  return Ok;
}

}  // namespace

std::vector<Request> gameLoginRequests() {
  return {{"login.php",
           Caller::User,
           {number("from"), maybe(text("pushid", 4096)), maybe(number("push_type")), maybe(text("user_key"))},
           login}};
}

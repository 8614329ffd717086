#include "Days.h"

#include <algorithm>

#include "Player.h"
#include "server/Frame.h"

namespace {

int64_t weatherOf(Call& call) {
  enum { Clouds = 1, Rain = 2, Snow = 3 };
  const bool isNew = call.has("SELECT 1 FROM players WHERE user_id = :user_id AND created > :now - 86400");
  if (isNew || dayNumber(call) % 4 != 2) return Clouds;
  const bool isWinter = call.has("SELECT 1 WHERE strftime('%m', :now, 'unixepoch') IN ('12', '01', '02')");
  return isWinter ? Snow : Rain;
}

// Between two sales, sends the times of the last one, so that the clock of an open sale shop stays at 0.
// Sales begin at midnight: the game takes the beginning of the days from "discount_start".
void giveSale(Call& call) {
  const bool isOn = call.number("now") >= startOfWeek(call) + 5 * kDay;
  const int64_t saturday = startOfWeek(call) + (isOn ? 5 : -2) * kDay;
  call.answer["discount_flag"] = isOn ? 1 : 0;
  call.answer["discount_start"] = saturday;
  call.answer["discount_end"] = saturday + 2 * kDay;
}

}  // namespace

void giveDay(Call& call) {
  call.answer["weather"] = weatherOf(call);
  giveSale(call);
  call.answer["new_buddy_flag"] =
      call.has("SELECT 1 FROM friends WHERE user_id = :user_id AND is_new = 1") ? 1 : 0;
}

bool greet(Call& call) {
  const char* const names[] = {"comeback_gold",   "comeback_coupon",   "daily_count",
                               "daily_max",       "daily_gold",        "daily_coupon",
                               "daily_next_gold", "daily_next_coupon", "daily_next_day"};
  for (const char* name : names) call.answer[name] = 0;
  const Json::Value player = call.row("SELECT day, days FROM players WHERE user_id = :user_id");
  const int64_t today = dayNumber(call), last = numberOf(player["day"]);
  // In a time zone further west the last day comes again. If it lies further ahead, the clock was wrong.
  if (today <= last && today >= last - 2) return false;
  endLostSeasons(call);
  const int64_t most = call.count("SELECT max(no) FROM dailyBonusT");
  // One missed day does not end the series. Far from the server, even daily players can miss one of its days.
  const int64_t days = last == 0           ? 0
                       : today <= last + 2 ? numberOf(player["days"]) % std::max<int64_t>(most, 1) + 1
                                           : 1;
  call.change(R"(
      UPDATE players SET day = :today, days = :days,
        batch_count = max(batch_count, (SELECT value FROM constantT WHERE name = 'batch_count'))
      WHERE user_id = :user_id)",
              {{"today", today}, {"days", days}});
  if (last > 0 && today - last >= constant(call, "comeback_days")) {
    const Reward welcome{0, incomeOf(call, constant(call, "comeback_minutes")),
                         constant(call, "comeback_coupon")};
    credit(call, welcome);
    call.answer["comeback_gold"] = welcome.gold;
    call.answer["comeback_coupon"] = welcome.coupon;
  }
  if (days == 0 || most == 0) return true;
  const auto bonusOf = [&](int64_t day) {
    const Json::Value bonus = call.row("SELECT * FROM dailyBonusT WHERE no = :day", {{"day", day}});
    return Reward{0, incomeOf(call, numberOf(bonus["minutes"])), numberOf(bonus["coupon"])};
  };
  const Reward bonus = bonusOf(days), next = bonusOf(days % most + 1);
  credit(call, bonus);
  call.answer["daily_count"] = days;
  call.answer["daily_max"] = most;
  call.answer["daily_gold"] = bonus.gold;
  call.answer["daily_coupon"] = bonus.coupon;
  call.answer["daily_next_gold"] = next.gold;
  call.answer["daily_next_coupon"] = next.coupon;
  call.answer["daily_next_day"] = call.count(
      "SELECT no FROM dailyBonusT WHERE coupon > 0 ORDER BY no <= :days, no LIMIT 1", {{"days", days}});
  Json::Value greeting;  // stored for repeatGreeting, in case this answer gets lost
  for (const char* name : names) greeting[name] = call.answer[name];
  call.change("INSERT OR REPLACE INTO answers VALUES (:user_id, 'greeting', '', :greeting, :now)",
              {{"greeting", writeJson(greeting)}});
  return true;
}

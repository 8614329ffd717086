#include "protocol/NewDay.h"

#include <string>
#include <tuple>
#include <utility>

#include "core/MyUtil.h"
#include "core/Rules.h"
#include "core/ServerDefine.h"
#include "data/AwardManager.h"
#include "data/MissionManager.h"
#include "data/NotifyManager.h"
#include "data/User.h"
#include "engine/base/Value.h"
#include "scene/Game.h"
#include "world/AreaFarm.h"

namespace {

void readSale(const Json::Value& answer) {
  SaleMarketManager& sale = SaleMarketManager::Instance();
  sale.set(Value::integer(answer, "discount_flag") > 0, Value::number(answer, "discount_start"),
           Value::number(answer, "discount_end"));
  Game::getInstance()->showSaleMarketButton(sale.isOpen());
}

void readDailyAndEventMission(const Json::Value& answer) {
  // `daily` and `event` turn the answer's numbers for states into those of the mission managers.
  constexpr int kHidden = -1;
  const int daily[] = {0, 1, 3}, event[] = {kHidden, 0, 1, 2};
  const int dailyState = Value::integer(answer, "dailymission_state");
  const int eventState = Value::integer(answer, "eventmission_state");
  DailyMissionManager::Instance().notifyForced(
      dailyState >= 0 && dailyState <= 2 ? daily[dailyState] : kHidden,
      Value::integer(answer, "dailymission_count") > 0);
  EventMissionManager::Instance().notifyForced(eventState >= 1 && eventState <= 3 ? event[eventState]
                                                                                  : kHidden);
}

void queuePresents(const Json::Value& answer) {
  auto number = [&](const char* name) { return Value::integer(answer, name); };
  NotifyManager& news = NotifyManager::Instance();
  const ComebackBonusNotify comeback{number("comeback_gold"), number("comeback_coupon")};
  const DailyBonusNotify daily{
      number("daily_count"),     number("daily_max"),         number("daily_gold"),    number("daily_coupon"),
      number("daily_next_gold"), number("daily_next_coupon"), number("daily_next_day")};
  const bool hasComeback = comeback.gold > 0 || comeback.coupon > 0;
  // The server may list the same presents again at the next login.
  static std::tuple<std::string, int64_t, int, bool> last;
  const std::tuple greeting(LoginUser::Instance().getID(), rules::dayNumber(MyUtil::gettimeofdaysec()),
                            daily.day, hasComeback);
  if ((hasComeback || daily.day > 0) && std::exchange(last, greeting) != greeting) {
    if (hasComeback && !news.isUnread(comeback)) news.add(comeback);
    if (daily.day > 0 && !news.isUnread(daily)) news.add(daily);
    if (daily.day > 0) news.add(TodayFriendNotify{});
  }
  if (number("new_buddy_flag") > 0) news.add(AddFriendsNotify{});
}

}  // namespace

void readDay(const Json::Value& answer) {
  ServerDefine::Instance().setWeather(Value::integer(answer, "weather"));
  Game::getInstance()->getFarm()->setWeather(ServerDefine::Instance().getWeather());
  readSale(answer);
  readDailyAndEventMission(answer);
  queuePresents(answer);
}

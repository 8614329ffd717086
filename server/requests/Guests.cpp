#include "Guests.h"

#include <algorithm>

#include "Classes/core/Rules.h"
#include "Player.h"
#include "Things.h"

namespace {

// The most seconds that a guest walks to a counter.
constexpr int64_t kWay = 40;

int64_t salesRecordedUntil(Call& call, int64_t course) {
  return call.count(R"(
      SELECT max(min(guests_time, :now), ifnull((SELECT fed_until FROM courses
          WHERE user_id = :user_id AND course = :course AND fed_until <= :now + :way), 0))
      FROM players WHERE user_id = :user_id)",
                    {{"course", course}, {"way", kWay}});
}

int64_t guestInterval(Call& call) {
  Json::Value popularity;
  givePopularity(call, popularity);
  return std::max<int64_t>(1, numberOf(popularity["customer_time"]));
}

void recordSales(Call& call, const Json::Value& table, int64_t sold, int64_t tipped) {
  call.change(R"(
      UPDATE things SET goods_count = goods_count - :sold, sales_volume = sales_volume + :sold,
        tip_count = tip_count + :tipped
      WHERE object_key = :key)",
              {{"sold", sold}, {"tipped", tipped}, {"key", table["object_key"]}});
  did(call, "SELL", 0, sold);
}

}  // namespace

void countSales(Call& call, int64_t key, const ReportedSales& said) {
  const Json::Value table = call.row(R"(
      SELECT placed.*, growObjectT.type AS course FROM placed JOIN growObjectT ON growObjectT.no = goods_no
      WHERE user_id = :user_id AND object_key = :key AND is_keep_table(placed.type))",
                                     {{"key", key}});
  if (table.isNull()) return;
  // Each guest takes one serving of every course.
  const int64_t course = numberOf(table["course"]), since = salesRecordedUntil(call, course),
                interval = guestInterval(call),
                guests = std::max<int64_t>(0, (call.number("now") + kWay - since) / interval);
  const int64_t there = numberOf(table["goods_count"]), gone = there - said.left,
                unrecorded = said.sold - numberOf(table["sales_volume"]);
  // A late report can repeat sales that are already paid out; `gone` leaves them out.
  const int64_t sold = std::clamp<int64_t>(std::min(unrecorded, gone), 0, std::min(there, guests));
  if (sold > 0)
    call.change("INSERT OR REPLACE INTO courses VALUES (:user_id, :course, :until)",
                {{"course", course}, {"until", since + sold * interval}});
  recordSales(call, table, sold, std::clamp<int64_t>(said.tipped - numberOf(table["tip_count"]), 0, sold));
}

namespace {

struct Service {
  double interval = 0;  // seconds from one guest to the next, 0 when none is served
  double seated = 0;    // the share of guests who find a seat
};

Service serviceOf(Call& call) {
  constexpr int64_t wayToTheTable = 10;
  const Json::Value there = call.row(R"(
      SELECT ifnull(sum(type = :counter), 0) AS counters, ifnull(sum(type = :table), 0) AS tables,
        ifnull(sum(type = :chair), 0) AS chairs, ifnull(sum(no = :restaurant), 0) AS restaurants
      FROM placed WHERE user_id = :user_id AND installed)",
                                     {{"counter", ObjectKind::SellTable},
                                      {"table", ObjectKind::Table},
                                      {"chair", ObjectKind::Chair},
                                      {"restaurant", ObjectNo::Restaurant}});
  if (numberOf(there["restaurants"]) == 0 || numberOf(there["counters"]) == 0) return {};
  const auto order = static_cast<double>(rules::orderTime(staff(call, ObjectKind::Escort)));
  const auto eat = static_cast<double>(rules::eatTime(staff(call, ObjectKind::Digest)) + wayToTheTable);
  const int64_t seats = std::min(numberOf(there["tables"]), numberOf(there["chairs"]));
  Service service;
  service.interval = std::max(static_cast<double>(guestInterval(call)), order / numberOf(there["counters"]));
  service.seated = std::min(1.0, service.interval * static_cast<double>(seats) / eat);
  return service;
}

}  // namespace

void serveGuests(Call& call) {
  const Service service = serviceOf(call);
  for (int kind = 0; kind < 3 && service.interval > 0; ++kind) {
    const auto seconds = static_cast<double>(call.number("now") - salesRecordedUntil(call, kind));
    int64_t wanted = std::max<int64_t>(0, static_cast<int64_t>(seconds / service.interval));
    const Json::Value tables = call.rows(R"(
        SELECT placed.* FROM placed JOIN growObjectT ON growObjectT.no = goods_no
        WHERE user_id = :user_id AND is_keep_table(placed.type) AND growObjectT.type = :kind AND goods_count > 0
        ORDER BY goods_count)",
                                         {{"kind", kind}});
    int64_t left = tables.size();
    for (const Json::Value& table : tables) {
      const int64_t sold = std::min(numberOf(table["goods_count"]), (wanted + left - 1) / left);
      recordSales(call, table, sold, static_cast<int64_t>(static_cast<double>(sold) * service.seated));
      wanted -= sold;
      --left;
    }
  }
  call.change("UPDATE players SET guests_time = :now WHERE user_id = :user_id");
}

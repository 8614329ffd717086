#include "Guests.h"

#include <algorithm>
#include <set>

#include "Classes/core/Rules.h"
#include "Player.h"
#include "Things.h"

namespace {

// Guests walk to the counters for as long as this, and may arrive together.
constexpr int64_t kWay = 40;

// Until when guests have bought a course. Later than that only a clock that went wrong can have written.
int64_t fedUntil(Call& call, int64_t course) {
  return numberOf(call.row(R"(
      SELECT max(min(guests_time, :now), ifnull((SELECT fed_until FROM courses
          WHERE user_id = :user_id AND course = :course AND fed_until <= :now + :way), 0)) AS time
      FROM players WHERE user_id = :user_id)",
                           {{"course", course}, {"way", kWay}})["time"]);
}

// For how many servings of a course guests can have come by now. Each takes one of every course.
class Appetite {
 public:
  Appetite(Call& call, int64_t course) : call_(call), course_(course), since_(fedUntil(call, course)) {
    Json::Value popularity;
    givePopularity(call, popularity);
    interval_ = std::max<int64_t>(1, numberOf(popularity["customer_time"]));
  }
  int64_t servings() const { return std::max<int64_t>(0, (call_.number("now") + kWay - since_) / interval_); }
  void eat(int64_t servings) {
    since_ += servings * interval_;
    call_.change("INSERT OR REPLACE INTO courses VALUES (:user_id, :course, :since)",
                 {{"course", course_}, {"since", since_}});
  }

 private:
  Call& call_;
  int64_t course_, since_, interval_;
};

void recordSales(Call& call, const Json::Value& table, int64_t sold, int64_t tipped) {
  call.change(R"(
      UPDATE things SET goods_count = goods_count - :sold, sales_volume = sales_volume + :sold,
        tip_count = tip_count + :tipped
      WHERE object_key = :key)",
              {{"sold", sold}, {"tipped", tipped}, {"key", table["object_key"]}});
  did(call, "SELL", 0, sold);
}

}  // namespace

void countSales(Call& call, int64_t key, const Sales& told) {
  constexpr int64_t most = 100'000'000;
  const Sales said{std::clamp<int64_t>(told.sold, 0, most), std::clamp<int64_t>(told.tipped, 0, most),
                   std::clamp<int64_t>(told.left, 0, most)};
  const Json::Value table = call.row(R"(
      SELECT placed.*, growObjectT.type AS course FROM placed JOIN growObjectT ON growObjectT.no = goods_no
      WHERE user_id = :user_id AND object_key = :key AND is_keep_table(placed.type))",
                                     {{"key", key}});
  if (table.isNull()) return;
  Appetite appetite(call, numberOf(table["course"]));
  const int64_t there = numberOf(table["goods_count"]);
  // A report that a settlement has overtaken still counts what has been paid for: then the servings left tell
  // more.
  int64_t sold = std::min(said.sold - numberOf(table["sales_volume"]), there - said.left);
  sold = std::clamp<int64_t>(sold, 0, std::min(there, appetite.servings()));
  if (sold > 0) appetite.eat(sold);
  const int64_t tipped = std::clamp<int64_t>(said.tipped - numberOf(table["tip_count"]), 0, sold);
  recordSales(call, table, sold, tipped);
}

namespace {

// The restaurant's floor as its guests see it.
class Floor {
 public:
  Floor(const Json::Value& things, int64_t width, int64_t height) : width(width), height(height) {
    for (const Json::Value& thing : things) {
      eachTile(thing, [&](Tile tile) { (numberOf(thing["clashType"]) ? blocked : chairs).insert(tile); });
    }
    for (int64_t x : {4, 5}) walk({x, height - 1});  // the door
  }

  bool isBlank(int64_t x, int64_t y) const {
    return isInside({x, y}) && !blocked.count({x, y}) && !chairs.count({x, y});
  }
  bool isReached(const Json::Value& thing) const {
    bool reached = false;
    eachTile(thing, [&](Tile tile) {
      for (Tile next : around(tile)) reached |= visited.count(next) > 0;
    });
    return reached;
  }

 private:
  using Tile = std::pair<int64_t, int64_t>;

  static std::vector<Tile> around(Tile tile) {
    auto [x, y] = tile;
    return {{x - 1, y}, {x + 1, y}, {x, y - 1}, {x, y + 1}};
  }
  template <class Visit>
  static void eachTile(const Json::Value& thing, Visit visit) {
    for (int64_t i = 0; i < numberOf(thing["width"]); ++i) {
      for (int64_t j = 0; j < numberOf(thing["height"]); ++j)
        visit({numberOf(thing["x"]) - i, numberOf(thing["y"]) - j});
    }
  }
  bool isInside(Tile tile) const {
    return tile.first >= 0 && tile.second >= 0 && tile.first < width && tile.second < height;
  }
  void walk(Tile start) {
    std::vector<Tile> open{start};
    while (!open.empty()) {
      Tile tile = open.back();
      open.pop_back();
      if (!isInside(tile) || blocked.count(tile) || !visited.insert(tile).second) continue;
      for (Tile next : around(tile)) open.push_back(next);
    }
  }

  int64_t width, height;
  std::set<Tile> blocked, chairs, visited;
};

// How quickly guests are served, and how many of them find a seat.
struct Service {
  double interval = 0;  // seconds from one guest to the next, 0 when none is served
  double seated = 0;    // how many of all
};

bool isOpen(const Floor& floor, const Json::Value& counter) {
  int64_t x = numberOf(counter["x"]), y = numberOf(counter["y"]);
  int64_t width = numberOf(counter["width"]), height = numberOf(counter["height"]);
  switch (numberOf(counter["direction"])) {
    case 0:
      return floor.isReached(counter) && floor.isBlank(x, y - height) && floor.isBlank(x, y + 1);
    case 1:
      return floor.isReached(counter) && floor.isBlank(x - width, y) && floor.isBlank(x + 1, y);
    default:
      return false;
  }
}

bool hasChair(const Json::Value& things, const Json::Value& table) {
  const int64_t x = numberOf(table["x"]), y = numberOf(table["y"]);
  const int64_t width = numberOf(table["width"]), height = numberOf(table["height"]);
  return std::any_of(things.begin(), things.end(), [&](const Json::Value& thing) {
    if (kindOf(thing) != ObjectKind::Chair) return false;
    const int64_t dx = numberOf(thing["x"]) - x, dy = numberOf(thing["y"]) - y;
    switch (numberOf(thing["direction"])) {
      case 0:
        return dx == 0 && dy == -height;
      case 1:
        return dx == -width && dy == 0;
      case 2:
        return dx == 0 && dy == height;
      default:
        return dx == width && dy == 0;
    }
  });
}

Service serviceOf(Call& call) {
  constexpr int64_t wayToTheTable = 10;
  if (call.rows("SELECT 1 FROM things WHERE user_id = :user_id AND object_no = :restaurant",
                {{"restaurant", ObjectNo::Restaurant}})
          .empty())
    return {};
  const Json::Value area = call.row(R"(
      SELECT width, height FROM players JOIN expandT ON type = 1 AND expandT.level = store_level
      WHERE user_id = :user_id)",
                                    {});
  const Json::Value things = call.rows(
      "SELECT * FROM placed WHERE user_id = :user_id AND groupType = 1 AND fixedType = 4 AND installed", {});
  const Floor floor(things, numberOf(area["width"]), numberOf(area["height"]));
  int64_t counters = 0, tables = 0;
  for (const Json::Value& thing : things) {
    if (kindOf(thing) == ObjectKind::SellTable && isOpen(floor, thing)) ++counters;
    if (kindOf(thing) == ObjectKind::Table && floor.isReached(thing) && hasChair(things, thing)) ++tables;
  }
  Json::Value popularity;
  givePopularity(call, popularity);
  const int64_t interval = numberOf(popularity["customer_time"]);
  if (counters == 0 || interval <= 0) return {};
  const auto order = static_cast<double>(rules::orderTime(staff(call, ObjectKind::Escort)));
  const int64_t eat = rules::eatTime(staff(call, ObjectKind::Digest)) + wayToTheTable;
  Service service;
  service.interval = std::max(static_cast<double>(interval), order / static_cast<double>(counters));
  service.seated = std::min(1.0, service.interval * static_cast<double>(tables) / static_cast<double>(eat));
  return service;
}

}  // namespace

void serveGuests(Call& call) {
  const Service service = serviceOf(call);
  // Each guest takes one serving of every kind: a main dish, a side dish and a drink.
  for (int kind = 0; kind < 3 && service.interval > 0; ++kind) {
    const auto seconds = static_cast<double>(call.number("now") - fedUntil(call, kind));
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
  call.change("UPDATE players SET guests_time = :now WHERE user_id = :user_id", {});
}

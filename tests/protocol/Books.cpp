#include "protocol/Books.h"

#include "core/MyUtil.h"
#include "core/Sqlite.h"
#include "data/Inven.h"
#include "data/User.h"
#include "engine/base/Clock.h"
#include "scene/Game.h"
#include "world/AreaFarm.h"
#include "world/AreaStore.h"
#include "world/FixedObjectKeepTable.h"

namespace {

std::string thing(int no, int x, int y, int direction, bool installed) {
  return fmtStr("no. %d at %d, %d turned %d%s", no, x, y, direction, installed ? "" : ", being built");
}

std::string growth(int64_t end, bool isReady) {
  if (end <= 0) return "";
  if (isReady || end <= Clock::epochSeconds()) return ", ready";
  return ", ready at " + std::to_string(end);
}

std::string food(int no, int count, int sold, int tips) {
  return no > 0 ? fmtStr(", %d of dish %d, %d sold, %d tips", count, no, sold, tips) : "";
}

void tell(const Area& area, Books& books) {
  for (const Ptr<FixedObject>& object : area.getFixedObjects()) {
    std::string& line = books["object " + std::to_string(object->getObjectKey())];
    line = thing(object->getNo(), static_cast<int>(object->getTileCoordinate().x),
                 static_cast<int>(object->getTileCoordinate().y), object->getDirection(),
                 object->getIsInstalled());
    if (object->getCareState() == FixedObject::kCareRunning)
      books["help at " + std::to_string(object->getObjectKey())] = "at work";
    line += growth(object->getGrowFinishTime(), object->getState() == FixedObject::kDone);
    if (const auto* table = dynamic_cast<FixedObjectKeepTable*>(object.get())) {
      line +=
          food(table->getFoodNo(), table->getFoodNum(), table->getSellFoodNum(), table->getSellFoodTipNum());
    }
  }
}

}  // namespace

Books shownBooks() {
  const User& player = LoginUser::Instance();
  Books books{{"gold", std::to_string(player.getGold())},
              {"coupons", std::to_string(player.getCoupon())},
              {"experience", std::to_string(player.getXP())},
              {"level", std::to_string(player.getLevel())},
              {"batch harvests", std::to_string(player.getBatchHarvestCount())}};
  for (int i = 0; i < 4; ++i) {
    books["material " + std::to_string(i + 1)] = std::to_string(player.getMaterialNum(i));
  }
  for (const auto& [no, count] : ObjectInven::Instance().getAll()) {
    books["stored object " + std::to_string(no)] = std::to_string(count);
  }
  for (const auto& [no, count] : ItemInven::Instance().getAll()) {
    books["item " + std::to_string(no)] = std::to_string(count);
  }
  tell(*Game::getInstance()->getFarm(), books);
  tell(*Game::getInstance()->getStore(), books);
  return books;
}

Books writtenBooks(const std::string& serverDatabase) {
  Books books;
  std::string error;
  sqlite3* database = openInMemory(serverDatabase, &error);
  if (!database) return {{"the server's database", error}};
  const std::string id = LoginUser::Instance().getID();
  {
    SqlQuery player(database,
                    "SELECT gold, coupon, xp, level, batch_count, material1, material2, material3, material4 "
                    "FROM players WHERE user_id=?");
    player.bind(1, id).next();
    int column = 0;
    for (const char* name : {"gold", "coupons", "experience", "level", "batch harvests", "material 1",
                             "material 2", "material 3", "material 4"}) {
      books[name] = player.text(column++);
    }
    SqlQuery stock(database, "SELECT item_type, item_no, count FROM stock WHERE user_id=? AND count > 0");
    for (stock.bind(1, id); stock.next();) {
      books[(stock.integer(0) == 0 ? "stored object " : "item ") + stock.text(1)] = stock.text(2);
    }
    SqlQuery things(database,
                    "SELECT object_key, object_no, x, y, direction, installed, end_time, goods_no, "
                    "goods_count, sales_volume, tip_count FROM things WHERE user_id=?");
    for (things.bind(1, id); things.next();) {
      books["object " + things.text(0)] =
          thing(things.integer(1), things.integer(2), things.integer(3), things.integer(4),
                things.integer(5) > 0) +
          growth(things.number(6), false) +
          food(things.integer(7), things.integer(8), things.integer(9), things.integer(10));
    }
    SqlQuery helps(database,
                   "SELECT object_key FROM helps WHERE owner_id=? AND start_time > 0 AND end_time > ?");
    for (helps.bind(1, id).bind(2, Clock::epochSeconds()); helps.next();)
      books["help at " + helps.text(0)] = "at work";
  }
  sqlite3_close(database);
  return books;
}

std::string compareBooks(const Books& shown, const Books& written) {
  std::string differences;
  const auto find = [](const Books& books, const std::string& name) {
    auto line = books.find(name);
    return line == books.end() ? "nothing" : line->second;
  };
  Books all = shown;
  all.insert(written.begin(), written.end());
  for (const auto& [name, line] : all) {
    const std::string game = find(shown, name), server = find(written, name);
    if (game != server) differences += name + ": " + game + " shown, " + server + " written\n";
  }
  return differences;
}

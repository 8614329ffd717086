// Plays at random and adds up what the server's answers bring and cost, as the game does. The sums must equal
// the balances, stock and things that the server sends at the next login.
#include <functional>
#include <map>
#include <random>

#include "PlayTest.h"

namespace {

class BooksTest : public PlayTest {
 protected:
  struct Thing {
    int64_t no, x, y, direction;
    bool operator==(const Thing&) const = default;
  };
  struct Books {
    std::map<std::string, int64_t> purse;
    std::map<std::pair<int64_t, int64_t>, int64_t> stock;  // by kind and number
    std::map<int64_t, Thing> things;                       // by object key
  };

  static Books read(const Json::Value& home) {
    Books books;
    for (const char* name : {"gold", "coupon", "xp", "level", "material1", "material2", "material3",
                             "material4", "batch_count"}) {
      books.purse[name] = number(home[name]);
    }
    for (const Json::Value& item : home["inven_list"]) {
      if (number(item["count"]) > 0)
        books.stock[{number(item["item_type"]), number(item["item_no"])}] = number(item["count"]);
    }
    for (const std::string& list : home.getMemberNames()) {
      if (!list.starts_with("farm_") && !list.starts_with("store_")) continue;
      if (!home[list].isArray()) continue;
      for (const Json::Value& thing : home[list]) {
        books.things[number(thing["object_key"])] = {number(thing["object_no"]), number(thing["pos_x"]),
                                                     number(thing["pos_y"]),
                                                     number(thing["object_direction"])};
      }
    }
    return books;
  }

  void compare() {
    enter();
    Books theirs = read(home);
    mine.purse["gold"] += number(home["daily_gold"]);
    mine.purse["coupon"] += number(home["daily_coupon"]);
    std::erase_if(mine.stock, [](const auto& entry) { return entry.second == 0; });
    EXPECT_EQ(theirs.purse, mine.purse);
    EXPECT_EQ(theirs.stock, mine.stock);
    EXPECT_TRUE(theirs.things == mine.things)
        << theirs.things.size() << " things, and not " << mine.things.size();
    mine = theirs;
  }

  int64_t below(int64_t end) {
    return end > 0 ? static_cast<int64_t>(random() % static_cast<uint64_t>(end)) : 0;
  }

  // Sometimes restarts the server afterwards, or repeats the request as the game does after a lost answer.
  Json::Value play(const std::string& endpoint, const std::string& fields) {
    Json::Value answer = send(endpoint, fields);
    if (below(60) == 0) {
      server.stop();
      EXPECT_TRUE(server.start());
    }
    return below(5) == 0 ? ask(endpoint, last) : answer;
  }

  void earn(const Json::Value& pickup) {
    mine.purse["xp"] = number(pickup["xp"]);
    mine.purse["level"] = number(pickup["level"]);
    if (number(pickup["level_up"]) > 0) {
      mine.purse["gold"] += number(pickup["level_up_gold"]);
      mine.purse["coupon"] += number(pickup["level_up_coupon"]);
    }
  }
  void spend(const Json::Value& answer) {
    mine.purse["gold"] -= number(answer["gold"]);
    mine.purse["coupon"] -= number(answer["coupon"]);
  }
  static std::string material(const Json::Value& no) { return "material" + std::to_string(number(no) - 100); }

  std::string any(int64_t first, int64_t last) {
    std::vector<int64_t> keys;
    for (const auto& [key, thing] : mine.things) {
      if (thing.no >= first && thing.no <= last) keys.push_back(key);
    }
    chosen = keys.empty() ? 1 : keys[static_cast<size_t>(below(static_cast<int64_t>(keys.size())))];
    return "'object_key':" + std::to_string(chosen) +
           ",'object_no':" + std::to_string(mine.things.count(chosen) ? mine.things[chosen].no : 1);
  }

  void buy() {
    static const int wares[][2] = {{10000, 0},  {20000, 0},  {20010, 0},  {30000, 0},
                                   {80010, 0},  {80000, 0},  {60000, 0},  {90000, 1},
                                   {100000, 1}, {110000, 1}, {120000, 1}, {140000, 1},
                                   {150000, 1}, {160000, 1}, {170000, 1}, {190000, 1}};
    const auto& [no, area] = wares[below(std::size(wares))];
    const Thing thing{no, 3 + 4 * below(4), no == 160000 ? 1 : 3 + 4 * below(4), no == 150000 ? below(5) : 0};
    put("object_install.php", thing, area);
  }
  void put(const char* endpoint, const Thing& thing, int area) {
    Json::Value answer = play(endpoint, spot(static_cast<int>(thing.no), area, static_cast<int>(thing.x),
                                             static_cast<int>(thing.y), static_cast<int>(thing.direction)));
    if (answer["result"] != "1") return;
    const bool isBought = answer.isMember("results");
    const Json::Value& results = isBought ? answer["results"] : answer;
    mine.things[number(results["object_key"])] = thing;
    if (!isBought) {
      --mine.stock[{0, thing.no}];
      return;
    }
    spend(results);
    if (number(results["reward_xp"]) > 0) earn(answer["pickup"]);
  }
  void takeOut() {
    for (const auto& [item, count] : std::map(mine.stock)) {
      if (item.first == 0 && count > 0 && below(2))
        return put("get_inven.php", {item.second, below(16), below(16), 0}, item.second < 90000 ? 0 : 1);
    }
  }
  void store() {
    if (below(4)) return;
    Json::Value answer = play("put_inven.php", "{" + any(60000, 300000) + "}");
    if (answer["result"] != "1") return;
    mine.things.erase(chosen);
    ++mine.stock[{0, number(answer["object_no"])}];
  }
  void sell() {
    if (below(3)) return;
    Json::Value answer = play("sell_object.php", "{" + any(120000, 300000) + "}");
    if (answer["result"] != "1") return;
    mine.things.erase(chosen);
    mine.purse["gold"] += number(answer["reward_gold"]);
  }
  void move() {
    const std::string thing = any(0, 300000);
    const int64_t x = below(16), y = below(16);
    Json::Value answer = play("edit_object.php", "{" + thing + ",'new_x':" + std::to_string(x) +
                                                     ",'new_y':" + std::to_string(y) + ",'new_direct':0}");
    if (answer["result"] == "1") mine.things[chosen] = {mine.things[chosen].no, x, y, 0};
  }
  void harvest() {
    Json::Value answer = play("harvest_material.php", "{" + any(10000, 49999) + ",'care_state':1}");
    if (answer["result"] != "1") return;
    mine.purse[material(answer["results"]["material_id"])] += number(answer["results"]["material_count"]);
    if (number(answer["results"]["reward_xp"]) > 0) earn(answer["pickup"]);
  }
  void cook() {
    static const std::map<int64_t, std::pair<const char*, int>> recipes = {
        {90000, {"material1", 6}}, {100000, {"material2", 6}}, {110000, {"material3", 6}}};
    Json::Value answer = play("start_cook.php", "{" + any(90000, 119999) + "}");
    if (answer["result"] != "1") return;
    const auto& [name, count] = recipes.at(mine.things[chosen].no);
    mine.purse[name] -= count;
  }
  void serve() {
    Json::Value answer = play("harvest_food.php", "{" + any(90000, 119999) + "}");
    if (answer["result"] != "1") return;
    earn(answer["pickup_xp"]);
    if (number(answer["results"]["reward_item"]) >= 0)
      ++mine.stock[{2, number(answer["results"]["reward_item"])}];
  }
  void settle() {
    const std::string sales = std::to_string(below(9));
    Json::Value answer =
        play("sales_settlement.php", "{" + any(120000, 129999) + ",'food_id':201,'food_count':" + sales +
                                         ",'tip_count':" + sales + "}");
    if (answer["result"] == "1") mine.purse["gold"] += number(answer["add_gold"]);
  }
  void sellMaterial() {
    const std::string no = std::to_string(101 + below(4));
    Json::Value answer = play("sell_material.php",
                              "{'material_id':" + no + ",'sell_count':" + std::to_string(1 + below(6)) + "}");
    if (answer["result"] != "1") return;
    mine.purse[material(answer["material_id"])] -= number(answer["sell_count"]);
    mine.purse["gold"] += number(answer["sell_gold"]);
  }
  void hurry() {
    const bool isFarm = below(2) == 0;
    Json::Value answer = isFarm ? play("instantly_growth.php", "{" + any(10000, 49999) + "}")
                                : play("instantly_cook.php", "{" + any(90000, 119999) + "}");
    if (answer["result"] == "1") mine.purse["coupon"] -= number(answer["coupon"]);
  }
  void mission() {
    play("start_mission.php", "{'mission_no':" + std::to_string(next) + "}");
    Json::Value answer = play("get_complete_mission.php", "{}");
    if (answer["result"] != "1") return;
    mine.purse["gold"] += number(answer["reward_gold"]);
    mine.purse["coupon"] += number(answer["reward_coupon"]);
    earn(answer);
    for (const Json::Value& no : answer["mission_list"]) next = number(no);
  }
  void coverFloor() {
    Json::Value answer = play("object_all_install.php", "{'object_no':170000}");
    if (answer["result"] != "1") return;
    spend(answer["results"]);
    earn(answer["pickup"]);
    std::erase_if(mine.things, [&](const auto& entry) {
      bool isFloor = entry.second.no >= 170000 && entry.second.no < 180000;
      if (isFloor) ++mine.stock[{0, entry.second.no}];
      return isFloor;
    });
    for (const Json::Value& tile : answer["results"]["object_list"]) {
      mine.things[number(tile["object_key"])] = {number(tile["object_no"]), number(tile["x"]),
                                                 number(tile["y"]), number(tile["direction"])};
    }
    mine.stock[{0, 170000}] = number(answer["results"]["inven_count"]);
  }
  void expand() {
    Json::Value answer = play("buy_expand.php", "{'expand_id':" + std::to_string(below(2) ? 102 : 202) + "}");
    if (answer["result"] == "1") spend(answer);
  }
  void news() {
    Json::Value answer = play("get_notify.php", "{}");
    for (const char* name : {"gold", "coupon", "xp", "level"}) mine.purse[name] = number(answer[name]);
    for (const Json::Value& gift : answer["gift_list"]) {
      if (gift["type"] == "3") mine.stock[{0, number(gift["object_no"])}] += number(gift["count"]);
    }
  }

  Books mine;
  int64_t chosen = 0, next = 1001;
  std::mt19937 random{11};
};

TEST_F(BooksTest, BalanceWhateverHappens) {
  const std::function<void()> deeds[] = {[&] { buy(); },
                                         [&] { buy(); },
                                         [&] { buy(); },
                                         [&] { takeOut(); },
                                         [&] { store(); },
                                         [&] { sell(); },
                                         [&] { move(); },
                                         [&] { harvest(); },
                                         [&] { harvest(); },
                                         [&] { cook(); },
                                         [&] { serve(); },
                                         [&] { settle(); },
                                         [&] { mission(); },
                                         [&] { sellMaterial(); },
                                         [&] { hurry(); },
                                         [&] { news(); },
                                         [&] { expand(); },
                                         [&] {
                                           if (below(20) == 0) coverFloor();
                                         }};
  mine = read(home);
  for (int i = 0; i < 600 && !HasFailure(); ++i) {
    now += below(40);
    deeds[below(std::size(deeds))]();
    if (i % 100 == 99) compare();
  }
  EXPECT_GE(mine.purse["level"], 2);
  EXPECT_GT(mine.things.size(), 20u);
}

}  // namespace

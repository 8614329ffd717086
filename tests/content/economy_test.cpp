// Checks the databases of the sample game: references, prices, missions and texts.
#include <gtest/gtest.h>
#include <sqlite3.h>

#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <functional>
#include <map>
#include <set>
#include <sstream>

#include "Classes/core/ObjectKindsSql.h"

namespace {

using Row = std::vector<std::string>;

class Economy : public testing::Test {
 protected:
  static void SetUpTestSuite() {
    const char* place = std::getenv("MG3_CONTENT");
    content = place ? place : CONTENT;
    sqlite3_open_v2(":memory:", &database, SQLITE_OPEN_READWRITE | SQLITE_OPEN_URI, nullptr);
    addKindFunctions(database);
    attach(content + "/download/files/dataDb/datadb", "design");
    attach(content + "/download/files/languageDb/languagedb", "lang");
    attach(content + "/GameCenterDb", "center");
    attach(content + ".server/rulesdb", "rules");
  }

  static void TearDownTestSuite() { sqlite3_close(database); }

  static void attach(const std::string& file, const char* name) {
    sqlite3_stmt* statement = nullptr;
    std::string sql = std::string("ATTACH ? AS ") + name;
    sqlite3_prepare_v2(database, sql.c_str(), -1, &statement, nullptr);
    sqlite3_bind_text(statement, 1, ("file:" + file + "?mode=ro").c_str(), -1, SQLITE_TRANSIENT);
    sqlite3_step(statement);
    ASSERT_EQ(SQLITE_OK, sqlite3_finalize(statement)) << file << " is missing: make the content first";
  }

  static std::vector<Row> query(const std::string& sql) {
    std::vector<Row> rows;
    sqlite3_stmt* statement = nullptr;
    EXPECT_EQ(SQLITE_OK, sqlite3_prepare_v2(database, sql.c_str(), -1, &statement, nullptr))
        << sqlite3_errmsg(database) << " in " << sql;
    while (statement && sqlite3_step(statement) == SQLITE_ROW) {
      Row& row = rows.emplace_back();
      for (int i = 0; i < sqlite3_column_count(statement); i++) {
        const unsigned char* text = sqlite3_column_text(statement, i);
        row.push_back(text ? reinterpret_cast<const char*>(text) : "");
      }
    }
    sqlite3_finalize(statement);
    return rows;
  }

  static std::string ofKind(int kind) { return "type=" + std::to_string(kind); }

  static int number(const std::string& sql) {
    std::vector<Row> rows = query(sql);
    return rows.empty() ? 0 : std::atoi(rows[0][0].c_str());
  }

  // Returns the rows that `sql` finds, as one text. Most tests look for wrong rows, and expect "".
  static std::string found(const std::string& sql) {
    std::string text;
    for (const Row& row : query(sql)) {
      for (const std::string& cell : row) text += cell + " ";
      text += "; ";
    }
    return text;
  }

  static inline std::string content;
  static inline sqlite3* database = nullptr;
};

TEST_F(Economy, NoRecordPointsAtAMissingOne) {
  const struct {
    const char *table, *column, *target;
    std::string when = "1";
  } links[] = {
      {"fixedObjectT", "materialNo", "growObjectT", "is_field(type)"},
      {"fixedObjectT", "foodNo1", "growObjectT", "is_cook_table(type)"},
      {"fixedObjectT", "no", "cookTableT", "is_cook_table(type)"},
      {"fixedObjectT", "no", "sellTableT", ofKind(ObjectKind::SellTable)},
      {"fixedObjectT", "touchRewardNo", "touchRewardT", "touchRewardNo>0"},
      {"fixedObjectT", "reqItemNo1", "itemT", "reqItemNo1>=0"},
      {"fixedObjectT", "reqItemNo2", "itemT", "reqItemNo2>=0"},
      {"fixedObjectT", "reqItemNo3", "itemT", "reqItemNo3>=0"},
      {"fixedObjectT", "imageKind", "lang.mainmenutextT", ofKind(ObjectKind::MainCookTable)},
      {"fixedObjectT", "imageKind", "lang.sidemenutextT", ofKind(ObjectKind::SideCookTable)},
      {"fixedObjectT", "imageKind", "lang.drinkmenutextT", ofKind(ObjectKind::DrinkCookTable)},
      {"cookTableT", "employeeNo", "characterT"},
      {"sellTableT", "employeeNo1", "characterT"},
      {"sellTableT", "employeeNo2", "characterT", "employeeNo2>0"},
      {"charWordT", "charNo", "characterT"},
      {"growObjectT", "rewardItemNo_1", "itemT", "groupType=3"},
      {"growObjectT", "rewardItemNo_2", "itemT", "groupType=3"},
      {"growObjectT", "rewardItemNo_3", "itemT", "groupType=3"},
      {"growObjectT", "rewardItemNo_4", "itemT", "groupType=3"},
      {"collectionT", "requiredItemNo1", "itemT"},
      {"collectionT", "requiredItemNo2", "itemT"},
      {"collectionT", "requiredItemNo3", "itemT"},
      {"collectionT", "requiredItemNo4", "itemT"},
      {"awardT", "rewardFixedObjectNo", "fixedObjectT"},
      {"missionT", "marketLinkNo", "fixedObjectT", "marketLinkType='OBJ_NO'"},
      {"missionT", "marketLinkNo", "expandT", "marketLinkType='EXPAND_NO'"},
      {"miniBoardRewardT", "reward_no", "fixedObjectT", "reward_type=4"},
      {"miniGachaRewardT", "reward_no", "fixedObjectT", "reward_type=4"},
      {"levelT", "linkedMission1", "missionT", "linkedMission1>=0"},
      {"levelT", "linkedMission2", "missionT", "linkedMission2>=0"},
      {"levelT", "no", "rules.incomeT"},
      {"rules.missionGoalT", "next1", "missionT", "next1>=0"},
      {"rules.missionGoalT", "next2", "missionT", "next2>=0"},
      {"rules.missionGoalT", "unlockObjectNo", "fixedObjectT", "unlockObjectNo>=0"},
      {"rules.dailyMissionT", "sub1", "dailySubMissionT"},
      {"rules.dailyMissionT", "sub2", "dailySubMissionT"},
      {"rules.dailyMissionT", "sub3", "dailySubMissionT"},
      {"rules.eventMissionT", "rewardObjectNo", "fixedObjectT"},
      {"rules.rouletteRewardT", "rewardNo", "fixedObjectT", "rewardType=4"},
      {"rules.treasureRewardT", "rewardNo", "fixedObjectT", "rewardType=4"},
      {"rules.shareRewardT", "rewardNo", "fixedObjectT", "rewardType=3"},
      {"rules.promotionT", "rewardNo", "fixedObjectT", "rewardType=3"},
      {"rules.startObjectT", "objectNo", "fixedObjectT"},
      {"rules.startItemT", "itemNo", "itemT", "itemType=2"},
      {"rules.neighbourObjectT", "objectNo", "fixedObjectT"},
      {"rules.neighbourObjectT", "neighbour", "rules.neighbourT"},
      {"rules.neighbourObjectT", "foodNo", "growObjectT", "foodNo>0"},
      {"rules.neighbourT", "floorNo", "fixedObjectT", "floorNo>0"},
      {"rules.neighbourT", "wallNo", "fixedObjectT", "wallNo>0"},
      {"rules.neighbourT", "lawnNo", "fixedObjectT", "lawnNo>0"},
  };
  for (const auto& link : links) {
    std::ostringstream sql;
    sql << "SELECT " << link.column << " FROM " << link.table << " WHERE " << link.when << " AND "
        << link.column << " NOT IN (SELECT no FROM " << link.target << ")";
    EXPECT_EQ("", found(sql.str())) << link.table << "." << link.column << " without a row in "
                                    << link.target;
  }
}

TEST_F(Economy, FestivalsAndCodesCanBeUsed) {
  for (const Row& festival : query("SELECT no FROM rules.eventMissionT")) {
    for (const char* picture : {"_icon.png", "_table.png"}) {
      const std::string name = "event_" + festival[0] + picture;
      EXPECT_TRUE(std::ifstream(content + ".server/pictures/" + name)) << name << " is missing";
    }
  }
  EXPECT_EQ("", found("SELECT code FROM rules.promotionT WHERE length(code)<>16 OR rewardType NOT IN (1,2,3)"));
}

// Some code reads an object's kind from its number, other code from its `type`: both must agree.
TEST_F(Economy, EveryKindOfObjectIsForSaleUnderItsNumbers) {
  EXPECT_EQ("", found("SELECT no FROM fixedObjectT WHERE type <> no / 10000"));
  static_assert(kindOfObject(ObjectNo::MenuBoard) == ObjectKind::BottomDecoration);
  for (int kind = ObjectKind::FarmPen; kind <= ObjectKind::Headhunter; ++kind) {
    const std::string all = " FROM fixedObjectT WHERE " + ofKind(kind);
    EXPECT_GE(number("SELECT count(*)" + all + " AND isDelete=0 AND limitedType<2"), 3) << kind;
    const int area = isOnFarm(kind) ? 0 : 1;
    const int fixedType = kind == ObjectKind::BottomTile || kind == ObjectKind::FarmTile ? 1
                          : kind == ObjectKind::WallTile                                 ? 2
                          : kind == ObjectKind::WallDecoration                           ? 3
                                                                                         : 4;
    std::ostringstream sql;
    sql << "SELECT no" << all << " AND NOT (groupType=" << area << " AND fixedType=" << fixedType << ")";
    EXPECT_EQ("", found(sql.str())) << kind;
  }
  // A chair fits exactly beside a table only if both have the same size.
  EXPECT_EQ("", found("SELECT no FROM fixedObjectT WHERE (" + ofKind(ObjectKind::Table) + " OR " +
                      ofKind(ObjectKind::Chair) + ") AND (width<>2 OR height<>2)"));
  EXPECT_EQ(
      "", found("SELECT no FROM fixedObjectT WHERE " + ofKind(ObjectKind::Chair) + " AND directionCount<>4"));
  // A fishing place covers the two rows of tiles at the water.
  EXPECT_EQ(
      "", found("SELECT no FROM fixedObjectT WHERE " + ofKind(ObjectKind::FishingPlace) + " AND height<>2"));
  EXPECT_EQ("", found("SELECT no FROM fixedObjectT WHERE is_field(type) AND totalGrowStep NOT IN (1,3)"));
  EXPECT_EQ("", found("SELECT imageName FROM fixedObjectT GROUP BY imageName HAVING count(*)>1"));
  EXPECT_EQ("", found("SELECT no FROM lang.fixedObjectTextT WHERE name_us=''"));
  // The shop sorts by marketOrder, and objects for lower levels must come first.
  EXPECT_EQ("", found("SELECT no FROM fixedObjectT WHERE marketOrder / 100 <> enabledLevel"));
}

// The description of a stove names the ingredients for one cooking, as "Chicken 12".
TEST_F(Economy, StovesTellWhatTheirDishNeeds) {
  EXPECT_EQ("", found(R"(
      SELECT stove.no, material.name_us, foodOutput1 * CASE material.no WHEN 101 THEN requiredMaterialNum_1
        WHEN 102 THEN requiredMaterialNum_2 WHEN 103 THEN requiredMaterialNum_3 ELSE requiredMaterialNum_4 END AS need
      FROM fixedObjectT stove JOIN growObjectT dish ON dish.no = foodNo1
      JOIN lang.fixedObjectTextT told ON told.no = stove.no
      JOIN lang.growObjecttextT material ON material.no BETWEEN 101 AND 104
      WHERE is_cook_table(stove.type)
        AND (need > 0) <>
          (instr(replace(infoDesc_us, char(160), ' ') || ' ', material.name_us || ' ' || need || ' ') > 0))"));
}

TEST_F(Economy, AreasGrowStepByStep) {
  for (int type : {0, 1}) {
    std::string area = " FROM expandT WHERE type=" + std::to_string(type);
    EXPECT_EQ(number("SELECT count(*)" + area), number("SELECT max(level)" + area));
    EXPECT_EQ(number("SELECT count(*)" + area), number("SELECT count(DISTINCT width)" + area));
    EXPECT_LE(number("SELECT max(max(width, height))" + area), 63);
  }
  EXPECT_EQ("", found("SELECT a.no FROM expandT a JOIN expandT b ON a.type=b.type AND a.level=b.level-1 WHERE"
                      " a.width>=b.width OR a.enabledLevel>=b.enabledLevel OR a.cost>=b.cost"
                      " OR a.cookTableLimitNum>b.cookTableLimitNum"));
}

// Adds up the gold that a player gets by the end of each level: start money, rewards for new levels, and sold
// dishes. Assumes that half of the experience brings no gold, and that the other half comes from the unlocked
// dish with the least gold for each point.
TEST_F(Economy, EveryPriceCanBeEarnedByTheLevelThatUnlocksIt) {
  double gold = number("SELECT value FROM rules.constantT WHERE name='gold'"), before = 0;
  int coupons = number("SELECT value FROM rules.constantT WHERE name='coupon'");
  int last = number("SELECT max(no) FROM levelT");
  EXPECT_GE(last, 30);
  for (int level = 1; level <= last; level++) {
    std::string l = std::to_string(level);
    Row record = query("SELECT requiredXp, rewardGold, rewardCoupon FROM levelT WHERE no=" + l).at(0);
    double required = std::atof(record[0].c_str());
    EXPECT_GT(required, before) << level;
    int perXp = number(
        "SELECT min(foodOutput1 * cost_ / foodRewardXp1) FROM (SELECT o.*, g.cost AS cost_ FROM fixedObjectT "
        "o"
        " JOIN growObjectT g ON g.no=o.foodNo1 WHERE o.enabledLevel<=" +
        l + ")");
    gold += (required - before) / 2 * perXp;
    before = required;
    if (level > 1) {
      gold += std::atoi(record[1].c_str());
      coupons += std::atoi(record[2].c_str());
    }
    std::ostringstream tooDear;
    tooDear << " WHERE enabledLevel=" << level << " AND cost > CASE costType WHEN 0 THEN " << gold << " ELSE "
            << coupons << " END";
    EXPECT_EQ("", found("SELECT no, cost FROM fixedObjectT" + tooDear.str())) << gold << " gold, " << coupons;
    EXPECT_EQ("", found("SELECT no, cost FROM expandT" + tooDear.str())) << gold << " gold, " << coupons;
  }
  EXPECT_EQ("", found("SELECT no FROM fixedObjectT WHERE enabledLevel>" + std::to_string(last)));
  EXPECT_EQ("", found("SELECT no FROM fixedObjectT WHERE costType=0 AND cost>0 AND sellCostGold>=cost"));
  // An object that costs coupons must sell for less gold than those coupons are worth.
  EXPECT_EQ("", found("SELECT o.no FROM fixedObjectT o, chargeT gold, chargeT coupon WHERE o.costType=1 AND"
                      " gold.no=100 AND coupon.no=200 AND sellCostGold*coupon.reward>=o.cost*gold.reward"));
}

TEST_F(Economy, WhatCostsMoreGivesMore) {
  const struct {
    const char *types, *use;
  } kinds[] = {{"1,2,3,4", "materialOutput"},
               {"5", "volume"},
               {"6,7,8,20,21", "purify"},
               {"9,10,11", "foodOutput1 * (SELECT cost FROM growObjectT WHERE no = foodNo1)"},
               {"12,13,14,15,16,17,18,19", "popularity"},
               {"22,23,24,25,26,27", "ability"}};
  for (const auto& [types, use] : kinds) {
    const std::string things = "(SELECT fixedObjectT.*, " + std::string(use) +
                               " AS use FROM fixedObjectT WHERE costType = 0 AND isDelete = 0 AND type IN (" +
                               types + ") AND no NOT IN (60000, 60050))";
    EXPECT_EQ("", found("SELECT a.no, b.no FROM " + things + " a JOIN " + things +
                        " b USING (type, width, height) WHERE a.cost < b.cost AND a.use >= b.use"));
  }
  // `value` is an object's popularity for each piece of gold. It must not be clearly lower for furniture of
  // twice the price, and not higher for tiles than for furniture.
  const std::string nice =
      "(SELECT *, 1.0 * popularity / cost AS value FROM fixedObjectT WHERE costType = 0 AND isDelete = 0 AND "
      "type ";
  EXPECT_EQ(
      "",
      found("SELECT a.no, b.no FROM " + nice + "IN (12,13,14,15,18,19)) a JOIN " + nice +
            "IN (12,13,14,15,18,19)) b USING (type) WHERE a.cost * 2 < b.cost AND a.value > b.value * 1.05"));
  EXPECT_EQ("", found("SELECT a.no, b.no FROM " + nice + "IN (16,17)) a JOIN " + nice +
                      "IN (14,15,18,19)) b WHERE a.value > b.value"));
  // A building that cleans the farm must do so better than any four landscape objects that the player can buy
  // for gold at the same level: these cover as much ground.
  EXPECT_EQ(
      "",
      found("SELECT a.no, b.no FROM fixedObjectT a JOIN fixedObjectT b ON b.type = 8 AND b.costType = 0 AND"
            " b.enabledLevel <= a.enabledLevel WHERE a.type = 6 AND a.purify > 0 AND b.purify * 4 >= "
            "a.purify"));
}

// Objects that give gold when touched repay their price after five hours at the earliest. Buying objects for
// an award and selling them again loses at least as much gold as the award brings.
TEST_F(Economy, OwningThingsBringsNoQuickProfit) {
  EXPECT_EQ("", found("SELECT o.no FROM fixedObjectT o JOIN touchRewardT t ON t.no = touchRewardNo"
                      " JOIN rules.touchGoldT g ON g.no = o.no"
                      " WHERE costType = 0 AND isDelete = 0 AND touchGold * 5 * 3600 / delay > cost"));
  const std::string loss =
      "(SELECT min(cost - sellCostGold) FROM fixedObjectT WHERE costType = 0 AND cost > 0 AND isDelete = 0"
      " AND groupType = 0 AND type NOT IN (20, 21))";
  for (const char* step : {"targetCount1 - targetCount0) * LOSS < rewardGold1",
                           "targetCount2 - targetCount1) * LOSS < rewardGold2"}) {
    std::string rule = step;
    rule.replace(rule.find("LOSS"), 4, loss);
    EXPECT_EQ(
        "",
        found("SELECT no FROM awardT JOIN rules.awardGoalT USING (no) WHERE goal = 'OWN_FARM' AND (" + rule));
  }
}

// A coupon is worth the gold that the player can buy for what one coupon costs in real money.
TEST_F(Economy, CouponsBuyNoProfit) {
  const std::string worth =
      "(SELECT gold.reward / coupon.reward FROM chargeT gold, chargeT coupon WHERE gold.no=100 AND"
      " coupon.no=200)";
  EXPECT_EQ(
      "",
      found("SELECT no FROM rules.missionGoalT WHERE finishCoupon > 0 AND (finishCoupon - rewardCoupon) * " +
            worth + " < rewardGold"));
  EXPECT_EQ(
      "",
      found(
          "SELECT no FROM rules.missionGoalT WHERE finishCoupon > 0 AND (unlockObjectNo > 0 OR no = 1005)"));
  EXPECT_EQ(
      "",
      found("SELECT c.no FROM collectionT c JOIN itemT i ON i.no IN (requiredItemNo1, requiredItemNo2,"
            " requiredItemNo3, requiredItemNo4) GROUP BY c.no HAVING rewardType=1 AND reward > sum(cost) * " +
            worth + " OR rewardType=2 AND reward > sum(cost)"));
}

TEST_F(Economy, EveryDishCanBeCookedWhenItsTableIsForSale) {
  for (const Row& table : query("SELECT o.no, o.enabledLevel, o.foodOutput1, g.requiredMaterialNum_1,"
                                " g.requiredMaterialNum_2, g.requiredMaterialNum_3, g.requiredMaterialNum_4"
                                " FROM fixedObjectT o JOIN growObjectT g ON g.no=o.foodNo1"
                                " WHERE is_cook_table(o.type)")) {
    int need = 0;
    for (int material = 0; material < 4; material++) {
      int each = std::atoi(table[3 + material].c_str());
      need += each * std::atoi(table[2].c_str());
      if (each == 0) continue;
      EXPECT_GT(number("SELECT count(*) FROM fixedObjectT o JOIN growObjectT g ON g.no=o.materialNo WHERE"
                       " o.costType=0 AND g.type=" +
                       std::to_string(material) + " AND o.enabledLevel<=" + table[1]),
                0)
          << table[0] << " needs material " << material;
    }
    EXPECT_GT(need, 0) << table[0];
    EXPECT_GE(number("SELECT sum(volume) FROM fixedObjectT WHERE enabledLevel<=" + table[1]), need)
        << table[0] << ": the barns are too small";
  }
}

// Returns why a mission cannot be finished, or "".
std::string obstacle(const std::string& goal, const std::string& target, int count,
                     const std::set<std::string>& unlocked,
                     const std::function<int(const std::string&)>& number) {
  std::string object = " FROM fixedObjectT WHERE isDelete=0 AND limitedType<2 AND ";
  if (goal == "OWN_NO") {
    if (!number("SELECT count(*)" + object + "no=" + target)) return "not for sale";
    if (number("SELECT limitedType" + object + "no=" + target) == 1 && !unlocked.count(target))
      return "locked";
    return count > 1 && number("SELECT \"unique\"" + object + "no=" + target) ? "only one can be had" : "";
  }
  if (goal == "OWN_TYPE") return number("SELECT count(*)" + object + "type=" + target) ? "" : "no such type";
  if (goal == "COOK")
    return target == "0" || number("SELECT count(*)" + object + "foodNo1=" + target) ? "" : "no dish";
  if (goal == "HARVEST") {
    return target == "0" || number("SELECT count(*)" + object + "materialNo=" + target) ? ""
                                                                                        : "no such material";
  }
  if (goal == "OWN_SIZE")
    return number("SELECT count(*) FROM expandT WHERE no=" + target) ? "" : "no such size";
  if (goal == "LEVEL") return count <= number("SELECT max(no) FROM levelT") ? "" : "too high";
  if (goal == "POPULARITY") {
    return count <= number("SELECT sum(popularity)" + object + "groupType=1 AND costType=0") ? ""
                                                                                             : "too high";
  }
  static const std::set<std::string> always = {"SELL",   "SELL_MATERIAL", "EARN_GOLD", "TRADE", "BATCH",
                                               "TOUCH",  "PLACE",         "VISIT",     "CARE",  "CREW",
                                               "FRIEND", "OWN_FARM",      "EGG",       "FISH",  "ISLAND"};
  return always.count(goal) ? "" : "unknown goal";
}

TEST_F(Economy, EveryMissionCanBeFinished) {
  std::map<std::string, Row> goals;
  for (const Row& row :
       query("SELECT no, goal, target, goalCount, next1, next2, unlockObjectNo FROM rules.missionGoalT")) {
    goals[row[0]] = row;
  }
  std::set<std::string> reached, unlocked;
  std::vector<std::string> open = {"1001"};  // the first mission of every player
  for (const Row& level : query("SELECT linkedMission1, linkedMission2 FROM levelT")) {
    for (const std::string& no : level) {
      if (no != "-1") open.push_back(no);
    }
  }
  for (size_t i = 0; i < open.size(); i++) {
    if (!reached.insert(open[i]).second) continue;
    const Row& goal = goals[open[i]];
    ASSERT_EQ(7u, goal.size()) << open[i];
    EXPECT_EQ("", obstacle(goal[1], goal[2], std::atoi(goal[3].c_str()), unlocked, number))
        << "mission " << open[i];
    EXPECT_GT(std::atoi(goal[3].c_str()), 0) << open[i];
    unlocked.insert(goal[6]);
    for (const std::string& next : {goal[4], goal[5]}) {
      if (next != "-1") open.push_back(next);
    }
  }
  EXPECT_EQ(goals.size(), reached.size());
  EXPECT_EQ("OWN_NO 60000 1 ; ",
            found("SELECT goal, target, goalCount FROM rules.missionGoalT WHERE no=1005"));
  EXPECT_EQ("", found("SELECT no FROM missionT WHERE no>3999"));
  for (const char* table : {"dailyGoalT", "awardGoalT", "eventMissionT"}) {
    for (const Row& row : query(std::string("SELECT no, goal, target FROM rules.") + table)) {
      EXPECT_EQ("", obstacle(row[1], row[2], 1, unlocked, number)) << table << " " << row[0];
    }
  }
  // Until the restaurant opens, the start money and the rewards must pay for what the missions ask for.
  int purse = number("SELECT value FROM rules.constantT WHERE name='gold'") +
              number("SELECT sum(rewardGold) FROM rules.missionGoalT WHERE no<1005");
  EXPECT_GE(purse, number("SELECT sum(o.cost*m.goalCount) FROM rules.missionGoalT m JOIN fixedObjectT o ON"
                          " o.no=m.target WHERE m.goal='OWN_NO' AND m.no<=1005"));
}

TEST_F(Economy, TheShopNamesTheMissionThatUnlocksAThing) {
  EXPECT_EQ("", found("SELECT no FROM fixedObjectT WHERE limitedType=1 AND isDelete=0 AND no NOT IN"
                      " (SELECT unlockObjectNo FROM rules.missionGoalT)"));
  EXPECT_EQ(
      "", found("SELECT o.no FROM lang.fixedObjectTextT o JOIN rules.missionGoalT m ON unlockObjectNo=o.no OR"
                " (m.no=1005 AND target=o.no) JOIN lang.missiontextT t ON t.no=m.no WHERE"
                " instr(reqItemHint_us, t.name_us)=0"));
}

TEST_F(Economy, NothingStandsOnSomethingElse) {
  struct Place {
    std::string table, level;
  };
  std::vector<Place> places = {{"rules.startObjectT s", "1"}};
  for (const Row& who : query("SELECT no FROM rules.neighbourT")) {
    const std::string theirs = "(SELECT * FROM rules.neighbourObjectT WHERE neighbour=" + who[0] + ") s";
    places.push_back({theirs, "(SELECT iif(type=0, farmLevel, storeLevel) FROM rules.neighbourT WHERE no=" +
                                  who[0] + ")"});
  }
  for (const Place& place : places) {
    for (int area : {0, 1}) {
      const std::string kind = std::to_string(area);
      int side = number("SELECT width FROM expandT WHERE type=" + kind + " AND level=" + place.level);
      std::map<int, std::set<std::pair<int, int>>> takenOnLayer;
      std::set<std::pair<int, int>>& standing = takenOnLayer[0];
      if (area == 1) standing = {{4, side - 1}, {5, side - 1}};  // the door stays free
      for (const Row& row :
           query("SELECT s.x, s.y, o.width, o.height, o.no,"
                 " iif(fixedType=4, 0, fixedType*10+direction) AS layer FROM " +
                 place.table + " JOIN fixedObjectT o ON o.no=s.objectNo WHERE o.groupType=" + kind)) {
        std::set<std::pair<int, int>>& taken = takenOnLayer[std::atoi(row[5].c_str())];
        int x = std::atoi(row[0].c_str()), y = std::atoi(row[1].c_str());
        for (int i = 0; i < std::atoi(row[2].c_str()); i++) {
          for (int j = 0; j < std::atoi(row[3].c_str()); j++) {
            EXPECT_TRUE(x - i >= 0 && x < side && y - j >= 0 && y < side) << row[4] << " in " << place.table;
            EXPECT_TRUE(taken.insert({x - i, y - j}).second) << row[4] << " in " << place.table;
          }
        }
      }
      EXPECT_GT(standing.size(), 20u) << area;
    }
  }
  EXPECT_LE(
      number("SELECT sum(pollution-purify) FROM fixedObjectT o JOIN rules.startObjectT s ON s.objectNo=o.no"),
      0);
}

TEST_F(Economy, MiniGamesHaveAllTheirRows) {
  EXPECT_EQ("",
            found("SELECT board_no FROM miniBoardT GROUP BY board_no HAVING count(DISTINCT board_index)<>25"
                  " OR count(DISTINCT fish_no)<>25 OR min(board_index)<>1 OR max(board_index)<>25"));
  EXPECT_EQ(
      "",
      found("SELECT board_no FROM miniBingoRewardT GROUP BY board_no HAVING count(DISTINCT bingo_no)<>12"));
  EXPECT_EQ(number("SELECT count(DISTINCT board_no) FROM miniBoardT"),
            number("SELECT count(*) FROM miniBoardRewardT"));
  EXPECT_EQ("0 25 26 ; ", found("SELECT min(no), max(no), count(*) FROM miniCostT"));
  EXPECT_EQ(3,
            number("SELECT count(DISTINCT egg_type) FROM miniGachaRewardT WHERE egg_type BETWEEN 1 AND 3"));
  EXPECT_EQ("", found("SELECT sectorNo FROM rouletteData WHERE (endAngle-startAngle+360)%360<3"));
  EXPECT_EQ("", found("SELECT spot FROM treasureSmallSpot GROUP BY spot HAVING min(spotOrder)<>1 OR"
                      " max(spotOrder)<>count(*) OR count(*)<2"));
  EXPECT_EQ("",
            found("SELECT spot FROM treasureIland WHERE spot NOT IN (SELECT spot FROM treasureBigSpot JOIN"
                  " treasureShip USING (shipNo))"));
  EXPECT_EQ(
      4, number("SELECT (requiredItemNo1>=0)+(requiredItemNo2>=0)+(requiredItemNo3>=0)+(requiredItemNo4>=0)"
                " FROM collectionT WHERE no=0"));

  // The server takes the prices of the egg machine from its rules, the game from a file of its own.
  std::stringstream shown;
  shown << std::ifstream(SOURCES "/files/download/files/fluidImage/define/miniGachaDefine.plist").rdbuf();
  const Row prices[] = {{"egg_collection", "cost_by_collection"},
                        {"egg_coupon", "cost_by_coupon"},
                        {"egg_straight_coupon", "straightcost_by_coupon"},
                        {"egg_straight_count", "straightcount_by_count"}};
  for (const Row& price : prices) {
    const std::string taken =
        std::to_string(number("SELECT value FROM rules.constantT WHERE name='" + price[0] + "'"));
    EXPECT_NE(std::string::npos,
              shown.str().find("<key>" + price[1] + "</key><string>" + taken + "</string>"))
        << price[0];
  }
}

// Returns the letters of the values to fill in: "%d of %s, 5%%" gives "ds".
std::string conversions(const std::string& text) {
  std::string letters;
  for (size_t i = text.find('%'); i < text.size(); i = text.find('%', i + 1)) {
    size_t end = text.find_first_not_of("0123456789.-+", i + 1);
    if (end == std::string::npos) break;
    if (text[end] != '%') letters += text[end];
    i = end;
  }
  return letters;
}

// For each table and column: the numbers of the texts into which the game fills values, each with the letters
// that `conversions` returns. The other texts in that column take no values.
const std::map<std::string, std::map<int, std::string>> filled = {
    {"lang.texttextT text",
     {{503, "dd"}, {600, "d"},   {900, "d"},  {1000, "s"},   {1001, "s"},  {1300, "dd"}, {1301, "dd"},
      {1400, "s"}, {1403, "ss"}, {1611, "d"}, {1612, "d"},   {1613, "d"},  {1615, "d"},  {1616, "d"},
      {1617, "d"}, {1619, "sd"}, {1622, "s"}, {1703, "sss"}, {1707, "d"},  {1708, "d"},  {1709, "d"},
      {1715, "d"}, {1716, "d"},  {1717, "d"}, {1718, "sd"},  {10003, "d"}, {10006, "d"}}},
    {"lang.popuptextT text",
     {{101, "d"},  {102, "d"}, {107, "s"},  {109, "d"}, {201, "d"},  {304, "s"},  {305, "d"},   {400, "s"},
      {403, "d"},  {404, "d"}, {411, "sd"}, {412, "s"}, {413, "sd"}, {414, "sd"}, {417, "sd"},  {501, "dd"},
      {601, "dd"}, {803, "s"}, {804, "s"},  {807, "s"}, {808, "sd"}, {809, "sd"}, {810, "ssd"}, {811, "s"},
      {903, "d"},  {904, "d"}, {905, "sd"}, {906, "d"}, {1000, "d"}, {1102, "d"}}},
    {"lang.gamecentertextT text",
     {{211, "s"}, {213, "s"}, {220, "d"}, {229, "s"}, {271, "d"}, {272, "d"},  {273, "d"}, {275, "d"},
      {274, "d"}, {277, "d"}, {278, "d"}, {279, "d"}, {280, "d"}, {281, "sd"}, {284, "d"}, {333, "d"},
      {348, "d"}, {349, "d"}, {350, "s"}, {357, "s"}, {401, "s"}, {405, "s"}}},
    {"center.gameCenterText text",
     {{3, "s"},       {5, "s"},   {12, "s"},  {25, "d"},  {26, "d"}, {29, "dd"}, {30, "s"},
      {32, "d"},      {33, "s"},  {34, "s"},  {35, "d"},  {44, "d"}, {47, "d"},  {48, "s"},
      {49, "s"},      {52, "s"},  {59, "s"},  {68, "u"},  {71, "d"}, {78, "dd"}, {94, "d"},
      {118, "ddddd"}, {128, "s"}, {132, "d"}, {133, "ds"}}},
    {"lang.awardtextT desc",
     {{1, "d"}, {2, "d"}, {3, "d"}, {4, "d"}, {5, "d"}, {6, "d"}, {7, "d"}, {8, "d"}}},
    {"lang.uitextT text", {{257, "s"}, {258, "s"}, {259, "s"}, {260, "s"}, {261, "s"}}},
    {"lang.minigametextT text", {}},
    {"lang.introtextT text", {}},
    {"lang.promotiontextT text", {}},
    {"lang.popuptextT title", {}},
    {"lang.fixedObjectTextT name", {}},
    {"lang.missiontextT desc", {}},
    {"lang.dailySubMissiontextT text", {}},
};

TEST_F(Economy, EveryTextHasTheConversionsItsCallerFills) {
  for (const auto& [place, expected] : filled) {
    std::string table = place.substr(0, place.find(' ')), column = place.substr(place.find(' ') + 1) + "_us";
    for (const Row& row : query("SELECT no, " + column + " FROM " + table)) {
      auto wanted = expected.find(std::atoi(row[0].c_str()));
      EXPECT_EQ(wanted == expected.end() ? "" : wanted->second, conversions(row[1]))
          << table << " " << row[0] << ": " << row[1];
    }
  }
}

TEST_F(Economy, EveryTextTheScreensAskForIsThere) {
  const struct {
    const char *table, *numbers;
  } asked[] = {
      {"lang.uitextT",
       "1-4 8-33 38-42 44 46 48 51-55 58 59 61 64 66 68 70 71 73 75-80 86 88 90-95 97 99 103-106 109 113-116 "
       "118"
       " 120-122 124 126 128 130 132 134 136 138 140 142 144 146 149 150 154-157 159 161 163 165 168 170 172 "
       "176 179"
       " 180 182 183 185 187 189 191 196-204 206 208 210 212 214 216 218 220 222 224 226 228 230 232-235 "
       "238-248"
       " 250-264"},
      {"lang.texttextT",
       "100 101 300-303 403 404 500-504 600-602 700-703 800-807 900-904 1000 1001 1100 1101 1200-1203 1300 "
       "1301 1400 "
       "1402"
       " 1500-1502 1600-1622 1700-1718 1800-1806 1809 1811-1813 10000-10006"},
      {"lang.popuptextT",
       "101 102 104-111 201 204 300 301 303-305 400-414 500 501 600-606 800-805 807-814 900-908 1000 "
       "1100-1102 1200"},
      {"lang.gamecentertextT",
       "1-9 15-27 33 36 38 40 42 44 46 48 50 52 54 57 59 61 63 65 69 71 73 75-77 79 80 87 88 90 92 94 96 98 "
       "100 102"
       " 104 107 108 110 112 114 116 118 120 122 124 126 127 129 132 133 135 139 141 145 147 149-152 154 156 "
       "158 160"
       " 162 164 166 168-170 172 175 177 179 180 186 190 198-203 205-216 220 223 224 226-230 253 257 267 "
       "271-274"
       " 276-284 292 295 309 329-342 344 346 348-350 357 365 370 378 379 388-390 393 401 405 406"},
      {"center.gameCenterText",
       "1-9 11-20 22-27 29-37 40-49 51 52 54-61 63-78 80 84 89 91 94 96-105 107 108 110-135"},
      {"lang.minigametextT", "1 3 5 7 9 11-13 16 17 19 21 23 25 27 29-36"},
      {"lang.introtextT", "1-4 7-17"},
      {"lang.promotiontextT", "1 6 10"},
      {"lang.languagetextT", "1-13"},
  };
  for (const auto& [table, numbers] : asked) {
    std::set<int> there;
    for (const Row& row : query(std::string("SELECT no FROM ") + table))
      there.insert(std::atoi(row[0].c_str()));
    std::istringstream words(numbers);
    for (std::string word; words >> word;) {
      size_t dash = word.find('-');
      int first = std::stoi(word),
          last = dash == std::string::npos ? first : std::stoi(word.substr(dash + 1));
      for (int no = first; no <= last; no++) EXPECT_TRUE(there.count(no)) << table << " " << no;
    }
  }
}

// The type of a popup decides which buttons it has.
TEST_F(Economy, PopupsOfferTheButtonsTheirListenersWaitFor) {
  EXPECT_EQ("", found("SELECT no FROM popupT WHERE no IN (107,403,404,413,417,812,814,1000) AND type<>3"));
  EXPECT_EQ("", found("SELECT no FROM popupT WHERE no BETWEEN 405 AND 410 AND type<>1"));
  EXPECT_EQ("8 6 5 ; ",
            found("SELECT (SELECT type FROM popupT WHERE no=101), (SELECT type FROM popupT WHERE no=500),"
                  " (SELECT type FROM popupT WHERE no=501)"));
}

}  // namespace

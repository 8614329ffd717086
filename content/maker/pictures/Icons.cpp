// Lists the icons to draw, most of them for records of content/data, and some pictures of mini-games.
#include <cstdio>
#include <map>
#include <set>

#include "PictureSteps.h"
#include "Stock.h"
#include "Tsv.h"

namespace {

// The sheets of the fixed objects' icons, in the order of the object types, which begin at 1.
constexpr const char* kObjectSheets[] = {
    "Farm_farmpen",      "Farm_farmseed",    "Farm_fruittree",  "Farm_fishingplace", "Farm_storage",
    "Farm_building",     "Farm_deco",        "Farm_landscape",  "Store_cooktable_a", "Store_cooktable_b",
    "Store_cooktable_c", "Store_keeptable",  "Store_selltable", "Store_table",       "Store_chair",
    "Store_walltile",    "Store_bottomtile", "Store_walldeco",  "Store_bottomdeco",  "Farm_farmtile",
    "Farm_fence",        "Store_manager",    "Store_chef",      "Store_escort",      "Store_digest",
    "Store_entertainer", "Store_headhunter",
};

constexpr Size kObjectIcon{130, 112};
constexpr Size kGoodsIcon{110, 104};

struct Icon {
  std::string sheet;
  std::string name;
  Size size;
};

struct Record {
  const TsvTable& table;
  const TsvTable::Row& row;

  const std::string& text(const char* column) const { return table.cell(row, column); }
  int number(const char* column) const { return std::atoi(text(column).c_str()); }
};

template <typename... Values>
std::string filled(const char* format, Values... values) {
  char text[100];
  std::snprintf(text, sizeof text, format, values...);
  return text;
}

Icon objectIcon(const Record& object) {
  int type = object.number("type");
  if (type < 1 || type > int(std::size(kObjectSheets))) return {};
  int serial = object.number("no") / 10 % 1000;
  return {filled("fixedObject%s_%d", kObjectSheets[type - 1], serial / 100 * 100),
          "menuicon_" + object.text("imageName") + ".png", kObjectIcon};
}

Icon goodsIcon(const Record& goods) {
  int type = goods.number("type");
  if (goods.number("groupType") == 2) return {"material", filled("material_%d.png", type), kGoodsIcon};
  return {"food", filled("food_%d_%d.png", type, goods.number("kind")), kGoodsIcon};
}

Icon expandIcon(const Record& area) {
  return {"areaExapnd", filled("menuicon_expand_%d_%d.png", area.number("type"), area.number("level")),
          kObjectIcon};
}

Icon chargeIcon(const Record& product) { return {"charge", product.text("imageName") + ".png", {116, 104}}; }

Icon itemIcon(const Record& item) { return {"item", filled("item_%03d.png", item.number("no")), {60, 60}}; }

Icon collectionIcon(const Record& collection) {
  return {"collection", filled("collection_%02d.png", collection.number("no")), {110, 104}};
}

constexpr const char* kMissionPlate = "plate paper r=13 edge=ink size=68,59 + ";
constexpr const char* kRim = " outline=2 rim=ink inset=1";

Icon missionIcon(const Record& mission) {
  return {"mission", filled("ms_icon_%03d.png", mission.number("icon")), {76, 66}};
}

struct IconTable {
  const char* file;
  Icon (*iconOf)(const Record&);
  bool hasRim = false;  // an emoji gets an outline
};

constexpr IconTable kTables[] = {
    {"fixedObjectT", objectIcon}, {"growObjectT", goodsIcon, true},  {"expandT", expandIcon},
    {"chargeT", chargeIcon},      {"itemT", itemIcon, true},         {"collectionT", collectionIcon, true},
    {"missionT", missionIcon},    {"dailySubMissionT", missionIcon},
};

// Adds small pictures of the first collection's items, with which players can pay for two of the mini-games.
bool addPaymentIcons(const std::filesystem::path& data, std::vector<PictureGroup>& groups) {
  TsvTable collections, items;
  if (!readTsv(data / "collectionT.tsv", collections) || !readTsv(data / "itemT.tsv", items)) return false;
  if (collections.rows.empty()) return true;
  std::set<std::string> asked;
  for (const char* column : {"requiredItemNo1", "requiredItemNo2", "requiredItemNo3", "requiredItemNo4"}) {
    asked.insert(collections.cell(collections.rows[0], column));
  }
  for (const TsvTable::Row& item : items.rows) {
    const std::string& number = items.cell(item, "no");
    if (!asked.count(number)) continue;
    for (std::string game : {"bingo", "gacha"}) {
      PictureGroup& sheet = groupOf(groups, "fixed/images/minigame/" + game + "/ui.plist");
      std::string name = game + "_infoicon_item" + number;
      std::string recipe = "emoji " + items.cell(item, "~picture");
      sheet.lines.push_back({items.where(item), name + ".png", {22, 22}, recipe});
      sheet.lines.push_back({items.where(item), name + "_e.png", {22, 22}, recipe + " grey alpha=.6"});
    }
  }
  return true;
}

// Adds the roulette's wheel. A clockwise turn by an angle between a sector's `startAngle` and `endAngle`
// brings this sector to the top.
bool addRouletteWheel(const std::filesystem::path& data, std::vector<PictureGroup>& groups) {
  TsvTable table;
  if (!readTsv(data / "rouletteData.tsv", table)) return false;
  std::string recipe = "circle gold line=3";
  const char* shades[] = {"spend+15", "paper", "look+15", "gold+30"};
  for (size_t i = 0; i < table.rows.size(); i++) {
    Record sector{table, table.rows[i]};
    int start = sector.number("startAngle"), end = sector.number("endAngle");
    if (end <= start) end += 360;
    recipe += filled(" + slice %s ", shades[i % std::size(shades)]) + sector.text("~picture") +
              filled(" from=%d to=%d at=50%%,50%% size=364", -end, -start);
  }
  recipe += " + circle wood at=50%,50% size=96 + circle gold at=50%,50% size=80";
  groupOf(groups, "fixed/images/minigame/roulette/roulette.plist")
      .lines.push_back({table.file, "roule_circle.png", {388, 388}, recipe});
  return true;
}

}  // namespace

bool addIcons(const std::filesystem::path& source, std::vector<PictureGroup>& groups) {
  Stock stock;
  if (!stock.read(source / "pictures")) return false;
  if (!readPictureLists(source / "pictures/icons", groups)) return false;
  struct First {
    std::string picture, where;  // the "~picture", and the record that has it
  };
  std::map<std::string, First> drawn;  // by the names of the icons
  for (const PictureGroup& group : groups) {
    for (const PictureLine& line : group.lines) drawn[line.name];
  }
  for (const IconTable& kind : kTables) {
    TsvTable table;
    if (!readTsv(source / "data" / (std::string(kind.file) + ".tsv"), table)) return false;
    for (const TsvTable::Row& row : table.rows) {
      const std::string& picture = table.cell(row, "~picture");
      Icon icon = kind.iconOf({table, row});
      if (icon.name.empty() || picture.empty()) continue;
      const auto [shared, isNew] = drawn.try_emplace(icon.name, First{picture, table.where(row)});
      if (!isNew) {  // records may share an icon
        const First& first = shared->second;
        if (first.picture.empty() || first.picture == picture) continue;
        std::fprintf(stderr, "%s: %s shows %s already, for %s\n", table.where(row).c_str(), icon.name.c_str(),
                     first.picture.c_str(), first.where.c_str());
        return false;
      }
      int type = kind.iconOf == objectIcon ? Record{table, row}.number("type") : 0;
      groupOf(groups, "fluid/images/icon/" + icon.sheet + ".plist")
          .lines.push_back({table.where(row), icon.name, icon.size,
                            (kind.iconOf == missionIcon ? kMissionPlate : "") +
                                stock.recipeOf(picture, type) + (kind.hasRim ? kRim : "")});
    }
  }
  return addPaymentIcons(source / "data", groups) && addRouletteWheel(source / "data", groups);
}

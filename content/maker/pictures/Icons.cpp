// The icons of all records of the tables in content/data: a new record with a `~picture` gets its icon by
// itself.
#include <cstdio>
#include <set>

#include "PictureSteps.h"
#include "Stock.h"
#include "Tsv.h"

namespace {

// Sheets of the fixed objects' icons, by the object's type from 1 on.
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
  return {"areaExapnd", filled("menuicon_expand_%d_0.png", area.number("type")), kObjectIcon};
}

Icon chargeIcon(const Record& product) { return {"charge", product.text("imageName") + ".png", {116, 104}}; }

Icon itemIcon(const Record& item) { return {"item", filled("item_%03d.png", item.number("no")), {60, 60}}; }

Icon collectionIcon(const Record& collection) {
  return {"collection", filled("collection_%02d.png", collection.number("no")), {110, 104}};
}

Icon missionIcon(const Record& mission) {
  return {"mission", filled("ms_icon_%03d.png", mission.number("icon")), {76, 66}};
}

struct IconTable {
  const char* file;
  Icon (*iconOf)(const Record&);
};

constexpr IconTable kTables[] = {
    {"fixedObjectT", objectIcon}, {"growObjectT", goodsIcon},
    {"expandT", expandIcon},      {"chargeT", chargeIcon},
    {"itemT", itemIcon},          {"collectionT", collectionIcon},
    {"missionT", missionIcon},    {"dailySubMissionT", missionIcon},
};

PictureGroup& sheetOf(std::vector<PictureGroup>& groups, const std::string& sheet) {
  std::string target = packagePath("fluid/images/icon/" + sheet + ".plist");
  for (PictureGroup& group : groups) {
    if (group.target == target) return group;
  }
  return groups.emplace_back(PictureGroup{target, {}});
}

}  // namespace

bool makeIcons(const MakerPaths& paths) {
  Stock stock;
  std::vector<PictureGroup> groups;
  if (!stock.read(paths.source / "pictures")) return false;
  // Icons without a record of their own.
  if (!readPictureLists(paths.source / "pictures/icons", groups)) return false;
  std::set<std::string> drawn;  // several records may share an icon: the first one's picture counts
  for (const PictureGroup& group : groups) {
    for (const PictureLine& line : group.lines) drawn.insert(line.name);
  }
  for (const IconTable& kind : kTables) {
    TsvTable table;
    if (!readTsv(paths.source / "data" / (std::string(kind.file) + ".tsv"), table)) return false;
    for (const TsvTable::Row& row : table.rows) {
      const std::string& picture = table.cell(row, "~picture");
      Icon icon = kind.iconOf({table, row});
      if (icon.name.empty() || picture.empty() || !drawn.insert(icon.name).second) continue;
      int type = kind.iconOf == objectIcon ? Record{table, row}.number("type") : 0;
      sheetOf(groups, icon.sheet)
          .lines.push_back({table.where(row), icon.name, icon.size, stock.recipeOf(picture, type)});
    }
  }
  return drawGroups(paths, groups);
}

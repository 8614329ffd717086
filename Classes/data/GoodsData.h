// Records of materials, foods, items, products for money, levels, and popularity.
#pragma once

#include "data/DBData.h"

// Lists each column once, with its type, its name in the database and the getter or array it
// fills. The macros passed as COLUMN and GROUP decide what the list expands to, so one entry
// serves every use. A GROUP entry gives the number of values and the first column's name.
#define GROW_OBJECT_COLUMNS(COLUMN, GROUP)                    \
  COLUMN(Text, "name_%s", getName)                            \
  COLUMN(Int, "groupType", getGroupType)                      \
  COLUMN(Int, "type", getType)                                \
  COLUMN(Int, "kind", getKind)                                \
  COLUMN(Int, "cost", getCost)                                \
  COLUMN(Int, "sellCostByMenu", getSellCostByMenu)            \
  GROUP(Int, 4, "requiredMaterialNum_1", requiredMaterialNum) \
  GROUP(Int, 4, "rewardItemNo_1", rewardItemNo)               \
  GROUP(Int, 4, "rewardItemPercent_1", rewardItemPercent)

// A material (group 2) or a food (group 3).
class GrowObjData : public DBData {
  DATA_RECORD(GROW_OBJECT_COLUMNS)
};

// GROUP is not used in this list but stays a parameter, so that every column list can be expanded
// with the same two arguments.
#define ITEM_COLUMNS(COLUMN, GROUP) \
  COLUMN(Text, "name_%s", getName)  \
  COLUMN(Int, "cost", getCost)
class ItemData : public DBData {
  DATA_RECORD(ITEM_COLUMNS)
};

#define CHARGE_COLUMNS(COLUMN, GROUP)        \
  COLUMN(Text, "name", getName)              \
  COLUMN(Int, "type", getType)               \
  COLUMN(Text, "imageName", getImageName)    \
  COLUMN(Int, "cost", getLocalCost)          \
  COLUMN(Int, "costUsdCent", getCents)       \
  COLUMN(Int, "reward", getReward)           \
  COLUMN(Flag, "isBonus", getIsBonus)        \
  COLUMN(Int, "bonusPct", getBonusPct)       \
  COLUMN(Int, "bonusReward", getBonusReward) \
  COLUMN(Int, "isDelete", getIsDelete)       \
  COLUMN(Text, "mark", getStrMarkType)       \
  COLUMN(Int, "costWithTax", getLocalCostWithTax)

// A product that players buy with money.
class ChargeData : public DBData {
  DATA_RECORD(CHARGE_COLUMNS)
  float getCost() const { return static_cast<float>(getLocalCost()); }
  // Converts whole cents to dollars, so 499 becomes about 4.99. The float is rounded, so use
  // getCents() for exact comparisons or sums.
  float getCostUSD() const { return static_cast<float>(getCents()) * 0.01f; }
  int getMarkType() const;  // the label on its card: 0 none, 1 new, 2 hot, 3 event, 4 sale
};

#define LEVEL_COLUMNS(COLUMN, GROUP)           \
  COLUMN(Big, "requiredXp", getRequiredXp)     \
  COLUMN(Int, "rewardGold", getRewardGold)     \
  COLUMN(Int, "rewardCoupon", getRewardCoupon) \
  COLUMN(Int, "basePopular", getBasePopular)   \
  COLUMN(Int, "linkedMission1", getMissionNo1) \
  COLUMN(Int, "linkedMission2", getMissionNo2)
// A negative mission number stands for no linked mission, while 0 counts as one. Missions 12 and
// -1 give a count of 1, and so do -1 and 12, so the count does not tell which of the two is set.
class LevelData : public DBData {
  DATA_RECORD(LEVEL_COLUMNS)
  int getLinkedMissionCount() const { return (getMissionNo1() >= 0) + (getMissionNo2() >= 0); }
};

#define POPULAR_COLUMNS(COLUMN, GROUP) COLUMN(Int, "keepTableLimitNum", getKeepTableLimitNum)
class PopularData : public DBData {
  DATA_RECORD(POPULAR_COLUMNS)
};

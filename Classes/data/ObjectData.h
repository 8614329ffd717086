// Records of the objects that players place, of their staff and touch rewards, and of the expansions of farm
// and restaurant.
#pragma once

#include "core/ObjectKinds.h"
#include "data/DBData.h"

#define FIXED_OBJECT_COLUMNS(COLUMN, GROUP)                  \
  COLUMN(Text, "name_%s", getName)                           \
  COLUMN(Flag, "isDelete", getIsDelete)                      \
  COLUMN(Int, "markType", getMarkType)                       \
  COLUMN(Flag, "recommend", getIsRecommand)                  \
  COLUMN(Int, "marketOrder", getMarketOrder)                 \
  COLUMN(Flag, "origin.[unique]", getIsUnique)               \
  COLUMN(Int, "groupType", getAreaType)                      \
  COLUMN(Int, "origin.type", getType)                        \
  COLUMN(Int, "fixedType", getFixedType)                     \
  COLUMN(Int, "imageKind", getImageKind)                     \
  COLUMN(Text, "textureFilePath", getTextureFilePath)        \
  COLUMN(Text, "imageName", getImageName)                    \
  COLUMN(Text, "soundFilePath", getSoundFilePath)            \
  COLUMN(Int, "centerY", getCenterY)                         \
  COLUMN(Int, "balloonPosY", getBalloonY)                    \
  COLUMN(Int, "costType", getCostType)                       \
  COLUMN(Int, "cost", getCost)                               \
  COLUMN(Int, "sellCostGold", getSellCostGold)               \
  COLUMN(Int, "rewardXp", getRewardXp)                       \
  COLUMN(Int, "limitedType", getLimitedType)                 \
  COLUMN(Int, "enabledLevel", getEnabledLevel)               \
  COLUMN(Int, "width", getWidth)                             \
  COLUMN(Int, "height", getHeight)                           \
  COLUMN(Int, "directionCount", getDirectionCount)           \
  COLUMN(Int, "baseDirection", getBaseDirection)             \
  COLUMN(Int, "imageCount", getImageCount)                   \
  COLUMN(Flag, "bIsInstallMenu", getIsInstallMenu)           \
  COLUMN(Int, "installImageType", getInstallImageType)       \
  GROUP(Int, 3, "reqItemNo1", reqItemNo)                     \
  GROUP(Int, 3, "reqItemNum1", reqItemNum)                   \
  COLUMN(Text, "reqItemHint_%s", getReqItemHint)             \
  COLUMN(Int, "volume", getVolume)                           \
  COLUMN(Int, "pollution", getPollution)                     \
  COLUMN(Int, "purify", getPurify)                           \
  COLUMN(Int, "popularity", getPopularity)                   \
  COLUMN(Int, "ability", getAbility)                         \
  COLUMN(Int, "totalGrowStep", getTotalGrowStep)             \
  COLUMN(Flag, "bIsAni", getIsAni)                           \
  COLUMN(Int, "materialNo", getMaterialNo)                   \
  COLUMN(Int, "materialOutput", getMaterialOutput)           \
  COLUMN(Int, "materialBonusOutput", getMaterialBonusOutput) \
  COLUMN(Int, "materialProduceTime", getMaterialProduceTime) \
  COLUMN(Int, "materialRewardXp", getMaterialRewardXp)       \
  COLUMN(Int, "foodNo1", getFoodNo)                          \
  COLUMN(Int, "foodOutput1", getFoodOutput)                  \
  COLUMN(Int, "foodProduceTime1", getFoodProduceTime)        \
  COLUMN(Int, "foodRewardXp1", getFoodRewardXp)              \
  COLUMN(Int, "crewEnable", getCrewEnable)                   \
  COLUMN(Int, "crewProduceTime", getCrewProduceTime)         \
  COLUMN(Int, "crewRewardGold", getCrewRewardGold)           \
  COLUMN(Int, "crewRewardXp", getCrewRewardXp)               \
  COLUMN(Int, "clashType", getClashType)                     \
  COLUMN(Text, "desc_%s", getDesc)                           \
  COLUMN(Text, "infoDesc_%s", getInfoDesc)                   \
  COLUMN(Text, "infoNum1", getInfoNum1)                      \
  COLUMN(Text, "infoNum2", getInfoNum2)                      \
  COLUMN(Flag, "isTouchEvent", getIsTouchEvent)              \
  COLUMN(Int, "touchRewardNo", getTouchRewardNo)

class FixedObjData : public DBData {
  DATA_RECORD(FIXED_OBJECT_COLUMNS)
  void finish();

  int getReqItemCount() const { return reqItemCount_; }  // how many entries of `reqItemNo` are used
  int getRequredItemCost(int index) const;               // coupons for one item `reqItemNo[index]`

  const std::string& getMenuIconName() const { return menuIconName_; }
  bool getIsSellEnable() const { return no_ != ObjectNo::Restaurant && no_ != ObjectNo::HarvestHouse; }
  bool getIsStoreEnable() const { return no_ != ObjectNo::Restaurant; }
  bool getIsStaff() const { return isStaff(getType()); }

 private:
  int reqItemCount_ = 0;
  std::string menuIconName_;
};

#define AREA_EXPAND_COLUMNS(COLUMN, GROUP)               \
  COLUMN(Text, "name_%s", getName)                       \
  COLUMN(Int, "markType", getMarkType)                   \
  COLUMN(Int, "type", getType)                           \
  COLUMN(Int, "level", getLevel)                         \
  COLUMN(Int, "costType", getCostType)                   \
  COLUMN(Int, "cost", getCost)                           \
  COLUMN(Int, "limitedType", getLimitedType)             \
  COLUMN(Int, "enabledLevel", getEnabledLevel)           \
  COLUMN(Int, "width", getWidth)                         \
  COLUMN(Int, "height", getHeight)                       \
  COLUMN(Int, "crewLimitCount", getCrewLimitCount)       \
  COLUMN(Int, "cookTableLimitNum", getCookTableLimitNum) \
  COLUMN(Int, "buildingShape", getBuildingShape)         \
  COLUMN(Text, "infoDesc_%s", getInfoDesc)               \
  COLUMN(Text, "infoNum1", getInfoNum1)                  \
  COLUMN(Text, "infoNum2", getInfoNum2)

class AreaExpandData : public DBData {
  DATA_RECORD(AREA_EXPAND_COLUMNS)
};

#define COOK_TABLE_COLUMNS(COLUMN, GROUP) COLUMN(Int, "employeeNo", getEmployeeNo)
class CookTableData : public DBData {
  DATA_RECORD(COOK_TABLE_COLUMNS)
};

#define SELL_TABLE_COLUMNS(COLUMN, GROUP)    \
  COLUMN(Int, "employeeNo1", getEmployeeNo1) \
  COLUMN(Int, "employeeNo2", getEmployeeNo2)
class SellTableData : public DBData {
  DATA_RECORD(SELL_TABLE_COLUMNS)
  int getEmployeeNoRand() const;
};

#define TOUCH_REWARD_COLUMNS(COLUMN, GROUP) \
  COLUMN(Int, "delay", getDelay)            \
  COLUMN(Int, "changeRate", getChangeRate)
class TouchRewardData : public DBData {
  DATA_RECORD(TOUCH_REWARD_COLUMNS)
};

// The goals of the game as they are designed: missions, daily sub-missions, awards and collections.
#pragma once

#include <array>
#include <vector>

#include "data/DBData.h"

#define MISSION_COLUMNS(COLUMN)                        \
  COLUMN(Int, "icon", getIconNo)                       \
  COLUMN(Text, "mark", getStrMarkType)                 \
  COLUMN(Text, "name_%s", getName)                     \
  COLUMN(Int, "descNpc", getDescNpcKind)               \
  COLUMN(Text, "desc_%s", getDesc)                     \
  COLUMN(Text, "descSummary_%s", getDescSummary)       \
  COLUMN(Flag, "bHint", getIsHint)                     \
  COLUMN(Text, "hint_%s", getHint)                     \
  COLUMN(Text, "marketLinkType", getStrMarketLinkType) \
  COLUMN(Int, "marketLinkNo", getMarketLinkNo)         \
  COLUMN(Flag, "bStory1", getIsStory1)                 \
  COLUMN(Int, "storyNpcKind1", getStoryKind1)          \
  COLUMN(Text, "storyNpcName1_%s", getStoryName1)      \
  COLUMN(Text, "storyNpcDesc1_%s", getStoryText1)      \
  COLUMN(Flag, "bStory2", getIsStory2)                 \
  COLUMN(Int, "storyNpcKind2", getStoryKind2)          \
  COLUMN(Text, "storyNpcName2_%s", getStoryName2)      \
  COLUMN(Text, "storyNpcDesc2_%s", getStoryText2)      \
  COLUMN(Flag, "bStory3", getIsStory3)                 \
  COLUMN(Int, "storyNpcKind3", getStoryKind3)          \
  COLUMN(Text, "storyNpcName3_%s", getStoryName3)      \
  COLUMN(Text, "storyNpcDesc3_%s", getStoryText3)

class MissionData : public DBData {
  DATA_RECORD(MISSION_COLUMNS)
  void finish();

  struct Story {
    bool shown = false;
    int npcKind = 0;
    std::string npcName, text;
  };
  std::array<Story, 3> stories;

  int getMarkType() const;        // 0 none, 1 farm, 2 store
  int getMarketLinkType() const;  // 0 none, 1 object type, 2 object, 3 expansion, 4 cash
  bool isMarketLink() const { return getMarketLinkType() != 0; }  // an unknown link text counts as a link
};

#define DAILY_SUB_MISSION_COLUMNS(COLUMN) \
  COLUMN(Int, "icon", getIconNo)          \
  COLUMN(Text, "text_%s", getName)
class DailySubMissionData : public DBData {
  DATA_RECORD(DAILY_SUB_MISSION_COLUMNS)
};

#define AWARD_COLUMNS(COLUMN)                                \
  COLUMN(Text, "name_%s", getName)                           \
  COLUMN(Int, "type", getType)                               \
  COLUMN(Int, "targetCount0", getTarget0)                    \
  COLUMN(Int, "targetCount1", getTarget1)                    \
  COLUMN(Int, "targetCount2", getTarget2)                    \
  COLUMN(Int, "targetCount3", getTarget3)                    \
  COLUMN(Int, "rewardXp0", getXp0)                           \
  COLUMN(Int, "rewardGold0", getGold0)                       \
  COLUMN(Int, "rewardXp1", getXp1)                           \
  COLUMN(Int, "rewardGold1", getGold1)                       \
  COLUMN(Int, "rewardXp2", getXp2)                           \
  COLUMN(Int, "rewardGold2", getGold2)                       \
  COLUMN(Int, "rewardFixedObjectNo", getRewardFixedObjectNo) \
  COLUMN(Text, "desc_%s", getDesc)

// Four medals; the last one gives an object.
class AwardData : public DBData {
  DATA_RECORD(AWARD_COLUMNS)
  void finish();
  std::array<int, 4> targetCount{};
  std::array<int, 3> rewardXp{}, rewardGold{};  // medal 1 has index 0
};

#define COLLECTION_COLUMNS(COLUMN)             \
  COLUMN(Text, "name_%s", getName)             \
  COLUMN(Int, "enabledLevel", getEnabledLevel) \
  COLUMN(Int, "requiredItemNo1", getItem1)     \
  COLUMN(Int, "requiredItemNo2", getItem2)     \
  COLUMN(Int, "requiredItemNo3", getItem3)     \
  COLUMN(Int, "requiredItemNo4", getItem4)     \
  COLUMN(Int, "rewardType", getRewardType)     \
  COLUMN(Int, "reward", getReward)             \
  COLUMN(Int, "orderNo", getOrderNo)

class CollectionData : public DBData {
  DATA_RECORD(COLLECTION_COLUMNS)
  void finish();
  const std::vector<int>& getRequiredItemList() const { return items_; }
  int getRequiredItemCount() const { return static_cast<int>(items_.size()); }
  int getRequiredItemKind(int index) const;  // -1 past the end
  bool containsItem(int no) const;

 private:
  std::vector<int> items_;
};

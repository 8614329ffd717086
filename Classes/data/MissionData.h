// Records of missions, daily sub-missions, awards and collections.
#pragma once

#include <vector>

#include "data/DBData.h"

// What a character tells about a mission.
struct MissionStory {
  bool shown = false;
  int npcKind = 0;
  std::string npcName, text;
};

namespace DataColumn {
struct Story {
  using Type = MissionStory;
  static void read(DataRow& row, Type& story) {
    Flag::read(row, story.shown);
    Int::read(row, story.npcKind);
    Text::read(row, story.npcName);
    Text::read(row, story.text);
  }
};
// The items in four columns, where -1 stands for none.
struct Items {
  using Type = std::vector<int>;
  static void read(DataRow& row, Type& items) {
    for (int i = 0; i < 4; ++i) {
      int no = -1;
      Int::read(row, no);
      if (no >= 0) items.push_back(no);
    }
  }
};
}  // namespace DataColumn

#define MISSION_COLUMNS(COLUMN, GROUP)                 \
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
  GROUP(Story, 3, "bStory1, storyNpcKind1, storyNpcName1_%s, storyNpcDesc1_%s", stories)

class MissionData : public DBData {
  DATA_RECORD(MISSION_COLUMNS)
  bool getIsStory1() const { return stories[0].shown; }
  bool getIsStory2() const { return stories[1].shown; }
  bool getIsStory3() const { return stories[2].shown; }
  int getMarkType() const;  // the mark in the mission's window: 0 none, 1 farm, 2 restaurant, -1 unknown
  // What the mission's window leads to: 0 nothing, 1 the objects of a type, 2 an object, 3 an expansion,
  // 4 the products for money, -1 unknown.
  int getMarketLinkType() const;
  bool isMarketLink() const { return getMarketLinkType() != 0; }
};

#define DAILY_SUB_MISSION_COLUMNS(COLUMN, GROUP) \
  COLUMN(Int, "icon", getIconNo)                 \
  COLUMN(Text, "text_%s", getName)
class DailySubMissionData : public DBData {
  DATA_RECORD(DAILY_SUB_MISSION_COLUMNS)
};

#define AWARD_COLUMNS(COLUMN, GROUP)                         \
  COLUMN(Text, "name_%s", getName)                           \
  COLUMN(Int, "type", getType)                               \
  GROUP(Int, 4, "targetCount0", targetCount)                 \
  GROUP(Int, 3, "rewardXp0", rewardXp)                       \
  GROUP(Int, 3, "rewardGold0", rewardGold)                   \
  COLUMN(Int, "rewardFixedObjectNo", getRewardFixedObjectNo) \
  COLUMN(Text, "desc_%s", getDesc)

// An award has four medals. The last one brings an object instead of experience and gold.
class AwardData : public DBData {
  DATA_RECORD(AWARD_COLUMNS)
};

#define COLLECTION_COLUMNS(COLUMN, GROUP)                                                                  \
  COLUMN(Text, "name_%s", getName)                                                                         \
  COLUMN(Int, "enabledLevel", getEnabledLevel)                                                             \
  COLUMN(Items, "requiredItemNo1, requiredItemNo2, requiredItemNo3, requiredItemNo4", getRequiredItemList) \
  COLUMN(Int, "rewardType", getRewardType)                                                                 \
  COLUMN(Int, "reward", getReward)                                                                         \
  COLUMN(Int, "orderNo", getOrderNo)

class CollectionData : public DBData {
  DATA_RECORD(COLLECTION_COLUMNS)
  int getRequiredItemCount() const { return static_cast<int>(getRequiredItemList().size()); }
  int getRequiredItemKind(int index) const;  // -1 past the end
  bool containsItem(int no) const;
};

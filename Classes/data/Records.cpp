// What records work out from their columns.
#include <algorithm>

#include "core/MyUtil.h"
#include "data/DataManager.h"

void FixedObjData::finish() {
  const int columns[3][2] = {{getReqItemNo1(), getReqItemNum1()},
                             {getReqItemNo2(), getReqItemNum2()},
                             {getReqItemNo3(), getReqItemNum3()}};
  for (const auto& [no, num] : columns) {
    if (no < 0) continue;
    reqItemNo[reqItemCount_] = no;
    reqItemNum[reqItemCount_] = num;
    ++reqItemCount_;
  }
  menuIconName_ = "menuicon_" + getImageName() + ".png";
}

int FixedObjData::getRequredItemCost(int index) const {
  if (index < 0 || index >= reqItemCount_) return 0;
  const ItemData* item = DataManager::Instance().getItemData(reqItemNo[index]);
  return item ? item->getCost() : 0;
}

int SellTableData::getEmployeeNoRand() const {
  return getEmployeeNo2() < 1 || MyUtil::get_rand() % 2 == 0 ? getEmployeeNo1() : getEmployeeNo2();
}

void GrowObjData::finish() {
  requiredMaterialNum = {getMaterialNum1(), getMaterialNum2(), getMaterialNum3(), getMaterialNum4()};
  rewardItemNo = {getItemNo1(), getItemNo2(), getItemNo3(), getItemNo4()};
  rewardItemPercent = {getItemPercent1(), getItemPercent2(), getItemPercent3(), getItemPercent4()};
}

int ChargeData::getMarkType() const {
  constexpr const char* kMarks[] = {"", "NEW", "HOT", "EVENT", "SALE"};
  return wordIndex(getStrMarkType(), kMarks, 0);
}

int CharWordData::getType() const {
  constexpr const char* kNames[kTypes] = {"READY",      "COOK",     "NOSELL",     "SELL",
                                          "IN_COUNTER", "ORDER",    "MOVE_TABLE", "EAT",
                                          "OUT_NOFOOD", "OUT_FOOD", "OUT_EAT"};
  return wordIndex(getStrType(), kNames);
}

void ChaObjData::addWordData(int type, const CharWordData& word) {
  if (type >= 0 && type < CharWordData::kTypes) words_[type].push_back(word);
}

const std::string& ChaObjData::getWordRand(int type) const {
  static const std::string none;
  if (type < 0 || type >= CharWordData::kTypes || words_[type].empty()) return none;
  return words_[type][MyUtil::get_rand() % words_[type].size()].getWord();
}

void MissionData::finish() {
  stories = {Story{getIsStory1(), getStoryKind1(), getStoryName1(), getStoryText1()},
             Story{getIsStory2(), getStoryKind2(), getStoryName2(), getStoryText2()},
             Story{getIsStory3(), getStoryKind3(), getStoryName3(), getStoryText3()}};
}

int MissionData::getMarkType() const {
  constexpr const char* kMarks[] = {"NONE", "FARM", "STORE"};
  return wordIndex(getStrMarkType(), kMarks);
}

int MissionData::getMarketLinkType() const {
  constexpr const char* kLinks[] = {"NONE", "OBJ_TYPE", "OBJ_NO", "EXPAND_NO", "CASH"};
  return wordIndex(getStrMarketLinkType(), kLinks);
}

void AwardData::finish() {
  targetCount = {getTarget0(), getTarget1(), getTarget2(), getTarget3()};
  rewardXp = {getXp0(), getXp1(), getXp2()};
  rewardGold = {getGold0(), getGold1(), getGold2()};
}

void CollectionData::finish() {
  for (int no : {getItem1(), getItem2(), getItem3(), getItem4()}) {
    if (no >= 0) items_.push_back(no);
  }
}

int CollectionData::getRequiredItemKind(int index) const {
  return index >= 0 && index < getRequiredItemCount() ? items_[index] : -1;
}

bool CollectionData::containsItem(int no) const {
  return std::find(items_.begin(), items_.end(), no) != items_.end();
}

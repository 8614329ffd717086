// Values that records compute from their columns.
#include <algorithm>
#include <utility>

#include "core/MyUtil.h"
#include "data/DataManager.h"

void FixedObjData::finish() {
  for (size_t i = 0; i < reqItemNo.size(); ++i) {
    const int no = std::exchange(reqItemNo[i], -1), num = std::exchange(reqItemNum[i], 0);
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

int MissionData::getMarkType() const {
  constexpr const char* kMarks[] = {"NONE", "FARM", "STORE"};
  return wordIndex(getStrMarkType(), kMarks);
}

int MissionData::getMarketLinkType() const {
  constexpr const char* kLinks[] = {"NONE", "OBJ_TYPE", "OBJ_NO", "EXPAND_NO", "CASH"};
  return wordIndex(getStrMarketLinkType(), kLinks);
}

int CollectionData::getRequiredItemKind(int index) const {
  return index >= 0 && index < getRequiredItemCount() ? getRequiredItemList()[index] : -1;
}

bool CollectionData::containsItem(int no) const {
  const std::vector<int>& items = getRequiredItemList();
  return std::find(items.begin(), items.end(), no) != items.end();
}

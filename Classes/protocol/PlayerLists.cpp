#include "protocol/PlayerLists.h"

#include <algorithm>

#include "core/ConfigManager.h"
#include "core/Contract.h"
#include "data/AwardManager.h"
#include "data/BuddyManager.h"
#include "data/Inven.h"
#include "data/MissionManager.h"
#include "protocol/AnswerList.h"

namespace {

constexpr int kPushOptions = 9;
constexpr int kLastListedMission = 3999;
constexpr int kObjects = 0, kItems = 2;  // kinds of inventories

struct ListedBuddy {
  std::string id;
  std::string nickname;
  int type = UserType::Player, relation = 0;
  bool care = false, crew = false, isNew = false;
  BuddyInfo* create() const { return BuddyInfo::create(id, nickname, type, relation, care, crew, isNew); }
};

ListedBuddy listedBuddy(const Json::Value& entry) {
  return {
      Value::text(entry, "buddy_id"),    Value::text(entry, "nickname"),    UserType::Player,
      Value::integer(entry, "relation"), Value::integer(entry, "care") > 0, Value::integer(entry, "crew") > 0,
      Value::integer(entry, "visit") > 0};
}

template <class Read>
void forEachStock(const Json::Value& answer, Read read) {
  forEachEntry(answer, "inven_list", [&](const Json::Value& entry) {
    const int no = Value::integer(entry, "item_no"), count = Value::integer(entry, "count");
    const int kind = Value::integer(entry, "item_type");
    if (kind == kObjects) read(ObjectInven::Instance(), no, count);
    if (kind == kItems) read(ItemInven::Instance(), no, count);
  });
}

}  // namespace

void readPushSettings(const Json::Value& answer) {
  forEachEntry(answer, "options_list", [](const Json::Value& entry) {
    const int no = Value::integer(entry, "push_no");
    if (no < 1 || no > kPushOptions) return logLine("options_list: no push option %d", no);
    ConfigManager::Instance().setPush(no - 1, Value::integer(entry, "push_state") > 0);
  });
}

void readBuddies(const Json::Value& answer) {
  BuddyManager& buddies = BuddyManager::Instance();
  BuddyManager::List listed;  // in the server's order, by level
  const auto read = [&](const ListedBuddy& buddy) {
    if (std::ranges::any_of(listed, [&](const auto& other) { return other->getId() == buddy.id; }))
      return logLine("Buddy is duplicated");
    Ptr<BuddyInfo> record = buddies.get(buddy.id);
    if (record) record->setState(buddy.care, buddy.crew, buddy.isNew);
    listed.push_back(record ? record : Ptr(buddy.create()));
  };
  forEachEntry(answer, "promotion_list", [&](const Json::Value& entry) {
    read({Value::text(entry, "promotion_id"), Value::text(entry, "nickname"), UserType::Promotion});
  });
  forEachEntry(answer, "buddy_list", [&](const Json::Value& entry) { read(listedBuddy(entry)); });
  if (listed != buddies.getList()) buddies.set(listed);
}

void addListedBuddy(const Json::Value& entry) {
  if (auto record = listedBuddy(entry).create()) BuddyManager::Instance().add(std::move(record));
}

void readAwards(const Json::Value& answer) {
  forEachEntry(answer, "award_list", [](const Json::Value& entry) {
    AwardManager::Instance().add(Award::create(Value::integer(entry, "award_no"),
                                               Value::integer(entry, "level"), Value::integer(entry, "state"),
                                               Value::integer(entry, "count")));
  });
}

void readMissions(const Json::Value& answer) {
  MissionManager::List missions;
  forEachEntry(answer, "mission_list", [&](const Json::Value& entry) {
    const int no = Value::integer(entry, "mission_no");
    if (no <= kLastListedMission) missions.push_back(Mission::create(no, Value::integer(entry, "state")));
  });
  MissionManager::Instance().setMissionArray(std::move(missions));
}

void readUnlockedObjects(const Json::Value& answer) {
  forEachEntry(answer, "menu_list", [](const Json::Value& entry) {
    ScriptMenuManager::Instance().add(Value::integer(entry, "item_no"));
  });
}

void readInventories(const Json::Value& answer) {
  forEachStock(answer, [](auto& inventory, int no, int count) { inventory.set(no, count); });
}
void readItems(const Json::Value& answer) {
  forEachEntry(answer, "item_list", [](const Json::Value& entry) {
    ItemInven::Instance().set(Value::integer(entry, "item_id"), Value::integer(entry, "item_count"));
  });
}
void patchInventories(const Json::Value& answer) {
  forEachStock(answer, [](auto& inventory, int no, int count) {
    if (inventory.getNum(no) != count) inventory.set(no, count);
  });
}

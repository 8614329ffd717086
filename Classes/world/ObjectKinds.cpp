// What an object is, by its number.
#include <algorithm>
#include <map>

#include "data/DataManager.h"
#include "world/FixedObjectChair.h"
#include "world/FixedObjectCook.h"
#include "world/FixedObjectCounter.h"
#include "world/FixedObjectGrow.h"
#include "world/FixedObjectHarvest.h"
#include "world/FixedObjectKeepTable.h"
#include "world/FixedObjectMsg.h"
#include "world/FixedObjectStore.h"
#include "world/FixedObjectTable.h"
#include "world/FixedObjectWall.h"

namespace {

class FixedObjectStorage : public FixedObject {
 public:
  ProcessType getProcessType() const override { return kStorage; }
};

template <class Kind>
FixedObject* create(AreaDelegate* delegate, Area* area, int no, bool fromStorage) {
  return make<Kind>(delegate, area, no, fromStorage);
}

struct ObjectKind {
  int first, last;
  FixedObject* (*create)(AreaDelegate*, Area*, int, bool);
};
constexpr ObjectKind kKinds[] = {
    {10000, 49999, create<FixedObjectGrow>},        {50000, 59999, create<FixedObjectStorage>},
    {60000, 60000, create<FixedObjectStore>},       {60050, 60050, create<FixedObjectHarvest>},
    {70470, 70471, create<FixedObjectMsg>},         {90000, 119999, create<FixedObjectCook>},
    {120000, 129999, create<FixedObjectKeepTable>}, {130000, 139999, create<FixedObjectCounter>},
    {140000, 149999, create<FixedObjectTable>},     {150000, 159999, create<FixedObjectChair>},
    {160000, 169999, create<FixedObjectWallTile>},  {180000, 189999, create<FixedObjectWallDeco>},
    {190480, 190481, create<FixedObjectMsg>},
};

}  // namespace

FixedObject* FixedObject::create(AreaDelegate* delegate, Area* area, int no, int objectKey,
                                 bool fromStorage) {
  const auto* kind = std::find_if(std::begin(kKinds), std::end(kKinds),
                                  [=](const ObjectKind& k) { return no >= k.first && no <= k.last; });
  auto createKind = kind == std::end(kKinds) ? ::create<FixedObjectNormal> : kind->create;
  FixedObject* object = createKind(delegate, area, no, fromStorage);
  if (object) object->setObjectKey(objectKey);
  return object;
}

// That of any record of the type; 0 without one.
int FixedObject::GetAreaTypeByType(int recordType) {
  static std::map<int, int> areas;
  auto [area, isNew] = areas.try_emplace(recordType, 0);
  std::vector<int> numbers;
  if (isNew)
    DataManager::Instance().runQuery("SELECT no FROM fixedObjectT WHERE type=? LIMIT 1", numbers,
                                     {recordType});
  const FixedObjData* data = numbers.empty() ? nullptr : DataManager::Instance().getFixedObjData(numbers[0]);
  if (data) area->second = data->getAreaType();
  return area->second;
}

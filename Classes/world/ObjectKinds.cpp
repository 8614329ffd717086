// Chooses an object's class by its number.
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

using Create = FixedObject* (*)(AreaDelegate*, Area*, int, bool);

Create creatorOf(int no) {
  if (isMessageBoard(no)) return create<FixedObjectMsg>;
  if (no == ObjectNo::Restaurant) return create<FixedObjectStore>;
  if (no == ObjectNo::HarvestHouse) return create<FixedObjectHarvest>;
  const int kind = kindOfObject(no);
  if (isField(kind)) return create<FixedObjectGrow>;
  if (isCookTable(kind)) return create<FixedObjectCook>;
  switch (kind) {
    case ObjectKind::Storage:
      return create<FixedObjectStorage>;
    case ObjectKind::KeepTable:
      return create<FixedObjectKeepTable>;
    case ObjectKind::SellTable:
      return create<FixedObjectCounter>;
    case ObjectKind::Table:
      return create<FixedObjectTable>;
    case ObjectKind::Chair:
      return create<FixedObjectChair>;
    case ObjectKind::WallTile:
      return create<FixedObjectWallTile>;
    case ObjectKind::WallDecoration:
      return create<FixedObjectWallDeco>;
    default:
      return create<FixedObjectNormal>;
  }
}

}  // namespace

FixedObject* FixedObject::create(AreaDelegate* delegate, Area* area, int no, int objectKey,
                                 bool fromStorage) {
  FixedObject* object = creatorOf(no)(delegate, area, no, fromStorage);
  if (object) object->setObjectKey(objectKey);
  return object;
}

// Reads only one record, because all records of a type have the same area.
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

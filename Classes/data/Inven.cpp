/*
 * Provides the shared item and object inventories, each created on first use, and counts complete
 * collection sets.
 */
#include "data/Inven.h"

#include "data/DataManager.h"

ItemInven& ItemInven::Instance() {
  static ItemInven inven;
  return inven;
}

int ItemInven::getMinNumByCollection(int collectionNo) const {
  const CollectionData* collection = DataManager::Instance().getCollectionData(collectionNo);
  // With fewer than four items, the indexed reads below would run past the end.
  if (!collection || collection->getRequiredItemCount() < 4) return 0;
  const std::vector<int>& items = collection->getRequiredItemList();
  // The scarcest item limits the sets: counts 5, 3, 7 and 4 give 3.
  return std::min({getNum(items[0]), getNum(items[1]), getNum(items[2]), getNum(items[3])});
}

ObjectInven& ObjectInven::Instance() {
  static ObjectInven inven;
  return inven;
}

#include "data/Inven.h"

#include "data/DataManager.h"

ItemInven& ItemInven::Instance() {
  static ItemInven inven;
  return inven;
}

int ItemInven::getMinNumByCollection(int collectionNo) const {
  const CollectionData* collection = DataManager::Instance().getCollectionData(collectionNo);
  if (!collection) return 0;
  return std::min({getNum(collection->getItem1()), getNum(collection->getItem2()),
                   getNum(collection->getItem3()), getNum(collection->getItem4())});
}

ObjectInven& ObjectInven::Instance() {
  static ObjectInven inven;
  return inven;
}

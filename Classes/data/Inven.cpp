#include "data/Inven.h"

#include "data/DataManager.h"

void Inven::set(int no, int count) {
  if (count > 0) {
    counts_[no] = count;
  } else {
    counts_.erase(no);
  }
}

int Inven::getNum(int no) const {
  auto entry = counts_.find(no);
  return entry == counts_.end() ? 0 : entry->second;
}

ItemInven& ItemInven::Instance() {
  static ItemInven inven;
  return inven;
}
void ItemInven::set(int no, int count) {
  Inven::set(no, count);
  notify(no, count);
}
void ItemInven::notify(int no, int count) {
  observers_.notify([=](IItemInvenObserver* observer) { observer->onItemInvenUpdate(no, count); });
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
void ObjectInven::set(int no, int count) {
  Inven::set(no, count);
  notify(no, count);
}
void ObjectInven::notify(int no, int count) {
  observers_.notify([=](IObjectInvenObserver* observer) { observer->onObjectInvenUpdate(no, count); });
}

#include "app/LocalPushManager.h"

#include <utility>

#include "app/GameCenterAdaptor.h"
#include "core/TextFormat.h"
#include "data/DataManager.h"

namespace {
constexpr int kGrown = 0, kCooked = 1;
}

LocalPushManager& LocalPushManager::Instance() {
  static LocalPushManager manager;
  return manager;
}

void LocalPushManager::set(int objectKey, int kind, int64_t time, int textNo, const std::string& name) {
  keys_.insert(objectKey);
  GameCenterAdaptor::SetLocalPush(objectKey, kind, time, fillText(DataManager::text(textNo), {name}));
}
void LocalPushManager::setGrowComplete(int objectKey, int64_t time, const std::string& name) {
  set(objectKey, kGrown, time, 1000, name);
}
void LocalPushManager::setCookComplete(int objectKey, int64_t time, const std::string& name) {
  set(objectKey, kCooked, time, 1001, name);
}
void LocalPushManager::unset(int objectKey) { GameCenterAdaptor::UnsetLocalPush(objectKey); }
void LocalPushManager::unsetAll() {
  for (int key : std::exchange(keys_, {})) unset(key);
}

#include "app/LocalPushManager.h"

#include <sstream>

#include "app/GameCenterAdaptor.h"
#include "core/TextFormat.h"
#include "data/DataManager.h"
#include "engine/services/SettingsStore.h"

namespace {
constexpr int kGrown = 0, kCooked = 1;

// This setting lists the keys of all objects with a notification, as " 17 203 ".
constexpr const char* kKeys = "lp_keys";

void note(int objectKey, bool isSet) {
  SettingsStore& settings = SettingsStore::instance();
  std::string keys = settings.getText(kKeys, " ");
  const std::string entry = std::to_string(objectKey) + " ";
  const size_t at = keys.find(" " + entry);
  if (isSet == (at != keys.npos)) return;
  settings.setText(kKeys, isSet ? keys + entry : keys.erase(at + 1, entry.size()));
}
}  // namespace

LocalPushManager& LocalPushManager::Instance() {
  static LocalPushManager manager;
  return manager;
}

void LocalPushManager::set(int objectKey, int kind, int64_t time, int textNo, const std::string& name) {
  note(objectKey, true);
  GameCenterAdaptor::SetLocalPush(objectKey, kind, time, fillText(DataManager::text(textNo), {name}));
}
void LocalPushManager::setGrowComplete(int objectKey, int64_t time, const std::string& name) {
  set(objectKey, kGrown, time, 1000, name);
}
void LocalPushManager::setCookComplete(int objectKey, int64_t time, const std::string& name) {
  set(objectKey, kCooked, time, 1001, name);
}
void LocalPushManager::unset(int objectKey) {
  note(objectKey, false);
  GameCenterAdaptor::UnsetLocalPush(objectKey);
}
void LocalPushManager::unsetAll() {
  int key;
  for (std::istringstream keys(SettingsStore::instance().getText(kKeys)); keys >> key;) unset(key);
}

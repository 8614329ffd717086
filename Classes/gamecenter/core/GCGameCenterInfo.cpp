#include "gamecenter/core/GCGameCenterInfo.h"

#include "core/GCTextUtil.h"
#include "engine/services/SettingsStore.h"

namespace {

constexpr const char* kNewMsg = "gc_has_new_msg";
constexpr const char* kNewBoard = "gc_has_new_board";
constexpr const char* kShowToday = "gc_show_today";
constexpr const char* kToday = "gc_today";

bool read(const std::string& key, bool fallback = false) {
  return SettingsStore::instance().getBool(key, fallback);
}

void write(const std::string& key, bool value) {
  SettingsStore::instance().setBool(key, value);
  SettingsStore::instance().flush();
}

std::string noticeKey(int index) { return "gc_notice_" + std::to_string(index); }

}  // namespace

GCGameCenterInfo& GCGameCenterInfo::Instance() {
  static GCGameCenterInfo info;
  return info;
}

bool GCGameCenterInfo::Mine() const { return owner_ == userId_; }

void GCGameCenterInfo::SetCurrHomeUser(const std::string& userId) {
  homeUser_ = userId;
  homeUserIsFriend_ = true;
}

void GCGameCenterInfo::UpdateCurrHomeUserState(const std::string& userId, bool isFriend) {
  if (userId == homeUser_) homeUserIsFriend_ = isFriend;
}

bool GCGameCenterInfo::HasNewMsg() const { return read(kNewMsg); }
bool GCGameCenterInfo::HasNewBoard() const { return read(kNewBoard); }
void GCGameCenterInfo::SetNewMsg() { write(kNewMsg, true); }
void GCGameCenterInfo::ClearNewMsg() { write(kNewMsg, false); }
void GCGameCenterInfo::SetNewBoard() { write(kNewBoard, true); }
void GCGameCenterInfo::ClearNewBoard() { write(kNewBoard, false); }
void GCGameCenterInfo::SetShowToday() { write(kShowToday, true); }
void GCGameCenterInfo::SetNotShowToday() { write(kShowToday, false); }
void GCGameCenterInfo::SetNotificationState(int index, bool show) { write(noticeKey(index), show); }
bool GCGameCenterInfo::ShowNotification(int index) const { return read(noticeKey(index), true); }

bool GCGameCenterInfo::ShowToday() {
  if (skipNotice_) return false;
  const int count = static_cast<int>(notices_.size());
  if (TakeNewDay(kToday)) {
    SettingsStore& settings = SettingsStore::instance();
    for (int i = 0; i < count; ++i) settings.setBool(noticeKey(i), true);
    settings.flush();
  }
  for (int i = 0; i < count; ++i) {
    if (ShowNotification(i)) return true;
  }
  return false;
}

#include "core/Countdown.h"

#include <algorithm>
#include <string>

#include "core/MyUtil.h"
#include "engine/services/SettingsStore.h"

void Countdown::start(int64_t seconds) {
  remaining_ = seconds;
  advanceTo(MyUtil::gettimeofdaysec());
}

int64_t Countdown::remaining() {
  const int64_t now = MyUtil::gettimeofdaysec();
  if (remaining_ < 1 || now == last_) return remaining_;
  remaining_ = std::max<int64_t>(0, remaining_ - std::max<int64_t>(0, now - last_));
  advanceTo(now);
  return remaining_;
}

void Countdown::stop() {
  remaining_ = 0;
  advanceTo(0);
}

void Countdown::advanceTo(int64_t now) {
  last_ = now;
  if (!timeKey_) return;
  SettingsStore::instance().setText(timeKey_, std::to_string(now));
  SettingsStore::instance().flush();
}

// The notices of the day, one after another, and the targeted promotion.
#pragma once

#include <vector>

#include "gamecenter/core/GCGameCenterInfo.h"

struct GCNoticePopupLayer {
  static class Layer* Layer(const std::vector<GCNotificationInfo>& notices, bool flag);
};
struct GCTargetNoticeLayer {
  static class Layer* Layer(const Callback<void()>& callback);
};

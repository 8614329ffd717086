// Asks the login server for the operator's notices.
#pragma once

#include <string>
#include <vector>

#include "engine/base/Callback.h"
#include "gamecenter/core/GCGameCenterInfo.h"

class GCNotifyManager {
 public:
  static GCNotifyManager& Instance();
  void Init();  // needs the login server's address in GCGameCenterInfo
  void Check(const Callback<void(const std::vector<GCNotificationInfo>&)>& notices,
             const Callback<void()>& none, const Callback<void()>& failed);

 private:
  std::string url_;
};

// Asks the login server for the notices of the day.
#pragma once

#include <vector>

#include "engine/services/Http.h"
#include "gamecenter/core/GCGameCenterInfo.h"

class GCNotifyManager : public Ref {
 public:
  static GCNotifyManager& Instance();
  void Init();  // takes the login server that is current now
  // Exactly one of the three is called.
  void Check(const Callback<void(const std::vector<GCNotificationInfo>&)>& notices,
             const Callback<void()>& none, const Callback<void()>& failed);

 private:
  void CheckCallback(const HttpResponse& response);
  std::string url_;
  Callback<void(const std::vector<GCNotificationInfo>&)> notices_;
  Callback<void()> none_, failed_;
};

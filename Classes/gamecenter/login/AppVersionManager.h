// The first step of the login: asks the account server whether this version of the game may still be used.
#pragma once

#include <string>

#include "engine/services/Http.h"

struct GCAppUpdateInfo {
  std::string link;     // the game's page in the store
  std::string version;  // the lowest version that may play
};

class AppVersionManager : public Ref {
 public:
  static AppVersionManager& Instance();
  void Init(const std::string& version);
  // `maintenance` gets the operator's notice.
  void Check(const Callback<void(const GCAppUpdateInfo&)>& update,
             const Callback<void(const std::string&)>& maintenance, const Callback<void()>& ok,
             const Callback<void()>& error);
  const std::string& GetAppVersion() const { return version_; }

 private:
  void CheckCallback(const HttpResponse& response);
  void requestNotice();
  void GetMaintenanceInfo(const HttpResponse& response);
  std::string version_, url_;
  Callback<void(const GCAppUpdateInfo&)> update_;
  Callback<void(const std::string&)> maintenance_;
  Callback<void()> ok_, error_;
};

// Asks who a message partner is, before the conversation opens.
#pragma once

#include <string>

#include "gamecenter/requests/GCPageRequests.h"

class GCUserDataHandler : public GCBaseUserDataHandler {
 public:
  static GCUserDataHandler* create(const std::string& buddyId);
  bool init(const std::string& buddyId);
  void OnError() override;
  void OnFail() override { OnError(); }

 private:
  std::string buddyId_;
};

// Asks who a message partner is, before the conversation opens.
#pragma once

#include <string>

#include "gamecenter/requests/GCPageRequests.h"

class GCUserDataHandler : public GCBaseUserDataHandler {
 public:
  static GCUserDataHandler* create(const std::string& buddyId);
  bool init(const std::string& buddyId);

 private:
  std::string buddyId_;
};

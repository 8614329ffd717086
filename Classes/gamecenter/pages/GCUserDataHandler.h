// Asks the server for a player's nickname and photo, then opens the messages with this player over the game.
#pragma once

#include <string>

#include "gamecenter/requests/GCPageRequests.h"

class GCUserDataHandler : public GCBaseUserDataHandler {
 public:
  static GCUserDataHandler* create(const std::string& buddyId);
  bool init(const std::string& buddyId);
  void OnOk(const std::string& nickname, const std::string& photo, int rejected) override;
  void OnError() override;
  void OnFail() override { OnError(); }

 private:
  void close();
  std::string buddyId_;
};

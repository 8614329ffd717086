#include "gamecenter/pages/GCUserDataHandler.h"

#include "core/GameAdaptor.h"

GCUserDataHandler* GCUserDataHandler::create(const std::string& buddyId) {
  return make<GCUserDataHandler>(buddyId);
}

bool GCUserDataHandler::init(const std::string& buddyId) {
  buddyId_ = buddyId;
  return Node::init();
}

// No conversation opens: the player goes back to his screen.
void GCUserDataHandler::OnError() {
  ShowNetworkErrorPopup();
  GameAdaptor::ReturnGame(false);
  removeFromParent();
}

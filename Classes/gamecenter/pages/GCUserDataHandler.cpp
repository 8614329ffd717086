#include "gamecenter/pages/GCUserDataHandler.h"

#include "app/GameAdaptor.h"
#include "gamecenter/pages/GCMessageDialogLayer.h"

GCUserDataHandler* GCUserDataHandler::create(const std::string& buddyId) {
  return make<GCUserDataHandler>(buddyId);
}

bool GCUserDataHandler::init(const std::string& buddyId) {
  buddyId_ = buddyId;
  return Node::init();
}

void GCUserDataHandler::OnOk(const std::string& nickname, const std::string& photo, int rejected) {
  if (buddyId_.empty()) return close();
  GCMessageDialogLayer::Open(this, {buddyId_, nickname, photo, rejected != 0},
                             {this, &GCUserDataHandler::close}, {this, &GCUserDataHandler::close});
}

void GCUserDataHandler::OnError() {
  ShowNetworkErrorPopup();
  close();
}

void GCUserDataHandler::close() {
  removeFromParent();
  GameAdaptor::ReturnGame(false);
}

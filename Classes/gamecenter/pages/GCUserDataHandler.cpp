#include "gamecenter/pages/GCUserDataHandler.h"

GCUserDataHandler* GCUserDataHandler::create(const std::string& buddyId) {
  return make<GCUserDataHandler>(buddyId);
}

bool GCUserDataHandler::init(const std::string& buddyId) {
  buddyId_ = buddyId;
  return Node::init();
}

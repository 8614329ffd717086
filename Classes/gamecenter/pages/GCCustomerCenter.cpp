#include "gamecenter/pages/GCCustomerCenter.h"

#include "app/GameAdaptor.h"
#include "data/DataManager.h"
#include "gamecenter/core/GCMake.h"
#include "ui/NodeHelpers.h"

namespace {
constexpr int kTitle = 1, kHelp = 390;
constexpr float kMargin = 30;
}  // namespace

GCCustomerCenter* GCCustomerCenter::Layer() { return gcMake<GCCustomerCenter>(); }

bool GCCustomerCenter::Init() {
  LoadPVRCCZ("gc_customer");
  if (!buildScreen(DataManager::gameCenterText(kTitle))) return false;
  const Sprite* panel = AddSprite(this, "gc_customer_table.png", FromCentre(0, -35));
  if (!panel) return false;
  const float width = panel->getContentSize().width - 2 * kMargin;
  Label* help = Label::create(DataManager::gameCenterText(kHelp), kTextFont, 22, {width, 0}, HAlign::Center);
  help->setTextColor(kGCBrown);
  help->setPosition(panel->getPosition());
  addChild(help);
  return true;
}

void GCCustomerCenter::Close(Node* sender) {
  removeFromParent();
  GameAdaptor::ReturnGame(false);
}

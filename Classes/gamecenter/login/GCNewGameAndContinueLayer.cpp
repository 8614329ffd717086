#include "gamecenter/login/GCNewGameAndContinueLayer.h"

#include "engine/base/Log.h"
#include "engine/ui/Menu.h"
#include "gamecenter/core/DimHelper.h"
#include "gamecenter/login/GCLoginCenter.h"
#include "platform/Facebook.h"
#include "platform/SocialService.h"
#include "ui/NodeHelpers.h"

namespace {
const char* const kSheets[] = {"image/gc_platform_login.plist", "image/gc_server_list.plist"};

GCLoginCenter* pageOf(Node* chooser) { return dynamic_cast<GCLoginCenter*>(chooser->getParent()); }
}  // namespace

GCNewGameAndContinueLayer* GCNewGameAndContinueLayer::Layer() { return make<GCNewGameAndContinueLayer>(); }

GCNewGameAndContinueLayer::GCNewGameAndContinueLayer() {
  for (const char* sheet : kSheets) SpriteFrameCache::instance().add(sheet);
}

GCNewGameAndContinueLayer::~GCNewGameAndContinueLayer() {
  for (const char* sheet : kSheets) SpriteFrameCache::instance().remove(sheet);
}

bool GCNewGameAndContinueLayer::init() {
  if (!Layer::init()) return false;
  const char* service =
      SocialService::Instance().isGoogleGameCenter() ? "btn_google_login" : "btn_gamecenter_login";
  Menu* menu =
      Menu::create({SpriteMenuItem("btn_newgame_login", {this, &GCNewGameAndContinueLayer::OnNewGame}),
                    SpriteMenuItem("btn_facebook_login", {this, &GCNewGameAndContinueLayer::OnFaceBook}),
                    SpriteMenuItem(service, {this, &GCNewGameAndContinueLayer::OnGameCenter})});
  menu->alignHorizontally(10);
  menu->setPosition(DimHelper::Instance().Center() - Point{0, 190});
  addChild(menu);
  return true;
}

void GCNewGameAndContinueLayer::OnNewGame(Node* sender) {
  Ptr<Node> alive = this;
  if (GCLoginCenter* page = pageOf(this)) page->GCNotUser(false);
  removeFromParent();
}

void GCNewGameAndContinueLayer::OnFaceBook(Node* sender) {
  Ptr<Node> alive = this;
  if (GCLoginCenter* page = pageOf(this)) {
    logLine("FACEBOOK LOGIN");
    Facebook::Instance().Login({page, &GCLoginCenter::faceBookLoginOk}, {page, &GCLoginCenter::signInFailed},
                               false);
    page->leaveChooser();
  }
}

void GCNewGameAndContinueLayer::OnGameCenter(Node* sender) {
  Ptr<Node> alive = this;
  if (GCLoginCenter* page = pageOf(this)) {
    logLine("GAMECENTER LOGIN");
    SocialService::Instance().Login({page, &GCLoginCenter::gameCenterLoginOk},
                                    {page, &GCLoginCenter::gameCenterLoginFailed},
                                    page->isCheckingSavedAccount());
    page->leaveChooser();
  }
}

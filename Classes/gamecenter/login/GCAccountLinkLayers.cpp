#include "gamecenter/login/GCAccountLinkLayers.h"

#include "app/GameAdaptor.h"
#include "core/GCTextDb.h"
#include "core/TextFormat.h"
#include "data/DataManager.h"
#include "engine/scene/Director.h"
#include "gamecenter/core/GCGameCenterInfo.h"
#include "gamecenter/login/GCLoginHandlers.h"
#include "gamecenter/widgets/GCPopup.h"
#include "platform/Facebook.h"
#include "platform/PlatformCalls.h"
#include "platform/SocialService.h"
#include "platform/Zeph.h"

namespace {

constexpr int kOverlap = 357;
constexpr float kPatience = 30;

template <class Base>
class LinkRequest : public Base {
 public:
  void OnOk() override {
    if (auto* layer = dynamic_cast<GCAccountLinkLayer*>(this->getParent())) layer->linked();
  }
  void OnError() override { fail(kGCNetworkError); }

 protected:
  void onResult(int code, const Json::Value& answer) override {
    if (code == GCBaseContinueLoginCheckHandler::NotSignedIn) return fail(kGCSignInAgain);
    Base::onResult(code, answer);
  }

 private:
  void fail(int text) {
    if (auto* layer = dynamic_cast<GCAccountLinkLayer*>(this->getParent())) layer->failed(text);
  }
};

}  // namespace

class GCCertifyUser : public LinkRequest<GCBaseCertifyUser> {
 public:
  void OnOverlap(const std::string& nickname) override {
    if (auto* layer = dynamic_cast<GCAccountLinkLayer*>(getParent())) layer->askOverlap(nickname);
  }
};

class GCUserOverlap : public LinkRequest<GCBaseUserOverlap> {};

void GCAccountLinkLayer::waitForPlatform() {
  setKeypadEnabled(true);
  scheduleOnce(&GCAccountLinkLayer::giveUp, kPatience);
}

bool GCAccountLinkLayer::onKeyReleased(Key key) {
  if (key != Key::Back) return false;
  leave();
  return true;
}

void GCAccountLinkLayer::certify() {
  if (!isRunning()) return;
  unschedule(&GCAccountLinkLayer::giveUp);
  if (account().id.empty()) return leave();
  send(new GCCertifyUser);
}

void GCAccountLinkLayer::requestOverlap(Node*) { send(new GCUserOverlap); }

void GCAccountLinkLayer::send(Ptr<RequestHandlerNode> request) {
  Json::Value data = GCMyAccount();
  account().write(data);
  data["market_id"] = getMarketIdPLT();
  GameCenterServer::Instance().Send(this, request, data);
}

void GCAccountLinkLayer::linked() {
  setLinked();
  leave();
}

// The platform's account is already linked to the game of `nickname`. Asks whether to link it to this
// player's game instead.
void GCAccountLinkLayer::askOverlap(const std::string& nickname) {
  GCPopup* question =
      GCPopup::Popup(fillText(DataManager::gameCenterText(kOverlap), {nickname}),
                     {this, &GCAccountLinkLayer::requestOverlap}, {this, &GCAccountLinkLayer::overLapCancel});
  if (question) addChild(question);
}

void GCAccountLinkLayer::failed(int text) {
  const ItemCallback back = [layer = WeakPtr<GCAccountLinkLayer>(this)](Node*) {
    if (layer) layer->leave();
  };
  GCPopup* popup = GCPopup::Message(gcText(text), back);
  if (!popup) return leave();
  addChild(popup);
}

void GCAccountLinkLayer::leave() {
  if (!isRunning()) return;
  GameAdaptor::refreshOptionMenu();
  GameAdaptor::ReturnGame(false);
  removeFromParent();
}

bool GCAccountLinkLayer::error() {
  leave();
  return true;
}

Layer* GCFacebookLoginLayer::Layer(bool unlink) { return make<GCFacebookLoginLayer>(unlink); }

bool GCFacebookLoginLayer::init(bool unlink) {
  if (!Layer::init()) return false;
  waitForPlatform();
  const SocialFailure failure{this, &GCFacebookLoginLayer::error};
  if (unlink) {
    Facebook::Instance().Logout({this, &GCFacebookLoginLayer::facebookLogOutOk}, failure);
  } else {
    Facebook::Instance().Login({this, &GCFacebookLoginLayer::facebookLoginOk}, failure, false);
  }
  return true;
}

PlatformAccount GCFacebookLoginLayer::account() const {
  return {kConfirmFacebook, Facebook::Instance().UserID()};
}
void GCFacebookLoginLayer::setLinked() { GCGameCenterInfo::Instance().SetFaceBookStatus(true); }

void GCFacebookLoginLayer::overLapCancel(Node*) {
  Facebook::Instance().Logout(nullptr);
  leave();
}

Layer* GCGameCenterLogin::Layer(bool unlink) { return make<GCGameCenterLogin>(unlink); }

bool GCGameCenterLogin::init(bool unlink) {
  if (!Layer::init()) return false;
  waitForPlatform();
  const SocialFailure failure{this, &GCGameCenterLogin::error};
  if (unlink) {
    SocialService::Instance().Logout({this, &GCGameCenterLogin::gamecenterLogOutOk}, failure);
  } else {
    if (account().id.empty()) SocialService::Instance().OfferSignIn(true);
    SocialService::Instance().Login({this, &GCGameCenterLogin::gamecenterLoginOk}, failure);
  }
  return true;
}

void GCGameCenterLogin::overLapCancel(Node*) {
  SocialService::Instance().Logout(nullptr);
  if (isPublisherEdition()) Zeph::Instance().SetCurrUserInfo({});  // the game bar can't sign out
  leave();
}

void GCGameCenterLogin::onExit() {
  SocialService::Instance().OfferSignIn(false);
  Layer::onExit();
}

PlatformAccount GCGameCenterLogin::account() const { return SocialService::Instance().account(); }
void GCGameCenterLogin::setLinked() { GCGameCenterInfo::Instance().SetGameCenterStatus(true); }

// The sign-in of the Kakao edition.
#include "gamecenter/login/GCKakaoLogin.h"

#include "app/GameAdaptor.h"
#include "core/Contract.h"
#include "core/GCTextDb.h"
#include "data/DataManager.h"
#include "engine/base/Log.h"
#include "engine/services/SettingsStore.h"
#include "gamecenter/core/DimHelper.h"
#include "gamecenter/core/GCMake.h"
#include "gamecenter/login/GCLoginCenter.h"
#include "gamecenter/pages/GCProfileEditLayer.h"
#include "gamecenter/widgets/GCFrame.h"
#include "gamecenter/widgets/GCPopup.h"
#include "platform/Kakao.h"
#include "platform/PlatformCalls.h"
#include "ui/NodeHelpers.h"

namespace {

constexpr int kSignIn = 69, kPlayAsGuest = 76, kGuestsGame = 110;
constexpr float kPatience = 10, kPause = 0.1f;
constexpr int kTries = 3;
constexpr int kCancelled = -500;

}  // namespace

void GCLoginCenter::LoginToKakao() {
  SocialService& social = SocialService::Instance();
  social.Init();  // cancels a request to Kakao that is still unanswered
  kakaoIsLate_ = false;
  if (social.IsGuest()) {
    waitForSignIn();
    return social.GuestLogin({this, &GCLoginCenter::OnSocialLoginComplete});
  }
  if (!social.HasToken()) {
    if (Node* layer = social.CreateLoginLayer()) addChild(layer, 0, GCKakaoLoginLayer::kTag);
    return;
  }
  ++kakaoTries_;
  scheduleOnce(&GCLoginCenter::RetrySocialLogin, kPatience);
  social.Login({this, &GCLoginCenter::OnSocialLoginComplete}, {this, &GCLoginCenter::kakaoFailed});
}

void GCLoginCenter::RetrySocialLogin(float) {
  kakaoIsLate_ = true;
  if (kakaoTries_ >= kTries)
    return ShowPopup(GCPopup::Message(gcText(kGCNetworkError), {this, &GCLoginCenter::chooseAgain}));
  logLine("GC Kakao Auto Retry");
  scheduleOnce(&GCLoginCenter::DeleyLoginToKakao, kPause);
}

void GCLoginCenter::DeleyLoginToKakao(float) { LoginToKakao(); }

void GCLoginCenter::OnSocialLoginComplete(int result) {
  logLine("OnSocialLoginComplete");
  if (result != Result::Ok || kakaoIsLate_) return;
  unschedule(&GCLoginCenter::RetrySocialLogin);
  if (isRunning() && !getChildByTag(GCProfileEditLayer::kTag))
    continueLoginCheck(SocialService::Instance().account());
}

bool GCLoginCenter::kakaoFailed() {
  const bool hasButton = getChildByTag(GCKakaoLoginLayer::kTag);
  if (!hasButton && !isScheduled(&GCLoginCenter::RetrySocialLogin)) return true;
  unschedule(&GCLoginCenter::RetrySocialLogin);
  openChooser();
  return Kakao::Instance().Status() == kCancelled;
}

// Returns true when the player needs no error message.
bool GCLoginCenter::gameCenterLoginFailed() {
  return signInFailed() || (isKakaoEdition() && Kakao::Instance().Status() == kCancelled);
}

// --- The sign-in button

GCKakaoLoginLayer* GCKakaoLoginLayer::Layer() { return gcMake<GCKakaoLoginLayer>(); }

bool GCKakaoLoginLayer::Init() {
  LoadPVRCCZ("gc_login_popup");
  MenuItem* button = SpriteMenuItem("gc_btn_kakaolog", DataManager::gameCenterText(kSignIn),
                                    LabelTypeManager::Instance()->labelType1,
                                    {this, &GCKakaoLoginLayer::KakaoLogin}, false, {220, 36}, {180, 32});
  if (!Layer::init() || !button) return false;
  AddMenu(this, {button}, DimHelper::Instance().Center() - Point{0, 190});
  return true;
}

void GCKakaoLoginLayer::KakaoLogin(Node* sender) {
  if (auto* page = dynamic_cast<GCLoginCenter*>(getParent())) page->waitForSignIn();
  SocialService::Instance().Login({this, &GCKakaoLoginLayer::OnKakaoLoginComplete},
                                  {this, &GCKakaoLoginLayer::OnKakaoLoginFail});
}

void GCKakaoLoginLayer::OnKakaoLoginComplete(int result) {
  if (auto* page = dynamic_cast<GCLoginCenter*>(getParent())) page->OnSocialLoginComplete(result);
}

bool GCKakaoLoginLayer::OnKakaoLoginFail() {
  auto* page = dynamic_cast<GCLoginCenter*>(getParent());
  return page ? page->kakaoFailed() : Kakao::Instance().Status() == kCancelled;
}

void GCKakaoLoginLayer::TryKakaoGuestlogin(Node* sender) {
  ShowPopup(GCGuestConfirmLayer::Layer({this, &GCKakaoLoginLayer::KakaoGuestlogin}));
}

void GCKakaoLoginLayer::KakaoGuestlogin(Node* sender) {
  SocialService::Instance().GuestLogin({this, &GCKakaoLoginLayer::OnKakaoLoginComplete});
}

// --- The question to a guest

GCGuestConfirmLayer* GCGuestConfirmLayer::Layer(const ItemCallback& confirm) {
  return gcMake<GCGuestConfirmLayer>(confirm);
}

bool GCGuestConfirmLayer::Init(const ItemCallback& confirm) {
  confirm_ = confirm;
  return GCPlainPage::Init() &&
         AddQuestion(this, "gc_title_guestlog.png", DataManager::gameCenterText(kPlayAsGuest),
                     gcText(kGuestsGame), {this, &GCGuestConfirmLayer::Confirm},
                     {this, &GCGuestConfirmLayer::Close});
}

void GCGuestConfirmLayer::Confirm(Node* sender) {
  confirm_(nullptr);
  removeFromParent();
}

bool GCGuestConfirmLayer::onKeyReleased(Key key) {
  if (key == Key::Back) AskToQuit(this);
  return key == Key::Back;
}

// --- The request to the login server

void GCLoginCenter::LoginToGC() {
  logLine("Login To GC!!");
  Json::Value data;
  data["kakao_id"] = SocialService::Instance().SocialID();
  data["currapp_version"] = AppVersionManager::Instance().GetAppVersion();
  data["currdata_version"] = "1";
  data["market_id"] = GameAdaptor::GetMarketId();
  data["pushid"] = SettingsStore::instance().getText("pushid");
  data["push_type"] = GameAdaptor::GetPushType();
  GameCenterServer::Instance().Send(this, new GCLoginHandler(this), data);
}

// Asks whether to send the request again. After "No" the login goes on without it, since the account server
// has accepted the player.
void GCLoginHandler::OnError() {
  GCPopup* question = GCPopup::Popup(
      gcText(kGCTryAgain), [page = page_](Node*) { page->LoginToGC(); },
      [page = page_](Node*) { page->GCLoginOk(); });
  if (!question) return page_->GCLoginOk();
  page_->addChild(question);
}

// The login server answers about the player whose Kakao account is signed in on the device. That may be
// another player than the one who is entering the game.
bool GCLoginHandler::isAboutPlayer(const std::string& userId) const {
  return userId == GCGameCenterInfo::Instance().GetClientUserID();
}

void GCLoginHandler::OnLogin(const GCLoginInfo& login) {
  if (!isAboutPlayer(login.user_id)) return page_->GCLoginOk();
  SocialService::Instance().SetGameID(login.user_id);
  SettingsStore::instance().setText("gc_user", login.user_id);
  SettingsStore::instance().flush();
  GCGameCenterInfo& info = GCGameCenterInfo::Instance();
  info.ClearNewBoard();
  info.ClearNewMsg();
  if (!login.visit_isread) info.SetNewBoard();
  if (!login.msg_isread) info.SetNewMsg();
  page_->GCLoginOk();
}

void GCLoginHandler::OnNotUser() { page_->GCLoginOk(); }
void GCLoginHandler::OnWithdrawal(int reason) { page_->GCLoginOk(); }

void GCLoginHandler::OnNotGameUser(const std::string& userId) {
  if (!isAboutPlayer(userId)) return page_->GCLoginOk();
  SocialService::Instance().SetGameID(userId);
  page_->GameSignup();
}

#include "gamecenter/login/GCWithdrawLayer.h"

#include "app/GameAdaptor.h"
#include "app/InAppManager.h"
#include "app/LocalPushManager.h"
#include "core/ConfigManager.h"
#include "core/Contract.h"
#include "core/GCTextDb.h"
#include "data/DataManager.h"
#include "engine/base/Log.h"
#include "engine/scene/Action.h"
#include "engine/services/SettingsStore.h"
#include "gamecenter/core/GCGameCenterInfo.h"
#include "gamecenter/core/GCMake.h"
#include "gamecenter/login/ServerMove.h"
#include "gamecenter/widgets/GCFrame.h"
#include "gamecenter/widgets/GCLoadingCircle.h"
#include "platform/Facebook.h"
#include "platform/SocialService.h"
#include "ui/NodeHelpers.h"

namespace {

constexpr int kWithdrawTitle = 75, kWithdrawText = 309;
constexpr int kLogoutText = 406;

constexpr const char* kPlayersSettings[] = {
    "free_bbs_language", "friend_bbs_language", "albahelp_bbs_language",    "notice_bbs_language",
    "tip_bbs_language",  "last_bbs_write",      "trans_source_language",    "trans_target_language",
    "gc_today",          "NORMAL_NOTICE",       "gc_hide_kakao_friend_tip", "gc_has_new_msg",
    "gc_has_new_board"};

void forgetAgreement() {
  SettingsStore& settings = SettingsStore::instance();
  for (const char* key : {"gc_agree_info", "gc_agree_use"}) settings.setBool(key, false);
  settings.flush();
}

MenuItem* button(const char* frame, const std::string& text, const ItemCallback& callback) {
  return SpriteMenuItem(frame, text, LabelTypeManager::Instance()->labelType11, callback);
}

}  // namespace

void signOut() {
  Facebook::Instance().Logout(nullptr);
  SocialService::Instance().Logout(nullptr);
}

void forgetAccount() {
  ServerMove::giveUp();
  LocalPushManager::Instance().unsetAll();
  ConfigManager::Instance().forgetPlayer();
  SocialService::Instance().EmptySocialID();
  Facebook::Instance().SetUserID("");
  GCGameCenterInfo::Instance().SetFaceBookStatus(false);
  GCGameCenterInfo::Instance().SetGameCenterStatus(false);
  SettingsStore& settings = SettingsStore::instance();
  settings.setInt("LANGUAGE_KEY", 0);
  settings.setText("client_account_id", "FALSE");
  settings.setText("client_user_id", "");
  settings.setText("play_server", "0");
  settings.setBool("gc_login", false);
  settings.setInt("nation_type", -1);  // no country has been chosen
  for (const char* key : kPlayersSettings) settings.setText(key, "");
  forgetAgreement();
  settings.flush();
}

void leaveAccount() {
  signOut();
  forgetAccount();
}

void closeAccount() {
  InAppManager::Instance().leaveToNextPlayer();
  leaveAccount();
}

void switchAccount() {
  if (GCGameCenterInfo::Instance().GetGuestStatus()) return;
  leaveAccount();
  SettingsStore::instance().setText("client_account_id", "");
  SettingsStore::instance().flush();
}

// --- Deleting the account

GCWithdrawLayer* GCWithdrawLayer::Layer() { return gcMake<GCWithdrawLayer>(); }

bool GCWithdrawLayer::Init() {
  if (!Layer::init()) return false;
  addChild(ColorLayer::create({0, 0, 0, 128}), -1);
  setKeypadEnabled(true);
  return AddQuestion(this, "gc_title_gameout.png", DataManager::gameCenterText(kWithdrawTitle),
                     DataManager::gameCenterText(kWithdrawText), {this, &GCWithdrawLayer::Confirm},
                     {this, &GCWithdrawLayer::Cancel});
}

void GCWithdrawLayer::Confirm(Node* sender) {
  logLine("LOG OUT GAMECENTER");
  Unregister(Result::Ok);
}

void GCWithdrawLayer::Unregister(int result) {
  logLine("KAKAO UNREGISTAER RESULT %d", result);
  if (result != Result::Ok) return;
  forgetAgreement();
  GameCenterServer::Instance().Send(this, new GCWithdrawHandler, GCMyAccount());
}

void GCWithdrawHandler::OnOk() {
  closeAccount();
  GameAdaptor::ReLogin();
  runAction(Actions::removeSelf());
}

void GCWithdrawLayer::Cancel(Node* sender) {
  Ptr<Node> alive = this;
  GameAdaptor::ReturnGame(false);
  removeFromParent();
}

bool GCWithdrawLayer::onKeyReleased(Key key) {
  return CloseOnBack(this, key, {this, &GCWithdrawLayer::Cancel});
}

// --- Signing out

GCLogoutLayer* GCLogoutLayer::Layer(bool invisible) { return gcMake<GCLogoutLayer>(invisible); }

bool GCLogoutLayer::Init(bool invisible) {
  invisible_ = invisible;
  LoadPVRCCZ("gc_popup");
  const std::vector<MenuItem*> buttons{
      button("gc_popup_btn_yes", gcText(kGCYes), {this, &GCLogoutLayer::Confirm}),
      button("gc_popup_btn_no", gcText(kGCNo), {this, &GCLogoutLayer::Cancel})};
  if (!Layer::init() || !AddMessage(this, DataManager::gameCenterText(kLogoutText), buttons)) return false;
  setVisible(!invisible);
  setKeypadEnabled(true);
  return true;
}

void GCLogoutLayer::onEnter() {
  Layer::onEnter();
  if (invisible_) GameAdaptor::ReLogin();
}

void GCLogoutLayer::Confirm(Node* sender) {
  GCLoadingCircle::Show();
  logLine("LOG OUT GAMECENTER");
  scheduleOnce(&GCLogoutLayer::DelayedLogout, 0.01f);  // after a frame that shows the circle
}

void GCLogoutLayer::DelayedLogout(float elapsed) {
  leaveAccount();
  GCLoadingCircle::Hide();
  GameAdaptor::ReLogin();
}

void GCLogoutLayer::Cancel(Node* sender) {
  Ptr<Node> alive = this;
  GameAdaptor::refreshOptionMenu();
  GameAdaptor::ReturnGame(false);
  removeFromParent();
}

bool GCLogoutLayer::onKeyReleased(Key key) { return CloseOnBack(this, key, {this, &GCLogoutLayer::Cancel}); }

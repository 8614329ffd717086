#include "gamecenter/login/GCLoginCenter.h"

#include "app/AdBrixController.h"
#include "app/GameAdaptor.h"
#include "app/InAppManager.h"
#include "app/LocalPushManager.h"
#include "core/GCTextDb.h"
#include "core/LanguageUtil.h"
#include "core/SoundManager.h"
#include "core/TextFormat.h"
#include "engine/base/Log.h"
#include "engine/graphics/Sprite.h"
#include "engine/graphics/Texture.h"
#include "engine/scene/Action.h"
#include "engine/services/SettingsStore.h"
#include "gamecenter/core/DimHelper.h"
#include "gamecenter/core/GCMake.h"
#include "gamecenter/core/GCNotifyManager.h"
#include "gamecenter/login/GCCompletePurchaseLayer.h"
#include "gamecenter/login/GCKakaoLogin.h"
#include "gamecenter/login/GCLoginHandlers.h"
#include "gamecenter/login/GCNewGameAndContinueLayer.h"
#include "gamecenter/login/GCServerList.h"
#include "gamecenter/login/GCTermAgreeLayer.h"
#include "gamecenter/login/GCWithdrawLayer.h"
#include "gamecenter/login/ServerMove.h"
#include "gamecenter/pages/GCProfileEditLayer.h"
#include "gamecenter/widgets/GCErrorPopups.h"
#include "gamecenter/widgets/GCNoticePopups.h"
#include "platform/DeviceInfo.h"
#include "platform/Facebook.h"
#include "platform/PlatformCalls.h"
#include "platform/SocialService.h"
#include "ui/NodeHelpers.h"

namespace {

enum Text {
  kNewVersion = 5,
  kNewData = 12,
  kClosedByOwner = 111,  // 112 to 115: the texts for other reasons to close an account
};
constexpr int kKorean = 1;
constexpr int kLastReason = 5;
constexpr float kPatience = 10;
enum Notice { kTextNotice = 1, kEndingNotice = 3 };

SettingsStore& settings() { return SettingsStore::instance(); }
GCGameCenterInfo& info() { return GCGameCenterInfo::Instance(); }

void logLimits() {
  logLine("APP DATA %d, %d, %d", info().MaxNumFriends(), info().KakaoLimitPerDay(),
          info().KakaoLimitPerUser());
}

}  // namespace

Layer* GCLoginCenter::Layer(const std::string& version, int dataVersion) {
  return gcMake<GCLoginCenter>(version, dataVersion);
}

bool GCLoginCenter::Init(const std::string& version, int dataVersion) {
  if (!Layer::init()) return false;
  DimHelper::Init();
  Image::setPackedPremultiplied(true);
  LoadPVRCCZ("gc_login");
  setTag(kTag);
  version_ = version;
  dataVersion_ = dataVersion;
  Sprite* title = GameAdaptor::CreateTitleImage();
  if (!title) title = Sprite::createWithFrame("title.png");
  if (title) {
    title->setPosition(DimHelper::Instance().Center());
    addChild(title);
  }
  return true;
}

void GCLoginCenter::onEnter() {
  Layer::onEnter();
  // Not in Init: the pages of the old scene close between Init and onEnter, and clear the master layer.
  info().SetMasterLayer(this);
  setKeypadEnabled(true);
  if (!SoundManager::Instance().isMusicPlaying()) SoundManager::Instance().playMusicGame();
  AppVersionManager::Instance().Init(version_);
  AppVersionManager::Instance().Check(
      {this, &GCLoginCenter::OnAppNeedUpdate}, {this, &GCLoginCenter::OnMaintenance},
      {this, &GCLoginCenter::OnAppVersionOk}, {this, &GCLoginCenter::OnVersionCheckError});
}

void GCLoginCenter::onExit() {
  logLine("logincenterexit");
  showWheel(false);
  SocialService::Instance().OfferSignIn(false);
  setKeypadEnabled(false);
  if (info().GetMasterLayer() == this) info().SetMasterLayer(nullptr);
  Layer::onExit();
}

// --- Version and terms ---

void GCLoginCenter::OnAppNeedUpdate(const GCAppUpdateInfo& update) {
  logLine("APP LINK FROM SERVER : %s", update.link.c_str());
  storeLink_ = update.link;
  storeVersion_ = update.version;
  askForAppUpdate();
}

void GCLoginCenter::askForAppUpdate() {
  GCPopup* popup =
      GCPopup::Popup(fillText(gcText(kNewVersion), {storeVersion_}), {this, &GCLoginCenter::GoAppUpdate});
  if (!popup) return;
  popup->SetBackCallback([](Node*) { QuitGame(); });
  addChild(popup);
}

// Opens the app store, then asks again, since the player may come back without the new version.
void GCLoginCenter::GoAppUpdate(Node*) {
  logLine("APP LINK : %s", storeLink_.c_str());
  DeviceInfo::Instance().OpenUrl(storeLink_);
  askForAppUpdate();
}

void GCLoginCenter::OnMaintenance(const std::string& notice) {
  addChild(
      GCTextNoticePopup::Popup(notice.empty() ? gcText(kGCNetworkError) : notice, [](Node*) { QuitGame(); }));
}

void GCLoginCenter::OnVersionCheckError() { ShowPopup(NoServerPopup()); }

void GCLoginCenter::OnAppVersionOk() {
  const bool agreed = settings().getBool("gc_agree_info") && settings().getBool("gc_agree_use");
  if (agreed || LanguageUtil::Instance().getCurrentLanguageType() != kKorean) return checkServerMove();
  AdBrixController::agreeTryTime();
  Json::Value data;
  data["language_type"] = LanguageUtil::Instance().getCurrentLanguageType();
  GameCenterServer::Instance().Send(this, new GCTermInfoHandler, data);
}

void GCLoginCenter::ShowTerm(const std::vector<std::string>& information,
                             const std::vector<std::string>& use) {
  settings().setBool("gc_agree_info", false);
  settings().setBool("gc_agree_use", false);
  settings().flush();
  if (Node* terms = GCTermAgreeLayer::Layer(information, use)) addChild(terms);
}

// --- The account ---

std::string GCLoginCenter::restoreAccount() {
  const std::string account = settings().getText("client_account_id");
  info().SetClientAccountID(account);
  info().SetClientUserID(settings().getText("client_user_id"));
  info().SetServerNum(settings().getText("play_server"));
  return account;
}

void GCLoginCenter::checkServerMove() {
  const ServerMove::Step step = ServerMove::getStep();
  const bool signsUp = step == ServerMove::SignUpThere;
  const bool isThere = step == ServerMove::Arrived && ServerMove::goOn();
  if (!signsUp && !isThere) return checkClientAccountID();
  restoreAccount();
  if (signsUp) {
    GCNotUser(true);
  } else {
    CheckDataVersion();
  }
}

void GCLoginCenter::checkClientAccountID() {
  const std::string account = restoreAccount();
  autoLogin_ = !account.empty() && account != "FALSE";
  if (autoLogin_) return autoLoginCheck();
  LocalPushManager::Instance().unsetAll();     // the game may have set notifications after the sign-out
  if (!account.empty()) return openChooser();  // "FALSE": `forgetAccount` has cleared the account
  if (isKakaoEdition()) return LoginToKakao();
  logLine("GAMECENTER LOGIN");
  waitForSignIn();
  SocialService::Instance().Login({this, &GCLoginCenter::gameCenterLoginOk},
                                  {this, &GCLoginCenter::signInFailed});
}

void GCLoginCenter::waitForSignIn() { scheduleOnce(&GCLoginCenter::stopWaiting, kPatience); }
void GCLoginCenter::stopWaiting(float) { openChooser(); }

// Call `leaveChooser` after starting a sign-in, not before: starting a sign-in may open the chooser again.
void GCLoginCenter::leaveChooser() {
  if (!isChoosing()) return;
  chooser_->removeFromParent();
  waitForSignIn();
}

void GCLoginCenter::showNewGameAndContinueGame() {
  if (!isTooLate()) openChooser();
}

void GCLoginCenter::chooseAgain(Node*) { openChooser(); }
void GCLoginCenter::signInRefused(Node*) {
  signedIn_ = {};
  openChooser();
}

void GCLoginCenter::openChooser() {
  if (!isRunning()) return;
  autoLogin_ = false;
  unschedule(&GCLoginCenter::stopWaiting);
  // Hides Kakao's sign-in button but keeps it, since it gets the answer to a sign-in that it has started.
  if (Node* button = getChildByTag(GCKakaoLoginLayer::kTag)) button->setVisible(false);
  if (chooser_) chooser_->removeFromParent();
  Node* chooser = GCNewGameAndContinueLayer::Layer();
  chooser_ = chooser;
  if (chooser) addChild(chooser);
  SocialService::Instance().OfferSignIn(true);
}

void GCLoginCenter::endSignIn() {
  removeChildByTag(GCKakaoLoginLayer::kTag);
  unschedule(&GCLoginCenter::stopWaiting);
  if (chooser_) chooser_->removeFromParent();
  SocialService::Instance().OfferSignIn(false);
}

bool GCLoginCenter::signInFailed() {
  if (isTooLate()) return true;
  openChooser();
  return false;  // the caller shows the platform's message
}

void GCLoginCenter::autoLoginCheck() {
  Json::Value data;
  data["app_version"] = getAppVersionNamePLT();
  data["account_id"] = info().GetClientAccountID();
  check_ = GameCenterServer::Instance().Send(this, new GCAutoLoginCheckHandler(this), data);
}

// Whether a platform's answer to a sign-in comes too late: the page has closed, or the login has gone on.
bool GCLoginCenter::isTooLate() const {
  return !isRunning() || !(isChoosing() || isScheduled(&GCLoginCenter::stopWaiting));
}

void GCLoginCenter::gameCenterLoginOk(int) {
  if (isTooLate()) return;
  logLine("GAMECENTER LOGIN OK");
  continueLoginCheck(SocialService::Instance().account());
}

void GCLoginCenter::faceBookLoginOk(int) {
  if (isTooLate()) return;
  logLine("FACEBOOK LOGIN OK");
  continueLoginCheck({kConfirmFacebook, Facebook::Instance().UserID()});
}

void GCLoginCenter::continueLoginCheck(const PlatformAccount& account) {
  if (account.id.empty()) return openChooser();
  signedIn_ = account;
  endSignIn();
  Json::Value data;
  signedIn_.write(data);
  data["market_id"] = getMarketIdPLT();
  data["app_version"] = getAppVersionNamePLT();
  data["language_type"] = LanguageUtil::Instance().getCurrentLanguageType();
  check_ = GameCenterServer::Instance().Send(this, new GCContinueLoginCheckHandler(this), data);
}

void GCLoginCenter::OnNewGame(Node*) { GCNotUser(false); }

void GCLoginCenter::GCNotUser(bool newAccount) {
  logLimits();
  endSignIn();
  GCProfileEditLayer* profile = GCProfileEditLayer::Layer(newAccount);
  if (!profile) return GCLoginError();
  if (signup_) signup_->removeFromParent();
  Ptr<RequestHandlerNode> request;
  if (newAccount) {
    request = new GCNewSignupHandler(this);
  } else {
    request = new GCSignupHandler(this);
  }
  signup_ = request;
  addChild(request);
  profile->SetRequestHandler(request);
  const bool isStillIn =
      signedIn_.type == kConfirmFacebook || signedIn_.id == SocialService::Instance().account().id;
  if (!newAccount && isStillIn) profile->SetOwner(signedIn_);
  addChild(profile);
}

void GCLoginCenter::GameSignup() {
  Json::Value data;
  data["user_id"] = info().GetClientUserID();
  GameCenterServer::Instance().Send(this, new GCGameSignupHandler(this), data);
}

void GCLoginCenter::signInKnownPlayer() {
  if (!info().GetGameCenterStatus()) return CheckDataVersion();
  scheduleOnce(&GCLoginCenter::goOnWithoutSignIn, kPatience);
  SocialService::Instance().Login({this, &GCLoginCenter::knownPlayerSignedIn},
                                  {this, &GCLoginCenter::knownPlayerNotSignedIn});
}

bool GCLoginCenter::knownPlayerNotSignedIn() {
  knownPlayerSignedIn();
  return true;
}

void GCLoginCenter::knownPlayerSignedIn(int) {
  if (!isScheduled(&GCLoginCenter::goOnWithoutSignIn)) return;
  unschedule(&GCLoginCenter::goOnWithoutSignIn);
  CheckDataVersion();
}

void GCLoginCenter::goOnWithoutSignIn(float) { CheckDataVersion(); }

// --- Errors and refusals ---

void GCLoginCenter::GCLoginError() { ShowPopup(NoServerPopup()); }

void GCLoginCenter::GCAccountState(int state) {
  if (state == 1 || state == 2) return refuse(state);  // each state is also the number of its text
  if (check_) check_->OnFail();
}

void GCLoginCenter::GCWithdrawal(int reason) {
  if (reason < 1 || reason > kLastReason) {
    if (check_) check_->OnFail();
    return;
  }
  refuse(kClosedByOwner + reason - 1);
  closeAccount();
}

void GCLoginCenter::refuse(int text) {
  if (GCPopup* popup = QuitPopup(gcText(text))) addChild(popup);
}

void GCLoginCenter::GCSignupError() { GCSignupFail(0); }

void GCLoginCenter::GCSignupFail(int code) {
  // The text for each `code`. 2 to 6: errors in the nickname, 7: no further account allowed, 0: other errors
  constexpr int kTexts[] = {kGCNetworkError, 0, 18, 65, 66, 64, 17, 19};
  const bool known = code >= 0 && code < static_cast<int>(std::size(kTexts)) && kTexts[code] != 0;
  if (!known) {
    if (signup_) signup_->OnFail();
    return;
  }
  if (GCPopup* popup = GCPopup::Popup(gcText(kTexts[code]))) addChild(popup);
}

void GCLoginCenter::serverList(Node*) {
  if (Node* list = GCServerList::Layer(GCServerList::OnLoginPage)) addChild(list);
}

// --- Data packages and notices; the download itself is in GCDataUpdate.cpp ---

void GCLoginCenter::CheckDataVersion(int) {
  if (!isRunning()) return;
  ServerMove::end();
  removeProgress();
  DataVersionManager::Instance().Init(dataVersion_);
  DataVersionManager::Instance().Check({this, &GCLoginCenter::OnDataNeedUpdate},
                                       {this, &GCLoginCenter::OnDataVersionOk},
                                       {this, &GCLoginCenter::OnVersionCheckError});
}

void GCLoginCenter::OnDataNeedUpdate(GCDataUpdateInfoManager* packages) {
  const GCDataUpdateInfo design = packages->getDataUpdateInfo(kDesignData);
  logLine("DATA LINK FROM SERVER : %s", design.url.c_str());
  packages_ = packages;
  GCPopup* popup = GCPopup::Popup(fillText(gcText(kNewData), {std::to_string(design.version)}),
                                  {this, &GCLoginCenter::DataUpdate}, [](Node*) { QuitGame(); });
  if (popup) addChild(popup);
}

void GCLoginCenter::OnDataVersionOk() {
  GCNotifyManager::Instance().Init();
  GCNotifyManager::Instance().Check({this, &GCLoginCenter::OnGCNotification},
                                    {this, &GCLoginCenter::OnNotifyOk},
                                    {this, &GCLoginCenter::OnVersionCheckError});
}

// The picture notices are stored here, and the running game shows them.
void GCLoginCenter::OnGCNotification(const std::vector<GCNotificationInfo>& notices) {
  const int type = notices.empty() ? 0 : notices.front().type;
  if (type == kEndingNotice) return OnMaintenance(notices.front().comment);
  const bool isText = type == kTextNotice;
  info().ClearNotifications();
  info().SetNotifications({notices.begin() + isText, notices.end()});
  if (!isText || info().SkipNotice()) return OnNotifyOk();
  addChild(GCCheckBoxNoticePopup::Popup(notices.front().comment, "NORMAL_NOTICE",
                                        {this, &GCLoginCenter::CallOnNotifyOk}));
}

void GCLoginCenter::CallOnNotifyOk(Node*) { OnNotifyOk(); }

void GCLoginCenter::OnNotifyOk() {
  const bool isLinked = info().GetGameCenterStatus() && !SocialService::Instance().SocialID().empty();
  if (isKakaoEdition() && isLinked) return LoginToGC();
  GCLoginOk();
}

// --- Into the game ---

void GCLoginCenter::GCLoginOk() {
  info().SetNotFirstRun();
  settings().setBool("gc_login", true);
  logLimits();
  const std::vector<PurchaseInfo> purchases = InAppManager::Instance().takeUnfinished();
  if (purchases.empty()) return startGame();
  if (Node* layer = GCCompletePurchaseLayer::Layer(purchases)) addChild(layer);
}

void GCLoginCenter::startGame() {
  if (info().IsClearData()) {
    logLine("DDDDD : CLEAR DATA");
    GameAdaptor::ClearForDataUpdate();
    info().SetNoClearData();
  }
  GameAdaptor::StartGame();
}

// --- The back key ---

bool GCLoginCenter::onKeyReleased(Key key) {
  if (key != Key::Back) return false;
  runAction(Actions::call({this, &GCLoginCenter::keyActionLoginCenter}));
  return true;
}

void GCLoginCenter::keyActionLoginCenter() {
  if (Node* profile = getChildByTag(GCProfileEditLayer::kTag)) {
    profile->removeFromParent();
    if (ServerMove::getStep() == ServerMove::SignUpThere) {
      ServerMove::giveUp();
      return checkClientAccountID();
    }
    openChooser();
    signOut();
    if (signedIn_.type == kConfirmFacebook || !isPublisherEdition()) signedIn_ = {};
  } else {
    AskToQuit(this);
  }
}

#include "app/GameCenterAdaptor.h"

#include "app/GameAdaptor.h"
#include "core/GCTextDb.h"
#include "core/GCTextUtil.h"
#include "core/ServerDefine.h"
#include "gamecenter/core/GCGameCenterInfo.h"
#include "gamecenter/login/DataVersionManager.h"
#include "gamecenter/login/GCAccessSelectLayer.h"
#include "gamecenter/login/GCAccountLinkLayers.h"
#include "gamecenter/login/GCLoginCenter.h"
#include "gamecenter/login/GCNoticeLayers.h"
#include "gamecenter/login/GCServerList.h"
#include "gamecenter/login/GCWithdrawLayer.h"
#include "gamecenter/pages/GCCustomerCenter.h"
#include "gamecenter/pages/GCGameCenter.h"
#include "gamecenter/pages/GCPlayers.h"
#include "gamecenter/pages/GCSendMessageLayer.h"
#include "gamecenter/pages/GCSharePage.h"
#include "gamecenter/pages/GCSocialCenter.h"
#include "gamecenter/pages/GCUserDataHandler.h"
#include "gamecenter/requests/GCSend.h"
#include "gamecenter/widgets/GCErrorPopups.h"
#include "gamecenter/widgets/GCLanguageChange.h"
#include "gamecenter/widgets/GCLoadingCircle.h"
#include "platform/DeviceInfo.h"
#include "platform/SocialService.h"

namespace {

constexpr int kLoginError = 45, kAppUpdate = 6, kDataUpdate = 13, kSystemCheck = 98, kNoData = 127;

// Shows one popup at a time, since each answer from the server may bring the same error.
void showError(int text) {
  static WeakPtr<GCPopup> last;
  if (last) return;
  last = GCGameErrorPopup::ErrorPopup(gcText(text));
  ShowPopup(last.get());
}

GCGameCenterInfo& info() { return GCGameCenterInfo::Instance(); }

}  // namespace

Layer* GameCenterAdaptor::CreateLoginPage(const std::string& version, int dataVersion, bool skipNotice,
                                          bool allowServerChoice) {
  info().SkipNotice(skipNotice);
  if (allowServerChoice && info().NotSelected()) return GCAccessSelectLayer::Layer(version, dataVersion);
  return GCLoginCenter::Layer(version, dataVersion);
}
Layer* GameCenterAdaptor::CreateFaceBookLogin(bool unlink) { return GCFacebookLoginLayer::Layer(unlink); }
Layer* GameCenterAdaptor::CreateGameCenterLogin(bool unlink) { return GCGameCenterLogin::Layer(unlink); }
Layer* GameCenterAdaptor::CreateChangeLanguage() { return GCLanguageChange::Layer(); }
Layer* GameCenterAdaptor::CreateProfilePage(const std::string& userId) { return GCGameCenter::Layer(userId); }
Layer* GameCenterAdaptor::CreateServiceCenterPage() { return GCCustomerCenter::Layer(); }
Layer* GameCenterAdaptor::CreateSocialPage(const std::string& homeUserId) {
  info().SetCurrHomeUser(homeUserId);
  return GCSocialCenter::Layer();
}
Layer* GameCenterAdaptor::CreateSharePage() { return GCFaceBookShareLayer::Layer(); }
Layer* GameCenterAdaptor::CreateNoticePage(bool showAll) {
  return GCNoticePopupLayer::Layer(info().GetNotifications(), showAll);
}
Layer* GameCenterAdaptor::CreateTargetNoticePage(const Callback<void()>& callback) {
  return GCTargetNoticeLayer::Layer(callback);
}
Layer* GameCenterAdaptor::CreateWithdrawPage() { return GCWithdrawLayer::Layer(); }
Layer* GameCenterAdaptor::CreateLogoutPage(bool invisible) { return GCLogoutLayer::Layer(invisible); }
Layer* GameCenterAdaptor::CreateServerList() { return GCServerList::Layer(1); }
Layer* GameCenterAdaptor::CreateSendMessagePage(const std::string& userId) {
  return GCSendMessageLayer::Layer(userId);
}
GCUserDataHandler* GameCenterAdaptor::CreateSendMessageDialogPage(const std::string& buddyId) {
  GCLoadingCircle::Show();
  GCUserDataHandler* request = GCUserDataHandler::create(buddyId);
  request->SetData(GCMine({{"buddy_id", buddyId}}));
  return request;
}
Layer* GameCenterAdaptor::CreateTodayFriendRecommendationPage() {
  return GCTodayFriendRecommendLayer::Layer();
}
Layer* GameCenterAdaptor::CreateAddFriendsListPage() { return GCAddFriendsListLayer::Layer(); }

const std::string& GameCenterAdaptor::GetLoginId() { return info().GetClientUserID(); }
bool GameCenterAdaptor::IsGuestUser() { return SocialService::Instance().IsGuest(); }
bool GameCenterAdaptor::IsNotice() { return info().HasNotification(); }
int GameCenterAdaptor::GetMaxFriendCount() { return info().MaxNumFriends(); }
std::string GameCenterAdaptor::GetGameServerURL() { return info().GetGameAddress(); }
bool GameCenterAdaptor::IsShowNoticeToday() { return info().ShowToday(); }
std::string GameCenterAdaptor::Utf8Ellipse(const std::string& text, int n) {
  return cc_utf8_ellipsis(text, n);
}

void GameCenterAdaptor::LoginErrorPopup() {
  ShowPopup(TryAgainPopup(gcText(kLoginError), [](Node*) { GameAdaptor::ReLogin(); }));
}
void GameCenterAdaptor::AppUpdatePopup() { showError(kAppUpdate); }
void GameCenterAdaptor::DataUpdatePopup() { showError(kDataUpdate); }
void GameCenterAdaptor::SystemCheckPopup() { showError(kSystemCheck); }
void GameCenterAdaptor::NoDataPopup() { ShowPopup(QuitPopup(gcText(kNoData))); }
void GameCenterAdaptor::NetworkErrorPopup(const Callback<void()>& callback) {
  if (!callback) return ShowPopup(GCPopup::Popup(gcText(kGCNetworkError)));
  ShowPopup(GCPopup::Message(gcText(kGCNetworkError), [callback](Node*) { callback(); }));
}

void GameCenterAdaptor::FetchDesignDataAgain() { GCDataUpdateInfoManager::forgetData(kDesignData); }
void GameCenterAdaptor::FetchTextsAgain() { GCDataUpdateInfoManager::forgetData(kTexts); }

void GameCenterAdaptor::UnlockAchievement(int number) {
  if (GCGameCenterInfo::Instance().GetGameCenterStatus()) SocialService::Instance().unAchievement(number);
}
void GameCenterAdaptor::SubmitScore(int score) {
  if (GCGameCenterInfo::Instance().GetGameCenterStatus()) SocialService::Instance().subMitScore(score);
}

void GameCenterAdaptor::Call(const std::string& phoneNumber) { DeviceInfo::Instance().Call(phoneNumber); }
void GameCenterAdaptor::SetLocalPush(int id, int kind, int64_t serverTime, const std::string& text) {
  int64_t deviceTime = serverTime - ServerDefine::Instance().getDiffrenceServerTime();
  DeviceInfo::Instance().SetLocalPush(id, kind, deviceTime, text);
}
void GameCenterAdaptor::UnsetLocalPush(int id) { DeviceInfo::Instance().UnsetLocalPush(id); }
bool GameCenterAdaptor::IsLocalPush(int id) { return DeviceInfo::Instance().IsLocalPush(id); }

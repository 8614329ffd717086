// Functions of the game center that the game calls, and some services of the device.
#pragma once

#include <cstdint>
#include <string>

#include "engine/base/Callback.h"

class GCUserDataHandler;
class Layer;

class GameCenterAdaptor {
 public:
  static Layer* CreateLoginPage(const std::string& version, int dataVersion, bool skipNotice,
                                bool allowServerChoice);
  static Layer* CreateFaceBookLogin(bool unlink);
  static Layer* CreateGameCenterLogin(bool unlink);
  static Layer* CreateChangeLanguage();
  static Layer* CreateProfilePage(const std::string& userId);
  static Layer* CreateServiceCenterPage();
  static Layer* CreateSocialPage(const std::string& homeUserId);
  static Layer* CreateSharePage();
  static Layer* CreateNoticePage(bool showAll);
  static Layer* CreateTargetNoticePage(const Callback<void()>& callback);
  static Layer* CreateWithdrawPage();
  static Layer* CreateLogoutPage(bool invisible);
  static Layer* CreateServerList();
  static Layer* CreateSendMessagePage(const std::string& userId);
  static GCUserDataHandler* CreateSendMessageDialogPage(const std::string& buddyId);
  static Layer* CreateTodayFriendRecommendationPage();
  static Layer* CreateAddFriendsListPage();

  static const std::string& GetLoginId();
  static bool IsGuestUser();
  static bool IsNotice();
  static int GetMaxFriendCount();
  static std::string GetGameServerURL();
  static bool IsShowNoticeToday();
  static std::string Utf8Ellipse(const std::string& text, int n);

  static void LoginErrorPopup();  // offers to sign in again
  // AppUpdatePopup to NoDataPopup end the program when the player closes them.
  static void AppUpdatePopup();
  static void DataUpdatePopup();
  static void SystemCheckPopup();
  static void NoDataPopup();  // says that the game's data is damaged
  static void NetworkErrorPopup(const Callback<void()>& callback);

  // Make the next login treat the design data or the texts as not downloaded yet.
  static void FetchDesignDataAgain();
  static void FetchTextsAgain();

  // Report to the platform's game service, if the player has linked the account to it.
  static void UnlockAchievement(int number);
  static void SubmitScore(int score);

  static void Call(const std::string& phoneNumber);
  static void SetLocalPush(int id, int kind, int64_t serverTime, const std::string& text);
  static void UnsetLocalPush(int id);
  static bool IsLocalPush(int id);
  static void UpdateLocalPushOption() {}
};

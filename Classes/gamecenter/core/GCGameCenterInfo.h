// The game center's data about the login and the player.
#pragma once

#include <string>
#include <vector>

#include "engine/base/Ref.h"
#include "engine/scene/Layer.h"

struct GCNotificationInfo {
  int type = 0;  // 1 text, 3 text that ends the login, 5 picture
  std::string title, comment;
  int timeNotify = 0;
  std::string imageUrl, imageLink;
  int inappNo = 0;
  int salesFlag = 0;
};

class GCGameCenterInfo {
 public:
  static GCGameCenterInfo& Instance();

  // The player whose home, board or profile the pages show.
  void Owner(const std::string& userId) { owner_ = userId; }
  const std::string& Owner() const { return owner_; }
  bool Mine() const;

  // The player whose restaurant is being visited.
  void SetCurrHomeUser(const std::string& userId);
  void ClearCurrHomeUser() { SetCurrHomeUser(""); }
  bool IsCurrHomeUserMyFriend() const { return homeUserIsFriend_; }
  void UpdateCurrHomeUserState(const std::string& userId, bool isFriend);

  // These functions read or change flags in SettingsStore.
  bool HasNewMsg() const;
  bool HasNewBoard() const;
  void SetNewMsg();
  void ClearNewMsg();
  void SetNewBoard();
  void ClearNewBoard();
  void SetShowToday();
  void SetNotShowToday();
  void SetNotificationState(int index, bool show);
  bool ShowNotification(int index) const;
  bool ShowToday();  // whether to show any notice today

  void SetNotifications(const std::vector<GCNotificationInfo>& notices) { notices_ = notices; }
  const std::vector<GCNotificationInfo>& GetNotifications() const { return notices_; }
  void ClearNotifications() { notices_.clear(); }
  bool HasNotification() const { return !notices_.empty(); }
  void SetTargetNotifyData(const GCNotificationInfo& notice) { target_ = notice; }
  const GCNotificationInfo& GetTargetNotifyData() const { return target_; }
  void ClearTargetNotifyData() { target_ = {}; }

  // The page to which AddGlobalPopup adds popups, or null.
  void SetMasterLayer(Layer* layer) { master_ = layer; }
  Layer* GetMasterLayer() const { return master_.get(); }

  void SetClientAccountID(const std::string& id) { accountId_ = id; }
  const std::string& GetClientAccountID() const { return accountId_; }
  void SetClientUserID(const std::string& id) { userId_ = id; }
  const std::string& GetClientUserID() const { return userId_; }
  void SetServerNum(const std::string& number) { serverNum_ = number; }
  const std::string& GetServerNum() const { return serverNum_; }
  void SetServerCount(int count) { serverCount_ = count; }
  int GetServerCount() const { return serverCount_; }

  void SetGameCenterStatus(bool linked) { gameCenterLinked_ = linked; }
  bool GetGameCenterStatus() const { return gameCenterLinked_; }
  void SetFaceBookStatus(bool linked) { facebookLinked_ = linked; }
  bool GetFaceBookStatus() const { return facebookLinked_; }
  bool GetGuestStatus() const { return !gameCenterLinked_ && !facebookLinked_; }

  // Base addresses: account server, game server, login server, image server.
  void SetTarvaneAddress(const std::string& url) { accountUrl_ = url; }
  const std::string& GetTarvaneAdress() const { return accountUrl_; }
  void SetGameAddress(const std::string& url) { gameUrl_ = url; }
  const std::string& GetGameAddress() const { return gameUrl_; }
  void SetLoginAddress(const std::string& url) { loginUrl_ = url; }
  const std::string& GetLoginAddress() const { return loginUrl_; }
  void SetImgAddress(const std::string& url) { imageUrl_ = url; }
  const std::string& GetImgAddress() const { return imageUrl_; }

  void KakaoLimitPerDay(int limit) { invitesPerDay_ = limit; }
  int KakaoLimitPerDay() const { return invitesPerDay_; }
  void KakaoLimitPerUser(int limit) { invitesPerUser_ = limit; }
  int KakaoLimitPerUser() const { return invitesPerUser_; }
  void MaxNumFriends(int limit) { maxFriends_ = limit; }
  int MaxNumFriends() const { return maxFriends_; }
  void FacebookLimitPerDay(int limit) { sharesPerDay_ = limit; }
  int FacebookLimitPerDay() const { return sharesPerDay_; }

  void AccountType(int type) { accountType_ = type; }
  int AccountType() const { return accountType_; }
  bool IsNormalAccount() const { return accountType_ == 1; }
  void AccessType(int type) { accessType_ = type; }
  int AccessType() const { return accessType_; }
  void SetSelected() { selected_ = true; }
  bool NotSelected() const { return !selected_; }

  void SkipNotice(bool skip) { skipNotice_ = skip; }
  bool SkipNotice() const { return skipNotice_; }
  void SetNotFirstRun() { firstRun_ = false; }
  bool IsFirstRun() const { return firstRun_; }
  // Whether to empty the caches before the game starts.
  void SetClearData() { clearData_ = true; }
  void SetNoClearData() { clearData_ = false; }
  bool IsClearData() const { return clearData_; }
  void SetSexState(int state) { sexState_ = state; }
  bool IsSetSex() const { return sexState_ != 0; }
  void SetAgeState(int state) { ageState_ = state; }
  bool IsSetAge() const { return ageState_ != 0; }
  void setLivsOps(bool pending) { liveOps_ = pending; }
  bool IsLivsOps() const { return liveOps_; }
  void CurrRankCat(int category) { rankCategory_ = category; }
  int CurrRankCat() const { return rankCategory_; }

 private:
  GCGameCenterInfo() = default;

  std::string owner_, homeUser_, accountId_, userId_, serverNum_;
  std::string accountUrl_, gameUrl_, loginUrl_, imageUrl_;
  std::vector<GCNotificationInfo> notices_;
  GCNotificationInfo target_;
  WeakPtr<Layer> master_;
  int serverCount_ = 0, invitesPerDay_ = 0, invitesPerUser_ = 0, maxFriends_ = 0, sharesPerDay_ = 0;
  int accountType_ = -1, accessType_ = 0, sexState_ = 0, ageState_ = 0, rankCategory_ = 0;
  bool homeUserIsFriend_ = false, gameCenterLinked_ = false, facebookLinked_ = false, selected_ = false;
  bool skipNotice_ = false, firstRun_ = true, clearData_ = false, liveOps_ = true;
};

// Opens game-center pages over a screen of the game, and leads back to that screen.
#pragma once

#include <functional>
#include <string>

#include "core/BaseDelegate.h"

class GameCenterManager {
 public:
  static GameCenterManager& Instance();

  bool getIsGameCenterRunning() const { return gameCenterRunning_; }  // a game-center page is in front
  void setIsGameCenterRunning(bool running) { gameCenterRunning_ = running; }
  bool getIsGameRunning() const { return gameRunning_; }  // the game is in front
  void setIsGameRunning(bool running) { gameRunning_ = running; }

  // Each opens a page, and disables `caller` until the page closes.
  void goGCNoticePage(BaseDelegate* caller, bool showAll, const Callback<void()>& returned);
  void goGCTargetNoticePage(BaseDelegate* caller, const Callback<void()>& callback);
  void goGCProfilePage(BaseDelegate* caller, const std::string& userId);
  void goGCServiceCenterPage(BaseDelegate* caller);
  void goGCSocialPage(BaseDelegate* caller, const std::string& homeUserId);
  void goGCSharePage(BaseDelegate* caller);
  void goGCSendMessagePage(BaseDelegate* caller, const std::string& userId);
  void goGCSendMessageDialogPage(BaseDelegate* caller, const std::string& buddyId);
  void goGCWithdrawPage(BaseDelegate* caller);
  void goGCLogoutPage(BaseDelegate* caller, bool invisible);
  void goGCTodayFriendPage(BaseDelegate* caller);
  void goGCAddFriendsListPage(BaseDelegate* caller);
  void goConnectFaceBook(BaseDelegate* caller, bool unlink);
  void goConnectGameCenter(BaseDelegate* caller, bool unlink);
  void goServerList(BaseDelegate* caller);
  void changeLanguage(BaseDelegate* caller);

  // To be called when a page closes. The game then shows new notices or, without `checkNotifications`, gets
  // current data from the server.
  void returnGame(bool checkNotifications);
  void startGame();  // opens the intro at the first start, later the title
  void reLogin();
  void visitBuddy(const std::string& userId);
  void returnHome();
  void updatePhoto(const std::string& userId);
  void refreshOptionMenuData();
  void forgetCaller();

 private:
  void open(BaseDelegate* caller, const std::function<Node*()>& build);
  void watchPage();
  void leavePages(bool gameRunning);

  WeakInterface<BaseDelegate> caller_;
  WeakPtr<Node> page_;
  Callback<void()> returned_;
  bool gameCenterRunning_ = false, gameRunning_ = false;
};

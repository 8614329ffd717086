// The login page: takes the player from the start of the program, or from a relogin, to the running game.
// Each step sends a request, and its answer starts the next step: version check, terms, account, sign-up,
// data packages, notices, unfinished purchases.
#pragma once

#include <string>
#include <vector>

#include "gamecenter/core/GCGameCenterInfo.h"
#include "gamecenter/login/AppVersionManager.h"
#include "gamecenter/login/CustomAssetManager.h"
#include "gamecenter/login/DataVersionManager.h"
#include "gamecenter/requests/RequestHandlerNode.h"
#include "platform/SocialService.h"

class GCPopup;

class GCLoginCenter : public Layer, public CustomAssetManagerDelegateProtocol, public SignInPage {
 public:
  static constexpr int kTag = 2000;

  static ::Layer* Layer(const std::string& version, int dataVersion);
  bool Init(const std::string& version, int dataVersion);
  void onEnter() override;
  void onExit() override;
  bool onKeyReleased(Key key) override;

  // Steps that the terms page, the chooser and the answers of requests start.
  void checkClientAccountID();
  void ShowTerm(const std::vector<std::string>& info, const std::vector<std::string>& use);
  void showNewGameAndContinueGame() override;
  bool isCheckingSavedAccount() const override { return autoLogin_; }
  bool isChoosing() const override { return chooser_ && chooser_->getParent(); }
  void chooseAgain(Node*);    // opens the chooser anew
  void signInRefused(Node*);  // the same, and a new game will be a guest's
  void waitForSignIn();       // opens the chooser when a platform does not answer in time
  void leaveChooser();        // closes it while a platform signs the player in
  void gameCenterLoginOk(int);
  void faceBookLoginOk(int);
  bool signInFailed();              // of a platform: opens the chooser anew
  void GCNotUser(bool newAccount);  // opens the sign-up; `newAccount`: after a move to another server
  void OnNewGame(Node*);
  void GameSignup();
  void CheckDataVersion(int = 0);
  void signInKnownPlayer();  // signs in at the platform and goes on, also when that fails
  void GCLoginOk();          // finishes open purchases, then starts the game
  static void startGame();

  // The sign-in of the Kakao edition (GCKakaoLogin.cpp).
  void LoginToKakao();
  void OnSocialLoginComplete(int result);
  bool kakaoFailed();
  bool gameCenterLoginFailed();
  void LoginToGC();

  // What ends or stops the login. Each shows a message whose buttons lead on, back or out of the program.
  void GCLoginError();
  void GCSignupError();
  void GCSignupFail(int code);
  void GCAccountState(int state);
  void GCWithdrawal(int reason);
  void serverList(Node*);

  // The package update.
  void DataUpdate(Node*);
  void setDataUpdate();
  void onProgress(int percent) override;
  void onSuccess() override;
  void onError(CustomAssetManager::ErrorCode code) override;

 private:
  void OnAppNeedUpdate(const GCAppUpdateInfo& update);
  void askForAppUpdate();
  void GoAppUpdate(Node*);
  void OnMaintenance(const std::string& notice);
  void OnAppVersionOk();
  void OnVersionCheckError();
  std::string restoreAccount();
  void checkServerMove();
  void autoLoginCheck();
  bool isTooLate() const;
  void openChooser();
  void endSignIn();  // closes the chooser and the platform's button
  void stopWaiting(float);
  void knownPlayerSignedIn(int = 0);
  bool knownPlayerNotSignedIn();
  void goOnWithoutSignIn(float);
  void DeleyLoginToKakao(float);
  void RetrySocialLogin(float);
  void continueLoginCheck(const PlatformAccount& account);
  void OnDataNeedUpdate(GCDataUpdateInfoManager* packages);
  void OnDataVersionOk();
  void OnGCNotification(const std::vector<GCNotificationInfo>& notices);
  void CallOnNotifyOk(Node*);
  void OnNotifyOk();
  void keyActionLoginCenter();

  void refuse(int text);  // shows a message whose button ends the program

  void buildProgress();
  void removeProgress();
  void showWheel(bool shown);
  void showProgressBar(bool shown);
  void fillProgressBar(float share, int text);

  std::string version_, storeLink_, storeVersion_;
  int dataVersion_ = 0;
  int stage_ = 0;             // of the progress display
  bool wheel_ = false;        // the download has shown the loading circle
  bool autoLogin_ = false;    // the account in the settings is being checked
  int kakaoTries_ = 0;        // of a sign-in with Kakao's tokens
  bool kakaoIsLate_ = false;  // an answer to the last try no longer counts
  CustomAssetManager downloader_{"", ""};
  Ptr<GCDataUpdateInfoManager> packages_;
  PlatformAccount signedIn_;  // the player has signed in with it on this page; a new game is linked to it
  WeakPtr<Node> chooser_;
  WeakPtr<RequestHandlerNode> signup_, check_;
};

// Deletes a directory with all that is in it, but follows no links. False when something is left.
bool RemoveDirectory(const std::string& path);

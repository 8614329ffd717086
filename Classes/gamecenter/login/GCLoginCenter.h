// The login page: takes the player from a cold start, or a relogin, to the running game. Each step is an
// exchange whose answer starts the next one: version check, terms, account, sign-up, data packages, notices,
// unfinished purchases.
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
  static constexpr int kTag = 2000;  // other pages know it by that

  static ::Layer* Layer(const std::string& version, int dataVersion);
  bool Init(const std::string& version, int dataVersion);
  void onEnter() override;
  void onExit() override;
  bool onKeyReleased(Key key) override;

  // Where the terms page, the chooser and the requests bring the player back in.
  void checkClientAccountID();
  void askWhoPlays();
  void takeBackAccount();  // nothing else leads to the one that was left here
  void ShowTerm(const std::vector<std::string>& info, const std::vector<std::string>& use);
  void showNewGameAndContinueGame() override;
  bool isCheckingSavedAccount() const override { return autoLogin_; }
  bool isChoosing() const override { return chooser_ && chooser_->getParent(); }
  void chooseAgain(Node*);    // there is more than one way in
  void signInRefused(Node*);  // the same, and a new game will be a guest's
  void waitForSignIn();       // a platform that never answers leads to the chooser too
  void leaveChooser();        // a platform has been asked
  void gameCenterLoginOk(int);
  void faceBookLoginOk(int);
  bool signInFailed();              // a platform has not signed the player in: the chooser is open again
  void GCNotUser(bool newAccount);  // the sign-up; a new account follows a move to another server
  void OnNewGame(Node*);
  void GameSignup();
  void CheckDataVersion(int = 0);
  void signInKnownPlayer();  // at the platform, whatever that brings; then the data-package check
  void GCLoginOk();          // everything is in place but unfinished purchases
  static void startGame();   // with the data that may have come in

  // The road of a platform with a sign-in of its own (GCKakaoLogin.cpp).
  void LoginToKakao();
  void OnSocialLoginComplete(int result);
  bool kakaoFailed();
  bool gameCenterLoginFailed();
  void LoginToGC();

  // Ends of the road, each a popup with a way on or out.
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
  void endSignIn();  // the player has gone on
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

  void refuse(int text);  // its button ends the application

  void buildProgress();
  void removeProgress();
  void showWheel(bool shown);
  void showProgressBar(bool shown);
  void fillProgressBar(float share, int text);

  std::string version_, storeLink_, storeVersion_;
  int dataVersion_ = 0;
  int stage_ = 0;           // of the progress display
  int downloads_ = 0;       // that have failed
  bool wheel_ = false;      // turns for the download
  bool autoLogin_ = false;  // a saved account is under check
  int tries_ = 0;           // of a sign-in with the platform's own tokens
  bool late_ = false;       // its answer no longer counts
  CustomAssetManager downloader_{"", ""};
  Ptr<GCDataUpdateInfoManager> packages_;
  // Whom the account server was asked about last. A new game is theirs, not of whoever is signed in by then:
  // an answer may come late, and a platform may go on with the account that the player has left.
  PlatformAccount asked_;
  WeakPtr<Node> chooser_;
  WeakPtr<RequestHandlerNode> signup_, check_;
};

// Deletes a directory with all that is in it, following no links. Answers whether it is gone.
bool RemoveDirectory(const std::string& path);

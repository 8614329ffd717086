// The login page: takes the player from the start of the program, or from a relogin, to the running game.
// The steps are: version check, terms, account, sign-up, data packages, notices, unfinished purchases.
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

  // The "chooser" is GCNewGameAndContinueLayer: the buttons for a new game and for a sign-in.
  void checkClientAccountID();
  void ShowTerm(const std::vector<std::string>& info, const std::vector<std::string>& use);
  void showNewGameAndContinueGame() override;
  bool isCheckingSavedAccount() const override { return autoLogin_; }
  bool isChoosing() const override { return chooser_ && chooser_->getParent(); }
  void chooseAgain(Node*);
  void signInRefused(Node*);  // forgets the platform account and opens the chooser
  void waitForSignIn();       // opens the chooser when a platform does not answer in time
  void leaveChooser();        // closes the chooser while a platform signs the player in
  void gameCenterLoginOk(int);
  void faceBookLoginOk(int);
  bool signInFailed();  // returns true when the player needs no error message
  // Opens the sign-up. `newAccount`: the player has moved to another game server and has no game there.
  void GCNotUser(bool newAccount);
  void OnNewGame(Node*);
  void GameSignup();
  void CheckDataVersion(int = 0);
  void signInKnownPlayer();  // signs in at the platform; the login continues even after a failure
  void GCLoginOk();          // has the server credit unfinished purchases, then starts the game
  static void startGame();

  // Defined in GCKakaoLogin.cpp.
  void LoginToKakao();
  void OnSocialLoginComplete(int result);
  bool kakaoFailed();
  bool gameCenterLoginFailed();
  void LoginToGC();

  void GCLoginError();
  void GCSignupError();
  void GCSignupFail(int code);
  void GCAccountState(int state);
  void GCWithdrawal(int reason);
  void serverList(Node*);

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
  void endSignIn();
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
  int stage_ = 0;  // how far the download's progress display is: a Stage in GCDataUpdate.cpp
  bool wheel_ = false;
  bool autoLogin_ = false;  // the saved account is used to sign in
  int kakaoTries_ = 0;
  bool kakaoIsLate_ = false;
  CustomAssetManager downloader_{"", ""};
  Ptr<GCDataUpdateInfoManager> packages_;
  PlatformAccount signedIn_;  // the platform account of the last sign-in; a new game may be linked to it
  WeakPtr<Node> chooser_;
  WeakPtr<RequestHandlerNode> signup_, check_;
};

// Deletes a directory and its content, but does not follow links.
bool RemoveDirectory(const std::string& path);

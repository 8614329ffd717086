// Layers that delete the account or sign the player out. Both lead to the login page.
#pragma once

#include "engine/scene/Layer.h"
#include "gamecenter/requests/GCLoginRequests.h"

// Signs out of Facebook, Google and Kakao, which ask for an account at the next sign-in. The publisher's game
// bar stays signed in.
void signOut();
void forgetAccount();  // clears the stored account and its settings
void leaveAccount();   // calls signOut and forgetAccount
// Leaves an account that has been closed. Its undelivered purchases go to the next player on this device.
void closeAccount();
// Leaves the account because the player has signed in with another one.
void switchAccount();

class GCWithdrawLayer : public Layer {
 public:
  static GCWithdrawLayer* Layer();
  bool Init();
  void Confirm(Node* sender);
  void Cancel(Node* sender);
  void Unregister(int result);
  bool onKeyReleased(Key key) override;
};

class GCWithdrawHandler : public GCBaseWithDrawHandler {
 public:
  void OnOk() override;
};

// Asks whether to sign out. With `invisible`, it opens the login page at once, without signing out.
class GCLogoutLayer : public Layer {
 public:
  static GCLogoutLayer* Layer(bool invisible);
  bool Init(bool invisible);
  void Confirm(Node* sender);
  void Cancel(Node* sender);
  void DelayedLogout(float elapsed);
  bool onKeyReleased(Key key) override;
  void onEnter() override;

 private:
  bool invisible_ = false;
};

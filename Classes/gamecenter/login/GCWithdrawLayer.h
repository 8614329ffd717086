// Layers that delete the account or sign the player out. Both lead to the login page.
#pragma once

#include "engine/scene/Layer.h"
#include "gamecenter/requests/GCLoginRequests.h"

void signOut();        // signs out of Google and Facebook; the next sign-in asks for an account
void forgetAccount();  // clears the stored account and its settings
void leaveAccount();   // calls signOut and forgetAccount
void closeAccount();   // leaves a closed account; the next player gets its undelivered purchases
// Leaves the account, unless it is a guest's.
void leaveToNextPlayer();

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

// Asks whether to sign out. An invisible layer only opens the login page again.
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

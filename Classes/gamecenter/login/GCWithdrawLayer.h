// Delete the account, or sign out. Both lead to the login page.
#pragma once

#include "engine/scene/Layer.h"
#include "gamecenter/requests/GCLoginRequests.h"

void signOut();        // of Google and Facebook, so that they ask for an account again
void forgetAccount();  // and the player's settings: the next login shows the chooser
void leaveAccount();   // both
void closeAccount();   // the same for a deleted account; its undelivered purchases go to the next player here
// The same when the platform has another account now, which the next login uses. A guest stays, since only
// this device knows the account.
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

// The invisible form only opens the login page anew.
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

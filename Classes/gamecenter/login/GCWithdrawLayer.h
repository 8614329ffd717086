// Leave the game for good, or sign out. Both end on the login page, as on a new device.
#pragma once

#include "engine/scene/Layer.h"
#include "gamecenter/requests/GCLoginRequests.h"

// Leaves Google and Facebook too, so that they ask whose account it is. The other platforms keep their
// player.
void signOut();
// Leaves the device as it was before the first login: the next one asks who is playing. But another device
// may have taken over the last sign-in that led back to the account: then nobody else knows it, and it stays,
// as a guest's does. The login page asks the server.
void forgetAccount();
void leaveAccount();  // both: somebody else may play next
void closeAccount();  // it has ended: what was paid there and has not arrived is the next player's
// The same, but the next login asks the platform, which somebody else uses now. A guest's game stays: nothing
// but this device knows it.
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

// The invisible form asks nothing and forgets nothing: it only opens the login page anew.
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

// What the login page needs besides for a platform with a sign-in of its own: its button, and the login
// server's own login.
#pragma once

#include "engine/scene/Layer.h"
#include "gamecenter/requests/GCLoginRequests.h"

class GCLoginCenter;

class GCKakaoLoginLayer : public Layer {
 public:
  static constexpr int kTag = 20009;
  static GCKakaoLoginLayer* Layer();
  bool Init();
  void KakaoLogin(Node* sender);
  void OnKakaoLoginComplete(int result);
  bool OnKakaoLoginFail();  // a player who has thought better of it needs no message
};

// The login server knows the player's limits and whether there is news for him.
class GCLoginHandler : public GCBaseLoginHandler {
 public:
  explicit GCLoginHandler(GCLoginCenter* page) : page_(page) {}
  void OnError() override;
  void OnLogin(const GCLoginInfo& info) override;
  void OnNotUser() override;
  void OnNotGameUser(const std::string& userId) override;
  void OnWithdrawal(int reason) override;

 private:
  bool isAboutPlayer(const std::string& userId) const;
  GCLoginCenter* page_;  // the parent
};

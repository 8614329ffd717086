// Parts of the login page in the Kakao edition: the sign-in button, the question to a guest, and a request to
// the login server.
#pragma once

#include "gamecenter/requests/GCLoginRequests.h"
#include "gamecenter/widgets/GCPage.h"

class GCLoginCenter;

class GCKakaoLoginLayer : public Layer {
 public:
  static constexpr int kTag = 20009;
  static GCKakaoLoginLayer* Layer();
  bool Init();
  void KakaoLogin(Node* sender);
  void OnKakaoLoginComplete(int result);
  bool OnKakaoLoginFail();  // returns true when the player needs no error message
  void TryKakaoGuestlogin(Node* sender);
  void KakaoGuestlogin(Node* sender);
};

// Asks whether to play as a guest. No button opens it.
class GCGuestConfirmLayer : public GCPlainPage {
 public:
  static GCGuestConfirmLayer* Layer(const ItemCallback& confirm);
  bool Init(const ItemCallback& confirm);
  void Confirm(Node* sender);
  bool onKeyReleased(Key key) override;

 private:
  ItemCallback confirm_;
};

// Asks the login server for the limits on friends and invitations, and whether the player has new messages.
class GCLoginHandler : public GCBaseLoginHandler {
 public:
  explicit GCLoginHandler(GCLoginCenter* page) : page_(page) {}
  void OnError() override;
  void OnLogin(const GCLoginInfo& info) override;
  void OnNotUser() override;
  void OnNotGameUser(const std::string& userId) override;  // `userId` has not signed up for the game yet
  void OnWithdrawal(int reason) override;

 private:
  bool isAboutPlayer(const std::string& userId) const;
  GCLoginCenter* page_;
};

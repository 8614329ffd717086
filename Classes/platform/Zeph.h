// The game bar of the publisher's edition: the signed-in user, their friends and their purchases.
#pragma once

#include "platform/SocialService.h"

class Zeph : public PlatformBridge {
 public:
  static Zeph& Instance();  // the first call starts the game bar
  static void AttachButton() {}
  static void customPurchase(int itemNo, int price, bool gift);

  // Calls `result` when the player is signed in, and `failure` when the player has declined.
  void Login(const SocialResult& result = nullptr, const SocialFailure& failure = nullptr);
  // Shows or hides the button with which the player can sign in.
  void OfferSignIn(bool offered);
  const SocialUserInfo& CurrUserInfo() const { return user_; }
  void SetCurrUserInfo(const SocialUserInfo& user) { user_ = user; }
  void SetCurrUserNickname(const std::string& nickname) { user_.nickname = nickname; }
  const std::vector<SocialUserInfo>& FriendList() const { return friends_; }
  const std::vector<SocialUserInfo>& AppFriendList() const { return appFriends_; }
  void SetFriendList(const std::vector<SocialUserInfo>& friends) { friends_ = friends; }
  void SetAppFriendList(const std::vector<SocialUserInfo>& friends) { appFriends_ = friends; }
  void ClearAllFriendList();
  void Friends(const SocialResult& result);  // calls `result` before it returns
  void HideButton(bool hide);

  static int getItemNo(const std::string& productId);  // 0 for an unknown product
  static std::string getPid(int itemNo);               // empty for an unknown item

  // `texts` has three unused texts, and then four for each friend: the id, the nickname, the address of the
  // photo, and "1" if the friend plays the game.
  void ZephFriendsCallback(const std::vector<std::string>& texts);
  void ZephFriends();

 private:
  Zeph();
  void loginCallback(const std::string& accountId, const std::string& nickname);
  SocialUserInfo user_;
  std::vector<SocialUserInfo> friends_, appFriends_;
  std::string latest_;  // the id of the account that signed in last
  bool hasDeclined_ = false, offered_ = false;
};

class ZephService : public ISocialService {
 public:
  void Init() override { Zeph::Instance(); }
  const std::string& SocialID() override { return Zeph::Instance().CurrUserInfo().user_id; }
  const std::string& SocialNickName() override { return Zeph::Instance().CurrUserInfo().nickname; }
  const std::string& SocialImgUrl() override { return Zeph::Instance().CurrUserInfo().profile_image_url; }
  const std::vector<SocialUserInfo>& AppFriendList() override { return Zeph::Instance().AppFriendList(); }
  const std::vector<SocialUserInfo>& FriendList() override { return Zeph::Instance().FriendList(); }
  void Login(const SocialResult& result, const SocialFailure& failure, bool) override {
    Zeph::Instance().Login(result, failure);
  }
  void OfferSignIn(bool offered) override { Zeph::Instance().OfferSignIn(offered); }
  void Friends(const SocialResult& result) override { Zeph::Instance().Friends(result); }
  void Share(const SocialResult& result, const SocialFailure& failure) override;
};

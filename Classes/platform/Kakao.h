// Kakao: sign-in, friends and messages.
#pragma once

#include "platform/SocialService.h"

class Kakao : public PlatformBridge {
 public:
  static Kakao& Instance();
  void Init();  // hands the stored tokens to the platform
  void Login(const SocialResult& result, const SocialFailure& failure);
  void GuestLogin(const SocialResult& result);
  void Friends(const SocialResult& result);
  void Logout(const SocialResult& result, const SocialFailure& failure);
  void Unregister(const SocialResult& result, const SocialFailure& failure);
  void SendMessage(const std::string& receiver, const std::string& text, const SocialResult& result,
                   const SocialFailure& failure);

  void OnSetTokens(const std::string& accessToken, const std::string& refreshToken);
  void Clear();  // deletes the stored tokens and the guest's id
  bool HasTokens() const;
  bool HasUserID() const;
  bool IsGuest() const { return HasUserID(); }

  const SocialUserInfo& CurrUserInfo() const { return user_; }
  void SetCurrUserInfo(const SocialUserInfo& user) { user_ = user; }
  const std::vector<SocialUserInfo>& FriendList() const { return friends_; }
  const std::vector<SocialUserInfo>& AppFriendList() const { return appFriends_; }
  void SetFriendList(const std::vector<SocialUserInfo>& friends) { friends_ = friends; }
  void SetAppFriendList(const std::vector<SocialUserInfo>& friends) { appFriends_ = friends; }
  void ClearAllFriendList();

 private:
  Kakao() : PlatformBridge("gamecenter/jni/KakaoJNI") {}
  bool isGood(int status) const override { return status == 0 || status == 10; }
  SocialUserInfo user_;
  std::vector<SocialUserInfo> friends_, appFriends_;
};

class KakaoService : public ISocialService {
 public:
  void Init() override { Kakao::Instance().Init(); }
  bool HasToken() override { return Kakao::Instance().HasTokens(); }
  bool IsGuest() override { return Kakao::Instance().IsGuest(); }
  const std::string& SocialID() override { return Kakao::Instance().CurrUserInfo().user_id; }
  const std::string& SocialNickName() override { return Kakao::Instance().CurrUserInfo().nickname; }
  const std::string& SocialImgUrl() override { return Kakao::Instance().CurrUserInfo().profile_image_url; }
  const std::vector<SocialUserInfo>& AppFriendList() override { return Kakao::Instance().AppFriendList(); }
  const std::vector<SocialUserInfo>& FriendList() override { return Kakao::Instance().FriendList(); }
  void Login(const SocialResult& result, const SocialFailure& failure, bool) override {
    Kakao::Instance().Login(result, failure);
  }
  void GuestLogin(const SocialResult& result) override { Kakao::Instance().GuestLogin(result); }
  void Friends(const SocialResult& result) override { Kakao::Instance().Friends(result); }
  void Logout(const SocialResult& result, const SocialFailure& failure) override {
    Kakao::Instance().Logout(result, failure);
  }
  void Unregister(const SocialResult& result, const SocialFailure& failure) override {
    Kakao::Instance().Unregister(result, failure);
  }
  Layer* CreateLoginLayer() override;
  void SendMessage(const std::string& receiver, const std::string& text, const SocialResult& result,
                   const SocialFailure& failure) override {
    Kakao::Instance().SendMessage(receiver, text, result, failure);
  }
};

// Fills a user from a platform's answer. Always returns true.
bool JsonDataToKakaoUserInfo(const Json::Value& object, SocialUserInfo& user);
int KaErrorToCode(int status);  // the code that the error message shows
// Creates a listener that stores the friends from the platform's answer.
std::unique_ptr<BridgeListener> makeFriendsListener(const SocialResult& result);

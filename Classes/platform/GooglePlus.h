// Google sign-in, on the road of every login.
#pragma once

#include "platform/SocialService.h"

class GooglePlus : public PlatformBridge {
 public:
  static GooglePlus& Instance();
  void Login(const SocialResult& result, const SocialFailure& failure, bool flag);
  void Logout(const SocialResult& result, const SocialFailure& failure);
  const std::string& UserID() const { return userId_; }
  void SetUserID(const std::string& id) { userId_ = id; }

 private:
  std::string userId_;
};

// Scores, boards and achievements have no counterpart on this platform: asking for them fails.
class GooglePlusService : public ISocialService {
 public:
  const std::string& SocialID() override { return GooglePlus::Instance().UserID(); }
  void EmptySocialID() override { GooglePlus::Instance().SetUserID(""); }
  void Login(const SocialResult& result, const SocialFailure& failure, bool flag) override;
  void Logout(const SocialResult& result, const SocialFailure& failure) override;
};

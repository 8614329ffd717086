// The sign-in at Google and at the iOS game center.
#pragma once

#include "platform/SocialService.h"

// A platform whose answers tell which account is signed in.
class SignInBridge : public PlatformBridge {
 public:
  // An answer has its type in the field `typeKey`: 1 after a sign-in, `signedOut` after a sign-out, 3 if the
  // player must choose between a new and an old game.
  SignInBridge(const char* classPath, const char* typeKey, int signedOut)
      : PlatformBridge(classPath), typeKey_(typeKey), signedOut_(signedOut) {}
  const std::string& UserID() const { return userId_; }
  void SetUserID(const std::string& id) { userId_ = id; }

 protected:
  std::unique_ptr<BridgeListener> signingIn(const SocialResult& result, const SocialFailure& failure,
                                            bool noChooser);
  std::unique_ptr<BridgeListener> signingOut(const SocialResult& result, const SocialFailure& failure);

 private:
  class Listener;
  const char* typeKey_;
  int signedOut_;
  std::string userId_;
};

class GooglePlus : public SignInBridge {
 public:
  static GooglePlus& Instance();
  void Login(const SocialResult& result, const SocialFailure& failure, bool noChooser);
  void Logout(const SocialResult& result, const SocialFailure& failure);

 private:
  GooglePlus() : SignInBridge("gamecenter/jni/GoogleSignJNI", "googleType", 2) {}
};

class GooglePlusService : public ISocialService {
 public:
  const std::string& SocialID() override { return GooglePlus::Instance().UserID(); }
  void EmptySocialID() override { GooglePlus::Instance().SetUserID(""); }
  void Login(const SocialResult& result, const SocialFailure& failure, bool) override {
    GooglePlus::Instance().Login(result, failure, false);
  }
  void Logout(const SocialResult& result, const SocialFailure& failure) override {
    GooglePlus::Instance().Logout(result, failure);
  }
};

// The game cannot reach an iOS game center, so every request fails.
class IOSGameCenter : public SignInBridge {
 public:
  static IOSGameCenter& Instance();
  void Login(const SocialResult& result, const SocialFailure& failure, bool noChooser) {
    answerLater(wait(signingIn(result, failure, noChooser)), "");
  }
  void Logout(const SocialResult& result, const SocialFailure& failure) {
    answerLater(wait(signingOut(result, failure)), "");
  }

 private:
  IOSGameCenter() : SignInBridge("", "iosType", -1) {}
};

// No edition of the game uses this class.
class IOSGameCenterService : public ISocialService {
 public:
  const std::string& SocialID() override { return IOSGameCenter::Instance().UserID(); }
  void EmptySocialID() override { IOSGameCenter::Instance().SetUserID(""); }
  void Login(const SocialResult& result, const SocialFailure& failure, bool noChooser) override {
    IOSGameCenter::Instance().Login(result, failure, noChooser);
  }
  void Logout(const SocialResult& result, const SocialFailure& failure) override {
    IOSGameCenter::Instance().Logout(result, failure);
  }
};

// Facebook: signs players in, and publishes posts about the game for them.
#pragma once

#include "platform/Bridge.h"

class Facebook : public PlatformBridge {
 public:
  static Facebook& Instance();
  void Login(const SocialResult& result, const SocialFailure& failure, bool noChooser);
  void Logout(const SocialResult& result, const SocialFailure& failure = nullptr);
  void postStoryWithLogin(const SocialResult& result, const SocialFailure& failure = nullptr);
  void checkSession(const SocialResult& result, const SocialFailure& failure = nullptr);
  void friendList(const SocialResult& result, const SocialFailure& failure = nullptr);

  const std::string& UserID() const { return userId_; }
  void SetUserID(const std::string& id) { userId_ = id; }
  const std::string& PostID() const { return postId_; }
  void SetPostID(const std::string& id) { postId_ = id; }
  bool isSessonOpen() const { return sessionOpen_; }
  void SetIsSessionOpen(bool open) { sessionOpen_ = open; }

 private:
  Facebook() : PlatformBridge("gamecenter/jni/FacebookJNI") {}
  void ask(const char* method, int awaited, const SocialResult& result, const SocialFailure& failure,
           bool noChooser = false);
  std::string userId_, postId_;
  bool sessionOpen_ = false;
};

// How the sign-in bridges talk to the platform layer: one request at a time, answered later with a JSON text
// that holds a status. A waiting request keeps its target alive: a page that has closed meanwhile is told
// too, and leaves alone what no longer concerns it.
#pragma once

#include <json/json.h>

#include <memory>
#include <string>
#include <vector>

#include "engine/base/Callback.h"

using SocialResult = Callback<void(int)>;  // 1: done
using SocialFailure = Callback<bool()>;    // true: the target has dealt with the failure itself

// The page that a sign-in was started from, as far as it can let the player choose between a new and an old
// game.
class SignInPage {
 public:
  virtual ~SignInPage() = default;
  virtual bool isCheckingSavedAccount() const = 0;
  virtual bool isChoosing() const { return false; }
  virtual void showNewGameAndContinueGame() = 0;
};

class PlatformBridge;

// What becomes of one request.
class BridgeListener {
 public:
  BridgeListener(const SocialResult& result, const SocialFailure& failure, bool flag = false)
      : result_(result.hold()), failure_(failure.hold()), flag_(flag) {}
  virtual ~BridgeListener() = default;
  // False for the late answer of an earlier request: this one waits on.
  virtual bool onSuccess(const Json::Value& answer) {
    execute(1);
    return true;
  }
  // The status of an answer that went wrong and that the target has not dealt with.
  virtual void showError(PlatformBridge& bridge);

  void execute(int value) const { result_(value); }
  bool tellFailure() const { return failure_(); }  // true: the target has dealt with it
  // The page to open the chooser on, or null when this request may not.
  SignInPage* chooserPage() const { return flag_ ? nullptr : dynamic_cast<SignInPage*>(result_.target()); }

 private:
  SocialResult result_;
  SocialFailure failure_;
  bool flag_;
};

class PlatformBridge {
 public:
  explicit PlatformBridge(const char* classPath = "") : classPath_(classPath) {}
  virtual ~PlatformBridge() = default;
  int Status() const { return status_; }  // of the last answer; -10000: unreadable
  const std::string& ErrorMsg() const { return message_; }
  void SetErrorInfo(int status, const std::string& message);
  // The request that waited before was replaced: its answer may come first.
  bool mayHearLate() const { return mayHearLate_; }

  // The platform layer's answers. An answer nobody waits for is dropped.
  void OnComplete(const std::string& answer);
  void OnError(const std::string& answer);

 protected:
  // Calls a method of the platform's class; false when there is none.
  bool call(const char* method, const std::vector<std::string>& texts = {}) const;
  // Waits for the next answer. A request that still waited ends as a failure. Returns the request's number.
  int wait(std::unique_ptr<BridgeListener> listener);
  // The same after calling a method. Without such a method the request fails a frame later.
  void request(std::unique_ptr<BridgeListener> listener, const char* method,
               const std::vector<std::string>& texts = {});
  // The next frame brings this answer, unless another request has come.
  void answerLater(int number, const std::string& answer);
  virtual bool isGood(int status) const { return status == 0; }

 private:
  void fail(std::unique_ptr<BridgeListener> listener);
  const char* classPath_;
  std::unique_ptr<BridgeListener> pending_;
  int requests_ = 0;
  bool mayHearLate_ = false;
  int status_ = 0;
  std::string message_;
};

// The base of the sign-in bridges. They send requests to the platform layer, one at a time, which answers
// later with a JSON text that holds a status. A waiting request keeps its target alive, so a page is called
// back even after it has closed.
#pragma once

#include <json/json.h>

#include <memory>
#include <string>
#include <vector>

#include "engine/base/Callback.h"

using SocialResult = Callback<void(int)>;  // 1: done
using SocialFailure = Callback<bool()>;    // true: the target has handled the failure

// A page that starts sign-ins and can let the player choose between a new and an old game.
class SignInPage {
 public:
  virtual ~SignInPage() = default;
  virtual bool isCheckingSavedAccount() const = 0;
  virtual bool isChoosing() const { return false; }
  virtual void showNewGameAndContinueGame() = 0;
};

class PlatformBridge;

// Handles the answer of one request.
class BridgeListener {
 public:
  BridgeListener(const SocialResult& result, const SocialFailure& failure, bool noChooser = false)
      : result_(result.hold()), failure_(failure.hold()), noChooser_(noChooser) {}
  virtual ~BridgeListener() = default;
  // False when the answer belongs to an earlier request: then this one goes on waiting.
  virtual bool onSuccess(const Json::Value& answer) {
    execute(1);
    return true;
  }
  // Shows a failure that the target has not handled.
  virtual void showError(PlatformBridge& bridge);

  void execute(int value) const { result_(value); }
  bool tellFailure() const { return failure_(); }  // true: the target has handled it
  // The page on which this request may open the chooser, or null.
  SignInPage* chooserPage() const {
    return noChooser_ ? nullptr : dynamic_cast<SignInPage*>(result_.target());
  }

 private:
  SocialResult result_;
  SocialFailure failure_;
  bool noChooser_;
};

class PlatformBridge {
 public:
  explicit PlatformBridge(const char* classPath = "") : classPath_(classPath) {}
  virtual ~PlatformBridge() = default;
  int Status() const { return status_; }  // of the last answer; -10000: unreadable
  const std::string& ErrorMsg() const { return message_; }
  void SetErrorInfo(int status, const std::string& message);
  // Whether the waiting request has replaced an earlier one, whose answer may still come first.
  bool mayHearLate() const { return mayHearLate_; }

  // The platform layer's answers. Without a waiting request an answer is dropped.
  void OnComplete(const std::string& answer);
  void OnError(const std::string& answer);

 protected:
  // Calls a method of the platform's class; false when there is none.
  bool call(const char* method, const std::vector<std::string>& texts = {}) const;
  // Makes the listener wait for the next answer. A request that was still waiting fails. Returns the number
  // of the new one.
  int wait(std::unique_ptr<BridgeListener> listener);
  // The same after calling a method. When the platform has no such method, the request fails a frame later.
  void request(std::unique_ptr<BridgeListener> listener, const char* method,
               const std::vector<std::string>& texts = {});
  // Answers the request in the next frame, unless another one has replaced it.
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

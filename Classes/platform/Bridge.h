// The base of the classes for sign-in platforms. The platform layer answers their requests later. A page
// that waits for an answer is called back even after it has closed.
#pragma once

#include <json/json.h>

#include <memory>
#include <string>
#include <vector>

#include "engine/base/Callback.h"

using SocialResult = Callback<void(int)>;  // gets 1 after a success
using SocialFailure = Callback<bool()>;    // returns true when no error message is needed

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
  // Returns false when the answer belongs to an earlier request.
  virtual bool onSuccess(const Json::Value& answer) {
    execute(1);
    return true;
  }
  virtual void showError(PlatformBridge& bridge);

  void execute(int value) const { result_(value); }
  bool tellFailure() const { return failure_(); }
  // The page that can let the player choose between a new and an old game, or null.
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
  int Status() const { return status_; }
  const std::string& ErrorMsg() const { return message_; }
  void SetErrorInfo(int status, const std::string& message);
  // Whether the answer to an earlier request may still arrive.
  bool mayHearLate() const { return mayHearLate_; }

  // The platform layer calls these methods to answer the waiting request.
  void OnComplete(const std::string& answer);
  void OnError(const std::string& answer);

 protected:
  // Returns false when the method is missing.
  bool call(const char* method, const std::vector<std::string>& texts = {}) const;
  // Makes the listener wait for the next answer, and returns the number of this request.
  int wait(std::unique_ptr<BridgeListener> listener);
  // Calls a method and makes the listener wait for its answer.
  void request(std::unique_ptr<BridgeListener> listener, const char* method,
               const std::vector<std::string>& texts = {});
  // Answers the request with this number a moment later.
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

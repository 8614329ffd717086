// The base of the classes for the services with which players sign in. The requests return at once, and the
// platform layer calls back with the answer. A page gets its answer even if it has closed meanwhile.
#pragma once

#include <json/json.h>

#include <memory>
#include <string>
#include <vector>

#include "engine/base/Callback.h"

using SocialResult = Callback<void(int)>;  // the number is 1 for a success, 0 for a failure
using SocialFailure = Callback<bool()>;    // returns true when the player needs no error message

// A page that starts sign-ins and can ask the player whether to begin a new game or continue a saved one.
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
  // The page that waits for the answer. Null if that page can't let the player choose between a new and a
  // saved game, or if the request excluded the choice (`noChooser`).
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
  // Whether the current request replaced an unanswered one, whose answer may still arrive.
  bool mayHearLate() const { return mayHearLate_; }

  // The platform layer calls these methods to answer the waiting request.
  void OnComplete(const std::string& answer);
  void OnError(const std::string& answer);

 protected:
  // Calls a method of the platform layer. Returns false if the method is missing or has thrown an exception.
  bool call(const char* method, const std::vector<std::string>& texts = {}) const;
  // Makes the listener wait for the platform layer's next answer. Returns a number for `answerLater`.
  int wait(std::unique_ptr<BridgeListener> listener);
  // Calls a method of the platform layer and makes the listener wait for its answer.
  void request(std::unique_ptr<BridgeListener> listener, const char* method,
               const std::vector<std::string>& texts = {});
  // Answers in place of the platform layer, a moment later, unless a newer request than `number` has begun.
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

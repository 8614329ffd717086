#include "platform/GooglePlus.h"

#include "engine/base/Value.h"

namespace {

enum AnswerType { SignedIn = 1, ChooseGame = 3 };

}  // namespace

class SignInBridge::Listener : public BridgeListener {
 public:
  Listener(SignInBridge& bridge, bool signsOut, const SocialResult& result, const SocialFailure& failure,
           bool noChooser = false)
      : BridgeListener(result, failure, noChooser), bridge_(bridge), signsOut_(signsOut) {}

  bool onSuccess(const Json::Value& answer) override {
    const int type = Value::integer(answer, bridge_.typeKey_);
    if (type == SignedIn) bridge_.SetUserID(Value::text(answer, "dataString"));
    const bool signedOut = type == bridge_.signedOut_;
    if (signedOut) bridge_.SetUserID("");
    if (signsOut_ ? type == SignedIn || type == ChooseGame : signedOut) return false;
    SignInPage* page = type == ChooseGame ? chooserPage() : nullptr;
    if (page && !page->isCheckingSavedAccount()) {
      page->showNewGameAndContinueGame();
    } else {
      execute(1);
    }
    return true;
  }

 private:
  SignInBridge& bridge_;
  bool signsOut_;
};

std::unique_ptr<BridgeListener> SignInBridge::signingIn(const SocialResult& result,
                                                        const SocialFailure& failure, bool noChooser) {
  return std::make_unique<Listener>(*this, false, result, failure, noChooser);
}
std::unique_ptr<BridgeListener> SignInBridge::signingOut(const SocialResult& result,
                                                         const SocialFailure& failure) {
  return std::make_unique<Listener>(*this, true, result, failure);
}

GooglePlus& GooglePlus::Instance() {
  static GooglePlus google;
  return google;
}

void GooglePlus::Login(const SocialResult& result, const SocialFailure& failure, bool noChooser) {
  request(signingIn(result, failure, noChooser), "signIn");
}

void GooglePlus::Logout(const SocialResult& result, const SocialFailure& failure) {
  request(signingOut(result, failure), "signOut");
}

IOSGameCenter& IOSGameCenter::Instance() {
  static IOSGameCenter gameCenter;
  return gameCenter;
}

#include "platform/GooglePlus.h"

#include "engine/base/Value.h"

namespace {

class SignInListener : public BridgeListener {
 public:
  SignInListener(SignInBridge& bridge, const char* typeKey, const SocialResult& result,
                 const SocialFailure& failure, bool flag)
      : BridgeListener(result, failure, flag), bridge_(bridge), typeKey_(typeKey) {}

  void onSuccess(const Json::Value& answer) override {
    enum { SignedIn = 1, SignedOut = 2, ChooseGame = 3 };
    int type = Value::integer(answer, typeKey_);
    if (type == SignedIn) bridge_.SetUserID(Value::text(answer, "dataString"));
    if (type == SignedOut) bridge_.SetUserID("");
    SignInPage* page = type == ChooseGame ? chooserPage() : nullptr;
    if (page && !page->isCheckingSavedAccount()) return page->showNewGameAndContinueGame();
    execute(1);
  }

 private:
  SignInBridge& bridge_;
  const char* typeKey_;
};

}  // namespace

std::unique_ptr<BridgeListener> SignInBridge::listener(const SocialResult& result,
                                                       const SocialFailure& failure, bool flag) {
  return std::make_unique<SignInListener>(*this, typeKey_, result, failure, flag);
}

GooglePlus& GooglePlus::Instance() {
  static GooglePlus google;
  return google;
}

void GooglePlus::Login(const SocialResult& result, const SocialFailure& failure, bool flag) {
  request(listener(result, failure, flag), "signIn");
}

void GooglePlus::Logout(const SocialResult& result, const SocialFailure& failure) {
  request(listener(result, failure), "signOut");
}

IOSGameCenter& IOSGameCenter::Instance() {
  static IOSGameCenter gameCenter;
  return gameCenter;
}

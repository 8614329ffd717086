#include "platform/GooglePlus.h"

#include "engine/base/Value.h"
#include "engine/services/Native.h"

namespace {

constexpr const char* kClass = "gamecenter/jni/GoogleSignJNI";

class CCGooglePlusListner : public BridgeListener {
 public:
  using BridgeListener::BridgeListener;
  void onSuccess(const Json::Value& answer) override {
    enum { SignedIn = 1, SignedOut = 2, ChooseGame = 3 };
    int type = Value::integer(answer, "googleType");
    if (type == SignedIn) GooglePlus::Instance().SetUserID(Value::text(answer, "dataString"));
    if (type == SignedOut) GooglePlus::Instance().SetUserID("");
    SignInPage* page = type == ChooseGame ? chooserPage() : nullptr;
    if (page && !page->isCheckingSavedAccount()) return page->showNewGameAndContinueGame();
    execute(1);
  }
};

}  // namespace

GooglePlus& GooglePlus::Instance() {
  static GooglePlus google;
  return google;
}

void GooglePlus::Login(const SocialResult& result, const SocialFailure& failure, bool flag) {
  wait(std::make_unique<CCGooglePlusListner>(result, failure, flag));
  Native::Call(kClass, "signIn", "()V").run();
}

void GooglePlus::Logout(const SocialResult& result, const SocialFailure& failure) {
  wait(std::make_unique<CCGooglePlusListner>(result, failure));
  Native::Call(kClass, "signOut", "()V").run();
}

void GooglePlusService::Login(const SocialResult& result, const SocialFailure& failure, bool flag) {
  GooglePlus::Instance().Login(result, failure, false);
}

void GooglePlusService::Logout(const SocialResult& result, const SocialFailure& failure) {
  GooglePlus::Instance().Logout(result, failure);
}

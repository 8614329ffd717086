#include "platform/Facebook.h"

#include "engine/base/Value.h"

namespace {

class CCFacebookPostStoryWithLoginListener : public BridgeListener {
 public:
  using BridgeListener::BridgeListener;
  void onSuccess(const Json::Value& answer) override {
    enum { SignedIn = 1, Posted = 2, Session = 3, SignedOut = 4, ChooseGame = 5 };
    Facebook& facebook = Facebook::Instance();
    std::string data = Value::text(answer, "dataString");
    switch (Value::integer(answer, "facebookType")) {
      case SignedIn:
        facebook.SetUserID(data);
        break;
      case Posted:
        facebook.SetPostID(data);
        break;
      case Session:
        facebook.SetIsSessionOpen(Value::integer(Json::Value(data)) != 0);
        break;
      case SignedOut:
        facebook.SetUserID("");
        break;
      case ChooseGame:
        if (SignInPage* page = chooserPage()) return page->showNewGameAndContinueGame();
        break;
      default:
        break;
    }
    execute(1);
  }
};

}  // namespace

Facebook& Facebook::Instance() {
  static Facebook facebook;
  return facebook;
}

void Facebook::ask(const char* method, const SocialResult& result, const SocialFailure& failure, bool flag) {
  request(std::make_unique<CCFacebookPostStoryWithLoginListener>(result, failure, flag), method);
}

void Facebook::Login(const SocialResult& result, const SocialFailure& failure, bool flag) {
  ask("login", result, failure, flag);
}
void Facebook::Logout(const SocialResult& result, const SocialFailure& failure) {
  ask("logout", result, failure);
}
void Facebook::postStoryWithLogin(const SocialResult& result, const SocialFailure& failure) {
  ask("postStory", result, failure);
}
void Facebook::checkSession(const SocialResult& result, const SocialFailure& failure) {
  ask("checkSession", result, failure);
}
void Facebook::friendList(const SocialResult& result, const SocialFailure& failure) {
  ask("friendList", result, failure);
}

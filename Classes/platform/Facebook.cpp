#include "platform/Facebook.h"

#include "engine/base/Value.h"

namespace {

enum AnswerType { Any = 0, SignedIn = 1, Posted = 2, Session = 3, SignedOut = 4, ChooseGame = 5 };

class CCFacebookPostStoryWithLoginListener : public BridgeListener {
 public:
  CCFacebookPostStoryWithLoginListener(int awaited, const SocialResult& result, const SocialFailure& failure,
                                       bool noChooser)
      : BridgeListener(result, failure, noChooser), awaited_(awaited) {}

  bool onSuccess(const Json::Value& answer) override {
    Facebook& facebook = Facebook::Instance();
    const int type = Value::integer(answer, "facebookType");
    const std::string data = Value::text(answer, "dataString");
    switch (type) {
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
      default:
        break;
    }
    if (!isAwaited(type)) return false;
    SignInPage* page = type == ChooseGame ? chooserPage() : nullptr;
    if (page) {
      page->showNewGameAndContinueGame();
    } else {
      execute(1);
    }
    return true;
  }

 private:
  bool isAwaited(int type) const {
    const bool known = type >= SignedIn && type <= ChooseGame;
    return !known || awaited_ == Any || type == awaited_ || (type == ChooseGame && awaited_ == SignedIn);
  }
  int awaited_;
};

}  // namespace

Facebook& Facebook::Instance() {
  static Facebook facebook;
  return facebook;
}

void Facebook::ask(const char* method, int awaited, const SocialResult& result, const SocialFailure& failure,
                   bool noChooser) {
  request(std::make_unique<CCFacebookPostStoryWithLoginListener>(awaited, result, failure, noChooser),
          method);
}

void Facebook::Login(const SocialResult& result, const SocialFailure& failure, bool noChooser) {
  ask("login", SignedIn, result, failure, noChooser);
}
void Facebook::Logout(const SocialResult& result, const SocialFailure& failure) {
  ask("logout", SignedOut, result, failure);
}
void Facebook::postStoryWithLogin(const SocialResult& result, const SocialFailure& failure) {
  ask("postStory", Posted, result, failure);
}
void Facebook::checkSession(const SocialResult& result, const SocialFailure& failure) {
  ask("checkSession", Session, result, failure);
}
void Facebook::friendList(const SocialResult& result, const SocialFailure& failure) {
  ask("friendList", Any, result, failure);
}

#include "engine/base/Clock.h"
#include "host/platform/Platform.h"
#include "host/platform/classes/Answer.h"

namespace {

constexpr const char* kClass = "gamecenter/jni/FacebookJNI";
constexpr const char* kKind = "facebookType";
constexpr int kCancelled = -1;
enum { SignedIn = 1, Posted = 2, Session = 3, SignedOut = 4, ChooseGame = 5 };

void signIn(Platform& platform, std::function<void(const Platform::Account&)> done) {
  platform.signIn("facebook", "Sign in with Facebook", std::move(done));
}

void post(Platform& platform, const std::string& account) {
  Question question;
  question.title = "Facebook";
  question.text = "This is a stand-in: nothing is posted.";
  question.buttons = {"Post", "Cancel"};
  question.answer = [&platform, account](int button, const std::string&) {
    if (button != 0) {
      platform.machine().call(kClass, "nativeOnError", failure(kCancelled, "cancelled"));
    } else {
      std::string story = account + "_" + std::to_string(Clock::epochSeconds());
      platform.machine().call(kClass, "nativeOnComplete", success(kKind, Posted, story));
    }
  };
  platform.ask(std::move(question));
}

}  // namespace

void addFacebook(Platform& platform) {
  Machine& machine = platform.machine();
  machine.add(kClass, "login", [&platform] {
    signIn(platform, [&platform](const Platform::Account& account) {
      std::string answer = account ? success(kKind, SignedIn, *account) : success(kKind, ChooseGame);
      platform.machine().call(kClass, "nativeOnComplete", answer);
    });
  });
  machine.add(kClass, "logout", [&platform] {
    platform.signOut("facebook");
    platform.answer(kClass, "nativeOnComplete", success(kKind, SignedOut));
  });
  machine.add(kClass, "postStory", [&platform] {
    signIn(platform, [&platform](const Platform::Account& account) {
      if (account) return post(platform, *account);
      platform.machine().call(kClass, "nativeOnError", failure(kCancelled, "cancelled"));
    });
  });
  machine.add(kClass, "checkSession", [&platform] {
    platform.answer(kClass, "nativeOnComplete",
                    success(kKind, Session, platform.account("facebook") ? "1" : "0"));
  });
  machine.add(kClass, "friendList", [&platform] {
    // The answer has the type 0 and names no friends.
    platform.answer(kClass, "nativeOnComplete", success(kKind, 0));
  });
}

#include "host/platform/Platform.h"
#include "host/platform/classes/Answer.h"

void addGoogle(Platform& platform) {
  constexpr const char* kClass = "gamecenter/jni/GoogleSignJNI";
  enum { SignedIn = 1, SignedOut = 2, ChooseGame = 3 };

  platform.machine().add(kClass, "signIn", [&platform] {
    platform.signIn("google", "Sign in with Google", [&platform](const Platform::Account& account) {
      std::string answer =
          account ? success("googleType", SignedIn, *account) : success("googleType", ChooseGame);
      platform.machine().call(kClass, "nativeOnComplete", answer);
    });
  });
  platform.machine().add(kClass, "signOut", [&platform] {
    platform.signOut("google");
    platform.answer(kClass, "nativeOnComplete", success("googleType", SignedOut));
  });
}

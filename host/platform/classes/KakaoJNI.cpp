#include "host/platform/Platform.h"
#include "host/platform/classes/Answer.h"

namespace {

constexpr const char* kClass = "gamecenter/jni/KakaoJNI";
constexpr int kCancelled = -500;  // the game shows no message for this status
constexpr int kNoSuchUser = -17;

Json::Value user(const std::string& name) {
  Json::Value user;
  user["user_id"] = name;
  user["nickname"] = name;
  user["profile_image_url"] = "";
  user["hashed_talk_user_id"] = "talk-" + name;
  user["message_blocked"] = false;
  return user;
}

void done(Platform& platform) { platform.answer(kClass, "nativeOnComplete", success("type", 0)); }

}  // namespace

void addKakao(Platform& platform) {
  Machine& machine = platform.machine();
  machine.add(kClass, "login", [&platform] {
    platform.signIn("kakao", "Sign in with Kakao", [&platform](const Platform::Account& account) {
      if (!account) {
        platform.machine().call(kClass, "nativeOnError", failure(kCancelled, "cancelled"));
        return;
      }
      Json::Value answer = user(*account);
      answer["status"] = 0;
      platform.machine().call(kClass, "nativeOnSetTokens", "access-" + *account, "refresh-" + *account);
      platform.machine().call(kClass, "nativeOnComplete", Value::write(answer));
    });
  });
  machine.add(kClass, "friends", [&platform] {
    Json::Value answer;
    answer["status"] = 0;
    answer["friends_info"] = answer["app_friends_info"] = Json::arrayValue;
    for (const auto& [name, plays, refusesMessages] : kFriends) {
      Json::Value& buddy = answer[plays ? "app_friends_info" : "friends_info"].append(user(name));
      buddy["message_blocked"] = refusesMessages;
    }
    platform.answer(kClass, "nativeOnComplete", Value::write(answer));
  });
  for (const char* name : {"logout", "unregister"}) {
    machine.add(kClass, name, [&platform] {
      platform.signOut("kakao");
      done(platform);
    });
  }
  machine.add(kClass, "sendMessege", [&platform](std::string receiver, std::string) {
    if (receiver.empty()) {
      platform.answer(kClass, "nativeOnError", failure(kNoSuchUser, "no such user"));
      return;
    }
    platform.overlay().showToast(platform.say("Message sent to") + " " + receiver);
    done(platform);
  });
  machine.add(kClass, "setTokens", [](std::string, std::string) {});
}

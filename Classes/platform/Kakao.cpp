#include "platform/Kakao.h"

#include <functional>

#include "core/PlainText.h"
#include "engine/base/Log.h"
#include "engine/base/Value.h"
#include "engine/services/SettingsStore.h"
#include "gamecenter/core/SeedCipher.h"
#include "gamecenter/login/GCKakaoLogin.h"
#include "gamecenter/widgets/GCErrorPopups.h"
#include "platform/PlatformCalls.h"
#include "platform/Zeph.h"

namespace {

constexpr const char* kAccessToken = "gc_ak";
constexpr const char* kRefreshToken = "gc_rk";
constexpr const char* kGuest = "gc_uk";
constexpr size_t kLongestName = 40;

void store(std::initializer_list<std::pair<const char*, std::string>> values) {
  for (const auto& [key, value] : values) SettingsStore::instance().setText(key, value);
  SettingsStore::instance().flush();
}

bool has(const char* key) { return !SettingsStore::instance().getText(key).empty(); }

class CCKakaoListner : public BridgeListener {
 public:
  // Handles an answer. Returns false if it is the late answer to a previous request.
  using Apply = std::function<bool(const Json::Value&)>;
  CCKakaoListner(const SocialResult& result, const SocialFailure& failure, Apply apply = nullptr)
      : BridgeListener(result, failure), apply_(std::move(apply)) {}

  bool onSuccess(const Json::Value& answer) override {
    if (apply_ && !apply_(answer)) return false;
    execute(1);
    return true;
  }

  void showError(PlatformBridge& bridge) override {
    int status = bridge.Status();
    logLine("KAKAO ERROR %d : %s", status, bridge.ErrorMsg().c_str());
    switch (status) {
      case -9798:
        return GCKakaoPopup::PopupMaintenance();
      case -1000:
      case -400:
        Kakao::Instance().Clear();
        return GCKakaoPopup::PopupNotAuthError();
      case -13:
        return GCKakaoPopup::PopupUnregisterUser();
      case -11:
        return GCKakaoPopup::PopupWithdraw();
      case -10:
        return GCKakaoPopup::PopupNotFound();
      default:
        return GCKakaoPopup::PopupUnkown(KaErrorToCode(status));
    }
  }

 private:
  Apply apply_;
};

std::vector<SocialUserInfo> readUsers(const Json::Value& answer, const char* key) {
  std::vector<SocialUserInfo> users;
  const Json::Value& list = Value::member(answer, key);
  for (size_t i = 0; list.isArray() && i < list.size(); ++i) {
    JsonDataToKakaoUserInfo(Value::element(list, i), users.emplace_back());
  }
  return users;
}

// An answer without any list means that the player has no friends, unless it may be the late answer to a
// previous request.
bool applyFriends(const Json::Value& answer) {
  const bool hasLists = answer.isMember("friends_info") || answer.isMember("app_friends_info");
  if (!hasLists && Kakao::Instance().mayHearLate()) return false;
  std::vector<SocialUserInfo> all = readUsers(answer, "friends_info");
  std::vector<SocialUserInfo> players = readUsers(answer, "app_friends_info");
  if (isPublisherEdition()) {
    Zeph::Instance().SetFriendList(all);
    Zeph::Instance().SetAppFriendList(players);
  } else {
    Kakao::Instance().SetFriendList(all);
    Kakao::Instance().SetAppFriendList(players);
  }
  return true;
}

bool applyUser(const Json::Value& answer, bool guest) {
  if (!answer.isMember("user_id")) return false;
  SocialUserInfo user;
  JsonDataToKakaoUserInfo(answer, user);
  Kakao::Instance().SetCurrUserInfo(user);
  store({{kGuest, guest ? user.user_id : ""}});
  return true;
}

bool forget(const Json::Value&) {
  Kakao::Instance().Clear();
  Kakao::Instance().SetCurrUserInfo({});
  return true;
}

}  // namespace

bool JsonDataToKakaoUserInfo(const Json::Value& object, SocialUserInfo& user) {
  user.user_id = Value::text(object, "user_id", "0");
  user.nickname = oneParagraph(Value::text(object, "nickname"), kLongestName);
  user.profile_image_url = Value::text(object, "profile_image_url");
  user.hashed_talk_user_id = Value::text(object, "hashed_talk_user_id");
  user.message_blocked = Value::truth(object, "message_blocked");
  return true;
}

int KaErrorToCode(int status) {
  constexpr int kCodes[][2] = {{-500, 1}, {-100, 2}, {-15, 3}, {-12, 4}, {-451, 5}, {-200, 6}};
  for (const auto& [known, code] : kCodes) {
    if (status == known) return code;
  }
  return status;
}

std::unique_ptr<BridgeListener> makeFriendsListener(const SocialResult& result) {
  const SocialFailure failure = [result] {
    result(0);
    return false;
  };
  return std::make_unique<CCKakaoListner>(result, failure, applyFriends);
}

Kakao& Kakao::Instance() {
  static Kakao kakao;
  return kakao;
}

void Kakao::Init() {
  wait(nullptr);
  const SettingsStore& settings = SettingsStore::instance();
  call("setTokens", {Decrypt(settings.getText(kAccessToken)), Decrypt(settings.getText(kRefreshToken))});
}

void Kakao::Login(const SocialResult& result, const SocialFailure& failure) {
  auto apply = [](const Json::Value& answer) { return applyUser(answer, false); };
  request(std::make_unique<CCKakaoListner>(result, failure, apply), "login");
}

// Sends nothing, since the platform layer has no method for guests.
void Kakao::GuestLogin(const SocialResult& result) {
  auto apply = [](const Json::Value& answer) { return applyUser(answer, true); };
  wait(std::make_unique<CCKakaoListner>(result, nullptr, apply));
}

void Kakao::Friends(const SocialResult& result) {
  ClearAllFriendList();
  request(makeFriendsListener(result), "friends");
}

void Kakao::Logout(const SocialResult& result, const SocialFailure& failure) {
  forget({});  // also when Kakao answers that the sign-in has expired
  request(std::make_unique<CCKakaoListner>(result, failure), "logout");
}

void Kakao::Unregister(const SocialResult& result, const SocialFailure& failure) {
  logLine("KAKAO : UNREGISTETR");
  request(std::make_unique<CCKakaoListner>(result, failure, forget), "unregister");
}

void Kakao::SendMessage(const std::string& receiver, const std::string& text, const SocialResult& result,
                        const SocialFailure& failure) {
  request(std::make_unique<CCKakaoListner>(result, failure), "sendMessege", {receiver, text});
}

void Kakao::OnSetTokens(const std::string& accessToken, const std::string& refreshToken) {
  store({{kAccessToken, Encrypt(accessToken)}, {kRefreshToken, Encrypt(refreshToken)}});
}

void Kakao::Clear() { store({{kAccessToken, ""}, {kRefreshToken, ""}, {kGuest, ""}}); }
bool Kakao::HasTokens() const { return has(kAccessToken); }
bool Kakao::HasUserID() const { return has(kGuest); }

Layer* KakaoService::CreateLoginLayer() { return GCKakaoLoginLayer::Layer(); }

void Kakao::ClearAllFriendList() {
  friends_.clear();
  appFriends_.clear();
}

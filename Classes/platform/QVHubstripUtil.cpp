#include "platform/QVHubstripUtil.h"

#include <utility>

#include "engine/base/Log.h"
#include "engine/services/Native.h"

namespace {

class BarCall : public Native::Call {
 public:
  BarCall(const char* method, const char* signature)
      : Call("com/quorvane/QVPlayInterface", method, signature) {
    if (!*this) platformLog(LogPriority::Debug, "QVPlay", "no method %s", method);
  }
};

void keepStartCallbacks(const QVHubstripUtil::Callbacks& given) {
  QVHubstripUtil::Callbacks& kept = QVHubstripUtil::callbacks();
  kept.login = given.login;
  kept.nicknameChanged = given.nicknameChanged;
  kept.purchase = given.purchase;
  kept.consumed = given.consumed;
  kept.customPurchase = given.customPurchase;
}

}  // namespace

QVHubstripUtil::Callbacks& QVHubstripUtil::callbacks() {
  static Callbacks callbacks;
  return callbacks;
}

void QVHubstripUtil::initHubStripLib(Text appKey, Text locale, bool flag, const Callbacks& given) {
  BarCall call("initHubStripLib", "(Ljava/lang/String;Ljava/lang/String;Z)V");
  if (!call) return;
  keepStartCallbacks(given);
  call.arg(appKey).arg(locale).arg(flag).run();
}

void QVHubstripUtil::initHubStripLibWithAuth(Text appKey, Text locale, bool flag, Text authorisation,
                                             const Callbacks& given) {
  BarCall call("initHubStripLibWithAuth", "(Ljava/lang/String;Ljava/lang/String;ZLjava/lang/String;)V");
  if (!call) return;
  keepStartCallbacks(given);
  call.arg(appKey).arg(locale).arg(flag).arg(authorisation).run();
}

void QVHubstripUtil::lockButton(bool lock) { BarCall("lockButton", "(Z)V").arg(lock).run(); }
void QVHubstripUtil::hideButton(bool hide) { BarCall("hideButton", "(Z)V").arg(hide).run(); }
void QVHubstripUtil::setupButtonPosition(int x, int y) {
  BarCall("setupButtonPosition", "(II)V").arg(x).arg(y).run();
}
std::string QVHubstripUtil::getAuthorizedString() {
  return BarCall("getAuthorizedString", "()Ljava/lang/String;").runText().value_or("");
}
std::vector<std::string> QVHubstripUtil::getFriendData() {
  return BarCall("getFriendData", "()[Ljava/lang/String;").runTexts().value_or(std::vector<std::string>());
}
std::vector<std::string> QVHubstripUtil::getUserData() {
  std::vector<std::string> data =
      BarCall("getUserData", "()[Ljava/lang/String;").runTexts().value_or(std::vector<std::string>());
  data.resize(2);
  return data;
}

void QVHubstripUtil::getGamePts(std::function<void(bool, int)> callback) {
  BarCall call("getGamePts", "()Z");
  if (!call) return callback(false, 0);
  callbacks().gamePoints = std::move(callback);
  call.runBool();
  const auto waiting = call ? nullptr : std::exchange(callbacks().gamePoints, nullptr);
  if (waiting) waiting(false, 0);
}

void QVHubstripUtil::consumeGamePts(Text receipt, int amount) {
  BarCall("consumeGamePts", "(Ljava/lang/String;I)Z").arg(receipt).arg(amount).runBool();
}

void QVHubstripUtil::customPurchase(const std::vector<std::string>& texts,
                                    std::function<void(bool, Text, Text, Text)> callback) {
  BarCall call("customPurchase",
               "(Ljava/lang/String;Ljava/lang/String;Ljava/lang/String;Ljava/lang/String;Ljava/lang/String;"
               "Ljava/lang/String;)V");
  if (!call || texts.size() != 6) return callback(false, "", "", "");
  callbacks().customPurchase = std::move(callback);
  for (const std::string& text : texts) call.arg(text);
  call.run();
  // If the platform's method has thrown an exception, it will never answer. So the purchase fails at once.
  const auto waiting = call ? nullptr : std::exchange(callbacks().customPurchase, nullptr);
  if (waiting) waiting(false, "", "", "");
}

void QVHubstripUtil::attachButtonToCurrentActivity() {
  BarCall("attachButtonToCurrentActivity", "()V").run();
}

void QVHubstripUtil::registerMenuEvent(std::function<void()> shown, std::function<void()> closed) {
  callbacks().menuShown = std::move(shown);
  callbacks().menuClosed = std::move(closed);
}

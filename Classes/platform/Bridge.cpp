#include "platform/Bridge.h"

#include "engine/base/Value.h"
#include "engine/scene/Director.h"
#include "engine/services/Native.h"
#include "gamecenter/widgets/GCErrorPopups.h"

namespace {
constexpr int kUnreadable = -10000;
constexpr int kWithMessage = -500;  // the status of an error whose message the player shall read
}  // namespace

void BridgeListener::showError(PlatformBridge& bridge) {
  if (bridge.Status() == kWithMessage) GCKakaoPopup::PopupMessage(bridge.ErrorMsg());
}

void PlatformBridge::SetErrorInfo(int status, const std::string& message) {
  status_ = status;
  message_ = message;
}

int PlatformBridge::wait(std::unique_ptr<BridgeListener> listener) {
  const int number = ++requests_;
  std::unique_ptr<BridgeListener> replaced = std::exchange(pending_, std::move(listener));
  mayHearLate_ = replaced != nullptr;
  if (replaced) replaced->tellFailure();
  return number;
}

bool PlatformBridge::call(const char* method, const std::vector<std::string>& texts) const {
  std::string signature = "(";
  for (size_t i = 0; i < texts.size(); ++i) signature += "Ljava/lang/String;";
  Native::Call call(classPath_, method, (signature + ")V").c_str());
  for (const std::string& text : texts) call.arg(text);
  call.run();
  return static_cast<bool>(call);
}

void PlatformBridge::request(std::unique_ptr<BridgeListener> listener, const char* method,
                             const std::vector<std::string>& texts) {
  const int number = wait(std::move(listener));
  if (!call(method, texts)) answerLater(number, "");
}

void PlatformBridge::answerLater(int number, const std::string& answer) {
  Director::instance().post([this, number, answer] {
    if (requests_ == number) OnComplete(answer);
  });
}

void PlatformBridge::fail(std::unique_ptr<BridgeListener> listener) {
  if (!listener->tellFailure()) listener->showError(*this);
}

// `pending_` is emptied before the listener runs, since the listener may start the next request.
void PlatformBridge::OnComplete(const std::string& text) {
  if (!pending_) return;
  std::unique_ptr<BridgeListener> listener = std::move(pending_);
  Json::Value answer;
  if (!Value::parse(text, answer) || !answer.isObject()) {
    SetErrorInfo(kUnreadable, "");
    return fail(std::move(listener));
  }
  int status = Value::integer(answer, "status");
  SetErrorInfo(status, isGood(status) ? "" : Value::text(answer, "message"));
  if (!isGood(status)) return fail(std::move(listener));
  if (listener->onSuccess(answer)) return;
  pending_ = std::move(listener);
  mayHearLate_ = false;
}

void PlatformBridge::OnError(const std::string& text) {
  Json::Value answer;
  Value::parse(text, answer);
  SetErrorInfo(Value::integer(answer, "status"), Value::text(answer, "message"));
  if (pending_) fail(std::move(pending_));
}

#include "platform/Bridge.h"

#include "engine/base/Value.h"
#include "gamecenter/widgets/GCErrorPopups.h"

namespace {
constexpr int kUnreadable = -10000;
constexpr int kWithMessage = -500;  // the platform's own message is for the player
}  // namespace

void BridgeListener::showError(PlatformBridge& bridge) {
  if (bridge.Status() == kWithMessage) GCKakaoPopup::PopupMessage(bridge.ErrorMsg());
}

void PlatformBridge::SetErrorInfo(int status, const std::string& message) {
  status_ = status;
  message_ = message;
}

void PlatformBridge::wait(std::unique_ptr<BridgeListener> listener) {
  std::unique_ptr<BridgeListener> replaced = std::exchange(pending_, std::move(listener));
  if (replaced) replaced->isHandled();
}

void PlatformBridge::fail(std::unique_ptr<BridgeListener> listener) {
  if (!listener->isHandled()) listener->showError(*this);
}

// The listener leaves its place before it runs, so that it can start the next request.
void PlatformBridge::OnComplete(const std::string& text) {
  if (!pending_) return;
  std::unique_ptr<BridgeListener> listener = std::move(pending_);
  Json::Value answer;
  if (!Value::parse(text, answer)) {
    SetErrorInfo(kUnreadable, "");
    return fail(std::move(listener));
  }
  int status = Value::integer(answer, "status");
  SetErrorInfo(status, isGood(status) ? "" : Value::text(answer, "message"));
  isGood(status) ? listener->onSuccess(answer) : fail(std::move(listener));
}

void PlatformBridge::OnError(const std::string& text) {
  Json::Value answer;
  Value::parse(text, answer);
  SetErrorInfo(Value::integer(answer, "status"), Value::text(answer, "message"));
  if (pending_) fail(std::move(pending_));
}

#include "platform/DeviceInfo.h"

#include "engine/services/Http.h"
#include "engine/services/Native.h"

namespace {
constexpr const char* kClass = "gamecenter/jni/DeviceInfoJNI";
}

DeviceInfo& DeviceInfo::Instance() {
  static DeviceInfo info;
  return info;
}

int DeviceInfo::NetworkState() const { return Native::Call(kClass, "networkState", "()I").runInt(); }
int DeviceInfo::KeyboardHeight() const { return Native::Call(kClass, "keyboardHeight", "()I").runInt(); }
void DeviceInfo::OpenUrl(const std::string& url) const {
  if (isWebAddress(url)) Native::Call(kClass, "openUrl", "(Ljava/lang/String;)V").arg(url).run();
}
void DeviceInfo::Call(const std::string& phoneNumber) const {
  Native::Call(kClass, "call", "(Ljava/lang/String;)V").arg(phoneNumber).run();
}
void DeviceInfo::SetLocalPush(int id, int kind, int64_t time, const std::string& text) const {
  Native::Call(kClass, "setLocalPush", "(IIJLjava/lang/String;)V")
      .arg(id)
      .arg(kind)
      .arg(time)
      .arg(text)
      .run();
}
void DeviceInfo::UnsetLocalPush(int id) const {
  Native::Call(kClass, "unsetLocalPush", "(I)V").arg(id).run();
}
bool DeviceInfo::IsLocalPush(int id) const {
  return Native::Call(kClass, "isLocalPush", "(I)Z").arg(id).runBool();
}
int64_t DeviceInfo::GetAvailableInternalMemorySize() const {
  return Native::Call(kClass, "getAvailableInternalMemorySize", "()J").runLong();
}

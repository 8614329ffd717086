#include "host/platform/Desktop.h"
#include "host/platform/Platform.h"

void addDevice(Platform& platform) {
  constexpr const char* kClass = "gamecenter/jni/DeviceInfoJNI";
  Machine& machine = platform.machine();
  machine.add(kClass, "networkState", [] { return getNetworkState(); });
  machine.add(kClass, "keyboardHeight", [] { return 0; });  // a desktop shows no keyboard over the game
  machine.add(kClass, "openUrl", [&platform](std::string address) { platform.openAddress(address); });
  machine.add(kClass, "call", [&platform](std::string number) { platform.overlay().showToast(number); });
  machine.add(kClass, "setLocalPush", [&platform](int id, int kind, int64_t epochSeconds, std::string text) {
    platform.setNotification(id, kind, epochSeconds, text);
  });
  machine.add(kClass, "unsetLocalPush", [&platform](int id) { platform.removeNotification(id); });
  machine.add(kClass, "isLocalPush", [&platform](int id) { return platform.hasNotification(id); });
  machine.add(kClass, "getAvailableInternalMemorySize",
              [&platform] { return getFreeStorage(platform.options().storage); });
}

// What the game asks of the device: network, keyboard, web pages, phone calls, notifications, free storage.
#pragma once

#include <cstdint>
#include <string>

class DeviceInfo {
 public:
  static DeviceInfo& Instance();
  int NetworkState() const;                    // 0 none, 1 Wi-Fi or cable, 2 mobile data
  int KeyboardHeight() const;                  // 0 while the on-screen keyboard is hidden
  void OpenUrl(const std::string& url) const;  // ignores what is not a web address
  void Call(const std::string& phoneNumber) const;
  bool CanCall() const { return true; }
  // Makes the device show a notification at `time`, in seconds since 1970 by the device's clock. `kind` is 0
  // when something has grown, and 1 when food is cooked.
  void SetLocalPush(int id, int kind, int64_t time, const std::string& text) const;
  void UnsetLocalPush(int id) const;
  bool IsLocalPush(int id) const;
  int64_t GetAvailableInternalMemorySize() const;  // free storage in bytes
};

// Services of the device. If the platform layer lacks a method, the call does nothing or returns 0 or false.
#pragma once

#include <cstdint>
#include <string>

class DeviceInfo {
 public:
  static DeviceInfo& Instance();
  int NetworkState() const;                    // 1 Wi-Fi, 2 mobile data
  int KeyboardHeight() const;                  // 0 while the on-screen keyboard is hidden
  void OpenUrl(const std::string& url) const;  // web addresses only
  void Call(const std::string& phoneNumber) const;
  bool CanCall() const { return true; }
  // Kind 0: materials have grown, 1: food is cooked. The time is the device's, in seconds since 1970.
  void SetLocalPush(int id, int kind, int64_t time, const std::string& text) const;
  void UnsetLocalPush(int id) const;
  bool IsLocalPush(int id) const;
  int64_t GetAvailableInternalMemorySize() const;  // free storage in bytes
};

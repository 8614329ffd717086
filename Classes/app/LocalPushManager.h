// Sets the device's notifications, which tell the player when something is ready while the game is closed.
#pragma once

#include <cstdint>
#include <string>

// All times are server times.
class LocalPushManager {
 public:
  static LocalPushManager& Instance();
  void setGrowComplete(int objectKey, int64_t time, const std::string& name);
  void setCookComplete(int objectKey, int64_t time, const std::string& name);
  void unset(int objectKey);
  void unsetAll();

 private:
  void set(int objectKey, int kind, int64_t time, int textNo, const std::string& name);
};

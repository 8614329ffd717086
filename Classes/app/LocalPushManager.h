// Sets the device's notifications, which tell the player when something is ready while the game is closed.
#pragma once

#include <cstdint>
#include <string>

class LocalPushManager {
 public:
  static LocalPushManager& Instance();
  // `time` is when the crop or dish will be ready, in the server's time.
  void setGrowComplete(int objectKey, int64_t time, const std::string& name);
  void setCookComplete(int objectKey, int64_t time, const std::string& name);
  void unset(int objectKey);
  void unsetAll();

 private:
  void set(int objectKey, int kind, int64_t time, int textNo, const std::string& name);
};

// The game's settings on this device.
#pragma once

#include <string>

class ConfigManager {
 public:
  static ConfigManager& Instance();
  ConfigManager();

  void setInited(bool on);
  bool isInited() const;
  void setSound(bool on);
  bool isSound() const;
  void setBGM(bool on);
  bool isBGM() const;
  void setNightMode(bool on);
  bool isNightMode() const;
  void setIntroPlayed(bool on);
  bool isIntroPlayed() const;
  void setEvaluate(bool on);
  void setMiniEggCheckSkip(bool on);
  bool isMiniEggCheckSkip() const;
  void setTradeCheckSkip(bool on);  // true: no question when the player declines the merchant's offer
  bool isTradeCheckSkip() const;
  void setMiniGachaHelpSkip(bool on);
  bool isMiniGachaHelpSkip() const;

  static constexpr int kPushKinds = 9;  // kinds of notifications, such as "a crop has grown"
  void setPush(int kind, bool on);
  bool isPush(int kind) const;
  // If `on`, no warning shows before the player sells or stores a field (number 0), stove (1) or buffet (2).
  void setWarning(int number, bool on);
  bool isWarning(int number) const;
  // Switches on all notifications, questions and mini-game hints that the player has switched off.
  void forgetPlayer();

  // The platform layer reads these settings before it shows a local notification.
  void setLocalPushNightMode(bool on);
  bool isLocalPushNightMode() const;
  void setLocalPushPush(int kind, bool on);
  bool isLocalPushPush(int kind) const;
  void setLocalPushNightModeStartHour(int hour);
  int getLocalPushNightModeStartHour() const;
  void setLocalPushNightModeEndHour(int hour);
  int getLocalPushNightModeEndHour() const;

  void setPhotoDBVersion(const std::string& version);
  std::string getPhotoDBVersion() const;
};

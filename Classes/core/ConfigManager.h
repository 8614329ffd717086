// The game's local settings. Every value lives in the settings store; setters write through.
#pragma once

#include <string>

class ConfigManager {
 public:
  static ConfigManager& Instance();
  ConfigManager();  // writes the defaults at the first start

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
  void setTradeCheckSkip(bool on);  // declining the merchant's offer asks no question
  bool isTradeCheckSkip() const;
  void setMiniGachaHelpSkip(bool on);
  bool isMiniGachaHelpSkip() const;

  static constexpr int kPushKinds = 9;
  // 0 (grown) and 1 (cooked) also switch the local notification.
  void setPush(int kind, bool on);
  bool isPush(int kind) const;
  void setWarning(int number, bool on);  // "do not show again": 0 grow objects, 1 cook tables, 2 keep tables
  bool isWarning(int number) const;
  // For the next player of the device: all notifications, questions and hints are on again.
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

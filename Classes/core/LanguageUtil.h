// The language of all texts: the player's choice, or else the device's language, or else English.
#pragma once

#include <json/json.h>

#include "core/Languages.h"

class LanguageUtil {
 public:
  static LanguageUtil& Instance();
  static void destroyInstance();

  void checkLanguage();
  int getCurrentLanguageType();          // the language's row in Languages.h, counted from 1
  const char* getCurrentLanguageChar();  // "kr", "us", ...
  int checkDeviceType() const;           // the device's language
  bool checkLanguageList() const;        // whether the server allows the current language
  void changeCurrentLanguage(int number);
  void setLanguageData(const Json::Value& allowed) { allowed_ = allowed; }

 private:
  void use(int number);
  void choose(int number);
  int current_ = kEnglishLanguage;
  Json::Value allowed_;
};

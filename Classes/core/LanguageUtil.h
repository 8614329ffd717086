// The language of all texts: the player's choice, or else the device's language, or else English.
#pragma once

#include <json/json.h>

#include "core/Languages.h"

class LanguageUtil {
 public:
  static LanguageUtil& Instance();
  static void destroyInstance();  // keeps the stored choice

  void checkLanguage();                  // finds the current language
  int getCurrentLanguageType();          // 1 to 13
  const char* getCurrentLanguageChar();  // "kr", "us", ...
  int checkDeviceType() const;           // the device's language; changes nothing
  bool checkLanguageList() const;        // whether the server allows the current language
  void changeCurrentLanguage(int number);
  void setLanguageData(const Json::Value& allowed) { allowed_ = allowed; }

 private:
  void use(int number);
  void choose(int number);  // uses and stores the language
  int current_ = kEnglishLanguage;
  Json::Value allowed_;
};

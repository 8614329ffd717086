#include "core/LanguageUtil.h"

#include <iterator>
#include <memory>

#include "engine/base/Value.h"
#include "engine/scene/Application.h"
#include "engine/services/SettingsStore.h"

namespace {

constexpr const char* kKey = "LANGUAGE_KEY";
constexpr const char* kCodes[] = {"kr", "us", "cn1", "cn2", "jp", "fr", "it",
                                  "gr", "sp", "rs",  "hg",  "pt", "ar"};
// By the device's language number.
constexpr int kOfDevice[] = {2, 4, 6, 7, 8, 9, 2, 10, 1, 5, 11, 12, 13};

std::unique_ptr<LanguageUtil>& holder() {
  static std::unique_ptr<LanguageUtil> instance;
  return instance;
}

}  // namespace

LanguageUtil& LanguageUtil::Instance() {
  if (!holder()) holder() = std::make_unique<LanguageUtil>();
  return *holder();
}

void LanguageUtil::destroyInstance() { holder().reset(); }

void LanguageUtil::checkLanguage() {
  current_ = SettingsStore::instance().getInt(kKey);
  if (current_ != 0) return;
  current_ = kEnglish;
  if (!allowed_.isArray()) return;  // no server has been reached yet: that is no choice
  choose(checkDeviceType());
  if (!checkLanguageList()) choose(kEnglish);
}

int LanguageUtil::getCurrentLanguageType() {
  checkLanguage();
  return current_;
}

const char* LanguageUtil::getCurrentLanguageChar() {
  checkLanguage();
  bool known = current_ >= 1 && current_ <= static_cast<int>(std::size(kCodes));
  return kCodes[(known ? current_ : kEnglish) - 1];
}

int LanguageUtil::checkDeviceType() const {
  int device = getDeviceLanguage();
  bool known = device >= 0 && device < static_cast<int>(std::size(kOfDevice));
  return known ? kOfDevice[device] : kEnglish;
}

bool LanguageUtil::checkLanguageList() const {
  if (!allowed_.isArray()) return false;
  for (const Json::Value& number : allowed_) {
    if (Value::integer(number) == current_) return true;
  }
  return false;
}

void LanguageUtil::changeCurrentLanguage(int number) { choose(number); }

void LanguageUtil::choose(int number) {
  current_ = number;
  SettingsStore::instance().setInt(kKey, number);
  SettingsStore::instance().flush();
}

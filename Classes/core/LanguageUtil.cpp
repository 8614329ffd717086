#include "core/LanguageUtil.h"

#include <memory>

#include "engine/base/Value.h"
#include "engine/graphics/TextRules.h"
#include "engine/scene/Application.h"
#include "engine/scene/Node.h"
#include "engine/services/SettingsStore.h"

namespace {

constexpr const char* kKey = "LANGUAGE_KEY";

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
  use(SettingsStore::instance().getInt(kKey));
  if (current_ != 0) return;
  use(checkDeviceType());
  if (!allowed_.isArray()) return;  // stores nothing before a server has sent the allowed languages
  choose(current_);
  if (!checkLanguageList()) choose(kEnglishLanguage);
}

int LanguageUtil::getCurrentLanguageType() {
  checkLanguage();
  return current_;
}

const char* LanguageUtil::getCurrentLanguageChar() {
  checkLanguage();
  return languageCode(current_);
}

int LanguageUtil::checkDeviceType() const {
  const int device = getDeviceLanguage();
  for (int number = 1; number <= kLanguageCount; ++number) {
    if (kLanguages[number - 1].deviceNumber == device) return number;
  }
  return kEnglishLanguage;
}

bool LanguageUtil::checkLanguageList() const {
  if (!allowed_.isArray()) return false;
  for (const Json::Value& number : allowed_) {
    if (Value::integer(number) == current_) return true;
  }
  return false;
}

void LanguageUtil::changeCurrentLanguage(int number) { choose(number); }

void LanguageUtil::use(int number) {
  current_ = number;
  setTextLocale(isLanguage(number) ? kLanguages[number - 1].locale : "");
  Node::setMirrored(isRightToLeft(number));
}

void LanguageUtil::choose(int number) {
  use(number);
  SettingsStore::instance().setInt(kKey, number);
  SettingsStore::instance().flush();
}

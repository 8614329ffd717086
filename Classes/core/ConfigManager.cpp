#include "core/ConfigManager.h"

#include "engine/services/SettingsStore.h"

namespace {

void write(const std::string& key, bool value) {
  SettingsStore::instance().setBool(key, value);
  SettingsStore::instance().flush();
}

void write(const std::string& key, int value) {
  SettingsStore::instance().setInt(key, value);
  SettingsStore::instance().flush();
}

bool read(const std::string& key) { return SettingsStore::instance().getBool(key); }

std::string numbered(const char* key, int number) { return key + std::to_string(number); }

constexpr int kLocalPushKinds = 2;
constexpr int kWarnings = 3;
constexpr const char* kHelps[] = {"BINGO_HELP", "TR_HELP", "TREASURE_COMPLETEKEY", "ROULLET_HELP"};

}  // namespace

ConfigManager& ConfigManager::Instance() {
  static ConfigManager manager;
  return manager;
}

ConfigManager::ConfigManager() {
  if (isInited()) return;
  setInited(true);
  setSound(true);
  setBGM(true);
  setNightMode(false);
  setIntroPlayed(false);
  setEvaluate(false);
  setLocalPushNightModeStartHour(0);
  setLocalPushNightModeEndHour(7);
  forgetPlayer();
}

void ConfigManager::forgetPlayer() {
  for (int kind = 0; kind < kPushKinds; ++kind) setPush(kind, true);
  setMiniEggCheckSkip(false);
  setTradeCheckSkip(false);
  setMiniGachaHelpSkip(false);
  for (const char* key : kHelps) write(key, false);
  for (int number = 0; number < kWarnings; ++number) setWarning(number, false);
}

void ConfigManager::setInited(bool on) { write("is_exist", on); }
bool ConfigManager::isInited() const { return read("is_exist"); }
void ConfigManager::setSound(bool on) { write("is_sound", on); }
bool ConfigManager::isSound() const { return read("is_sound"); }
void ConfigManager::setBGM(bool on) { write("is_bgm", on); }
bool ConfigManager::isBGM() const { return read("is_bgm"); }
void ConfigManager::setNightMode(bool on) {
  write("is_nightmode", on);
  setLocalPushNightMode(on);
}
bool ConfigManager::isNightMode() const { return read("is_nightmode"); }
void ConfigManager::setIntroPlayed(bool on) { write("is_introplayed", on); }
bool ConfigManager::isIntroPlayed() const { return read("is_introplayed"); }
void ConfigManager::setEvaluate(bool on) { write("is_evaluate", on); }
void ConfigManager::setMiniEggCheckSkip(bool on) { write("is_mini_eggcheckskip", on); }
bool ConfigManager::isMiniEggCheckSkip() const { return read("is_mini_eggcheckskip"); }
void ConfigManager::setTradeCheckSkip(bool on) { write("TR_CANCEL_CHECKBOX", on); }
bool ConfigManager::isTradeCheckSkip() const { return read("TR_CANCEL_CHECKBOX"); }
void ConfigManager::setMiniGachaHelpSkip(bool on) { write("is_minigacha_helpskip", on); }
bool ConfigManager::isMiniGachaHelpSkip() const { return read("is_minigacha_helpskip"); }

void ConfigManager::setPush(int kind, bool on) {
  write(numbered("is_push_", kind), on);
  if (kind >= 0 && kind < kLocalPushKinds) setLocalPushPush(kind, on);
}
bool ConfigManager::isPush(int kind) const { return read(numbered("is_push_", kind)); }
void ConfigManager::setWarning(int number, bool on) { write(numbered("is_warning_", number), on); }
bool ConfigManager::isWarning(int number) const { return read(numbered("is_warning_", number)); }

void ConfigManager::setLocalPushNightMode(bool on) { write("lp_is_nightmode", on); }
bool ConfigManager::isLocalPushNightMode() const { return read("lp_is_nightmode"); }
void ConfigManager::setLocalPushPush(int kind, bool on) { write(numbered("lp_is_push", kind), on); }
bool ConfigManager::isLocalPushPush(int kind) const { return read(numbered("lp_is_push", kind)); }
void ConfigManager::setLocalPushNightModeStartHour(int hour) { write("lp_nightmode_shour", hour); }
int ConfigManager::getLocalPushNightModeStartHour() const {
  return SettingsStore::instance().getInt("lp_nightmode_shour");
}
void ConfigManager::setLocalPushNightModeEndHour(int hour) { write("lp_nightmode_ehour", hour); }
int ConfigManager::getLocalPushNightModeEndHour() const {
  return SettingsStore::instance().getInt("lp_nightmode_ehour");
}

void ConfigManager::setPhotoDBVersion(const std::string& version) {
  SettingsStore::instance().setText("photodb_version", version);
  SettingsStore::instance().flush();
}
std::string ConfigManager::getPhotoDBVersion() const {
  return SettingsStore::instance().getText("photodb_version");
}

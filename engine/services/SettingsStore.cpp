#include "engine/services/SettingsStore.h"

#include <charconv>
#include <cstdio>

#include "engine/base/Log.h"
#include "engine/base/Value.h"
#include "engine/services/Files.h"

namespace {

// The file is a JSON object whose values are all texts.
std::string writeValues(const std::map<std::string, std::string>& values) {
  Json::Value object(Json::objectValue);
  for (const auto& [key, value] : values) object[key] = value;
  Json::StreamWriterBuilder writer;
  writer["indentation"] = " ";
  writer["emitUTF8"] = true;
  return Json::writeString(writer, object) + "\n";
}

bool readValues(const std::string& text, std::map<std::string, std::string>& values) {
  Json::Value object;
  if (!Value::parse(text, object) || !object.isObject()) return false;
  for (auto entry = object.begin(); entry != object.end(); ++entry) {
    if (!entry->isString()) return false;
    values[entry.name()] = entry->asString();
  }
  return true;
}

}  // namespace

SettingsStore& SettingsStore::instance() {
  static SettingsStore store;
  return store;
}

SettingsStore::~SettingsStore() { flush(); }

void SettingsStore::open(const std::string& path) {
  flush();
  path_ = path;
  values_.clear();
  changed_ = false;
  const Files& files = Files::instance();
  std::string text;
  if (!files.exists(path) || (files.read(path, text) && readValues(text, values_))) return;
  values_.clear();
  const std::string aside = path + ".damaged";
  rename(path.c_str(), aside.c_str());
  logLine("Settings cannot be read; the old file is %s", aside.c_str());
}

bool SettingsStore::getBool(const std::string& key, bool fallback) const {
  auto entry = values_.find(key);
  return entry == values_.end() ? fallback : entry->second == "true" || entry->second == "1";
}

int SettingsStore::getInt(const std::string& key, int fallback) const {
  auto entry = values_.find(key);
  if (entry == values_.end()) return fallback;
  int value = fallback;
  std::from_chars(entry->second.data(), entry->second.data() + entry->second.size(), value);
  return value;
}

std::string SettingsStore::getText(const std::string& key, const std::string& fallback) const {
  auto entry = values_.find(key);
  return entry == values_.end() ? fallback : entry->second;
}

void SettingsStore::setBool(const std::string& key, bool value) { set(key, value ? "true" : "false"); }
void SettingsStore::setInt(const std::string& key, int value) { set(key, std::to_string(value)); }
void SettingsStore::setText(const std::string& key, const std::string& value) { set(key, value); }

void SettingsStore::set(const std::string& key, const std::string& value) {
  auto [entry, isNew] = values_.try_emplace(key, value);
  if (!isNew && entry->second == value) return;
  entry->second = value;
  changed_ = true;
}

void SettingsStore::flush() {
  if (!changed_ || path_.empty()) return;
  changed_ = !Files::instance().write(path_, writeValues(values_));
  if (changed_) logLine("Settings cannot be written to %s", path_.c_str());
}

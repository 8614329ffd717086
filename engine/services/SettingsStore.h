// Keeps settings in a file, so that they outlast the program.
#pragma once

#include <cstdint>
#include <map>
#include <string>

class SettingsStore {
 public:
  static SettingsStore& instance();

  bool getBool(const std::string& key, bool fallback = false) const;
  int getInt(const std::string& key, int fallback = 0) const;
  std::string getText(const std::string& key, const std::string& fallback = {}) const;
  void setBool(const std::string& key, bool value);
  void setInt(const std::string& key, int value);
  void setText(const std::string& key, const std::string& value);
  void flush();  // writes changed settings to the file; so does a normal end of the program

  void open(const std::string& path);  // reads the settings from this file, to which `flush` will write

 private:
  SettingsStore() = default;
  ~SettingsStore();
  void set(const std::string& key, const std::string& value);
  std::string path_;
  std::map<std::string, std::string> values_;
  bool changed_ = false;
};

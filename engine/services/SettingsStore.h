// The persistent key-value store. Reads always see the last write; an unchanged write costs nothing.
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
  void flush();  // writes when something changed; also done at a normal end
  bool save();   // writes in any case; false when the device has no room
  // For what is lost with the file, as a guest's account: waits until a spare one is safe on the disk.
  void flushForGood();
  void flushAnyway();  // the same, as Files::writeAnyway

  // Reads the file. A damaged one, as a power cut leaves it, is put aside. Without a whole one the spare one
  // counts, if there is any. False when there is a file that cannot be read: then none is written either.
  // Readable by its user only.
  bool open(const std::string& path);

 private:
  SettingsStore() = default;
  ~SettingsStore();
  void set(const std::string& key, const std::string& value);
  std::string spare() const { return path_ + ".kept"; }
  std::string path_;
  std::map<std::string, std::string> values_;
  bool changed_ = false;
};

// Reads files of the application's package, and reads and writes the player's own files.
#pragma once

#include <string>
#include <vector>

class Files {
 public:
  static Files& instance();

  const std::string& getWritablePath() const { return writable_; }  // ends in a slash
  const std::string& getPackagePath() const { return package_; }
  void setWritablePath(const std::string& path);
  void setPackagePath(const std::string& path);
  // A directory to search before the package. Empty: none.
  void setSearchPath(const std::string& path);

  // The next three look up a relative path in the search path, then in the package. A relative path that
  // leads out of these directories counts as missing. An absolute path may lead anywhere.
  bool exists(const std::string& path) const;
  std::string resolve(const std::string& path) const;  // the full path, or empty for a missing file
  bool read(const std::string& path, std::string& bytes) const;
  // Writes a new file and then renames it to `path`, so that a failed write leaves the old file as it
  // was. Only the user who runs the program can read the new file.
  bool write(const std::string& path, const std::string& bytes) const;

 private:
  Files() = default;
  std::string writable_, package_, search_;
};

// Whether a path is relative and stays inside the directory to which it is added.
bool staysInside(const std::string& name);

// The part of a path up to its last slash, the slash included; empty without a slash.
std::string directoryOf(const std::string& path);

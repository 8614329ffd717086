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
  void setSearchPath(const std::string& path);  // a directory to search before the package

  // A relative path is looked up in the package. The player's own files need getWritablePath() + NAME.
  bool exists(const std::string& path) const;
  std::string resolve(const std::string& path) const;  // the full path, or empty for a missing file
  bool read(const std::string& path, std::string& bytes) const;
  // Needs a full path. A failed write leaves the old file as it was.
  bool write(const std::string& path, const std::string& bytes) const;

 private:
  Files() = default;
  std::string writable_, package_, search_;
};

// False for a path that could lead out of its directory, such as "../a" or "/a".
bool staysInside(const std::string& name);

// The part of a path up to its last slash, the slash included.
std::string directoryOf(const std::string& path);

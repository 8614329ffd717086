// Files: the writable directory of the player, and the package that came with the application.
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
  // One more directory to look in first; the package root always stays behind it. Empty: none.
  void setSearchPath(const std::string& path);

  // Absolute paths stand for themselves, relative ones are looked up. Names that try to leave their root do
  // not exist.
  bool exists(const std::string& path) const;
  std::string resolve(const std::string& path) const;  // the real path, empty when there is none
  bool read(const std::string& path, std::string& bytes) const;
  // Writes beside the target, checks, then renames: the old file stays whole whatever happens.
  bool write(const std::string& path, const std::string& bytes) const;
  // The same, and a power cut cannot empty the new file either. Waits for the disk, so not for every frame.
  bool writeForGood(const std::string& path, const std::string& bytes) const;
  // For what must not come back: when there is no room beside the old file, that one goes first.
  bool writeAnyway(const std::string& path, const std::string& bytes) const;

 private:
  Files() = default;
  std::string writable_, package_, search_;
};

// Whether a name that came from data or a package stays inside its directory: relative, without ".." and
// backslash.
bool staysInside(const std::string& name);

// The part of a path up to its last slash, the slash included; empty without one.
std::string directoryOf(const std::string& path);

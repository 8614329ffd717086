// Reads and writes files: in the player's own directory, and in the package that came with the application.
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

  // Relative paths are looked up in the search path and the package; paths that lead out of these directories
  // count as missing.
  bool exists(const std::string& path) const;
  std::string resolve(const std::string& path) const;  // the full path, or empty for a missing file
  bool read(const std::string& path, std::string& bytes) const;
  // Writes a new file and then renames it to `path`, so that a failed write leaves the old file. Only the
  // player can read the new file.
  bool write(const std::string& path, const std::string& bytes) const;

 private:
  Files() = default;
  std::string writable_, package_, search_;
};

// Whether a name from data or a package stays inside its directory: relative, without ".." and backslash.
bool staysInside(const std::string& name);

// The part of a path up to its last slash, the slash included; empty without one.
std::string directoryOf(const std::string& path);

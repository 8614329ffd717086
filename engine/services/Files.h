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
  // One more directory to look in first; the package root always stays behind it. Empty: none.
  void setSearchPath(const std::string& path);

  // Relative paths are looked up in the search path and the package; those that lead out of them count as
  // missing.
  bool exists(const std::string& path) const;
  std::string resolve(const std::string& path) const;  // the real path, empty when there is none
  bool read(const std::string& path, std::string& bytes) const;
  // Writes a new file beside the old one and then gives it the name, so a failed write leaves the old file.
  // Only the player can read the new one.
  bool write(const std::string& path, const std::string& bytes) const;

 private:
  Files() = default;
  std::string writable_, package_, search_;
};

// Whether a name from data or a package stays inside its directory: relative, without ".." and backslash.
bool staysInside(const std::string& name);

// The part of a path up to its last slash, the slash included; empty without one.
std::string directoryOf(const std::string& path);

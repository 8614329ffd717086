#include "engine/services/Files.h"

#include <sys/stat.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <system_error>

namespace fs = std::filesystem;

namespace {

std::string asDirectory(std::string path) {
  if (!path.empty() && path.back() != '/') path += '/';
  return path;
}

bool isFile(const std::string& path) {
  std::error_code error;
  return fs::is_regular_file(path, error);
}

bool writeAll(int file, const std::string& bytes) {
  size_t done = 0;
  while (done < bytes.size()) {
    ssize_t count = ::write(file, bytes.data() + done, bytes.size() - done);
    if (count <= 0) return false;
    done += static_cast<size_t>(count);
  }
  return true;
}

}  // namespace

bool staysInside(const std::string& name) {
  if (name.empty() || name.front() == '/' || name.find('\\') != std::string::npos) return false;
  if (name.find('\0') != std::string::npos) return false;
  for (const fs::path& part : fs::path(name)) {
    if (part == "..") return false;
  }
  return true;
}

std::string directoryOf(const std::string& path) { return path.substr(0, path.rfind('/') + 1); }

Files& Files::instance() {
  static auto* files = new Files;  // never destroyed, since the settings are written at process exit
  return *files;
}

void Files::setWritablePath(const std::string& path) {
  writable_ = asDirectory(path);
  std::error_code error;
  if (fs::create_directories(writable_, error)) chmod(writable_.c_str(), 0700);
}

void Files::setPackagePath(const std::string& path) { package_ = asDirectory(path); }

void Files::setSearchPath(const std::string& path) { search_ = asDirectory(path); }

std::string Files::resolve(const std::string& path) const {
  if (path.empty()) return {};
  if (path.front() == '/') return isFile(path) ? path : std::string();
  if (!staysInside(path)) return {};
  for (const std::string* root : {&search_, &package_}) {
    if (!root->empty() && isFile(*root + path)) return *root + path;
  }
  return {};
}

bool Files::exists(const std::string& path) const { return !resolve(path).empty(); }

bool Files::read(const std::string& path, std::string& bytes) const {
  bytes.clear();
  std::string real = resolve(path);
  if (real.empty()) return false;
  FILE* file = fopen(real.c_str(), "rb");
  if (!file) return false;
  char block[1 << 16];
  while (size_t count = fread(block, 1, sizeof block, file)) bytes.append(block, count);
  bool whole = !ferror(file);
  fclose(file);
  if (!whole) bytes.clear();
  return whole;
}

bool Files::write(const std::string& path, const std::string& bytes) const {
  std::error_code error;
  fs::create_directories(fs::path(path).parent_path(), error);
  std::string beside = path + ".XXXXXX";
  // Makes a file that only the user who runs the program can read.
  int file = mkstemp(beside.data());
  if (file < 0) return false;
  bool written = writeAll(file, bytes);
  written = close(file) == 0 && written;
  if (written && rename(beside.c_str(), path.c_str()) == 0) return true;
  unlink(beside.c_str());
  return false;
}

#include "host/ServerFolder.h"

#include <fcntl.h>
#include <sys/file.h>

#include <algorithm>
#include <cctype>
#include <cerrno>
#include <filesystem>

std::string findServerFolder(const std::string& data, const std::string& address) {
  // Older versions sometimes kept the files for the program's own server in this folder.
  const std::string own = data + "elsewhere/own/";
  std::error_code error;
  if (address.empty()) return std::filesystem::exists(own, error) ? own : data;
  std::string name = address.substr(address.find("//") + 2);
  std::transform(name.begin(), name.end(), name.begin(), tolower);
  return data + "elsewhere/" + name;
}

// Two games that run in the same folder would overwrite each other's settings.
bool holdFolder(const std::string& folder) {
  const int held = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  return flock(held, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}

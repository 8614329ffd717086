#include "host/ServerFolder.h"

#include <fcntl.h>
#include <sys/file.h>

#include <cerrno>

std::string findServerFolder(const std::string& data, const std::string& address) {
  return address.empty() ? data : data + "elsewhere/" + address.substr(address.find("//") + 2);
}

bool holdFolder(const std::string& folder) {
  const int held = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  return flock(held, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}

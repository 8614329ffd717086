#include "host/platform/Desktop.h"

#include <fcntl.h>
#include <libnotify/notify.h>
#include <spawn.h>
#include <sys/statvfs.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <filesystem>
#include <fstream>
#include <mutex>
#include <sstream>
#include <thread>

#include "Classes/core/Languages.h"

extern char** environ;

namespace {

pid_t start(const std::vector<std::string>& arguments, int output) {
  std::vector<char*> list;
  for (const std::string& argument : arguments) list.push_back(const_cast<char*>(argument.c_str()));
  list.push_back(nullptr);
  posix_spawn_file_actions_t files;
  posix_spawn_file_actions_init(&files);
  posix_spawn_file_actions_addopen(&files, STDIN_FILENO, "/dev/null", O_RDONLY, 0);
  if (output >= 0) {
    posix_spawn_file_actions_adddup2(&files, output, STDOUT_FILENO);
  } else {
    posix_spawn_file_actions_addopen(&files, STDOUT_FILENO, "/dev/null", O_WRONLY, 0);
  }
  posix_spawn_file_actions_addopen(&files, STDERR_FILENO, "/dev/null", O_WRONLY, 0);
  pid_t child = 0;
  int error = posix_spawnp(&child, list[0], &files, nullptr, list.data(), environ);
  posix_spawn_file_actions_destroy(&files);
  return error == 0 ? child : 0;
}

std::atomic<bool> isShown;  // the last notice

int64_t memoryPages(int name) { return static_cast<int64_t>(sysconf(name)) * sysconf(_SC_PAGESIZE); }

}  // namespace

bool hasProgram(const std::string& name) {
  const char* places = getenv("PATH");
  std::istringstream list(places ? places : "/usr/bin:/bin");
  for (std::string place; std::getline(list, place, ':');) {
    if (access((place + "/" + name).c_str(), X_OK) == 0) return true;
  }
  return false;
}

bool runProgram(const std::vector<std::string>& arguments) {
  pid_t child = start(arguments, -1);
  if (!child) return false;
  std::thread([child] { waitpid(child, nullptr, 0); }).detach();
  return true;
}

std::string readProgram(const std::vector<std::string>& arguments) {
  int ends[2];
  if (pipe2(ends, O_CLOEXEC) != 0) return {};
  pid_t child = start(arguments, ends[1]);
  close(ends[1]);
  std::string text;
  char block[4096];
  for (ssize_t count; child && (count = read(ends[0], block, sizeof block)) > 0;) {
    text.append(block, static_cast<size_t>(count));
  }
  close(ends[0]);
  int status = 1;
  if (child) waitpid(child, &status, 0);
  return status == 0 ? text : std::string();
}

void showNotice(const std::string& text) {
  isShown = false;
  std::thread([text] {
    static std::mutex mutex;
    static NotifyNotification* notice = nullptr;
    const std::lock_guard guard(mutex);
    notify_init("Marrowgate");
    if (notice) notify_notification_close(notice, nullptr);
    g_clear_object(&notice);
    notice = notify_notification_new("Marrowgate", text.c_str(), nullptr);
    notify_notification_set_hint(notice, "desktop-entry", g_variant_new_string("marrowgate"));
    isShown = notify_notification_show(notice, nullptr);
  }).detach();
}

bool isNoticeShown() { return isShown; }

int getNetworkState() {
  std::ifstream routes("/proc/net/route");
  std::string line, device, target;
  std::getline(routes, line);
  while (std::getline(routes, line)) {
    std::istringstream(line) >> device >> target;
    if (target != "00000000") continue;
    return device.starts_with("ww") || device.starts_with("ppp") ? 2 : 1;
  }
  return 0;
}

int64_t getFreeStorage(const std::string& directory) {
  struct statvfs space;
  if (statvfs(directory.c_str(), &space) != 0) return 0;
  return static_cast<int64_t>(space.f_bavail) * static_cast<int64_t>(space.f_frsize);
}

int64_t getFreeMemoryBytes() { return memoryPages(_SC_AVPHYS_PAGES); }
int64_t getTotalMemoryBytes() { return memoryPages(_SC_PHYS_PAGES); }

int getLanguageNumber(const std::string& code) {
  for (const char* place : {"zh_TW", "zh_HK", "zh_MO", "zh_Hant"}) {
    if (code.starts_with(place)) return languageOf(findLanguage("zh-TW")).deviceNumber;
  }
  for (const Language& language : kLanguages) {
    if (code.starts_with(std::string_view(language.locale, 2))) return language.deviceNumber;
  }
  return code.empty() || code == "C" || code.starts_with("C.") || code == "POSIX" ? 0 : kOtherLanguage;
}

int getDesktopLanguage() {
  for (const char* name : {"LANGUAGE", "LC_ALL", "LC_MESSAGES", "LANG"}) {
    const char* value = getenv(name);
    if (value && *value) return getLanguageNumber(value);
  }
  return 0;
}

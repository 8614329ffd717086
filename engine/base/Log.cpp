#include "engine/base/Log.h"

#include <cstdarg>
#include <cstdio>
#include <cstring>
#include <mutex>

namespace {
std::mutex& mutex() {
  static auto* lock = new std::mutex;
  return *lock;
}

LogListener& listener() {
  static auto* current = new LogListener;
  return *current;
}

std::function<void(const std::string&, const std::string&)>& boxHandler() {
  static auto* current = new std::function<void(const std::string&, const std::string&)>;
  return *current;
}

std::string formatted(const char* format, va_list arguments) {
  va_list again;
  va_copy(again, arguments);
  const int length = std::vsnprintf(nullptr, 0, format, again);
  va_end(again);
  if (length <= 0) return {};
  std::string text(static_cast<size_t>(length), '\0');
  std::vsnprintf(text.data(), text.size() + 1, format, arguments);
  return text;
}

void hand(LogPriority priority, const std::string& tag, const std::string& line) {
  LogListener current;
  {
    std::lock_guard guard(mutex());
    current = listener();
  }
  if (current) return current(priority, tag, line);
  std::fprintf(stderr, "%s%s%s\n", tag.c_str(), tag.empty() ? "" : ": ", line.c_str());
}
}  // namespace

void logLine(const char* format, ...) {
  va_list arguments;
  va_start(arguments, format);
  const std::string line = formatted(format, arguments);
  va_end(arguments);
  hand(LogPriority::Info, "", line);
}

void platformLog(LogPriority priority, const char* tag, const char* format, ...) {
  va_list arguments;
  va_start(arguments, format);
  const std::string line = formatted(format, arguments);
  va_end(arguments);
  hand(priority, tag ? tag : "", line);
}

void assertLineAt(const char* file, const char* function, int line, const std::string& message) {
  const char* name = std::strrchr(file, '/');
  platformLog(LogPriority::Error, "assert", "%s function:%s line:%d %s", name ? name + 1 : file, function,
              line, message.c_str());
}

void setLogListener(LogListener next) {
  std::lock_guard guard(mutex());
  listener() = std::move(next);
}

void messageBox(const std::string& text, const std::string& title) {
  auto handler = boxHandler();
  if (handler) return handler(text, title);
  platformLog(LogPriority::Warning, "message", "%s: %s", title.c_str(), text.c_str());
}

void setMessageBoxHandler(std::function<void(const std::string& text, const std::string& title)> handler) {
  boxHandler() = std::move(handler);
}

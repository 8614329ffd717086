// The engine's log and the platform log. Never write a key, token, id or request body into either.
#pragma once

#include <functional>
#include <string>

enum class LogPriority { Debug, Info, Warning, Error };

void logLine(const char* format, ...) __attribute__((format(printf, 1, 2)));
void platformLog(LogPriority priority, const char* tag, const char* format, ...)
    __attribute__((format(printf, 3, 4)));
// Reports a broken expectation in the platform log. The program goes on.
#define assertLine(message) assertLineAt(__FILE__, __func__, __LINE__, message)
void assertLineAt(const char* file, const char* function, int line, const std::string& message);

// Gets the lines of both logs; without a listener they go to stderr.
using LogListener = std::function<void(LogPriority, const std::string& tag, const std::string& line)>;
void setLogListener(LogListener listener);

// Without a handler the message is only logged.
void messageBox(const std::string& text, const std::string& title);
void setMessageBoxHandler(std::function<void(const std::string& text, const std::string& title)> handler);

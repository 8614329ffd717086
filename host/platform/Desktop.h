// What the platform layer needs of the computer: programs, network, storage, memory and language.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

bool hasProgram(const std::string& name);
// Starts the program that the first argument names, and returns at once. False when the program is missing.
bool runProgram(const std::vector<std::string>& arguments);
// Runs a program and returns its output, or an empty text when the program failed. Waits for the program's
// end, so call this on a worker thread.
std::string readProgram(const std::vector<std::string>& arguments);

// Shows a notice of the desktop in place of the last one. Returns at once, as some desktops take a minute.
void showNotice(const std::string& text);
bool isNoticeShown();  // false also when the desktop has no notices

int getNetworkState();                                 // 1 wireless or cable, 2 mobile data, 0 none
int64_t getFreeStorage(const std::string& directory);  // in bytes
int64_t getFreeMemoryBytes();
int64_t getTotalMemoryBytes();
// A language's number is its `deviceNumber` in Classes/core/Languages.h.
constexpr int kOtherLanguage = 13;  // a language that the game does not have
int getLanguageNumber(const std::string& code);
int getDesktopLanguage();

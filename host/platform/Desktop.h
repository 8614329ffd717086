// Functions of the computer that the platform layer uses.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

bool hasProgram(const std::string& name);
// Starts a program with these arguments, without a shell, and does not wait for it. False when there is no
// such program.
bool runProgram(const std::vector<std::string>& arguments);
// Runs a program to its end and returns its output; empty when it failed. For worker threads.
std::string readProgram(const std::vector<std::string>& arguments);

int getNetworkState();  // 1 wireless or cable, 2 mobile data, 0 none
int64_t getFreeStorage(const std::string& directory);
int64_t getFreeMemoryBytes();
int64_t getTotalMemoryBytes();
// Languages are numbered as in Application.h. A code is "en" or "pt_BR.UTF-8".
constexpr int kOtherLanguage = 13;  // a language that the game does not have
int getLanguageNumber(const std::string& code);
int getDesktopLanguage();

// What the platform layer needs from the machine it runs on.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

bool hasProgram(const std::string& name);
// Starts a program with these arguments, without a shell, and does not wait for it. False when there is none.
bool runProgram(const std::vector<std::string>& arguments);
// Waits for the program and returns what it wrote; empty when it failed. For worker threads.
std::string readProgram(const std::vector<std::string>& arguments);

int getNetworkState();  // 1 wireless or cable, 2 mobile data, 0 none
int64_t getFreeStorage(const std::string& directory);
int64_t getFreeMemoryBytes();
int64_t getTotalMemoryBytes();
// The device's number for a language code ("en", "pt_BR.UTF-8").
constexpr int kOtherLanguage = 13;  // one that the game does not speak
int getLanguageNumber(const std::string& code);
int getDesktopLanguage();

// The options of the command line.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string>

struct Options {
  int width = 1280, height = 720;
  int language = 0;  // the device's language: `deviceNumber` in Classes/core/Languages.h
  int edition = 1;   // the service to sign in with: 1 Google, 2 the publisher, 3 Kakao
  unsigned seed = 1;
  std::string data;     // the folder for the game's files; empty: the usual one, or a new one for a script
  std::string server;   // address; empty: the program starts a server
  std::string account;  // the account name with which the player signs in without being asked
  std::string photo;    // the picture that the game gets whenever it asks the player for a photo
  std::string drive;    // the script's file; "-": standard input
  bool fast = false, offscreen = false, watched = false;

  // Where a script goes on after a restart of the program.
  struct {
    size_t command = 0;
    int spent = 0;          // seconds that the command has already run
    int64_t time = 0;       // the game's clock, in milliseconds since 1970
    std::string directory;  // the script's temporary directory, if any
  } goOn;
};

// The number of the game's language, which is its row in Classes/core/Languages.h, counted from 1. English
// when the game lacks the device's language.
int getGameLanguage(const Options& options);

// False when the program should end with `status` (help was shown, or an option is wrong).
bool readOptions(int count, char** words, Options& options, int& status);

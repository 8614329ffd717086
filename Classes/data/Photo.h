// The photos that players give of themselves, and those of others.
#pragma once

#include <string>

// Pixels. The servers refuse larger photos, and the game does not open them: a few KB could hold gigabytes.
constexpr int kMostPhotoSide = 1024;

constexpr int kPlainPhotoSide = 320;  // as the game keeps and shows them

// What a player gives: the middle of the picture as a small square JPEG, whatever the device's album or
// camera took. Empty when the bytes are no picture.
std::string PhotoForUpload(const std::string& picture);

// What somebody else has given, as a small JPEG that opens at once: a stranger's picture can keep a decoder
// busy for seconds, so this is for another thread. Empty when the bytes are no picture, or too large a one.
std::string PlainPhoto(const std::string& picture);

// The photos that players give of themselves, and those of others.
#pragma once

#include <string>

class Image;

// Pixels. The servers refuse larger photos, and the game does not open them: a few KB could hold gigabytes.
constexpr int kMostPhotoSide = 1024;

// What a player gives: the middle of the picture as a small square JPEG, whatever the device's album or
// camera took. Empty when the bytes are no picture.
std::string PhotoForUpload(const std::string& picture);

// Somebody's photo, no larger than the pages show it; null when it is none or too large.
Image* openPhoto(const std::string& bytes);

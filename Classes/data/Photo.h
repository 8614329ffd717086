// Prepares photos of players: the own one for the upload, and those of others for the screen.
#pragma once

#include <string>

// Pixels. The servers refuse larger photos, and the game does not open them.
constexpr int kMostPhotoSide = 1024;

constexpr int kPlainPhotoSide = 320;  // as the game keeps and shows them

// The middle of a picture from the album or the camera as a small square JPEG. Empty when the bytes are no
// picture.
std::string PhotoForUpload(const std::string& picture);

// Another player's photo as a small JPEG. This may take a while, so it is for another thread. Empty when the
// bytes are no picture, or too large a one.
std::string PlainPhoto(const std::string& picture);

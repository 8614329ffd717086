// Makes players' photos small: before the upload, and after a download.
#pragma once

#include <string>

// The longest sides in pixels.
constexpr int kMostPhotoSide = 1024;  // of a picture that the server accepts
constexpr int kPlainPhotoSide = 320;  // of a stored photo

// Cuts a small square JPEG from the middle of a picture. Returns nothing when the bytes are not a picture.
std::string PhotoForUpload(const std::string& picture);

// Makes a small JPEG of a downloaded photo, or returns nothing. This takes time: call it in another thread.
std::string PlainPhoto(const std::string& picture);

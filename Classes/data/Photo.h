// Makes players' photos small: before the upload, and after a download.
#pragma once

#include <string>

// In pixels. The servers and `PlainPhoto` refuse a picture with a longer side.
constexpr int kMostPhotoSide = 1024;

constexpr int kPlainPhotoSide = 320;  // the longest side of a stored photo, in pixels

// Cuts a small square JPEG from the middle of a picture. Returns nothing when the bytes are not a picture.
std::string PhotoForUpload(const std::string& picture);

// Makes a small JPEG of a downloaded photo. This takes time: call it in another thread. Returns nothing
// when the bytes are not a picture, or the picture is too large.
std::string PlainPhoto(const std::string& picture);

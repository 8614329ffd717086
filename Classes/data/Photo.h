// Makes players' photos small: before the upload, and after a download.
#pragma once

#include <string>

// In pixels: the longest side that PlainPhoto accepts, and the longest side of a shrunk photo.
constexpr int kLongestPhotoSide = 1024, kLongestShrunkSide = 320;

// Cuts a small square JPEG from the middle of a picture. Returns nothing when the bytes are not a picture.
std::string PhotoForUpload(const std::string& picture);

// Makes a small JPEG of a downloaded photo. Returns nothing when the bytes are not a picture, or the picture
// is too large. PlainPhoto takes time, so call it in another thread.
std::string PlainPhoto(const std::string& picture);

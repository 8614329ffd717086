// Prepares photos of players: the player's own for the upload, other players' for the screen.
#pragma once

#include <string>

// In pixels. The servers refuse larger photos, and the game does not open them.
constexpr int kMostPhotoSide = 1024;

constexpr int kPlainPhotoSide = 320;  // the size in which the game stores photos

// Cuts a small square JPEG from the middle of a picture. Returns nothing when the bytes are not a picture.
std::string PhotoForUpload(const std::string& picture);

// Makes a small JPEG of another player's photo. This takes time: call it in another thread. Returns nothing
// when the bytes are not a picture, or the picture is too large.
std::string PlainPhoto(const std::string& picture);

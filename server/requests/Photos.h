// The players' photos.
#pragma once

#include "server/Request.h"

inline constexpr size_t kLongestPhoto = 160'000;  // bytes of base64 text

// Stores the request's "photo", if there is one. Returns false when the photo is no picture or too large.
bool keepPhoto(Call& call);

// Replaces the player's photo. `ending` is ".png" or ".jpg".
void hangPhoto(Call& call, const std::string& picture, const char* ending);

// A column for statements that read from `players`: the photo's address, or "" without a photo.
#define USER_PHOTO "iif(photo = '', '', :home || 'photo/' || photo) AS user_photo"

// The players' photos.
#pragma once

#include "server/Request.h"

// In bytes of base64 text. The game sends JPEGs of 320 x 320: 40 KB for an ordinary picture, 115 KB for pure
// noise. All friends load them, often over a mobile network.
inline constexpr size_t kLongestPhoto = 160'000;

// Stores the request's "photo" as the player's; without one, the old photo stays. Returns false when it is
// not a picture.
bool keepPhoto(Call& call);

// Replaces the player's photo. `ending` is ".png" or ".jpg".
void hangPhoto(Call& call, const std::string& picture, const char* ending);

// A column for statements that read from `players`: the photo's address, or "" without a photo.
#define USER_PHOTO "iif(photo = '', '', :home || 'photo/' || photo) AS user_photo"

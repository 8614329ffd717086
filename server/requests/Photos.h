// Pictures that players give of themselves.
#pragma once

#include "server/Request.h"

inline constexpr size_t kLongestPhoto = 1'400'000;  // as base64 text: 1 MB of picture

// Stores the request's "photo" as the player's. False for anything that is no picture.
// A request without one leaves the old photo.
bool keepPhoto(Call& call, int64_t userId);

// An SQL expression for "user_photo": the picture's address, "" for none. Takes the server's address as a
// value.
#define PHOTO_ADDRESS "iif(photo = '', '', ? || 'photo/' || photo) AS user_photo"

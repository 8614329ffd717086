// Pictures that players give of themselves.
#pragma once

#include "server/Request.h"

// As base64 text. The game sends JPEGs of 320 x 320: 40 KB of an ordinary picture, 115 KB of pure noise. All
// friends load them, often over a mobile network.
inline constexpr size_t kLongestPhoto = 160'000;

// Stores the request's "photo" as the player's. False for anything that is no picture.
// A request without one leaves the old photo.
bool keepPhoto(Call& call);

// Puts a picture in the place of the player's old one. The ending tells its kind: ".png" or ".jpg".
void hangPhoto(Call& call, const std::string& picture, const char* ending);

// For the columns of a player: the photo's address as "user_photo", "" for none.
#define USER_PHOTO "iif(photo = '', '', :home || 'photo/' || photo) AS user_photo"

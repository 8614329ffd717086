#include "Photos.h"

#include "Player.h"
#include "core/GCBase64P.h"
#include "data/Photo.h"
#include "engine/graphics/PictureHeader.h"

bool keepPhoto(Call& call) {
  std::string text = call.text("photo"), picture;
  if (text.empty() || text == "0") return true;
  if (GCBase64P::base64_decode_default(text, picture) <= 0) return false;
  const PictureHeader header = readPictureHeader(picture);
  if (!header.fits(kLongestPhotoSide)) return false;
  hangPhoto(call, picture, header.kind == PictureHeader::Png ? ".png" : ".jpg");
  return true;
}

void hangPhoto(Call& call, const std::string& picture, const char* ending) {
  const std::string name = randomText() + ending;
  call.change("DELETE FROM photos WHERE name = (SELECT photo FROM players WHERE user_id = :user_id)");
  call.change("INSERT INTO photos VALUES (:name, :picture)", {{"name", name}, {"picture", picture}});
  call.change("UPDATE players SET photo = :name WHERE user_id = :user_id", {{"name", name}});
}

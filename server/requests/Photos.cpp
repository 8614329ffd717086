#include "Photos.h"

#include "gamecenter/core/GCBase64P.h"

namespace {

const char* pictureKind(const std::string& bytes) {
  if (bytes.starts_with("\x89PNG\r\n\x1a\n")) return ".png";
  if (bytes.starts_with("\xff\xd8\xff")) return ".jpg";
  return nullptr;
}

}  // namespace

bool keepPhoto(Call& call) {
  std::string text = call.text("photo"), picture;
  if (text.empty() || text == "0") return true;
  if (GCBase64P::base64_decode_default(text, picture) <= 0 || !pictureKind(picture)) return false;
  hangPhoto(call, picture, pictureKind(picture));
  return true;
}

void hangPhoto(Call& call, const std::string& picture, const char* ending) {
  const std::string name = randomText() + ending;
  call.change("DELETE FROM photos WHERE name = (SELECT photo FROM players WHERE user_id = :user_id)", {});
  call.change("INSERT INTO photos VALUES (:name, :picture)", {{"name", name}, {"picture", picture}});
  call.change("UPDATE players SET photo = :name WHERE user_id = :user_id", {{"name", name}});
}

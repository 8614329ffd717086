#include "Photos.h"

#include "Player.h"
#include "core/GCBase64P.h"
#include "data/Photo.h"
#include "engine/graphics/PictureHeader.h"

namespace {

constexpr int kMostPhotos = 10'000;  // of all players: 1.2 GB at worst
constexpr int kAtOnce = 100;
constexpr int kSchool = 1000;  // has room for its photos

// Accounts cost nothing, and each may bring a photo. So those go of an address that has more than a school,
// and then of who has played least.
void makeRoom(Call& call) {
  if (numberOf(call.row("SELECT count(*) AS n FROM photos")["n"]) < kMostPhotos) return;
  for (const Json::Value& idle : call.rows(R"(
           SELECT user_id AS player, photo FROM players JOIN accounts USING (account_id)
           WHERE photo <> '' AND neighbour = 0
           ORDER BY count(*) OVER (PARTITION BY made_from) > :school DESC,)" KNOWN_LEVEL R"(, xp, user_id
           LIMIT :some)",
                                           {{"school", kSchool}, {"some", kAtOnce}})) {
    call.change("DELETE FROM photos WHERE name = :photo", {{"photo", idle["photo"]}});
    call.change("UPDATE players SET photo = '' WHERE user_id = :player", {{"player", idle["player"]}});
  }
}

}  // namespace

bool keepPhoto(Call& call) {
  std::string text = call.text("photo"), picture;
  if (text.empty() || text == "0") return true;
  if (GCBase64P::base64_decode_default(text, picture) <= 0) return false;
  picture = plainPicture(picture, kMostPhotoSide);
  if (picture.empty()) return false;
  hangPhoto(call, picture, readPictureHeader(picture).kind == PictureHeader::Png ? ".png" : ".jpg");
  return true;
}

void hangPhoto(Call& call, const std::string& picture, const char* ending) {
  makeRoom(call);
  const std::string name = randomText() + ending;
  call.change("DELETE FROM photos WHERE name = (SELECT photo FROM players WHERE user_id = :user_id)", {});
  call.change("INSERT INTO photos VALUES (:name, :picture)", {{"name", name}, {"picture", picture}});
  call.change("UPDATE players SET photo = :name WHERE user_id = :user_id", {{"name", name}});
}

// The players' profiles and languages.
#include "Classes/core/Languages.h"
#include "Families.h"
#include "Friends.h"
#include "Photos.h"
#include "Player.h"

namespace {

// Adds a player's profile, which all players may read, to the answer.
bool giveProfile(Call& call, int64_t user) {
  const Json::Value profile = call.row(R"(
      SELECT user_id, nickname, user_sex, user_state, user_area, nation_type, last_login AS user_lastlogin,
        iif(strftime('%Y', :now, 'unixepoch') - user_age BETWEEN 0 AND 120, user_age, 0) AS user_age,
        user_type, level, neighbour, )" USER_PHOTO R"(,
        friends AS friend, friends AS following, )" FOLLOWERS R"( AS follower,
        (SELECT count(*) FROM visits WHERE user_id = :who AND day = :today) AS today_visitor,
        (SELECT count(*) FROM visits WHERE user_id = :who) AS total_visitor
      FROM players JOIN accounts USING (account_id), (
        SELECT count(*) AS friends FROM friends WHERE user_id = :who)
      WHERE user_id = :who AND state = 0 AND with_reason = 0)",
                                       {{"who", user}, {"today", dayNumber(call)}});
  if (profile.isNull()) return false;
  call.give(profile);
  call.answer.removeMember("neighbour");
  const std::string neighbour = textOf(profile["neighbour"]);
  if (neighbour == "0") return true;
  // The neighbours are friends of each other.
  const int64_t others = call.count("SELECT count(*) - 1 FROM neighbourT");
  for (const char* count : {"friend", "following"}) call.answer[count] = numberOf(profile[count]) + others;
  call.answer["user_state"] =
      call.content.message("neighbour_state_" + neighbour, call.number("language_type"));
  // They were here in the last hour and a half, each at another time.
  call.give(call.row(R"(
      SELECT sex AS user_sex, birth AS user_age, area AS user_area, nation AS nation_type,
        :now - 60 - (:now + 1000 * no) % 5400 AS user_lastlogin
      FROM neighbourT WHERE no = :no)",
                     {{"no", profile["neighbour"]}}));
  return true;
}

Outcome show(Call& call) { return giveProfile(call, call.number("user_id")) ? Outcome(Ok) : refuse(); }

Outcome showCard(Call& call) {
  enum { Stranger = 0, Friend = 1 };
  const int64_t buddy = call.number("buddy_id");
  if (!giveProfile(call, buddy)) return refuse();
  call.answer["buddy_relation"] = isFriend(call, buddy) ? Friend : Stranger;
  return Ok;
}

Outcome modify(Call& call) {
  for (const char* text : {"comment", "user_area"})
    call.in[text] = oneParagraph(call.text(text), kLongestText);
  call.change(R"(
      UPDATE players SET user_sex = :sex, user_age = :birth, user_state = :comment, user_area = :user_area,
          nation_type = :nation_type
      WHERE user_id = :user_id)");
  return keepPhoto(call) ? Outcome(Ok) : refuse();
}

Outcome changeLanguage(Call& call) {
  call.change("UPDATE players SET language_type = :language_type WHERE user_id = :user_id");
  return Ok;
}

}  // namespace

std::vector<Request> profileRequests() {
  return {
      {"newprofile_data.php", Caller::User, {maybe(number("language_type"))}, show},
      {"newprofile_mini.php", Caller::Player, {number("buddy_id"), maybe(number("language_type"))}, showCard},
      {"newprofile_modify.php",
       Caller::Player,
       {text("user_area"), number("sex", 0, 2), number("birth", 0, 9999), text("comment"),
        number("nation_type"), maybe(text("photo", kLongestPhoto))},
       modify},
      {"option_update.php", Caller::Player, {number("language_type", 1, kLanguageCount)}, changeLanguage},
  };
}

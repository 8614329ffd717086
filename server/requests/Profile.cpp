// What players tell about themselves.
#include "Classes/core/Languages.h"
#include "Families.h"
#include "Photos.h"

namespace {

Outcome show(Call& call) {
  call.give(call.row("SELECT " USER_PHOTO R"(, user_id, nickname, user_sex, user_age, user_state, user_area,
          nation_type, last_login AS user_lastlogin, 1 AS user_type, 0 AS friend, 0 AS following, 0 AS follower,
          0 AS today_visitor, 0 AS total_visitor
      FROM players WHERE user_id = :user_id)"));
  return 1;
}

// The nickname stays: it is how others know the player.
Outcome modify(Call& call) {
  call.change(R"(
      UPDATE players SET user_sex = :sex, user_age = :birth, user_state = :comment, user_area = :user_area,
          nation_type = :nation_type
      WHERE user_id = :user_id)");
  return keepPhoto(call) ? Outcome(1) : refuse(0);
}

Outcome changeLanguage(Call& call) {
  call.change("UPDATE players SET language_type = :language_type WHERE user_id = :user_id");
  return 1;
}

}  // namespace

std::vector<Request> profileRequests() {
  return {
      {"newprofile_data.php", Caller::User, {}, show},
      {"newprofile_modify.php",
       Caller::User,
       {text("user_area"), number("sex"), number("birth"), text("comment"), number("nation_type"),
        maybe(text("photo", kLongestPhoto))},
       modify},
      {"option_update.php", Caller::User, {number("language_type", 1, kLanguageCount)}, changeLanguage},
  };
}

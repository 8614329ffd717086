// What players tell about themselves.
#include "Families.h"
#include "Photos.h"

namespace {

Outcome show(Call& call) {
  call.give(call.db.row(
      "SELECT user_id, nickname, user_sex, user_age, user_state, user_area, nation_type, " PHOTO_ADDRESS
      ", last_login AS user_lastlogin, 1 AS user_type, 0 AS friend, 0 AS following, 0 AS follower,"
      " 0 AS today_visitor, 0 AS total_visitor FROM players WHERE user_id = ?",
      call.home, call.number("user_id")));
  return 1;
}

// The nickname stays: it is how others know the player.
Outcome modify(Call& call) {
  call.db.change(
      "UPDATE players SET user_sex = ?, user_age = ?, user_state = ?, user_area = ?, nation_type = ? WHERE "
      "user_id = ?",
      call.number("sex"), call.number("birth"), call.text("comment"), call.text("user_area"),
      call.number("nation_type"), call.number("user_id"));
  return keepPhoto(call, call.number("user_id")) ? Outcome(1) : refuse(0);
}

Outcome changeLanguage(Call& call) {
  int64_t language = call.number("language_type");
  if (language < 1 || language > 13) return refuse(0);
  call.db.change("UPDATE players SET language_type = ? WHERE user_id = ?", language, call.number("user_id"));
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
      {"option_update.php", Caller::User, {number("language_type")}, changeLanguage},
  };
}

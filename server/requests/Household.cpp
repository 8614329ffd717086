// The state of the restaurant, texts on message boards, the player's options, and coupons for a rating.
#include <sstream>

#include "Classes/core/Rules.h"
#include "Families.h"
#include "Friends.h"
#include "Player.h"
#include "Restaurant.h"
#include "Things.h"
#include "engine/base/Utf8.h"

namespace {

Json::Value crewWork(Call& call) {
  // "state": 1 offered, 2 at work, 3 over.
  return call.rows(R"(
      SELECT players.user_id AS other_id, nickname, object_no, object_key, iif(helper_id = :user_id, 1, 2) AS type,
        iif(end_time <= :now, 3, iif(start_time = 0, 1, 2)) AS state, end_time AS complete_time
      FROM helps JOIN players ON players.user_id = iif(helper_id = :user_id, owner_id, helper_id)
      WHERE kind = 1 AND :user_id IN (helper_id, owner_id) ORDER BY type, end_time)");
}

int64_t speedUp(Call& call, int kind, int64_t (*time)(int64_t savedByStaff)) {
  return 100 * time(0) / time(staff(call, kind)) - 100;
}

Outcome tellState(Call& call) {
  giveCrewCount(call);
  const int64_t crews = staff(call, ObjectKind::Headhunter);
  call.answer["cur_alba_count"] = call.answer["current_crew_count"];
  call.answer["max_alba_count"] = numberOf(call.answer["max_crew_count"]) - crews;
  call.answer["alba_limit_add"] = crews;
  call.answer["crew_list"] = crewWork(call);
  call.answer["gift_list"] = call.rows(R"(
      SELECT other_id, nickname, msg_type, type, object_no, count, time,
        strftime('%Y-%m-%d %H:%M', time, 'unixepoch', 'localtime') AS date_time
      FROM news WHERE user_id = :user_id AND kind = 0 ORDER BY news_no DESC LIMIT :latest)",
                                       {{"latest", kLatestGifts}});
  call.answer["gift_count"] = call.answer["gift_list"].size();
  for (const auto& [name, limit] :
       {std::pair{"cooktable", cookTables(call)}, std::pair{"keeptable", keepTables(call)}}) {
    const std::string kind = name;
    call.answer["cur_" + kind + "_count"] = limit.count;
    call.answer[kind + "_limit"] = limit.base;
    call.answer[kind + "_limit_add"] = limit.staff;
  }
  call.answer["calc_speed_add"] = speedUp(call, ObjectKind::Escort, rules::orderTime);
  call.answer["eat_speed_add"] = speedUp(call, ObjectKind::Digest, rules::eatTime);
  call.answer["table_tip_add"] = staff(call, ObjectKind::Entertainer);
  return Ok;
}

// Shortens a text for a message board to 100 characters and ten lines.
std::string onBoard(const std::string& text) {
  int lines = 10;
  std::string written;
  std::istringstream rest(Utf8::prefix(text, 100));
  for (std::string line; std::getline(rest, line);) {
    if (!written.empty()) written += --lines > 0 ? '\n' : ' ';
    written += oneParagraph(line, line.size());
  }
  return written;
}

Outcome writeOnBoard(Call& call) {
  const Json::Value board = findThing(call);
  if (board.isNull() || !isMessageBoard(static_cast<int>(numberOf(board["object_no"])))) return refuse();
  call.in["message"] = onBoard(call.text("message"));
  call.change("UPDATE things SET message = :message WHERE object_key = :object_key");
  giveCounts(call, call.answer);
  return Ok;
}

Outcome setOptions(Call& call) {
  for (const Json::Value& option : call.in["options_list"]) {
    const int64_t no = numberOf(option["push_no"]);
    if (no < 1 || no > 9) return refuse();
    call.change("INSERT OR REPLACE INTO push_options VALUES (:user_id, :no, :state)",
                {{"no", no}, {"state", numberOf(option["push_state"]) > 0 ? 1 : 0}});
  }
  return Ok;
}

Outcome thankForRating(Call& call) {
  const bool isFirst =
      call.change("UPDATE players SET rating_time = :rated WHERE user_id = :user_id AND rating_time < :rated",
                  {{"rated", kRated}}) == 1;
  const int64_t coupons = isFirst ? constant(call, "evaluate_coupon") : 0;
  credit(call, {0, 0, coupons});
  call.answer["reward_coupon"] = coupons;
  return Ok;
}

// The game asks what the player has earned with advertisers' offers. This server has no such offers.
Outcome nothingEarned(Call& call) {
  call.answer["reward_count"] = 0;
  return Ok;
}

}  // namespace

std::vector<Request> householdRequests() {
  const std::vector<Field> market = {maybe(number("market_id"))};
  return {
      {"get_info.php", Caller::Player, {}, tellState},
      {"write_msg_object.php", Caller::Player, {THING_FIELDS, text("message", kLongestText)}, writeOnBoard},
      {"set_options.php",
       Caller::Player,
       {list("options_list", 20), maybe(number("night_mode"))},
       setOptions},
      {"free_event1.php", Caller::Player, market, thankForRating},
      {"get_tnk_rewad.php", Caller::Player, market, nothingEarned},
      {"get_tapjoy_rewad.php", Caller::Player, market, nothingEarned},
  };
}

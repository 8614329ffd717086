// The game server's login, which opens a session and tells the game everything about the player.
#include "Days.h"
#include "Families.h"
#include "Friends.h"
#include "Guests.h"
#include "Player.h"
#include "Restaurant.h"
#include "Shared.h"
#include "Things.h"
#include "server/Frame.h"

namespace {

void giveConstants(Call& call) {
  for (const char* name : {"care_time", "batch_coupon", "batch_charge", "batch_help_count",
                           "batch_help_charge", "sellsave_time", "min_settlement", "dailymission_level"}) {
    call.answer[name] = constant(call, name);
  }
  const char* const promotions[] = {"coupon_flag", "promotion_flag", "quizpromotion_flag"};
  for (int event = 0; event < 3; ++event)
    call.answer[promotions[event]] =
        call.count("SELECT count(*) FROM promotionT WHERE event = :event", {{"event", event}});
  call.answer["facebook_invite_flag"] = 1;
  call.answer["unix_time"] = call.in["now"];
}

// Tells the game again of a daily bonus given in the last ten minutes: the first answer may have got lost.
void repeatGreeting(Call& call) {
  const Json::Value told = call.row(
      "SELECT answer FROM answers WHERE user_id = :user_id AND endpoint = 'greeting' AND time > :now - 600");
  call.give(readJson(textOf(told["answer"])));
}

void askForRating(Call& call) {
  // Does not ask at a login that brings the gift for coming back.
  bool ask = numberOf(call.answer["comeback_gold"]) == 0 && call.change(R"(
      UPDATE players SET rating_time = :now + :pause
      WHERE user_id = :user_id AND level >= 5 AND created < :now - 3 * 86400 AND rating_time < :now)",
                                                                        {{"pause", 14 * kDay}}) == 1;
  call.answer["event1"] = ask ? 1 : 0;
  call.answer["event1_coupon"] = ask ? constant(call, "evaluate_coupon") : 0;
}

// Logins with the same "key" get the same session: the game repeats a login that is not answered.
std::string sessionKey(Call& call) {
  const Json::Value opened = call.row(
      "SELECT user_key FROM players "
      "WHERE user_id = :user_id AND login_key = :key AND login_key <> '' AND user_key <> ''");
  return opened.isNull() ? randomText() : textOf(opened["user_key"]);
}

// Crops and dishes that were begun while this computer's clock was ahead begin now, instead of waiting until
// then.
void beginWhatIsAhead(Call& call) {
  call.change(R"(
      UPDATE things SET start_time = :now, end_time = :now + end_time - start_time
      WHERE user_id = :user_id AND end_time > 0 AND start_time > :now + :slack)",
              {{"slack", kClockSlack}});
}

Outcome login(Call& call) {
  const bool isStart = call.number("from") != LoadKind::Refresh;
  if (isStart) {
    if (!call.has("SELECT 1 FROM players WHERE user_id = :user_id AND account_id = :account_id"))
      return refuse();
    call.in["user_key"] = sessionKey(call);
    call.change("UPDATE players SET login_key = :key WHERE user_id = :user_id");
    enterGame(call);
  } else if (!call.has("SELECT 1 FROM players WHERE user_id = :user_id AND user_key = :user_key AND user_key "
                       "<> ''")) {
    return refuseSession(call);
  }
  call.change(R"(
      UPDATE players SET user_key = :user_key, pushid = :pushid, push_type = :push_type, last_login = :now
      WHERE user_id = :user_id)");
  beginWhatIsAhead(call);
  // Opens the day's tasks and the festival first, so that they count what the guests have bought meanwhile.
  giveTasks(call);
  serveGuests(call);
  neighboursLive(call);
  if (isStart) {
    giveConstants(call);
    giveDay(call);
    if (!greet(call)) repeatGreeting(call);
    askForRating(call);
    call.answer["options_list"] =
        call.rows("SELECT push_no, push_state FROM push_options WHERE user_id = :user_id");
    call.answer["menu_list"] =
        call.rows("SELECT object_no AS item_no FROM unlocked WHERE user_id = :user_id");
    giveMissions(call);
  }
  call.give(
      call.row("SELECT user_id, user_key, nickname, user_type, farm_level, store_level, bonus_time "
               "FROM players WHERE user_id = :user_id"));
  giveTotals(call);
  giveCounts(call, call.answer);
  giveCrewCount(call);
  giveBuddies(call);
  giveStock(call);
  giveThings(call, call.number("user_id"));
  return Ok;
}

}  // namespace

std::vector<Request> gameLoginRequests() {
  return {{"login.php",
           Caller::User,
           {number("from"), maybe(text("pushid", 4096)), maybe(number("push_type")),
            maybe(text("account_id")), maybe(text("user_key")), maybe(text("key"))},
           login,
           false}};
}

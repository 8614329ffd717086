// Visits, and what friends do for each other.
#include "Friends.h"

#include <algorithm>
#include <map>

#include "Classes/core/Rules.h"
#include "Families.h"
#include "Player.h"
#include "Restaurant.h"
#include "Things.h"

bool isFriend(Call& call, int64_t other) {
  return call.has("SELECT 1 FROM friends WHERE user_id = :user_id AND buddy_id = :other", {{"other", other}});
}

std::string saying(Call& call, const std::string& name) {
  const Json::Value player = call.row("SELECT language_type FROM players WHERE user_id = :user_id");
  return call.content.message(name, numberOf(player["language_type"]));
}

void translateNeighbours(Call& call, Json::Value& rows, const char* column) {
  const Json::Value player = call.row("SELECT language_type FROM players WHERE user_id = :user_id");
  for (Json::Value& row : rows) {
    Json::Value neighbour;
    row.removeMember("neighbour", &neighbour);
    if (numberOf(neighbour) > 0)
      row[column] = call.content.translated(textOf(row[column]), numberOf(player["language_type"]));
  }
}

namespace {

bool hasRoom(Call& call, int64_t player) {
  return call.has("SELECT 1 FROM players WHERE user_id = :player AND neighbour > 0", {{"player", player}}) ||
         call.count("SELECT count(*) FROM friends WHERE user_id = :player", {{"player", player}}) <
             constant(call, "buddy_limit");
}

}  // namespace

Befriended befriend(Call& call, int64_t other) {
  const int64_t player = call.number("user_id");
  const Json::Value them =
      call.row("SELECT neighbour FROM players WHERE user_id = :other AND " CAN_BE_FOUND, {{"other", other}});
  if (them.isNull() || other == player) return Befriended::Gone;
  if (isFriend(call, other)) return Befriended::Yes;
  if (hasBarred(call, other, player, Barred::FromBoard) ||
      hasBarred(call, other, player, Barred::FromMessages) || !hasRoom(call, other))
    return Befriended::Unwelcome;
  if (!hasRoom(call, player)) return Befriended::Full;
  call.change(R"(
      INSERT INTO friends (user_id, buddy_id, since, is_new)
      VALUES (:user_id, :other, :now, 0), (:other, :user_id, :now, 1))",
              {{"other", other}});
  const int64_t neighbour = numberOf(them["neighbour"]);
  // The first neighbour welcomes the player to the valley, the others say something of themselves.
  const std::string text =
      neighbour == 1 ? "neighbour_hello" : "neighbour_state_" + std::to_string(neighbour);
  if (neighbour > 0) writeMessage(call, other, player, saying(call, text));
  return Befriended::Yes;
}

namespace {

enum HelpKind { Care = 0, Crew = 1 };
enum CareState { None = 0, Possible = 1, Asked = 2, AtWork = 3, Done = 4 };

Outcome visit(Call& call) {
  enum { Withdrawn = 3 };
  const int64_t host = call.number("buddy_id");
  const Json::Value buddy = call.row(R"(
      SELECT user_id AS buddy_id, nickname AS buddy_nickname, user_type, level, farm_level, store_level, bonus_time,
        with_reason, )" FOLLOWERS R"( AS followers
      FROM players JOIN accounts USING (account_id) WHERE user_id = :buddy_id AND signed_up)");
  if (buddy.isNull()) return refuse();
  if (numberOf(buddy["with_reason"]) > 0) {
    call.answer["buddy_nickname"] = buddy["buddy_nickname"];
    return refuse(Withdrawn);
  }
  neighboursLive(call);
  neighboursWork(call);
  if (call.number("from") == LoadKind::Refresh) {
    giveTotals(call);
  } else {
    if (host != call.number("user_id")) noteVisit(call, host, call.number("user_id"));
    call.change("UPDATE friends SET visited = :now WHERE user_id = :user_id AND buddy_id = :buddy_id");
    if (host != call.number("user_id")) did(call, "VISIT", 0);
    for (const char* name : {"buddy_id", "buddy_nickname", "user_type", "level", "farm_level", "store_level",
                             "bonus_time", "followers"}) {
      call.answer[name] = buddy[name];
    }
    call.answer["coupon"] = 0;
    giveThings(call, host);
    About them(call, host);
    givePopularity(call, call.answer);
  }
  giveCrewCount(call);
  giveBuddies(call);
  giveStock(call);
  return Ok;
}

Json::Value friendsThing(Call& call) {
  return call.row(R"(
      SELECT * FROM placed WHERE user_id = :buddy_id AND object_key = :object_key AND object_no = :object_no
        AND user_id IN (SELECT buddy_id FROM friends WHERE user_id = :user_id))");
}

bool hasHelp(Call& call) {
  return call.has(
      "SELECT 1 FROM helps JOIN players AS owners ON owners.user_id = owner_id "
      "WHERE object_key = :object_key AND " IS_SEEN_HELPING);
}

// `end`: when the offer ends. Not used for neighbours, who accept after kNeighboursThought seconds and are
// then helped for `time` seconds.
void offerHelp(Call& call, HelpKind kind, int64_t time, int64_t end) {
  if (call.has("SELECT 1 FROM players WHERE user_id = :buddy_id AND neighbour > 0"))
    end = call.number("now") + kNeighboursThought + time;
  call.change(R"(
      INSERT INTO helps (kind, owner_id, helper_id, object_key, object_no, asked, end_time)
      VALUES (:kind, :buddy_id, :user_id, :object_key, :object_no, :now, :end))",
              {{"kind", kind}, {"end", end}});
  if (kind == Crew) did(call, "CREW", 0);
  did(call, "CARE", 0);
}

int64_t findInTheField(Call& call) {
  const Json::Value items = call.rows("SELECT no FROM itemT WHERE cost <= 2 ORDER BY no");
  return items.empty() ? -1 : missingPiece(call, numberOf(anyOf(call, items)["no"]));
}

Outcome offerCare(Call& call) {
  enum { SomebodyElse = 2, NotNow = 3 };
  const Json::Value field = friendsThing(call);
  if (field.isNull() || !isField(field)) return refuse();
  if (hasHelp(call)) return refuse(SomebodyElse);
  if (call.change(R"(
          INSERT INTO cares VALUES (:user_id, :buddy_id, :now)
          ON CONFLICT DO UPDATE SET time = :now WHERE time + :pause <= :now)",
                  {{"pause", constant(call, "care_pause")}}) == 0)
    return refuse(NotNow);
  const int64_t item = findInTheField(call);
  offerHelp(call, Care, constant(call, "care_time"), call.number("now") + 24 * 60 * 60);
  if (item >= 0) addStock(call, Items, item, 1);
  call.answer["pickup"] = reward(call, {});
  Json::Value& results = call.answer["results"];
  results["state"] = Asked;
  results["reward_item"] = item;
  giveCounts(call, results);
  return Ok;
}

Outcome offerCrew(Call& call) {
  enum { SomebodyElse = 2, NotCooking, OneIsThere, NobodyFree, ComeTomorrow, TooLate };
  const Json::Value table = friendsThing(call);
  const int64_t left = numberOf(table["end_time"]) - call.number("now");
  if (table.isNull() || numberOf(table["crewEnable"]) == 0 || left <= 0) return refuse(NotCooking);
  if (hasHelp(call)) return refuse(SomebodyElse);
  if (call.has("SELECT 1 FROM helps WHERE kind = 1 AND helper_id = :user_id AND owner_id = :buddy_id"))
    return refuse(OneIsThere);
  if (!rules::hasTimeForCrew(left, numberOf(table["crewProduceTime"]))) return refuse(TooLate);
  giveCrewCount(call);
  if (numberOf(call.answer["current_crew_count"]) >= numberOf(call.answer["max_crew_count"]))
    return refuse(NobodyFree);
  offerHelp(call, Crew, numberOf(table["crewProduceTime"]), numberOf(table["end_time"]));
  giveCrewCount(call);
  call.answer["state"] = Asked;
  giveCounts(call, call.answer);
  return Ok;
}

Json::Value waitingOffer(Call& call, HelpKind kind) {
  return call.row(R"(
      SELECT * FROM helps WHERE owner_id = :user_id AND object_key = :object_key AND kind = :kind AND start_time = 0)",
                  {{"kind", kind}});
}

Outcome acceptCare(Call& call) {
  const Json::Value offer = waitingOffer(call, Care);
  call.answer["state"] = offer.isNull() ? Possible : AtWork;
  call.answer["care_start_time"] = call.in["now"];
  if (!offer.isNull()) {
    call.change("UPDATE helps SET start_time = :now, end_time = :now + :time WHERE help_no = :no",
                {{"time", constant(call, "care_time")}, {"no", offer["help_no"]}});
  }
  giveCounts(call, call.answer);
  return Ok;
}

Outcome acceptCrew(Call& call) {
  const Json::Value offer = waitingOffer(call, Crew), table = findThing(call);
  const int64_t now = call.number("now");
  const bool isInTime = !offer.isNull() && numberOf(table["end_time"]) > now;
  call.answer["state"] = isInTime ? AtWork : Done;
  if (isInTime) {
    const int64_t end = std::min(numberOf(table["end_time"]), now + numberOf(table["crewProduceTime"]));
    call.change("UPDATE things SET start_time = :now, end_time = :end WHERE object_key = :object_key",
                {{"end", end}});
    call.change("UPDATE helps SET start_time = :now, end_time = :end WHERE help_no = :no",
                {{"end", end}, {"no", offer["help_no"]}});
    call.answer["end_time"] = end;
  }
  call.answer["start_time"] = now;
  giveCounts(call, call.answer);
  return Ok;
}

Outcome rejectCrew(Call& call) {
  const Json::Value offer = waitingOffer(call, Crew), table = findThing(call);
  if (table.isNull()) return refuse();
  if (!offer.isNull()) sendHome(call, numberOf(table["object_key"]));
  call.answer["state"] = numberOf(table["end_time"]) > call.number("now") ? Possible : None;
  giveCounts(call, call.answer);
  return Ok;
}

Outcome cancelCrew(Call& call) {
  if (call.change("DELETE FROM helps WHERE kind = 1 AND helper_id = :user_id AND object_key = :object_key "
                  "AND start_time = 0") == 0)
    return refuse();
  call.answer["object_key"] = call.in["object_key"];
  return Ok;
}

// Makes a friend of a player who has helped.
Outcome addBuddy(Call& call) {
  enum { Withdrawn = 3, ListFull = 4 };
  call.give(call.row("SELECT nickname," RELATION "FROM players WHERE user_id = :buddy_id"));
  const Befriended end = befriend(call, call.number("buddy_id"));
  if (end == Befriended::Gone) return refuse(Withdrawn);
  if (end != Befriended::Yes) return refuse(ListFull);  // Full and Unwelcome share this result code
  call.answer["buddy_id"] = call.in["buddy_id"];
  for (const char* flag : {"care", "crew", "visit"}) call.answer[flag] = 1;
  giveCounts(call, call.answer);
  return Ok;
}

// Makes a friend of any player, with other result codes than addBuddy.
Outcome makeFriend(Call& call) {
  static const std::map<Befriended, int> results = {
      {Befriended::Yes, Ok}, {Befriended::Full, 2}, {Befriended::Gone, 3}, {Befriended::Unwelcome, Refused}};
  return results.at(befriend(call, call.number("buddy_id")));
}

Outcome endFriendship(Call& call) {
  call.change(R"(
      DELETE FROM friends
      WHERE user_id = :user_id AND buddy_id = :buddy_id OR user_id = :buddy_id AND buddy_id = :user_id)");
  call.change("DELETE FROM helps WHERE owner_id = :user_id AND helper_id = :buddy_id AND start_time = 0");
  return Ok;
}

}  // namespace

std::vector<Request> friendRequests() {
  const std::vector<Field> own = {THING_FIELDS}, friends = {THING_FIELDS, number("buddy_id")};
  return {
      {"visit_user.php", Caller::Player, {number("buddy_id"), number("from")}, visit, false},
      {"request_care.php", Caller::Player, friends, offerCare},
      {"accept_care.php", Caller::Player, own, acceptCare},
      {"request_crew.php", Caller::Player, friends, offerCrew},
      {"accept_crew.php", Caller::Player, own, acceptCrew},
      {"reject_crew.php", Caller::Player, own, rejectCrew},
      {"cancel_crew.php", Caller::Player, own, cancelCrew},
      {"add_buddy.php", Caller::Player, {number("buddy_id")}, addBuddy},
      {"newbuddy_add.php", Caller::Player, {number("buddy_id")}, makeFriend},
      {"newbuddy_delete.php", Caller::Player, {number("buddy_id")}, endFriendship},
  };
}

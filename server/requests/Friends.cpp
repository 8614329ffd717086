// Visits, and what friends do for each other.
#include "Friends.h"

#include <algorithm>

#include "Classes/core/Rules.h"
#include "Families.h"
#include "Player.h"
#include "Restaurant.h"
#include "Things.h"

bool isFriend(Call& call, int64_t other) {
  return call.has("SELECT 1 FROM friends WHERE user_id = :user_id AND buddy_id = :other", {{"other", other}});
}

std::string saying(Call& call, const char* name) {
  const Json::Value player = call.row("SELECT language_type FROM players WHERE user_id = :user_id", {});
  return call.content.message(name, numberOf(player["language_type"]));
}

void hearNeighbours(Call& call, Json::Value& rows, const char* text) {
  const Json::Value player = call.row("SELECT language_type FROM players WHERE user_id = :user_id", {});
  for (Json::Value& row : rows) {
    Json::Value neighbour;
    row.removeMember("neighbour", &neighbour);
    if (numberOf(neighbour) > 0)
      row[text] = call.content.translated(textOf(row[text]), numberOf(player["language_type"]));
  }
}

namespace {

// Who was removed or barred is not.
bool isWelcome(Call& call, int64_t other) {
  const int64_t player = call.number("user_id");
  return !call.has("SELECT 1 FROM parted WHERE user_id = :other AND other_id = :user_id",
                   {{"other", other}}) &&
         !hasBarred(call, other, player, Barred::FromBoard) &&
         !hasBarred(call, other, player, Barred::FromMessages);
}

void part(Call& call, int64_t one, int64_t other) {
  call.change(R"(
      DELETE FROM friends
      WHERE user_id = :one AND buddy_id = :other OR user_id = :other AND buddy_id = :one)",
              {{"one", one}, {"other", other}});
}

// Half of a list is for those whom its owner chooses. When there is no room, the oldest friend leaves whom
// the owner has never answered.
bool findRoom(Call& call, int64_t owner, bool isOwnersChoice) {
  const int64_t most = constant(call, "buddy_limit");
  const Json::Value friends = call.row(
      "SELECT count(*) AS n, ifnull(sum(NOT is_chosen), 0) AS unanswered FROM friends WHERE user_id = :owner",
      {{"owner", owner}});
  if (numberOf(friends["n"]) < most && (isOwnersChoice || numberOf(friends["unanswered"]) < most / 2))
    return true;
  const Json::Value leaving = call.row(
      "SELECT buddy_id FROM friends WHERE user_id = :owner AND NOT is_chosen ORDER BY since, buddy_id LIMIT "
      "1",
      {{"owner", owner}});
  if (!leaving.isNull()) part(call, owner, numberOf(leaving["buddy_id"]));
  return !leaving.isNull();
}

}  // namespace

Befriended befriend(Call& call, int64_t other) {
  const int64_t player = call.number("user_id");
  const Json::Value them = call.row(R"(
      SELECT neighbour FROM players JOIN accounts USING (account_id)
      WHERE user_id = :other AND signed_up AND with_reason = 0 AND user_type <> 3)",
                                    {{"other", other}});
  if (them.isNull() || other == player) return Befriended::Gone;
  call.change("DELETE FROM parted WHERE user_id = :user_id AND other_id = :other", {{"other", other}});
  if (call.change("UPDATE friends SET is_chosen = 1 WHERE user_id = :user_id AND buddy_id = :other",
                  {{"other", other}}) > 0)
    return Befriended::Yes;
  const bool isNeighbour = numberOf(them["neighbour"]) > 0;
  if (!isNeighbour && !isWelcome(call, other)) return Befriended::Unwelcome;
  if (!findRoom(call, player, true)) return Befriended::Full;
  if (!isNeighbour && !findRoom(call, other, false)) return Befriended::Unwelcome;
  call.change(R"(
      INSERT INTO friends (user_id, buddy_id, since, is_new, is_chosen)
      VALUES (:user_id, :other, :now, 0, 1), (:other, :user_id, :now, 1, 0))",
              {{"other", other}});
  if (isNeighbour) writeMessage(call, other, player, saying(call, "neighbour_hello"));
  return Befriended::Yes;
}

namespace {

enum { Refused = 0, Ok = 1 };
enum HelpKind { Care = 0, Crew = 1 };
enum CareState { None = 0, Possible = 1, Asked = 2, AtWork = 3, Done = 4 };

Outcome visit(Call& call) {
  enum { Withdrawn = 3 };
  enum { Background = 2 };
  const int64_t host = call.number("buddy_id");
  const Json::Value buddy = call.row(R"(
      SELECT user_id AS buddy_id, nickname AS buddy_nickname, user_type, level, farm_level, store_level, bonus_time,
        with_reason, (SELECT count(*) FROM friends WHERE user_id = :buddy_id) AS followers
      FROM players JOIN accounts USING (account_id) WHERE user_id = :buddy_id AND signed_up)");
  if (buddy.isNull()) return refuse(Refused);
  if (numberOf(buddy["with_reason"]) > 0) {
    call.answer["buddy_nickname"] = buddy["buddy_nickname"];
    return refuse(Withdrawn);
  }
  neighboursLive(call);
  neighboursWork(call);
  if (call.number("from") == Background) {
    giveTotals(call);
  } else {
    if (host != call.number("user_id")) noteVisit(call, host, call.number("user_id"));
    call.change(
        "UPDATE friends SET visited = :now, is_chosen = 1 WHERE user_id = :user_id AND buddy_id = :buddy_id");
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

// The friend's thing that the request names, with its record; null when there is none.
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

// Help is always welcome, but brings the helper something only so often a day: nobody lives on friends that
// he has made up.
bool isThanked(Call& call) {
  constexpr int64_t kMostADay = 150;  // a friend each
  return progress(call, "CARED_ON", dayNumber(call)) < kMostADay;
}

// `end`: until when a friend can accept it. A neighbour does, and is done with it after its time, whether the
// helper comes back or not.
void offerHelp(Call& call, HelpKind kind, int64_t time, int64_t end) {
  if (call.has("SELECT 1 FROM players WHERE user_id = :buddy_id AND neighbour > 0"))
    end = call.number("now") + kNeighboursThought + time;
  else
    sendHome(call, call.number("object_key"));  // a stranger may have been waiting there
  call.change(R"(
      INSERT INTO helps (kind, owner_id, helper_id, object_key, object_no, asked, end_time)
      VALUES (:kind, :owner, :user_id, :key, :no, :now, :end))",
              {{"kind", kind},
               {"owner", call.number("buddy_id")},
               {"key", call.number("object_key")},
               {"no", call.number("object_no")},
               {"end", end}});
  // A crew that was called back has counted already; the next one stands for it.
  if (kind == Crew && call.change("UPDATE deeds SET count = count - 1 WHERE user_id = :user_id "
                                  "AND deed = 'CALLED_BACK' AND count > 0") > 0)
    return;
  if (kind == Crew) did(call, "CREW", 0);
  if (!isThanked(call)) return;
  did(call, "CARE", 0);
  did(call, "CARED_ON", dayNumber(call));
}

// Who helps finds a little something among the leaves.
int64_t findInTheField(Call& call) {
  const Json::Value items = call.rows("SELECT no FROM itemT WHERE cost <= 2 ORDER BY no", {});
  return items.empty() ? -1 : numberOf(anyOf(call, items)["no"]);
}

Outcome offerCare(Call& call) {
  enum { SomebodyElse = 2, NotNow = 3 };
  const Json::Value field = friendsThing(call);
  if (field.isNull() || !isField(field)) return refuse(Refused);
  if (hasHelp(call)) return refuse(SomebodyElse);
  if (call.change(R"(
          INSERT INTO cares VALUES (:user_id, :buddy, :now)
          ON CONFLICT DO UPDATE SET time = :now WHERE time + :pause <= :now)",
                  {{"buddy", call.number("buddy_id")}, {"pause", constant(call, "care_pause")}}) == 0)
    return refuse(NotNow);
  const int64_t item = isThanked(call) ? findInTheField(call) : -1;
  offerHelp(call, Care, constant(call, "care_time"), call.number("now") + 24 * 60 * 60);
  if (item >= 0) addStock(call, Items, item, 1);
  call.answer["pickup"] = reward(call, {});
  Json::Value& results = call.answer["results"];
  results["state"] = Asked;
  results["reward_item"] = Json::Int64(item);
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

// The offer that waits at the player's own thing; null when there is none.
Json::Value waitingOffer(Call& call, HelpKind kind) {
  return call.row(R"(
      SELECT * FROM helps WHERE owner_id = :user_id AND object_key = :key AND kind = :kind AND at_work AND start_time = 0)",
                  {{"key", call.number("object_key")}, {"kind", kind}});
}

// Whose help is welcome has been answered.
void rememberHelper(Call& call, const Json::Value& offer) {
  const Json::Value& helper = offer["helper_id"];
  did(call, "HELPED_BY", numberOf(helper));
  call.change("UPDATE friends SET is_chosen = 1 WHERE user_id = :user_id AND buddy_id = :helper",
              {{"helper", helper}});
}

Outcome acceptCare(Call& call) {
  const Json::Value offer = waitingOffer(call, Care);
  call.answer["state"] = offer.isNull() ? Possible : AtWork;
  call.answer["care_start_time"] = call.in["now"];
  if (!offer.isNull()) {
    call.change("UPDATE helps SET start_time = :now, end_time = :now + :time WHERE help_no = :no",
                {{"time", constant(call, "care_time")}, {"no", offer["help_no"]}});
    rememberHelper(call, offer);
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
    call.change("UPDATE things SET start_time = :now, end_time = :end WHERE object_key = :key",
                {{"end", end}, {"key", table["object_key"]}});
    call.change("UPDATE helps SET start_time = :now, end_time = :end WHERE help_no = :no",
                {{"end", end}, {"no", offer["help_no"]}});
    rememberHelper(call, offer);
    call.answer["end_time"] = Json::Int64(end);
  }
  call.answer["start_time"] = Json::Int64(now);
  giveCounts(call, call.answer);
  return Ok;
}

Outcome rejectCrew(Call& call) {
  const Json::Value offer = waitingOffer(call, Crew), table = findThing(call);
  if (table.isNull()) return refuse(Refused);
  if (!offer.isNull()) sendHome(call, numberOf(table["object_key"]));
  call.answer["state"] = numberOf(table["end_time"]) > call.number("now") ? Possible : None;
  giveCounts(call, call.answer);
  return Ok;
}

// The player calls back a crew that nobody wanted.
Outcome cancelCrew(Call& call) {
  if (call.change("DELETE FROM helps WHERE kind = 1 AND helper_id = :user_id AND object_key = :object_key "
                  "AND start_time = 0") == 0)
    return refuse(Refused);
  did(call, "CALLED_BACK", 0);
  call.answer["object_key"] = call.in["object_key"];
  return Ok;
}

// Whoever has helped can become a friend.
Outcome addBuddy(Call& call) {
  enum { Withdrawn = 3, ListFull = 4 };
  const int64_t other = call.number("buddy_id");
  const Json::Value helper = call.row(R"(
      SELECT nickname FROM players WHERE user_id = :buddy_id AND user_id IN (
        SELECT target FROM deeds WHERE user_id = :user_id AND deed = 'HELPED_BY'
        UNION SELECT helper_id FROM helps WHERE owner_id = :user_id))");
  if (helper.isNull()) return refuse(Refused);
  call.answer["nickname"] = helper["nickname"];
  switch (befriend(call, other)) {
    case Befriended::Gone:
      return refuse(Withdrawn);
    case Befriended::Full:
    case Befriended::Unwelcome:  // any other refusal would make the game load anew
      return refuse(ListFull);
    case Befriended::Yes:
      break;
  }
  call.answer["buddy_id"] = Json::Int64(other);
  for (const char* flag : {"relation", "care", "crew", "visit"}) call.answer[flag] = 1;
  giveCounts(call, call.answer);
  return Ok;
}

// The same from a player's card, without help.
Outcome makeFriend(Call& call) {
  enum { Limit = 2, Withdrawn = 3 };
  switch (befriend(call, call.number("buddy_id"))) {
    case Befriended::Full:
      return refuse(Limit);
    case Befriended::Gone:
      return refuse(Withdrawn);
    case Befriended::Unwelcome:
      return refuse(Refused);
    case Befriended::Yes:
      return Ok;
  }
  return refuse(Refused);
}

Outcome endFriendship(Call& call) {
  if (isFriend(call, call.number("buddy_id")))
    call.change("INSERT OR IGNORE INTO parted VALUES (:user_id, :buddy_id)");
  for (const Json::Value& offer : call.rows(R"(
           SELECT object_key FROM helps
           WHERE owner_id = :user_id AND helper_id = :buddy_id AND start_time = 0 AND at_work)"))
    sendHome(call, numberOf(offer["object_key"]));
  part(call, call.number("user_id"), call.number("buddy_id"));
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

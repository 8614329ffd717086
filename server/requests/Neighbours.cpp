// The neighbours, whom the server plays: their restaurants, their work, and what they do for a player.
#include "Friends.h"
#include "Photos.h"
#include "Player.h"
#include "Things.h"

namespace {

constexpr int64_t kPause = 3 * 60 * 60;  // the fewest seconds between neighbours' offers of help to a player

void cover(Call& call, const Json::Value& tile) {
  const Json::Value record = objectRecord(call, numberOf(tile));
  if (record.isNull()) return;
  for (const Spot& spot : tileSpots(call, record)) place(call, record, spot, true);
}

void moveIn(Call& call, const Json::Value& who) {
  const std::string account = randomText();
  call.change("INSERT INTO accounts (account_id) VALUES (:account)", {{"account", account}});
  // Neighbours count as created on Monday, so that they have points in this week's ranking at once.
  call.change(R"(
      INSERT INTO players (account_id, server_num, created, signed_up, nickname, looks, user_type, level, xp, farm_level, store_level, neighbour)
      SELECT :account, 0, :monday, 1, name, :looks, userType, level, xp, farmLevel, storeLevel, no FROM neighbourT WHERE no = :who)",
              {{"account", account},
               {"who", who["no"]},
               {"looks", looksOf(textOf(who["name"]))},
               {"monday", startOfWeek(call)}});
  About neighbour(call, call.db.lastKey());
  const std::string portrait = call.content.file("pictures/neighbour_" + textOf(who["no"]) + ".png");
  if (!portrait.empty()) hangPhoto(call, portrait, ".png");
  for (const char* tile : {"floorNo", "wallNo", "lawnNo"}) cover(call, who[tile]);
  for (const Json::Value& thing :
       call.rows("SELECT * FROM neighbourObjectT WHERE neighbour = :who ORDER BY no", {{"who", who["no"]}})) {
    const Spot spot{numberOf(thing["x"]), numberOf(thing["y"]), numberOf(thing["direction"])};
    const Json::Value record = objectRecord(call, numberOf(thing["objectNo"]));
    // A tile replaces the one that `cover` has laid there.
    call.change(R"(
        DELETE FROM things WHERE user_id = :user_id AND x = :x AND y = :y AND direction = :direction
          AND object_no IN (SELECT no FROM fixedObjectT WHERE type = :type))",
                {{"type", record["type"]}, {"x", spot.x}, {"y", spot.y}, {"direction", spot.direction}});
    const int64_t key = place(call, record, spot, true);
    call.change(
        "UPDATE things SET goods_no = :food, goods_count = :count, message = :message WHERE object_key = "
        ":key",
        {{"food", thing["foodNo"]},
         {"count", thing["foodCount"]},
         {"message", thing["message"]},
         {"key", key}});
  }
}

// A neighbour offers to care for a field, or to help with a dish.
void offerHelp(Call& call, const Json::Value& who) {
  const Json::Value work = call.rows(R"(
      SELECT object_key, object_no, iif(groupType = 0, 0, 1) AS kind, iif(groupType = 0, :now + 86400, end_time) AS end
      FROM placed
      WHERE user_id = :user_id AND installed AND (is_field(type) OR (crewEnable AND end_time > :now + crewProduceTime))
        AND NOT EXISTS (SELECT 1 FROM helps WHERE helps.object_key = placed.object_key))");
  if (work.empty()) return;
  const Json::Value& thing = anyOf(call, work);
  call.change(R"(
      INSERT INTO helps (kind, owner_id, helper_id, object_key, object_no, asked, end_time)
      VALUES (:kind, :user_id, :who, :key, :no, :now, :end))",
              {{"kind", thing["kind"]},
               {"who", who["user_id"]},
               {"key", thing["object_key"]},
               {"no", thing["object_no"]},
               {"end", thing["end"]}});
}

void sendRegards(Call& call, const Json::Value& who) {
  constexpr int kWaysToAsk = 5;
  const int64_t neighbour = numberOf(who["user_id"]);
  if (draw(call, 2) == 0 && call.has("SELECT 1 FROM placed WHERE user_id = :who AND installed AND crewEnable",
                                     {{"who", neighbour}})) {
    if (hasBarred(call, call.number("user_id"), neighbour, Barred::FromMessages)) return;
    const int64_t way = call.count("SELECT count(*) FROM messages WHERE to_id = :user_id") % kWaysToAsk + 1;
    return writeMessage(call, neighbour, call.number("user_id"),
                        saying(call, "neighbour_crew_" + std::to_string(way)));
  }
  call.change(
      R"(
      INSERT INTO news (user_id, kind, other_id, nickname, title, msg, type, count, time)
      SELECT :user_id, 0, :who, :nickname, :text, '', 1, 50 * level, :now FROM players WHERE user_id = :user_id)",
      {{"who", who["user_id"]}, {"nickname", who["nickname"]}, {"text", saying(call, "neighbour_gift")}});
}

// Lets the neighbour win a thing in the egg machine. The machine tells all players about it.
void openEgg(Call& call, const Json::Value& who) {
  const Json::Value prizes = call.rows("SELECT reward_no FROM miniGachaRewardT WHERE reward_type = 4");
  if (prizes.empty()) return;
  const int64_t chance = call.number("now") / kPause * 7 + numberOf(who["user_id"]);
  call.change("INSERT INTO egg_winners (user_id, egg_index, object_no) VALUES (:who, :egg, :object)",
              {{"who", who["user_id"]},
               {"egg", chance % constant(call, "egg_count") + 1},
               {"object", prizes[static_cast<int>(chance % prizes.size())]["reward_no"]}});
}

void lookIn(Call& call) {
  if (call.change(R"(
          UPDATE players SET offer_time = :now + :pause WHERE user_id = :user_id AND level >= 2 AND offer_time <= :now)",
                  {{"pause", kPause}}) == 0)
    return;
  const Json::Value people = call.rows(
      "SELECT user_id, nickname FROM players WHERE neighbour > 0 AND user_type <> 3 ORDER BY neighbour");
  if (!people.empty()) {
    const Json::Value& who = anyOf(call, people);
    offerHelp(call, who);
    openEgg(call, who);
    noteVisit(call, call.number("user_id"), numberOf(who["user_id"]));
  }
  const Json::Value friends = call.rows(R"(
      SELECT players.user_id, nickname FROM friends JOIN players ON players.user_id = buddy_id
      WHERE friends.user_id = :user_id AND neighbour > 0 ORDER BY neighbour)");
  if (!friends.empty()) sendRegards(call, anyOf(call, friends));
}

}  // namespace

void neighboursLive(Call& call) {
  for (const Json::Value& who : call.rows("SELECT * FROM neighbourT WHERE no NOT IN (SELECT neighbour FROM "
                                          "players WHERE neighbour > 0) ORDER BY no")) {
    moveIn(call, who);
  }
  // Removes offers of help that the player has not accepted in time, except crews that real players have
  // sent: those players can call them back.
  call.change(R"(
      DELETE FROM helps WHERE owner_id = :user_id AND start_time = 0 AND end_time < :now
        AND (kind = 0 OR helper_id IN (SELECT user_id FROM players WHERE neighbour > 0)))");
  call.change(R"(
      UPDATE helps SET start_time = asked + :thought
      WHERE start_time = 0 AND asked <= :now - :thought
        AND owner_id IN (SELECT user_id FROM players WHERE neighbour > 0))",
              {{"thought", kNeighboursThought}});
  lookIn(call);
}

// Begins the next crop or dish wherever a neighbour's last one has been ready for more than five minutes. The
// new ones begin partly done, some more than others, so that they are not all ready at once.
void neighboursWork(Call& call) {
  call.change(R"(
      DELETE FROM helps
      WHERE kind = 0 AND end_time <= :now AND owner_id IN (SELECT user_id FROM players WHERE neighbour > 0))");
  call.change(R"(
      WITH work AS (
        SELECT object_key AS thing, iif(is_field(type), materialOutput * materialProduceTime, foodProduceTime1) AS time
        FROM placed
        WHERE user_id IN (SELECT user_id FROM players WHERE neighbour > 0)
          AND object_no IN (SELECT no FROM fixedObjectT WHERE is_field(type) OR is_cook_table(type))
          AND end_time < :now - 300)
      UPDATE things SET start_time = :now - time * (object_key * 37 % 90) / 100,
        end_time = :now - time * (object_key * 37 % 90) / 100 + time
      FROM work WHERE object_key = thing)");
}

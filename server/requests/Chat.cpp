// Whom players have barred from writing, and what the neighbours write.
#include <algorithm>

#include "Families.h"
#include "Friends.h"
#include "Photos.h"
#include "Player.h"

bool hasBarred(Call& call, int64_t user, int64_t other, Barred from) {
  return call.has("SELECT 1 FROM blocks WHERE user_id = :user AND other_id = :other AND kind = :kind",
                  {{"user", user}, {"other", other}, {"kind", static_cast<int>(from)}});
}

Outcome bar(Call& call, Barred from) {
  const int64_t target = call.number("target_id");
  if (target == call.number("user_id") || !call.has("SELECT 1 FROM players WHERE user_id = :target_id"))
    return refuse();
  call.change("INSERT OR IGNORE INTO blocks (user_id, other_id, kind) VALUES (:user_id, :target_id, :kind)",
              {{"kind", static_cast<int>(from)}});
  return Ok;
}

Outcome unbar(Call& call, Barred from) {
  call.change("DELETE FROM blocks WHERE user_id = :user_id AND other_id = :target_id AND kind = :kind",
              {{"kind", static_cast<int>(from)}});
  return Ok;
}

Outcome giveBarred(Call& call, Barred from, const std::string& columns) {
  const std::string sql = "SELECT " + columns + ", nickname, " USER_PHOTO R"(
      FROM blocks JOIN players ON players.user_id = other_id
      WHERE blocks.user_id = :user_id AND blocks.kind = :kind AND (:index = 0 OR block_no < :index)
      ORDER BY block_no DESC LIMIT :count)";
  call.answer["reject_array"] = call.rows(sql.c_str(), {{"kind", static_cast<int>(from)}});
  return Ok;
}

void noteVisit(Call& call, int64_t host, int64_t visitor) {
  call.change("INSERT OR IGNORE INTO visits VALUES (:host, :visitor, :today)",
              {{"host", host}, {"visitor", visitor}, {"today", dayNumber(call)}});
}

namespace {

// A neighbour who writes the same again takes the old text down.
void post(Call& call, int64_t owner, int64_t writer, const std::string& text, int64_t time) {
  call.change("DELETE FROM posts WHERE owner_id = :owner AND writer_id = :writer AND text = :text",
              {{"owner", owner}, {"writer", writer}, {"text", text}});
  call.change("INSERT INTO posts (owner_id, writer_id, text, time) VALUES (:owner, :writer, :text, :time)",
              {{"owner", owner}, {"writer", writer}, {"text", text}, {"time", time}});
}

Json::Value neighbours(Call& call) {
  return call.rows("SELECT user_id, neighbour FROM players WHERE neighbour > 0 ORDER BY neighbour");
}

std::string boardText(Call& call, const Json::Value& neighbour) {
  return saying(call, "board_" + textOf(neighbour));
}

// Lets each neighbour write a greeting on the boards of all other neighbours.
void fillTheirBoards(Call& call, const Json::Value& people) {
  if (people.empty() ||
      call.has("SELECT 1 FROM posts WHERE owner_id = :who", {{"who", people[0]["user_id"]}}))
    return;
  for (const Json::Value& owner : people) {
    int64_t time = call.number("now") - 3 * 86400;
    for (const Json::Value& writer : people) {
      if (owner == writer) continue;
      post(call, numberOf(owner["user_id"]), numberOf(writer["user_id"]),
           boardText(call, writer["neighbour"]), time);
      noteVisit(call, numberOf(owner["user_id"]), numberOf(writer["user_id"]));
      time += 9 * 60 * 60 + numberOf(writer["neighbour"]) * 700;
    }
  }
}

void greetPlayer(Call& call, const Json::Value& people) {
  const int64_t pause = 6 * 60 * 60, now = call.number("now");
  // The player can erase greetings from the board, but not the deeds that count them.
  const Json::Value past = call.row(R"(
      SELECT max(count) AS posts, max(target) AS latest FROM deeds WHERE user_id = :user_id AND deed = 'GREETED')");
  const int64_t posts = numberOf(past["posts"]), newPosts = posts == 0 ? 2 : 1;
  if (posts > 0 && numberOf(past["latest"]) > now - pause) return;
  if (people.empty()) return;
  for (int64_t i = posts; i < posts + newPosts; ++i) {
    const Json::Value& who = people[static_cast<int>(i % people.size())];
    did(call, "GREETED", now);
    if (hasBarred(call, call.number("user_id"), numberOf(who["user_id"]), Barred::FromBoard)) continue;
    post(call, call.number("user_id"), numberOf(who["user_id"]), boardText(call, who["neighbour"]), now);
    noteVisit(call, call.number("user_id"), numberOf(who["user_id"]));
  }
}

void answerMessages(Call& call) {
  for (const Json::Value& last : call.rows(R"(
           SELECT max(idx_message_id) AS no, to_id AS partner, time
           FROM players AS people CROSS JOIN messages ON from_id = :user_id AND to_id = people.user_id
           WHERE neighbour > 0 GROUP BY to_id HAVING no > (
             SELECT ifnull(max(idx_message_id), 0) FROM messages WHERE from_id = people.user_id AND to_id = :user_id))")) {
    const int64_t partner = numberOf(last["partner"]), delay = 3;
    if (numberOf(last["time"]) > call.number("now") - delay ||
        hasBarred(call, call.number("user_id"), partner, Barred::FromMessages))
      continue;
    const std::string text = "reply_" + std::to_string(1 + numberOf(last["no"]) % 3);
    writeMessage(call, partner, call.number("user_id"), saying(call, text));
  }
}

void writeTopic(Call& call, int64_t board, int64_t answered, int64_t writer, const std::string& text,
                int64_t time) {
  call.change(R"(
      INSERT INTO topics (board, answers, writer_id, text, language, time)
      SELECT :board, :answered, :writer, :text, language_type, :time FROM players WHERE user_id = :user_id)",
              {{"board", board}, {"answered", answered}, {"writer", writer}, {"text", text}, {"time", time}});
}

// Writes the neighbours' topics in the player's language, once for each language.
void beginTopics(Call& call, const Json::Value& people) {
  if (call.has(R"(
          SELECT 1 FROM players CROSS JOIN topics ON writer_id = players.user_id WHERE neighbour > 0 AND answers = 0
            AND language = (SELECT language_type FROM players WHERE user_id = :user_id))"))
    return;
  int64_t time = call.number("now") - 23 * 60 * 60;
  for (const int board : {0, 1, 4, 6, 7}) {
    for (const Json::Value& writer : people) {
      const std::string name = "topic_" + std::to_string(board) + "_" + textOf(writer["neighbour"]),
                        reply = name + "_reply", text = saying(call, name), answer = saying(call, reply);
      if (text == name) continue;  // messages.tsv has no text for this neighbour and board
      writeTopic(call, board, 0, numberOf(writer["user_id"]), text, time);
      if (answer != reply)
        writeTopic(call, board, call.db.lastKey(), numberOf(people[0]["user_id"]), answer, time + 1800);
      time += 2 * 60 * 60;
    }
  }
}

void answerTopics(Call& call, const Json::Value& people) {
  const int64_t delay = 20;
  for (const Json::Value& topic : call.rows(R"(
           SELECT no, board FROM topics WHERE writer_id = :user_id AND answers = 0 AND time BETWEEN :now - 7 * 86400 AND :now - :delay
             AND NOT EXISTS (SELECT 1 FROM topics AS replies WHERE replies.answers = topics.no) LIMIT 10)",
                                            {{"delay", delay}})) {
    const int64_t no = numberOf(topic["no"]);
    const Json::Value& who = people[static_cast<int>(no % people.size())];
    writeTopic(call, numberOf(topic["board"]), no, numberOf(who["user_id"]),
               saying(call, no % 2 ? "reply_2" : "reply_3"), call.number("now"));
  }
}

}  // namespace

void neighboursDiscuss(Call& call) {
  const Json::Value people = neighbours(call);
  if (people.empty()) return;
  beginTopics(call, people);
  answerTopics(call, people);
}

void postOnBoard(Call& call, int64_t neighbour, const char* text) {
  post(call, call.number("user_id"), neighbour, saying(call, text), call.number("now"));
}

void neighboursChat(Call& call) {
  const Json::Value people = neighbours(call);
  fillTheirBoards(call, people);
  greetPlayer(call, people);
  answerMessages(call);
}

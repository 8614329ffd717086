#include "TextList.h"

#include "Player.h"

void keepMost(Call& call, const TextList& list, int64_t owner, int most) {
  call.in["owner"] = Json::Int64(owner);
  call.in["most"] = most;
  const std::string texts = " FROM " + list.table + " WHERE " + list.where;
  if (!call.has(("SELECT 1" + texts + " LIMIT 1 OFFSET :most").c_str())) return;
  // A tenth more goes, so that not every text takes the trouble.
  const std::string sql = "DELETE FROM " + list.table + R"( WHERE rowid IN (
      SELECT no FROM (
        SELECT rowid AS no, row_number() OVER (ORDER BY rowid DESC) AS place, )" +
                          list.with + " AS other, row_number() OVER (PARTITION BY " + list.with +
                          " ORDER BY rowid DESC) AS nth" + texts + R"()
      ORDER BY place > 100, other = :owner OR other IN (
        SELECT buddy_id FROM friends WHERE user_id = :owner AND is_chosen) DESC, nth, no DESC
      LIMIT -1 OFFSET :most * 9 / 10))";
  call.change(sql.c_str());
}

std::string pageInTurn(Call& call, const char* deed, const std::string& list, bool hasSides) {
  call.in["deed"] = deed;
  const std::string seen = " FROM deeds WHERE user_id = :user_id AND deed = :deed";
  if (call.number("index") != 0)
    return "(SELECT no FROM (" + list + ") WHERE id NOT IN (SELECT target" + seen +
           ") AND no < iif(:index IN (SELECT count" + seen +
           "), 1 << 62, :index) ORDER BY no DESC LIMIT :count)";
  call.change(("DELETE" + seen).c_str());
  const std::string place = hasSides ? "iif(side = 1, 0, max(0, row_number() OVER (PARTITION BY side ORDER "
                                       "BY turn, no DESC) - (:count + 1) / 2))"
                                     : "turn";
  call.change((R"(
      INSERT INTO deeds SELECT :user_id, :deed, id, no FROM (
        SELECT id, no, side, waits + row_number() OVER (
          PARTITION BY iif(side = 0, made_from, side) ORDER BY no DESC) AS turn FROM ()" +
               list + R"()
        JOIN players ON players.user_id = writer JOIN accounts USING (account_id))
      ORDER BY )" +
               place + ", no DESC LIMIT :count")
                  .c_str());
  return "(SELECT count" + seen + ")";
}

Json::Value beyondCrowd(Call& call, const TextList& list, Crowd crowd) {
  call.in["seasoned"] = kSeasoned;
  call.in["share"] = crowd == Crowd::MadeUp ? 50 : 100;
  std::string isTheirs = FROM_ONE_HOUSE, condition;
  if (crowd == Crowd::MadeUp) {
    isTheirs = "(" MADE_TOGETHER ") = (SELECT" MADE_TOGETHER
               "FROM players JOIN accounts USING (account_id) WHERE user_id = :user_id)";
    condition =
        " AND level < :seasoned AND no > (SELECT min(no) FROM latest WHERE NOT is_theirs AND neighbour = 0)";
  }
  const std::string texts = "SELECT rowid AS no, time, " + list.with + " AS writer FROM " + list.table +
                            " WHERE " + list.where + " ORDER BY rowid DESC LIMIT " +
                            (crowd == Crowd::MadeUp ? "100" : "1000");
  return call.rows(("WITH latest AS (SELECT no, time, neighbour," KNOWN_LEVEL
                    "AS level, row_number() OVER (PARTITION BY writer ORDER BY no DESC) AS nth, row_number() "
                    "OVER (ORDER BY no DESC) AS place," +
                    isTheirs + " AS is_theirs FROM (" + texts + R"()
        JOIN players ON players.user_id = writer JOIN accounts USING (account_id))
      SELECT no FROM latest WHERE is_theirs AND time > :now - 7 * 24 * 60 * 60 AND (place <= 2 * :share OR level < :seasoned))" +
                    condition + R"(
      ORDER BY no = last_insert_rowid() DESC, nth > 5, min(level, :seasoned) DESC, no DESC LIMIT -1 OFFSET :share)")
                       .c_str());
}

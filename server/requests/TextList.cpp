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

Json::Value beyondCrowd(Call& call, const TextList& list, Crowd crowd) {
  call.in["seasoned"] = kSeasoned;
  const std::string sql = "SELECT no FROM (SELECT rowid AS no, time, " + list.with + " AS writer FROM " +
                          list.table + " WHERE " + list.where + R"( ORDER BY rowid DESC LIMIT 100)
      JOIN players ON players.user_id = writer JOIN accounts USING (account_id)
      WHERE time > :now - 7 * 24 * 60 * 60 AND)" FROM_ONE_HOUSE +
                          (crowd == Crowd::Newcomers ? "AND" KNOWN_LEVEL "< :seasoned" : "") +
                          R"(
      ORDER BY no = last_insert_rowid() DESC, min()" KNOWN_LEVEL
                          R"(, :seasoned) DESC, no DESC LIMIT -1 OFFSET 50)";
  return call.rows(sql.c_str());
}

// Lists of friends, the search for friends, the boards for everybody, and rewards for sharing.
#include <algorithm>

#include "Classes/core/Languages.h"
#include "Classes/core/PlatformIds.h"
#include "Families.h"
#include "Friends.h"
#include "Photos.h"
#include "Shared.h"
#include "server/Frame.h"

namespace {

#define CARD "players.user_id AS buddy_id, nickname, level, " USER_PHOTO

int64_t writtenToday(Call& call) { return progress(call, "TO_ALL", dayNumber(call)); }

// Lists friends or, if "relation" is 2, followers.
Outcome listFriends(Call& call) {
  neighboursChat(call);
  call.answer["msg_count"] = writtenToday(call);
  call.answer["max_msg_count"] = constant(call, "messages_to_all");
  call.give(
      call.row("SELECT user_sex AS sex_set, user_age AS age_set FROM players WHERE user_id = :user_id"));
  call.answer["buddy_list"] = call.rows(R"(
      WITH listed AS (
        SELECT buddy_id AS id, since FROM friends WHERE user_id = :user_id AND :relation <> 2
        UNION SELECT visitor_id, 86400 * max(day) FROM visits
        WHERE user_id = :user_id AND :relation = 2 AND )" BY_FOLLOWER R"( GROUP BY visitor_id),
      sorted AS (
        SELECT id, row_number() OVER (ORDER BY CASE :sort WHEN 1 THEN -level WHEN 2 THEN level
          WHEN 3 THEN -since ELSE since END, id) AS place
        FROM listed JOIN players ON players.user_id = id)
      SELECT )" CARD R"(, id AS idx FROM sorted JOIN players ON players.user_id = id
      WHERE place > ifnull((SELECT place FROM sorted WHERE id = :index), 0) ORDER BY place LIMIT :count)");
  return Ok;
}

// Lists players with this nickname first, then those whose nicknames contain it.
Outcome findByNickname(Call& call) {
  std::string name = call.text("nickname");
  name.erase(name.find_last_not_of(' ') + 1);  // phone keyboards add blanks
  if (name.empty()) return refuse();
  call.in["looks"] = looksOf(name);
  call.answer["search_list"] =
      call.rows("SELECT " CARD R"(, players.user_id + iif(looks = :looks, 0, 1 << 30) AS idx,
        EXISTS (SELECT 1 FROM friends WHERE friends.user_id = :user_id AND buddy_id = players.user_id) AS buddy_flag
      FROM players WHERE )" CAN_BE_FOUND
                R"( AND players.user_id <> :user_id AND instr(looks, :looks) > 0 AND idx > :index
      ORDER BY idx LIMIT :count)");
  return Ok;
}

Json::Value strangers(Call& call, const std::string& condition, int most) {
  call.in["most"] = most;
  const std::string sql = "SELECT " CARD R"(, 0 AS buddy_flag, players.user_id AS idx
      FROM players LEFT JOIN (SELECT no, sex, birth, nation FROM neighbourT) ON no = neighbour
      WHERE )" CAN_BE_FOUND R"( AND players.user_id <> :user_id
        AND players.user_id NOT IN (SELECT buddy_id FROM friends WHERE friends.user_id = :user_id
          UNION ALL SELECT other_id FROM blocks WHERE blocks.user_id = :user_id
          UNION ALL SELECT blocks.user_id FROM blocks WHERE other_id = :user_id)
        AND )" + condition +
                          " ORDER BY neighbour > 0, last_login DESC, players.user_id DESC LIMIT :most";
  return call.rows(sql.c_str());
}

Outcome recommend(Call& call) {
  enum { Level = 1, Often, Country, Gender, Age };
  enum { ProfileMissing = 2 };
  const int64_t type = call.number("type");
  const Json::Value me = call.row("SELECT * FROM players WHERE user_id = :user_id");
  if ((type == Country && numberOf(me["nation_type"]) == kElsewhere) ||
      (type == Gender && numberOf(me["user_sex"]) == 0) || (type == Age && numberOf(me["user_age"]) == 0))
    return refuse(ProfileMissing);
  for (const char* column : {"level", "nation_type", "user_sex", "user_age"}) call.in[column] = me[column];
  call.answer["buddy"] = strangers(call, R"(CASE :type
      WHEN 1 THEN abs(players.level - :level) <= 3
      WHEN 2 THEN neighbour > 0 OR last_login > :now - 3 * 86400
      WHEN 3 THEN ifnull(nation, players.nation_type) = :nation_type
      WHEN 4 THEN ifnull(sex, players.user_sex) = :user_sex
      WHEN 5 THEN abs(ifnull(birth, players.user_age) - :user_age) <= 5 ELSE 1 END)",
                                   30);
  return Ok;
}

Outcome recommendToday(Call& call) {
  call.answer["buddy"] = strangers(call, "1", 6);
  return Ok;
}

// Friends stay new for a minute after the game has asked for them, in case the answer got lost.
Outcome newFriends(Call& call) {
  call.answer["buddy"] = call.rows("SELECT " CARD R"(, 1 AS buddy_flag FROM friends
      JOIN players ON players.user_id = buddy_id
      WHERE friends.user_id = :user_id AND (is_new = 1 OR is_new > :now - 60) ORDER BY since DESC LIMIT 20)");
  call.change("UPDATE friends SET is_new = :now WHERE user_id = :user_id AND is_new = 1");
  return Ok;
}

Outcome writeToAll(Call& call) {
  enum { LimitReached = 2 };
  if (isBlank(call.text("text"))) return refuse();
  if (writtenToday(call) >= constant(call, "messages_to_all")) return refuse(LimitReached);
  const std::string text = oneParagraph(call.text("text"), kLongestMessage);
  for (const Json::Value& buddy : call.rows("SELECT buddy_id FROM friends WHERE user_id = :user_id")) {
    const int64_t other = numberOf(buddy["buddy_id"]);
    if (!hasBarred(call, other, call.number("user_id"), Barred::FromMessages))
      writeMessage(call, call.number("user_id"), other, text);
  }
  did(call, "TO_ALL", dayNumber(call));
  return Ok;
}

// --- The boards for everybody

#define TEXTS                                                                               \
  "SELECT no AS idx_message_id, writer_id AS user_id, nickname, text AS contents, time AS " \
  "msg_date, " USER_PHOTO                                                                   \
  ", (SELECT count(*) FROM topics AS r WHERE r.answers = topics.no) AS reply_count "        \
  "FROM topics JOIN players ON players.user_id = writer_id "

Outcome listTopics(Call& call) {
  neighboursDiscuss(call);
  Json::Value& list = call.answer["board_list"] = Json::Value(Json::arrayValue);
  const std::string notice = call.number("index") == 0 ? call.setting("board_notice") : "";
  call.answer["notice_flag"] = notice.empty() ? 0 : 1;  // 1: the first row is a notice
  if (!notice.empty()) {
    Json::Value& row = list.append(Json::Value());
    row["user_id"] = "admin";
    row["nickname"] = "Marrowgate";
    row["contents"] = notice;
  }
  for (const Json::Value& topic : call.rows(TEXTS R"(WHERE board = :msg_group AND answers = 0
      AND (:index = 0 OR no < :index) AND :language_type IN (0, language)
      AND CASE :order_type WHEN 1 THEN writer_id = :user_id
        WHEN 2 THEN no IN (SELECT answers FROM topics WHERE writer_id = :user_id) ELSE 1 END
      ORDER BY no DESC LIMIT :count)"))
    list.append(topic);
  return Ok;
}

Outcome listReplies(Call& call) {
  neighboursDiscuss(call);
  call.answer["board_list"] =
      call.rows(TEXTS R"(WHERE answers = :idx_message_id AND answers > 0 AND no > :index
      ORDER BY no LIMIT :count)");
  return Ok;
}

Outcome writeTopic(Call& call) {
  enum { EnoughForToday = 3 };
  constexpr int64_t kNews = 4, kTips = 6, kMostADay = 100;
  const int64_t board = call.number("msg_group");
  const bool isReply = call.number("idx_message_id") != 0;
  if (isBlank(call.text("contents")) || (!isReply && (board == kNews || board == kTips))) return refuse();
  if (isReply &&
      !call.has("SELECT 1 FROM topics WHERE no = :idx_message_id AND answers = 0 AND board = :msg_group"))
    return refuse();
  if (call.count("SELECT count(*) FROM topics WHERE writer_id = :user_id AND time > :now - 86400") >=
      kMostADay)
    return refuse(EnoughForToday);
  call.in["contents"] = oneParagraph(call.text("contents"), kLongestMessage);
  neighboursDiscuss(call);  // first, so that the player's own text becomes the newest
  call.change(R"(INSERT INTO topics (board, answers, writer_id, text, language, time)
      VALUES (:msg_group, :idx_message_id, :user_id, :contents, :language_type, :now))");
  return Ok;
}

Outcome eraseTopic(Call& call) {
  call.change("DELETE FROM topics WHERE no = :idx_message_id AND writer_id = :user_id");
  if (call.has("SELECT 1 FROM topics WHERE no = :idx_message_id")) return refuse();
  call.change("DELETE FROM topics WHERE answers = :idx_message_id AND answers > 0");
  return Ok;
}

// --- Rewards for having friends (kind 0), and for posts about the game and invitations to it (kind 1)

int64_t reached(Call& call) { return progress(call, call.number("kind") == 0 ? "FRIEND" : "SHARE", 0); }

Json::Value shareRewards(Call& call) {
  return call.rows(R"(SELECT shareRewardT.no AS idx_reward_info, kind, rewardType AS reward_type,
      rewardValue AS reward_value, rewardNo AS reward_id, goal AS reward_goal, goal <= :reached AS available,
      EXISTS (SELECT 1 FROM share_rewards WHERE user_id = :user_id AND reward_no = shareRewardT.no) AS reward
      FROM shareRewardT WHERE kind = :kind ORDER BY goal)",
                   {{"reached", reached(call)}});
}

Outcome tellNextReward(Call& call) {
  call.answer["available"] = false;
  call.answer["remaining_count"] = 0;
  for (const Json::Value& step : shareRewards(call)) {
    if (numberOf(step["reward"]) > 0) continue;
    call.answer["available"] = numberOf(step["available"]) > 0;
    call.answer["remaining_count"] = std::max<int64_t>(numberOf(step["reward_goal"]) - reached(call), 0);
    break;
  }
  return Ok;
}

Outcome listRewards(Call& call) {
  call.answer["reward_list"] = shareRewards(call);
  return Ok;
}

Outcome takeReward(Call& call) {
  const Json::Value step = call.row("SELECT * FROM shareRewardT WHERE no = :index AND kind = :kind");
  if (step.isNull() || numberOf(step["goal"]) > reached(call)) return refuse();
  if (call.change("INSERT OR IGNORE INTO share_rewards VALUES (:user_id, :index)") == 1)
    givePresent(call, numberOf(step["rewardType"]), numberOf(step["rewardNo"]),
                numberOf(step["rewardValue"]));
  return Ok;
}

Outcome countShare(Call& call) {
  enum { TooMany = 2 };
  if (call.text("post_id").empty()) return refuse();
  if (progress(call, "SHARED_ON", dayNumber(call)) > 0) {
    call.answer["error_msg"] = saying(call, "share_tomorrow");
    return refuse(TooMany);
  }
  did(call, "SHARED_ON", dayNumber(call));
  did(call, "SHARE", 0);
  return Ok;
}

// --- Friends on the platform that the player signs in with

constexpr char kNoPrefix[] = "";

// Answers with those friends in "user_id_list" who play ("kakao_list"), and with all friends whom the player
// has invited as often as is allowed ("noinvite_list").
template <const char* idPrefix>
Outcome relate(Call& call) {
  call.answer["kakao_list"] = call.rows(
      R"(
      SELECT value AS kakao_id, players.user_id AS buddy_id
      FROM json_each(:ids) CROSS JOIN links ON confirm_type = :service AND confirm_id = :prefix || value
        JOIN accounts USING (account_id) JOIN players USING (account_id, server_num)
      WHERE signed_up AND with_reason = 0 AND players.user_id <> :user_id
        AND EXISTS (SELECT 1 FROM players JOIN links USING (account_id) WHERE user_id = :user_id AND confirm_type = :service))",
      {{"ids", writeJson(call.in["user_id_list"])}, {"prefix", idPrefix}, {"service", kConfirmGameService}});
  call.answer["noinvite_list"] = call.rows(R"(SELECT friend AS buddy_id FROM invitations
      WHERE user_id = :user_id GROUP BY friend HAVING count(*) >= :most)",
                                           {{"most", constant(call, "invites_a_friend")}});
  return Ok;
}

Outcome mayInvite(Call& call) {
  enum { DayIsFull = 2, FriendIsFull };
  call.in["day"] = dayNumber(call);
  const Json::Value sent = call.row(R"(
      SELECT ifnull(sum(day = :day), 0) AS today, ifnull(sum(friend = :buddy_id), 0) AS this_friend
      FROM invitations WHERE user_id = :user_id)");
  if (numberOf(sent["this_friend"]) >= constant(call, "invites_a_friend")) return refuse(FriendIsFull);
  if (numberOf(sent["today"]) >= constant(call, "invites_a_day")) return refuse(DayIsFull);
  return Ok;
}

Outcome invite(Call& call) {
  if (mayInvite(call).result != Ok) return refuse();
  call.change("INSERT INTO invitations VALUES (:user_id, :buddy_id, :day)");
  did(call, "SHARE", 0);
  return Ok;
}

}  // namespace

std::vector<Request> communityRequests() {
  const Field index = number("index", 0), count = number("count", 1, 50), kind = number("kind", 0, 1),
              group = number("msg_group", 0, 7), message = number("idx_message_id", 0),
              language = number("language_type", 0, kLanguageCount), friends = texts("user_id_list", 2000),
              buddy = text("buddy_id", 256, 1);
  return {
      {"newbuddy_friend.php",
       Caller::Player,
       {index, count, number("relation"), number("sort")},
       listFriends},
      {"newbuddy_search_nick.php", Caller::Player, {text("nickname", 64, 1), index, count}, findByNickname},
      {"newbuddy_rc.php", Caller::Player, {number("type", 0, 5)}, recommend},
      {"newbuddy_rc_today.php", Caller::Player, {}, recommendToday},
      {"newadd_buddy_list.php", Caller::Player, {}, newFriends},
      {"newmsg_write_buddy.php", Caller::Player, {text("text", kLongestText)}, writeToAll},
      {"newboard_list.php",
       Caller::Player,
       {index, count, group, number("order_type", 0, 2), language},
       listTopics,
       false},
      {"newboard_detail.php", Caller::Player, {message, index, count}, listReplies},
      {"newboard_write.php",
       Caller::Player,
       {text("contents", kLongestText), group, message, language},
       writeTopic},
      {"newboard_delete.php", Caller::Player, {message}, eraseTopic},
      {"share_count.php", Caller::Player, {kind}, tellNextReward},
      {"share_reward_list.php", Caller::Player, {kind}, listRewards},
      {"newkakao_reward_update.php", Caller::Player, {kind, index}, takeReward},
      {"facebook_reward_update.php", Caller::Player, {kind, index}, takeReward},
      {"share_process.php", Caller::Player, {text("post_id")}, countShare},
      {"newkakao_relation.php", Caller::Player, {friends}, relate<kNoPrefix>},
      {"facebook_relation.php", Caller::Player, {friends}, relate<kPublishersId>},
      {"newkakao_invite_check.php", Caller::Player, {buddy}, mayInvite},
      {"newkakao_invite.php", Caller::Player, {buddy}, invite},
  };
}

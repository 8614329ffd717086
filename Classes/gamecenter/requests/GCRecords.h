// The data in answers of the game-center servers. `read` fills a record from an answer or one of its rows.
#pragma once

#include <json/json.h>

#include <cstdint>
#include <string>
#include <vector>

struct GCLoginInfo {
  std::string user_id = "0";
  bool msg_isread = false, visit_isread = false;
  void read(const Json::Value& answer);
};

struct GCBoardComment {
  int idx_visitor = 0;
  std::string user_id, nickname, text, user_photo;
  int64_t visitor_date = 0;
  bool flag_reject = false, visit_isread = false;
  void read(const Json::Value& row);
};

struct GCBoardBlockInfo {
  int idx_visitor_reject = 0;
  std::string target_id, nickname, user_photo;
  void read(const Json::Value& row);
};

struct GCMessageInfo {
  int idx_message_id = 0;
  std::string buddy_id, nickname, user_photo, msg_content;
  int64_t msg_date = 0;
  bool flag_reject = false, msg_isread = false;
  int msg_type = 0;
  void read(const Json::Value& row);
};

struct GCMessageBlockInfo {
  int idx_reject = 0;
  std::string buddy_id, nickname, user_photo;
  void read(const Json::Value& row);
};

struct GCMessageListInfo {
  int idx_message_id = 0;
  std::string msg_content;
  int64_t msg_date = 0;
  bool from_to = false, msg_isread = false;
  void read(const Json::Value& row);
};

struct GCUserInfo {
  std::string buddy_id, nickname, user_photo;
  int level = 0, idx = 0, buddy_flag = 0;
  void read(const Json::Value& row);
};

struct GCRankingInfo {
  int rank = 0;
  std::string user_id, nickname, user_photo;
  int level = 0;
  int64_t point = 0;                 // XP, gold or a count, depending on the category
  int value_type = 0, row_kind = 0;  // set by the ranking page
  void read(const Json::Value& row);
  void readOwn(const Json::Value& answer);  // the player's own row
};

struct GCBBSItemInfo {
  int idx_message_id = 0;
  std::string user_id, nickname, user_photo, contents;
  int64_t msg_date = 0;
  int notice_flag = 0, item_kind = 0, reply_count = 0;  // item_kind: 0 post, 1 reply
  void read(const Json::Value& row);
};

struct GCProfileInfo {
  std::string user_id, nickname;
  int user_sex = 0, user_age = 0;
  std::string user_state, user_photo, user_area;
  int friends = 0, following = 0, follower = 0, user_type = 0;
  int64_t user_lastlogin = 0;
  int today_visitor = -1, total_visitor = -1, nation_type = 0;
  void read(const Json::Value& answer);
};

struct GCMiniProfile : GCProfileInfo {
  int buddy_relation = 0, level = 0;  // buddy_relation 1: a friend
  void read(const Json::Value& answer);
};

struct GCRewardInfo {
  int idx_reward_info = 0, kind = 0, reward_type = 0, reward_value = 0;
  std::string name;  // the object's name, if reward_type is 3
  int reward_goal = 0;
  int state = 0;  // 0 not reached, 1 can be taken, 2 taken
  void read(const Json::Value& row);
};

struct FriendAddReward {
  bool available = false;
  int count = 0;
};

// Reads the rows of the answer's array `key`; no rows if there is no such array.
template <class Record>
std::vector<Record> readList(const Json::Value& answer, const char* key) {
  std::vector<Record> rows;
  if (!answer.isObject() || !answer[key].isArray()) return rows;
  for (const Json::Value& row : answer[key]) rows.emplace_back().read(row);
  return rows;
}

// Reads a whole number, which may be written as a text.
int gcNumber(const Json::Value& object, const char* key, int fallback = 0);
inline bool gcFlag(const Json::Value& object, const char* key) { return gcNumber(object, key) != 0; }

#include "gamecenter/requests/GCRecords.h"

#include <cstdlib>

#include "data/DataManager.h"
#include "engine/base/Value.h"

int gcNumber(const Json::Value& object, const char* key, int fallback) {
  const Json::Value& value = Value::member(object, key);
  if (value.isNull()) return fallback;
  return Value::toInteger(std::strtoll(Value::text(value).c_str(), nullptr, 10));
}

namespace {

int get(const Json::Value& object, const char* key, int old) { return gcNumber(object, key, old); }
int64_t get(const Json::Value& object, const char* key, int64_t old) {
  return Value::number(object, key, old);
}
bool get(const Json::Value& object, const char* key, bool) { return gcFlag(object, key); }
std::string get(const Json::Value& object, const char* key, const std::string& old) {
  return Value::text(object, key, old);
}

struct Reader {
  const Json::Value& object;
  template <class Field>
  Reader& operator()(const char* key, Field& field) {
    field = get(object, key, field);
    return *this;
  }
};

}  // namespace

void GCLoginInfo::read(const Json::Value& answer) {
  Reader{answer}("user_id", user_id)("msg_isread", msg_isread)("visit_isread", visit_isread);
}

void GCBoardComment::read(const Json::Value& row) {
  Reader{row}("idx_visitor", idx_visitor)("user_id", user_id)("nickname", nickname)("text", text)(
      "user_photo", user_photo)("visitor_date", visitor_date)("flag_reject", flag_reject)("visit_isread",
                                                                                          visit_isread);
}

void GCBoardBlockInfo::read(const Json::Value& row) {
  Reader{row}("idx_visitor_reject", idx_visitor_reject)("target_id", target_id)("nickname", nickname)(
      "user_photo", user_photo);
}

void GCMessageInfo::read(const Json::Value& row) {
  Reader{row}("idx_message_id", idx_message_id)("buddy_id", buddy_id)("nickname", nickname)(
      "user_photo", user_photo)("msg_content", msg_content)("msg_date", msg_date)("flag_reject", flag_reject)(
      "msg_isread", msg_isread)("msg_type", msg_type);
}

void GCMessageBlockInfo::read(const Json::Value& row) {
  Reader{row}("idx_reject", idx_reject)("buddy_id", buddy_id)("nickname", nickname)("user_photo", user_photo);
}

void GCMessageListInfo::read(const Json::Value& row) {
  Reader{row}("idx_message_id", idx_message_id)("msg_content", msg_content)("msg_date", msg_date)(
      "from_to", from_to)("msg_isread", msg_isread);
}

void GCUserInfo::read(const Json::Value& row) {
  Reader{row}("buddy_id", buddy_id)("nickname", nickname)("user_photo", user_photo)("level", level)(
      "idx", idx)("buddy_flag", buddy_flag);
}

void GCRankingInfo::read(const Json::Value& row) {
  Reader{row}("rank", rank)("user_id", user_id)("nickname", nickname)("user_photo", user_photo)(
      "level", level)("point", point);
}

void GCRankingInfo::readOwn(const Json::Value& answer) {
  Reader{answer}("my_rank", rank)("my_id", user_id)("my_nickname", nickname)("my_photo", user_photo)(
      "my_level", level)("my_point", point);
}

void GCBBSItemInfo::read(const Json::Value& row) {
  Reader{row}("idx_message_id", idx_message_id)("user_id", user_id)("nickname", nickname)(
      "contents", contents)("msg_date", msg_date)("user_photo", user_photo)("reply_count", reply_count);
}

void GCProfileInfo::read(const Json::Value& answer) {
  Reader{answer}("user_id", user_id)("nickname", nickname)("user_sex", user_sex)("user_age", user_age)(
      "user_state", user_state)("user_photo", user_photo)("user_area", user_area)("friend", friends)(
      "following", following)("follower", follower)("user_lastlogin", user_lastlogin)("user_type", user_type)(
      "today_visitor", today_visitor)("total_visitor", total_visitor)("nation_type", nation_type);
}

void GCMiniProfile::read(const Json::Value& answer) {
  GCProfileInfo::read(answer);
  int relation = gcNumber(answer, "buddy_relation");
  buddy_relation = relation == 1 || relation == 3 ? 1 : 0;
  level = gcNumber(answer, "level");
}

void GCRewardInfo::read(const Json::Value& row) {
  Reader{row}("idx_reward_info", idx_reward_info)("kind", kind)("reward_type", reward_type)(
      "reward_value", reward_value)("reward_goal", reward_goal);
  if (reward_type == 3) {
    const auto* object = DataManager::Instance().getFixedObjData(gcNumber(row, "reward_id"));
    if (object) name = object->getName();
  }
  state = gcNumber(row, "reward") >= 1 ? 2 : gcNumber(row, "available") >= 1 ? 1 : 0;
}

#include "gamecenter/requests/GCPageRequests.h"

#include <algorithm>

#include "core/MyUtil.h"
#include "engine/base/Value.h"
#include "gamecenter/core/GCGameCenterInfo.h"
#include "platform/PlatformCalls.h"

namespace {

using Server = GCBaseRequest::Server;

const char* byEdition(const char* publisher, const char* other) {
  return isPublisherEdition() ? publisher : other;
}

struct Unsent {
  std::string text;
  uint32_t key;
};
std::map<std::string, Unsent> unsentTexts;  // by GCTextRequest::address

FriendAddReward addReward(const Json::Value& answer, const char* countKey) {
  return {Value::truth(answer, "available"), Value::integer(answer, countKey)};
}

}  // namespace

void GCCodedRequest::onResult(int code, const Json::Value&) {
  if (code == good_) return OnOk();
  OnFail(code);
}

std::string GCTextRequest::address() {
  Json::Value to = GetData();
  for (const char* other : {"user_key", "key", field_}) to.removeMember(other);
  return GetUrl() + Value::write(to);
}

std::string GCTextRequest::Unsent() {
  const auto unsent = unsentTexts.find(address());
  return unsent == unsentTexts.end() ? "" : unsent->second.text;
}

void GCTextRequest::Write(const std::string& text) {
  auto& unsent = unsentTexts[address()];
  // After a lost answer the same text keeps its key, so that the server accepts the text only once.
  if (unsent.text != text) unsent = {text, MyUtil::gettimekey()};
  GetData()[field_] = text;
  GetData()["key"] = unsent.key;
}

void GCTextRequest::onResult(int code, const Json::Value& answer) {
  if (code == good_)
    unsentTexts.erase(address());
  else  // a new key, since the server answers the old one with the same refusal
    unsentTexts[address()].key = MyUtil::gettimekey();
  GCCodedRequest::onResult(code, answer);
}

GCBaseRewardUpdateHandler::GCBaseRewardUpdateHandler()
    : GCOkRequest("GCBaseRewardUpdateHandler", Server::Login,
                  byEdition("facebook_reward_update", "newkakao_reward_update")) {}

GCBaseBoardListHandler::GCBaseBoardListHandler()
    : GCBaseRequest("GCBaseBoardListHandler", Server::Login, "newvisitor_list") {}
void GCBaseBoardListHandler::onResult(int code, const Json::Value& answer) {
  std::vector<GCBoardComment> rows;
  if (code == Result::Ok || code == 2) rows = readList<GCBoardComment>(answer, "visitor_list");
  if (code == Result::Ok) return OnOk(rows, false);
  for (GCBoardComment& row : rows) row.flag_reject = false;
  OnOk(rows, gcNumber(answer, "flag_reject") == 1);
}

GCBaseUserDataHandler::GCBaseUserDataHandler()
    : GCBaseRequest("GCBaseUserDataHandler", Server::Login, "buddy_msg_info") {}
void GCBaseUserDataHandler::onResult(int code, const Json::Value& answer) {
  if (code != Result::Ok) return OnError();
  OnOk(Value::text(answer, "nickname", "0"), Value::text(answer, "buddy_photo", "0"),
       gcNumber(answer, "flag_reject"));
}

GCBaseGetMsgIsReadHandler::GCBaseGetMsgIsReadHandler()
    : GCBaseRequest("GCBaseGetMsgIsReadHandler", Server::Login, "newmsg_getisread") {}
void GCBaseGetMsgIsReadHandler::onResult(int code, const Json::Value& answer) {
  if (code != Result::Ok) return OnFail();
  OnOk(gcFlag(answer, "isread_flag"));
}

GCBaseUpdateNewHandler::GCBaseUpdateNewHandler()
    : GCBaseRequest("GCBaseUpdateNewHandler", Server::Login, "newget_readflag") {}
void GCBaseUpdateNewHandler::onResult(int code, const Json::Value& answer) {
  if (code != Result::Ok) return OnFail();
  OnOk(gcFlag(answer, "msg_isread"), gcFlag(answer, "visit_isread"));
}

GCBaseProfileHandler::GCBaseProfileHandler()
    : GCBaseRequest("GCBaseProfileHandler", Server::Login, "newprofile_data") {}
void GCBaseProfileHandler::onResult(int code, const Json::Value& answer) {
  GCProfileInfo profile;
  profile.read(answer);
  if (code != Result::Ok) return OnFail();
  OnOk(profile);
}

GCBaseMiniProfileHandler::GCBaseMiniProfileHandler()
    : GCBaseRequest("GCBaseMiniProfileHandler", Server::Login, "newprofile_mini") {}
void GCBaseMiniProfileHandler::onResult(int code, const Json::Value& answer) {
  GCMiniProfile profile;
  profile.read(answer);
  if (code != Result::Ok) return OnFail(code);
  OnOk(profile);
}

GCBaseFriendListHandler::GCBaseFriendListHandler()
    : GCBaseRequest("GCBaseFriendListHandler", Server::Login, "newbuddy_friend") {}
void GCBaseFriendListHandler::onResult(int code, const Json::Value& answer) {
  GCGameCenterInfo::Instance().SetSexState(gcNumber(answer, "sex_set"));
  GCGameCenterInfo::Instance().SetAgeState(gcNumber(answer, "age_set"));
  const int limit = std::max(0, gcNumber(answer, "max_msg_count")),
            written = std::clamp(gcNumber(answer, "msg_count"), 0, limit);
  std::vector<GCUserInfo> friends;
  if (code == Result::Ok) friends = readList<GCUserInfo>(answer, "buddy_list");
  OnOk(friends, limit - written, limit);
}

GCBaseUserRelationHandler::GCBaseUserRelationHandler()
    : GCBaseRequest("GCBaseUserRelationHandler", Server::Login,
                    byEdition("facebook_relation", "newkakao_relation")) {}
void GCBaseUserRelationHandler::onResult(int code, const Json::Value& answer) {
  std::map<std::string, std::string> users;
  std::set<std::string> excluded;
  const Json::Value& linked = Value::member(answer, "kakao_list");
  for (size_t i = 0; code == Result::Ok && linked.isArray() && i < linked.size(); ++i) {
    const Json::Value& row = Value::element(linked, i);
    users[Value::text(row, "kakao_id")] = Value::text(row, "buddy_id");
  }
  const Json::Value& barred = Value::member(answer, "noinvite_list");
  for (size_t i = 0; code == Result::Ok && barred.isArray() && i < barred.size(); ++i) {
    excluded.insert(Value::text(Value::element(barred, i), "buddy_id"));
  }
  OnOk(users, excluded);
}

GCBaseKakaoInviteCheckHandler::GCBaseKakaoInviteCheckHandler()
    : GCBaseRequest("GCBaseKakaoInviteCheckHandler", Server::Login, "newkakao_invite_check") {}
void GCBaseKakaoInviteCheckHandler::onResult(int code, const Json::Value&) {
  if (code == 0) return OnFail();
  OnOk(code);
}

GCBaseRankingHandler::GCBaseRankingHandler()
    : GCBaseRequest("GCBaseRankingHandler", Server::Login, "newrank_data") {}
void GCBaseRankingHandler::onResult(int code, const Json::Value& answer) {
  std::vector<GCRankingInfo> rows;
  if (code == Result::Ok) rows = readList<GCRankingInfo>(answer, "rank_list");
  switch (Value::integer(answer, "myrank_flag")) {
    case 1: {
      GCRankingInfo own;
      own.readOwn(answer);
      return OnOkWithMyRank(rows, own);
    }
    case 2:
      return OnOkWithNoMyRank(rows, Value::integer(answer, "after_day"));
    default:
      return OnOk(rows);
  }
}

GCBaseBBSListHandler::GCBaseBBSListHandler()
    : GCBaseRequest("GCBaseBBSListHandler", Server::Login, "newboard_list") {}
void GCBaseBBSListHandler::onResult(int code, const Json::Value& answer) {
  // The first row may be a notice.
  std::vector<GCBBSItemInfo> rows = readList<GCBBSItemInfo>(answer, "board_list");
  bool notice = gcNumber(answer, "notice_flag") == 1 && !rows.empty();
  if (code != Result::Ok) rows.resize(notice ? 1 : 0);
  if (notice) {
    rows[0].notice_flag = 1;
    rows[0].reply_count = 0;
  }
  OnOk(rows);
}

GCBaseBBSReplyHandler::GCBaseBBSReplyHandler()
    : GCBaseRequest("GCBaseBBSReplyHandler", Server::Login, "newboard_detail") {}
void GCBaseBBSReplyHandler::onResult(int code, const Json::Value& answer) {
  std::vector<GCBBSItemInfo> rows;
  if (code == Result::Ok) rows = readList<GCBBSItemInfo>(answer, "board_list");
  for (GCBBSItemInfo& row : rows) {
    row.item_kind = 1;
    row.reply_count = 0;
  }
  OnOk(rows);
}

GCBaseFacebookShareHandler::GCBaseFacebookShareHandler()
    : GCBaseRequest("GCBaseFacebookShareHandler", Server::Login, "share_process") {}
void GCBaseFacebookShareHandler::onResult(int code, const Json::Value& answer) {
  enum { Ok = 1, LimitReached };
  if (code == Ok) return OnOk();
  if (code == LimitReached) return OnLimit(Value::text(answer, "error_msg", "0"));
  OnFail();
}

GCShareCount::GCShareCount() : GCBaseRequest("GCShareCount", Server::Login, "share_count") {}
void GCShareCount::onResult(int code, const Json::Value& answer) {
  if (code != Result::Ok) return OnFail();
  OnOk(addReward(answer, "remaining_count"));
}

GCBaseNextFriendAddRewardHandler::GCBaseNextFriendAddRewardHandler()
    : GCBaseRequest("GCBaseNextFriendAddRewardHandler", Server::Login, "share_reward_list") {}
void GCBaseNextFriendAddRewardHandler::onResult(int code, const Json::Value& answer) {
  if (code != Result::Ok) return OnFail();
  OnOk(addReward(answer, "reward_remain"));
}

GCBaseRewardViewHandler::GCBaseRewardViewHandler()
    : GCBaseRequest("GCBaseRewardViewHandler", Server::Login, "share_reward_list") {}
void GCBaseRewardViewHandler::onResult(int code, const Json::Value& answer) {
  if (code != Result::Ok) return OnFail();
  OnOk(readList<GCRewardInfo>(answer, "reward_list"));
}

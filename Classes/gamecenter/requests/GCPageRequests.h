// The requests of the game-center pages: board, messages, profiles, friends, ranking, posts, sharing. A
// page's own class overrides `OnOk`, which gets the answer's data.
#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "gamecenter/requests/GCBaseRequest.h"
#include "gamecenter/requests/GCRecords.h"

// `onResult` calls OnOk for the result `good`, otherwise OnFail.
class GCCodedRequest : public GCBaseRequest {
 public:
  GCCodedRequest(const char* name, const char* endpoint, int good)
      : GCBaseRequest(name, Server::Login, endpoint), good_(good) {}
  virtual void OnOk() {}
  using RequestHandlerNode::OnFail;
  virtual void OnFail(int code) {}

 protected:
  void onResult(int code, const Json::Value& answer) override;
  const int good_;
};

// Sends a text to players or a board, and keeps the text until the server has accepted it. Call `SetData`
// before `Unsent` and `Write`.
class GCTextRequest : public GCCodedRequest {
 public:
  // `field`: the name of the text in the request.
  GCTextRequest(const char* name, const char* endpoint, int good, const char* field = "text")
      : GCCodedRequest(name, endpoint, good), field_(field) {}
  std::string Unsent();  // the text that the server has not accepted yet; empty if there is none
  void Write(const std::string& text);  // puts the text into `GetData()`, but does not send it

 protected:
  void onResult(int code, const Json::Value& answer) override;

 private:
  std::string address();
  const char* field_;
};

// Asks for a list. `OnOk` gets its rows, or none after a refusal.
template <class Record>
class GCListRequest : public GCBaseRequest {
 public:
  GCListRequest(const char* name, const char* endpoint, const char* list)
      : GCBaseRequest(name, Server::Login, endpoint), list_(list) {}
  virtual void OnOk(std::vector<Record>& rows) {}

 protected:
  void onResult(int code, const Json::Value& answer) override {
    std::vector<Record> rows;
    if (code == Result::Ok) rows = readList<Record>(answer, list_);
    OnOk(rows);
  }

 private:
  const char* list_;
};

class GCBaseBoardDeleteHandler : public GCOkRequest {
 public:
  GCBaseBoardDeleteHandler() : GCOkRequest("GCBaseBoardDeleteHandler", Server::Login, "newvisitor_delete") {}
};

class GCBaseBoardBlockHandler : public GCOkRequest {
 public:
  GCBaseBoardBlockHandler() : GCOkRequest("GCBaseBoardBlockHandler", Server::Login, "newvisitor_reject") {}
};

class GCBaseBoardUnblockHandler : public GCOkRequest {
 public:
  GCBaseBoardUnblockHandler()
      : GCOkRequest("GCBaseBoardUnblockHandler", Server::Login, "newvisitor_reject_lift") {}
};

class GCBaseMessageUnblockHandler : public GCOkRequest {
 public:
  GCBaseMessageUnblockHandler()
      : GCOkRequest("GCBaseMessageUnblockHandler", Server::Login, "newmsg_unblock") {}
};

class GCBaseMessageBlockHandler : public GCOkRequest {
 public:
  GCBaseMessageBlockHandler() : GCOkRequest("GCBaseMessageBlockHandler", Server::Login, "newmsg_block") {}
};

class GCBaseMessageDeleteHandler : public GCOkRequest {
 public:
  GCBaseMessageDeleteHandler()
      : GCOkRequest("GCBaseMessageDeleteHandler", Server::Login, "newmsg_userdelete") {}
};

class GCBaseBBSDeleteHandler : public GCOkRequest {
 public:
  GCBaseBBSDeleteHandler() : GCOkRequest("GCBaseBBSDeleteHandler", Server::Login, "newboard_delete") {}
};

class GCBaseKakaoInviteHandler : public GCOkRequest {
 public:
  GCBaseKakaoInviteHandler() : GCOkRequest("GCBaseKakaoInviteHandler", Server::Login, "newkakao_invite") {}
};

class GCBaseProfileUpdateHandler : public GCOkRequest {
 public:
  GCBaseProfileUpdateHandler()
      : GCOkRequest("GCBaseProfileUpdateHandler", Server::Login, "newprofile_modify") {}
};

class GCBaseFriendDeleteHandler : public GCOkRequest {
 public:
  GCBaseFriendDeleteHandler() : GCOkRequest("GCBaseFriendDeleteHandler", Server::Login, "newbuddy_delete") {}
};

class GCBaseRewardUpdateHandler : public GCOkRequest {
 public:
  GCBaseRewardUpdateHandler();
};

class GCBaseBoardWriteHandler : public GCTextRequest {
 public:
  GCBaseBoardWriteHandler() : GCTextRequest("GCBaseBoardWriteHandler", "newvisitor_write", 1) {}
};

class GCBaseBBSWriteHandler : public GCTextRequest {
 public:
  GCBaseBBSWriteHandler() : GCTextRequest("GCBaseBBSWriteHandler", "newboard_write", 1, "contents") {}
};

class GCBaseAddFriendHandler : public GCCodedRequest {
 public:
  GCBaseAddFriendHandler() : GCCodedRequest("GCBaseAddFriendHandler", "newbuddy_add", 1) {}
};

class GCBaseMessageWriteHandler : public GCTextRequest {
 public:
  GCBaseMessageWriteHandler() : GCTextRequest("GCBaseMessageWriteHandler", "newmsg_write", 2) {}
};

class GCBaseBlockListHandler : public GCListRequest<GCBoardBlockInfo> {
 public:
  GCBaseBlockListHandler()
      : GCListRequest("GCBaseBlockListHandler", "newvisitor_reject_list", "reject_array") {}
};

class GCBaseMessageListHandler : public GCListRequest<GCMessageInfo> {
 public:
  GCBaseMessageListHandler() : GCListRequest("GCBaseMessageListHandler", "newmsg_userlist", "msg_list") {}
};

class GCBaseMsgDialogtHandler : public GCListRequest<GCMessageListInfo> {
 public:
  GCBaseMsgDialogtHandler() : GCListRequest("GCBaseMsgDialogtHandler", "newmsg_list", "msg_list") {}
};

class GCBaseMessageBlockListHandler : public GCListRequest<GCMessageBlockInfo> {
 public:
  GCBaseMessageBlockListHandler()
      : GCListRequest("GCBaseMessageBlockListHandler", "newmsg_blocklist", "reject_array") {}
};

class GCBaseNickNameSearchHandler : public GCListRequest<GCUserInfo> {
 public:
  GCBaseNickNameSearchHandler()
      : GCListRequest("GCBaseNickNameSearchHandler", "newbuddy_search_nick", "search_list") {}
};

class GCBaseBoardListHandler : public GCBaseRequest {
 public:
  GCBaseBoardListHandler();
  virtual void OnOk(const std::vector<GCBoardComment>& rows, bool rejected) {}

 protected:
  void onResult(int code, const Json::Value& answer) override;
};

class GCBaseUserDataHandler : public GCBaseRequest {
 public:
  GCBaseUserDataHandler();
  virtual void OnOk(const std::string& nickname, const std::string& photo, int rejected) {}

 protected:
  void onResult(int code, const Json::Value& answer) override;
};

class GCBaseGetMsgIsReadHandler : public GCBaseRequest {
 public:
  GCBaseGetMsgIsReadHandler();
  virtual void OnOk(bool isRead) {}

 protected:
  void onResult(int code, const Json::Value& answer) override;
};

class GCBaseUpdateNewHandler : public GCBaseRequest {
 public:
  GCBaseUpdateNewHandler();
  void OnFail() override {}
  virtual void OnOk(bool message, bool board) {}

 protected:
  void onResult(int code, const Json::Value& answer) override;
};

class GCBaseProfileHandler : public GCBaseRequest {
 public:
  GCBaseProfileHandler();
  virtual void OnOk(const GCProfileInfo& profile) {}

 protected:
  void onResult(int code, const Json::Value& answer) override;
};

class GCBaseMiniProfileHandler : public GCBaseRequest {
 public:
  GCBaseMiniProfileHandler();
  virtual void OnOk(const GCMiniProfile& profile) {}
  using RequestHandlerNode::OnFail;
  virtual void OnFail(int code) {}

 protected:
  void onResult(int code, const Json::Value& answer) override;
};

class GCBaseFriendListHandler : public GCBaseRequest {
 public:
  GCBaseFriendListHandler();
  virtual void OnOk(const std::vector<GCUserInfo>& friends, int messagesLeft, int messageLimit) {}

 protected:
  void onResult(int code, const Json::Value& answer) override;
};

class GCBaseUserRelationHandler : public GCBaseRequest {
 public:
  GCBaseUserRelationHandler();
  // `users`: finds a friend's user id in the game by the friend's id at the platform. `excluded`: the
  // `hashed_talk_user_id` of each friend who may not be invited.
  virtual void OnOk(const std::map<std::string, std::string>& users, const std::set<std::string>& excluded) {}

 protected:
  void onResult(int code, const Json::Value& answer) override;
};

class GCBaseKakaoInviteCheckHandler : public GCBaseRequest {
 public:
  GCBaseKakaoInviteCheckHandler();
  virtual void OnOk(int code) {}

 protected:
  void onResult(int code, const Json::Value& answer) override;
};

class GCBaseRankingHandler : public GCBaseRequest {
 public:
  GCBaseRankingHandler();
  virtual void OnOk(const std::vector<GCRankingInfo>& rows) {}
  virtual void OnOkWithMyRank(const std::vector<GCRankingInfo>& rows, const GCRankingInfo& own) {}
  virtual void OnOkWithNoMyRank(const std::vector<GCRankingInfo>& rows, int afterDay) {}

 protected:
  void onResult(int code, const Json::Value& answer) override;
};

class GCBaseBBSListHandler : public GCBaseRequest {
 public:
  GCBaseBBSListHandler();
  virtual void OnOk(const std::vector<GCBBSItemInfo>& rows) {}

 protected:
  void onResult(int code, const Json::Value& answer) override;
};

class GCBaseBBSReplyHandler : public GCBaseRequest {
 public:
  GCBaseBBSReplyHandler();
  virtual void OnOk(const std::vector<GCBBSItemInfo>& rows) {}

 protected:
  void onResult(int code, const Json::Value& answer) override;
};

class GCBaseFacebookShareHandler : public GCBaseRequest {
 public:
  GCBaseFacebookShareHandler();
  virtual void OnOk() {}
  virtual void OnLimit(const std::string& message) {}

 protected:
  void onResult(int code, const Json::Value& answer) override;
};

class GCShareCount : public GCBaseRequest {
 public:
  GCShareCount();
  virtual void OnOk(const FriendAddReward& reward) {}

 protected:
  void onResult(int code, const Json::Value& answer) override;
};

class GCBaseNextFriendAddRewardHandler : public GCBaseRequest {
 public:
  GCBaseNextFriendAddRewardHandler();
  virtual void OnOk(const FriendAddReward& reward) {}

 protected:
  void onResult(int code, const Json::Value& answer) override;
};

class GCBaseRewardViewHandler : public GCBaseRequest {
 public:
  GCBaseRewardViewHandler();
  virtual void OnOk(const std::vector<GCRewardInfo>& rewards) {}

 protected:
  void onResult(int code, const Json::Value& answer) override;
};

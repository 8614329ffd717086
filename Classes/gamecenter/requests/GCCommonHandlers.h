// Requests that send a message, write a post or add a friend, and tell the player why the server refuses.
#pragma once

#include "gamecenter/requests/GCPageRequests.h"

class GCCommonWriteHandler : public GCBaseMessageWriteHandler {
 public:
  using RequestHandlerNode::OnFail;
  void OnFail(int code) override;

 protected:
  static int textOf(int code);  // the number of the text that explains the refusal `code`
};

class GCCommonAddFriendHandler : public GCBaseAddFriendHandler {
 public:
  using RequestHandlerNode::OnFail;
  void OnFail(int code) override;
  void UpdateCurrHomeUserState();  // notes the friendship if the player is visiting the new friend
};

class GCCommonBBSWriteHandler : public GCBaseBBSWriteHandler {
 public:
  using RequestHandlerNode::OnFail;
  void OnFail(int code) override;
};

// Requests that several pages use. They tell the player when the server refuses a message, post or friend.
#pragma once

#include "gamecenter/requests/GCPageRequests.h"

class GCCommonWriteHandler : public GCBaseMessageWriteHandler {
 public:
  using RequestHandlerNode::OnFail;
  void OnFail(int code) override;

 protected:
  static int textOf(int code);  // the number of the text for a refusal
};

class GCCommonAddFriendHandler : public GCBaseAddFriendHandler {
 public:
  using RequestHandlerNode::OnFail;
  void OnFail(int code) override;
  void UpdateCurrHomeUserState();  // if the new friend is being visited, marks them as a friend
};

class GCCommonBBSWriteHandler : public GCBaseBBSWriteHandler {
 public:
  using RequestHandlerNode::OnFail;
  void OnFail(int code) override;
};

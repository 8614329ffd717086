// What all pages say when a message, a post or a new friend is refused.
#pragma once

#include "gamecenter/requests/GCPageRequests.h"

class GCCommonWriteHandler : public GCBaseMessageWriteHandler {
 public:
  using RequestHandlerNode::OnFail;
  void OnFail(int code) override;

 protected:
  static int textOf(int code);  // the number of what a refusal says
};

class GCCommonAddFriendHandler : public GCBaseAddFriendHandler {
 public:
  using RequestHandlerNode::OnFail;
  void OnFail(int code) override;
  void UpdateCurrHomeUserState();  // the restaurant being visited may be the new friend's
};

class GCCommonBBSWriteHandler : public GCBaseBBSWriteHandler {
 public:
  using RequestHandlerNode::OnFail;
  void OnFail(int code) override;
};

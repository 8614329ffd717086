// Requests that all pages share, with the notices for a refused message, post or friend.
#pragma once

#include "gamecenter/requests/GCPageRequests.h"

class GCCommonWriteHandler : public GCBaseMessageWriteHandler {
 public:
  using RequestHandlerNode::OnFail;
  void OnFail(int code) override;

 protected:
  static int textOf(int code);  // the number of the notice for a refusal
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

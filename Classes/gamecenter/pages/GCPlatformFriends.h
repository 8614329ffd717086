// The player's friends on the platform that the player signs in with: who plays here can become a friend in
// the game, the others can be invited. The edition publisher's platform has no invitations: there the player
// shares a story with everybody.
#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "gamecenter/pages/GCPlayers.h"
#include "platform/SocialService.h"

class GCRewardBar;

struct GCKakaoNodeData {
  SocialUserInfo user;
  bool isAppUser = false, isInvitable = false;
};

class GCKakaoFriendNode : public GCNickSearchNode {
 public:
  bool Init(const GCKakaoNodeData& data);
  void Added() override;

 private:
  void ask();
  void check();
  void checked(int code);
  void sent(int done);
  bool refused();
  void invited();
  void showInvited();
  void showRefusal();
  void showState(Node* state);
  SocialUserInfo user_;
  Ptr<Node> state_;  // of an invitation
};

class GCKakaoFriendLayer : public GCPlayersPage {
 public:
  static GCKakaoFriendLayer* Layer();
  bool Init();
  void onEnter() override;
  void ReqMore() override;
  void ReqRewardStatus();

 private:
  GCPagedLayer* cards() const override { return grid_.get(); }
  void addRewards();
  void askWhoPlays(int done);
  void show(const std::map<std::string, std::string>& players, const std::set<std::string>& excluded);
  Ptr<GCList2Layer<GCKakaoFriendNode, GCMoreNode<GCPlayersPage>, GCKakaoNodeData>> grid_;
  Ptr<GCRewardBar> rewards_;  // for invitations
  std::vector<GCKakaoNodeData> friends_;
  size_t shown_ = 0;
};

// The page where the player adds friends from the social platform, or invites them to the game.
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
  void askToInvite();
  void requestPermission();
  void sendInvitation(int permission);
  void countInvitation(int done);
  void showCounted();
  bool showFailure();
  void showInvited();
  void showRefusal();
  void showState(Node* state);
  SocialUserInfo user_;
  Ptr<Node> state_;  // the invite button, or the mark that replaces it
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
  void requestPlayers(int done);
  void show(const std::map<std::string, std::string>& players, const std::set<std::string>& excluded);
  Ptr<GCList2Layer<GCKakaoFriendNode, GCMoreNode<GCPlayersPage>, GCKakaoNodeData>> grid_;
  Ptr<GCRewardBar> rewards_;  // null in the publisher's edition
  std::vector<GCKakaoNodeData> friends_;
  size_t shown_ = 0;
};

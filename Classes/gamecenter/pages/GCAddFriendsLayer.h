// The first tab of the community: friends, followed players and followers, with buttons to find more.
#pragma once

#include <string>
#include <vector>

#include "engine/graphics/Label.h"
#include "engine/ui/Menu.h"
#include "gamecenter/pages/GCMiniProfile.h"
#include "gamecenter/pages/GCTabLayer.h"
#include "gamecenter/requests/GCRecords.h"
#include "gamecenter/widgets/GCList.h"

class GCRewardBar;

class GCUserInfoNode : public Node {
 public:
  bool Init(const GCUserInfo& player);
  const std::string& GetID() const { return player_.buddy_id; }
  int GetIndex() const { return player_.idx; }
  void Activate() { GCMiniProfileHandler::Open(this, player_.buddy_id); }

 private:
  GCUserInfo player_;
};

class GCAddFriendsLayer : public GCTabLayer, public GCFriendStateDelegate {
 public:
  static GCAddFriendsLayer* Layer();
  bool Init();
  void Active() override;
  void UpdateFriendState(const std::string& userId, int relation) override;
  void ReqMore();
  void PageClosed(bool friendsChanged);

 private:
  enum Tab { kFriends, kFollowing, kFollowers, kTabs };
  void showTab(int tab);
  void reload(int sort);
  void requestPlayers(int index, int count);
  void chooseSort();
  void addPlatformButton();
  void openPage(::Layer* page);
  void writeToAll();
  void messageSent();
  void setMessages(int left, int limit);

  std::vector<Ptr<ToggleItem>> toggles_;
  std::vector<Ptr<MenuItem>> sorts_;
  Ptr<GCList2LayerEx<GCUserInfoNode, GCMoreNode<GCAddFriendsLayer>, GCUserInfo>> list_;
  Ptr<GCRewardBar> rewards_;
  Ptr<Label> messages_;
  WeakPtr<Node> page_;  // the page that a button of this tab has opened
  int tab_ = kFriends, sort_ = 0, messagesLeft_ = 0, messageLimit_ = 0;
};

// The mini profile: a small card about another player, with buttons to add a friend, write and visit.
#pragma once

#include <string>

#include "engine/scene/Layer.h"
#include "engine/ui/Menu.h"
#include "gamecenter/requests/GCPageRequests.h"

// A page that shows which players are friends, or their messages. When the player has added or removed a
// friend or written a message in a mini profile over the page, closing the mini profile calls
// UpdateFriendState.
class GCFriendStateDelegate {
 public:
  virtual ~GCFriendStateDelegate() = default;
  virtual void UpdateFriendState(const std::string& userId, int relation) = 0;  // `relation` 1: a friend
};

// Requests a player's profile, then opens the mini profile, unless `opener` has been removed meanwhile.
class GCMiniProfileHandler : public GCBaseMiniProfileHandler {
 public:
  static void Open(Node* opener, const std::string& userId);
  void OnOk(const GCMiniProfile& profile) override;
  using RequestHandlerNode::OnFail;
  void OnFail(int code) override;
};

class GCMiniProfileLayer : public ColorLayer {
 public:
  static GCMiniProfileLayer* Layer(const GCMiniProfile& profile);
  bool Init(const GCMiniProfile& profile);

  void SetFriendMenu() { showActions(true); }
  void SetNoFriendMenu() { showActions(false); }
  void AddFriend(Node* sender);
  void DelFriend(Node* sender);
  void Write(Node* sender);
  void Visit(Node* sender);
  void Close(Node* sender);
  void FriendAdded();
  void FriendsChange() { changed_ = true; }

  bool onTouchBegan(Touch* touch) override { return true; }
  bool onKeyReleased(Key key) override;
  void onExit() override;

 private:
  void showActions(bool isFriend);
  void friendRemoved();
  void showAsFriend(float elapsed);
  void endBusy();

  GCMiniProfile profile_;
  bool changed_ = false, busy_ = false;
  Ptr<Node> actions_;
};

void showMiniProfile(const std::string& userId);

// True for the game's own account, which writes to players but cannot be answered.
inline bool isAdmin(const std::string& userId) { return userId == "admin" || userId == "Admin"; }

// The small card of another player, with buttons to make friends, to write and to visit.
#pragma once

#include <string>

#include "engine/scene/Layer.h"
#include "engine/ui/Menu.h"
#include "gamecenter/requests/GCPageRequests.h"

// A page that shows who is a friend. A mini profile that closes after a change calls UpdateFriendState.
class GCFriendStateDelegate {
 public:
  virtual ~GCFriendStateDelegate() = default;
  virtual void UpdateFriendState(const std::string& userId, int relation) = 0;  // 1: is a friend
};

// Requests the profile of another player and opens the card over the game-center page, or over the game.
// Nothing opens if `opener` is removed before the answer.
class GCMiniProfileHandler : public GCBaseMiniProfileHandler {
 public:
  static void Open(Node* opener, const std::string& userId);
  void OnOk(const GCMiniProfile& profile) override;
  using RequestHandlerNode::OnFail;
  void OnFail(int code) override;
};

// The card. The page behind it gets neither touches nor the back key.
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
  void FriendsChange() { changed_ = true; }  // notes that the friends may have changed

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

// Opens the card from the game scene or its windows.
void showMiniProfile(const std::string& userId);

// True for the game's own account, which writes to players but cannot be answered.
inline bool isAdmin(const std::string& userId) { return userId == "admin" || userId == "Admin"; }

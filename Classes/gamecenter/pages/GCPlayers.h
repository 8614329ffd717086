// Pages that list other players: search by nickname, suggested friends, today's suggestions, new friends.
#pragma once

#include <string>

#include "gamecenter/pages/GCMiniProfile.h"
#include "gamecenter/requests/GCRecords.h"
#include "gamecenter/widgets/GCList.h"
#include "gamecenter/widgets/GCPage.h"

// The row of a player, with a button to add the player as a friend.
class GCNickSearchNode : public Node {
 public:
  bool Init(const GCUserInfo& player);
  const std::string& GetID() const { return player_.buddy_id; }
  int GetIndex() const { return player_.idx; }
  void ShowFriend(bool isFriend);
  virtual void Added() { ShowFriend(true); }  // called when the button has made this row's player a friend

 protected:
  Ptr<Node> add_, done_;

 private:
  void addFriend();
  GCUserInfo player_;
};

// The base of pages with a list of GCNickSearchNode.
class GCPlayersPage : public GCPage, public GCFriendStateDelegate {
 public:
  void Close(Node* sender) override;
  void UpdateFriendState(const std::string& userId, int relation) override;
  virtual void ReqMore() {}
  void FriendsChange() { friendsChanged_ = true; }

 protected:
  virtual GCPagedLayer* cards() const { return list_.get(); }
  void addList(const Size& view, const Point& place, int pageSize);
  Ptr<GCList2Layer<GCNickSearchNode, GCMoreNode<GCPlayersPage>, GCUserInfo>> list_;
  bool friendsChanged_ = false;
};

class GCFindNickLayer : public GCPlayersPage {
 public:
  static GCFindNickLayer* Layer();
  bool Init();
  void ReqMore() override;

 private:
  void typed(const std::string& nickname);
  void search();
  void requestPlayers(const std::string& nickname, int index);
  Ptr<Label> nickname_, hint_;
  std::string found_;  // the nickname whose search results are shown
};

class GCFriendRecommendLayer : public GCPlayersPage {
 public:
  static GCFriendRecommendLayer* Layer();
  bool Init();
  void onEnter() override;

 private:
  void chooseFilter();
  void requestSuggestions(int filter);
  void askForProfile();
  Ptr<MenuItem> filter_;
};

// Lists today's suggested friends, or those who have lately added the player as a friend. The page closes by
// itself when there are none.
class GCNewsPlayersPage : public GCPlayersPage {
 public:
  struct Kind;
  bool Init(const Kind& kind);
  void onEnter() override;
  void onExit() override;
  void Close(Node* sender) override;
  void showPlayers(const std::vector<GCUserInfo>& players);

 private:
  const Kind* kind_ = nullptr;
};
struct GCTodayFriendRecommendLayer {
  static GCNewsPlayersPage* Layer();
};
struct GCAddFriendsListLayer {
  static GCNewsPlayersPage* Layer();
};

// Lets the player choose one of the texts. `chosen` gets its number.
void ChooseOne(Node* page, const std::string& title, const std::vector<std::pair<int, std::string>>& choices,
               const Callback<void(int)>& chosen);

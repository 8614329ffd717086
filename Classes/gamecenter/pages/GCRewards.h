// Rewards for making friends and for sharing the game: a bar that shows the way to the next one, and their
// list.
#pragma once

#include <vector>

#include "engine/graphics/Label.h"
#include "engine/scene/Layer.h"
#include "engine/ui/Menu.h"
#include "gamecenter/requests/GCRecords.h"

enum class GCRewardKind { Friends = 0, Sharing = 1 };

// Requests its state when it appears, and again when the list has been closed.
class GCRewardBar : public Node {
 public:
  // A second line, shown while there are rewards left to earn.
  struct Note {
    std::string text;
    Color color;
  };
  // `button`: the picture of the button; the same name with "_01" is the one that shines.
  static GCRewardBar* Bar(GCRewardKind kind, const char* button, float buttonX, const Note& note = {});
  bool Init(GCRewardKind kind, const char* button, float buttonX, const Note& note);
  void onEnter() override;
  void Refresh();

 private:
  void show(const FriendAddReward& reward);
  void openList();
  GCRewardKind kind_ = GCRewardKind::Friends;
  Ptr<Label> text_, note_;
  Ptr<Node> request_;  // the last one
  Ptr<MenuItem> take_, look_;
};

class GCRewardListNode : public Node {
 public:
  bool Init(const GCRewardInfo& reward);

 private:
  void take();
  void showState();
  GCRewardInfo reward_;
  Ptr<Node> state_;
};

class GCRewardListLayer : public Layer {
 public:
  static GCRewardListLayer* Layer(GCRewardKind kind, const std::vector<GCRewardInfo>& rewards,
                                  const Callback<void()>& closed);
  bool Init(GCRewardKind kind, const std::vector<GCRewardInfo>& rewards, const Callback<void()>& closed);
  void Close();
  bool onKeyReleased(Key key) override;

 private:
  Callback<void()> closed_;
};

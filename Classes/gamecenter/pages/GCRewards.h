// Rewards for making friends and for sharing the game: a bar about the next reward, and a list of all.
#pragma once

#include <vector>

#include "engine/graphics/Label.h"
#include "engine/scene/Layer.h"
#include "engine/ui/Menu.h"
#include "gamecenter/requests/GCRecords.h"

enum class GCRewardKind { Friends = 0, Sharing = 1 };

class GCRewardBar : public Node {
 public:
  // The bar's second line of text. It hides while a reward can be taken, and when all have been taken.
  struct Note {
    std::string text;
    Color color;
  };
  // `button`: the name of the button's picture, to which "_01" is added while a reward can be taken.
  static GCRewardBar* Bar(GCRewardKind kind, const char* button, float buttonX, const Note& note = {});
  bool Init(GCRewardKind kind, const char* button, float buttonX, const Note& note);
  void onEnter() override;
  void Refresh();

 private:
  void show(const FriendAddReward& reward);
  void openList();
  GCRewardKind kind_ = GCRewardKind::Friends;
  Ptr<Label> text_, note_;
  Ptr<Node> request_;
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

class GCRewardListLayer : public ColorLayer {
 public:
  static GCRewardListLayer* Layer(GCRewardKind kind, const std::vector<GCRewardInfo>& rewards,
                                  const Callback<void()>& closed);
  bool Init(GCRewardKind kind, const std::vector<GCRewardInfo>& rewards, const Callback<void()>& closed);
  void Close();
  bool onKeyReleased(Key key) override;

 private:
  Callback<void()> closed_;
};

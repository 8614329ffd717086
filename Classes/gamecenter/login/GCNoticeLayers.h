// The operator's notices over the running game: one after another, all on one page, and the sale of the day.
#pragma once

#include <string>
#include <vector>

#include "engine/scene/Layer.h"
#include "engine/services/Http.h"
#include "engine/ui/Menu.h"
#include "gamecenter/core/GCGameCenterInfo.h"

class GCLoadingCircle;
class Label;
class Sprite;

// A notice that knows its place in the full list, by which the player switches it off for today.
struct GCNotificationInfoEx : GCNotificationInfo {
  int index = 0;
};

class GCNoticePopup;

// The notices one after another; then the player is back in the game.
class GCNoticePopupLayer : public Layer {
 public:
  static GCNoticePopupLayer* Layer(const std::vector<GCNotificationInfo>& notices, bool showAll);
  bool Init(const std::vector<GCNotificationInfo>& notices, bool showAll);
  void ShowNoticePopup(int place);  // past the end: the layer goes
  void DelayedShowNoticePopup(int place, float delay);
  void ShowNoticePopupFromIndex(float elapsed);
  int getCount() const { return static_cast<int>(notices_.size()); }
  void onEnter() override;
  void onExit() override;
  bool onKeyReleased(Key key) override;

 private:
  std::vector<GCNotificationInfoEx> notices_;
  Ptr<GCNoticePopup> popup_;
  int next_ = 0;
};

// What a notice and the sale share: the frame, the picture with its tap area, the close button.
class GCNoticeFrame : public Layer {
 public:
  virtual void Click(Node* sender) = 0;
  virtual void Close(Node* sender) = 0;

 protected:
  void build(const std::string& title, const std::string& imageUrl);
  void OnLoadImg(const HttpResponse& response);

 private:
  Ptr<GCLoadingCircle> circle_;
};

class GCNoticePopup : public GCNoticeFrame {
 public:
  static GCNoticePopup* Popup(const GCNotificationInfoEx& notice, int place, int count);
  bool Init(const GCNotificationInfoEx& notice, int place, int count);
  void Click(Node* sender) override;
  void Close(Node* sender) override;
  void Toggle(Node* sender);
  void onEnter() override;
  void onExit() override;

 private:
  GCNotificationInfoEx notice_;
  int place_ = 0, count_ = 0;
};

// The sale: a tap on its picture buys.
class GCTargetNoticeLayer : public GCNoticeFrame {
 public:
  static GCTargetNoticeLayer* Layer(const Callback<void()>& closed);
  bool Init(const Callback<void()>& closed);
  void Click(Node* sender) override;
  void Close(Node* sender) override;
  void onEnter() override;
  void onExit() override;
  bool onKeyReleased(Key key) override;

 private:
  Callback<void()> closed_;
};

class GCNoticeNode;

// All notices side by side.
class GCNoticeLayer : public Layer {
 public:
  static GCNoticeLayer* Layer(const std::vector<GCNotificationInfo>& notices);
  bool Init(const std::vector<GCNotificationInfo>& notices);
  void Close(Node* sender);
  void Toggle(Node* sender);
  bool onKeyReleased(Key key) override;

 private:
  void addPages(const std::vector<GCNotificationInfo>& notices);
  void turn(int step);
  void update();
  std::vector<Ptr<GCNoticeNode>> pages_;
  Ptr<MenuItem> left_, right_;
  Ptr<Label> pageLabel_;
  int page_ = 0;
};

class GCNoticeNode : public Node {
 public:
  static GCNoticeNode* Node(int index, const GCNotificationInfo& notice);
  bool Init(int index, const GCNotificationInfo& notice);
  void SetTouchRect(const Size& size);
  void LoadImg();
  void Click(::Node* sender);
  void onExit() override;

 private:
  void OnLoadImg(const HttpResponse& response);
  GCNotificationInfo notice_;
  Ptr<Sprite> picture_;
  Ptr<GCLoadingCircle> circle_;
  bool loading_ = false;
};

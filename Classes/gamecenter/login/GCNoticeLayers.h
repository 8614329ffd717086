// Layers that show the operator's notices and the sale of the day over the running game.
#pragma once

#include <string>
#include <vector>

#include "engine/graphics/Sprite.h"
#include "engine/scene/Layer.h"
#include "engine/services/Http.h"
#include "engine/ui/Menu.h"
#include "gamecenter/core/GCGameCenterInfo.h"

class Label;

struct GCNotificationInfoEx : GCNotificationInfo {
  int index = 0;  // for GCGameCenterInfo::ShowNotification
};

// A picture from a server, with a spinner while it loads. Removes itself if no picture comes.
class GCNoticePicture : public Node {
 public:
  static GCNoticePicture* create(const std::string& key, const std::string& url, const Size& largest);
  bool init(const std::string& key, const std::string& url, const Size& largest);
  void onExit() override;

 private:
  void OnLoadImg(const HttpResponse& response);
  std::string key_;
  Size largest_;
  Ptr<Node> circle_;
};

// A frame with a picture to tap on and a close button.
class GCNoticeFrame : public Layer {
 public:
  virtual void Click(Node* sender) = 0;
  virtual void Close(Node* sender) = 0;

 protected:
  bool build(const std::string& title, const std::string& pictureKey, const std::string& url);
};

class GCNoticePopup : public GCNoticeFrame {
 public:
  static GCNoticePopup* Popup(const GCNotificationInfoEx& notice, int place, int count);
  bool Init(const GCNotificationInfoEx& notice, int place, int count);
  void Click(Node* sender) override;
  void Close(Node* sender) override;
  void Toggle(Node* sender);
  void onExit() override;

 private:
  GCNotificationInfoEx notice_;
  int place_ = 0, count_ = 0;
};

// Shows the notices one after another. `showAll`: also those that the player has hidden for today.
class GCNoticePopupLayer : public Layer {
 public:
  static GCNoticePopupLayer* Layer(const std::vector<GCNotificationInfo>& notices, bool showAll);
  bool Init(const std::vector<GCNotificationInfo>& notices, bool showAll);
  void ShowNoticePopup(size_t place);
  void DelayedShowNoticePopup(size_t place, float delay);
  void ShowNoticePopupFromIndex(float elapsed);
  void onEnter() override;
  void onExit() override;
  bool onKeyReleased(Key key) override;

 private:
  std::vector<GCNotificationInfoEx> notices_;
  Ptr<GCNoticePopup> popup_;
  size_t next_ = 0;
};

// The sale of the day. A tap on its picture starts the purchase.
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

class GCNoticeNode : public Node {
 public:
  static GCNoticeNode* Node(int index, const GCNotificationInfo& notice);
  bool Init(int index, const GCNotificationInfo& notice);
  void SetTouchRect(const Size& size);
  void LoadImg();
  void Click(::Node* sender);
  void onExit() override;

 private:
  GCNotificationInfo notice_;
  int index_ = 0;
  WeakPtr<GCNoticePicture> picture_;
};

// All notices on pages side by side. Nothing opens this layer.
class GCNoticeLayer : public Layer {
 public:
  static GCNoticeLayer* Layer(const std::vector<GCNotificationInfo>& notices);
  bool Init(const std::vector<GCNotificationInfo>& notices);
  void Close(Node* sender);
  void Toggle(Node* sender);
  bool onKeyReleased(Key key) override;

 private:
  void addPages(const std::vector<GCNotificationInfo>& notices);
  void addFooter();
  void turn(int step);
  void update();
  std::vector<Ptr<GCNoticeNode>> pages_;
  Ptr<MenuItem> left_, right_;
  Ptr<Label> pageLabel_;
  int page_ = 0;
};

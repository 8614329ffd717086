// HUD buttons: the player's photo, the mini-games, and what all round buttons have in common.
#pragma once

#include "data/User.h"
#include "engine/graphics/Label.h"
#include "engine/graphics/Sprite.h"
#include "engine/ui/Menu.h"

class UserPhoto;

// The caption at the foot of a round button such as "Menu" or "Farm".
constexpr Size kRoundCaptionBox{66, 22};
constexpr Point kRoundCaption{40, 12};

// The photo and name of the player, or of the visited buddy. On the player's own photo, a mark
// tells of unread messages.
class AvatarMenu : public Node, public IMessageObserver {
 public:
  static AvatarMenu* create(const ItemCallback& pressed);
  ~AvatarMenu() override;
  using Node::init;
  bool init(const ItemCallback& pressed);
  void setUser(const std::string& userId, const std::string& nickname);
  void setEnabled(bool enabled) { menu_->setEnabled(enabled); }
  void onMessageUpdate(int count) override;

 private:
  Ptr<Menu> menu_;
  Ptr<UserPhoto> photo_;
  Ptr<Label> name_;
  Ptr<Sprite> mark_;
};

// Opens a mini-game. Shows a lock while the player's level is too low for the game.
class MiniGameButton : public Node {
 public:
  static MiniGameButton* create(const char* frame, const std::string& text, const ItemCallback& pressed);
  using Node::init;
  bool init(const char* frame, const std::string& text, const ItemCallback& pressed);
  void setStatus(bool shown, int fromLevel, bool isNew);
  void refresh();  // call this when the player's level has changed
  void setEnabled(bool enabled) { menu_->setEnabled(enabled); }
  MenuItem* getItem() const { return item_; }

 private:
  Ptr<Menu> menu_;
  Ptr<MenuItem> item_;
  Ptr<Sprite> newMark_, lock_;
  Ptr<BitmapLabel> level_;
  int fromLevel_ = 0;
  bool isNew_ = false;
};

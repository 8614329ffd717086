// The frames that pages of the game center stand in: the whole screen with an awning, or a large window. Both
// take all touches, and their close button and the back key end them.
#pragma once

#include <string>
#include <vector>

#include "engine/graphics/Label.h"
#include "engine/graphics/Sprite.h"
#include "engine/scene/Layer.h"
#include "engine/ui/Menu.h"
#include "ui/LabelSprite.h"

class GCPage : public ColorLayer {
 public:
  virtual void Close(Node* sender) { removeFromParent(); }
  void onEnter() override;
  void onExit() override;
  bool onTouchBegan(Touch* touch) override { return true; }
  bool onKeyReleased(Key key) override;

 protected:
  void setTitle(const std::string& title);
  bool buildScreen(const std::string& title);
  // On the awning, their middle so far from the right edge. The title keeps clear of them.
  void addTabs(const std::vector<MenuItem*>& tabs, float fromRight, float gap = 0);
  bool buildWindow(const std::string& title, float titleRoom = 250);

 private:
  Ptr<Label> title_;
  float titleRoom_ = 195;
};

// The same without a frame, for a message with buttons of its own.
class GCPlainPage : public GCPage {
 public:
  bool Init();
};

inline constexpr uint8_t kGCDim = 110;  // of what lies below a window

// The frames' parts, which all pages place from the middle of the screen.
Point FromCentre(float x, float y);
Sprite* AddSprite(Node* page, const std::string& frame, const Point& place);  // null without the picture
// By the middle of the left edge (0), the middle (0.5) or the right edge (1); shrinks until it fits the
// width, and what somebody has written still wider ends there.
Label* AddText(Node* page, const std::string& text, float fontSize, const Color& color, const Point& place,
               float anchor, float width, const char* font = kTextFont);

// What a player has written, as high as it needs. None of the usual length is higher than this allows: what
// is ends in dots.
Label* PlayersText(const std::string& text, float width);
float PlayersTextHeight(const std::string& text, float width);

inline constexpr Color kGCBrown{45, 27, 7}, kGCGrey{119, 119, 119};

// The base of game-center pages: a screen with an awning at the top, or a large window. A page takes all
// touches. The close button and the back key close the page.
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
  // Darkens what is behind a window. In front of a page, the window gets an empty page as its background,
  // since the page's tabs and close button would look out beside it.
  static void shadeBehind(ColorLayer* window);

 protected:
  void setTitle(const std::string& title);
  bool buildScreen(const std::string& title);
  // Adds a row of tabs to the awning. The middle of the row is `fromRight` away from the screen's right edge.
  void addTabs(const std::vector<MenuItem*>& tabs, float fromRight, float gap = 0);
  bool buildWindow(const std::string& title);

 private:
  static bool addGround(Node* page, const Color& tint);
  Ptr<Label> title_;  // null in a window
  float titleRoom_ = 195;
};

// A page without a frame or close button, for a message whose buttons close the page.
class GCPlainPage : public GCPage {
 public:
  bool Init();
};

inline constexpr uint8_t kGCDim = 110;      // opacity of the shade behind a window
inline constexpr float kWindowFoot = -199;  // the lower inner edge of a window, seen from the screen's middle

// Returns the point that is {x, y} away from the middle of the screen.
Point FromCentre(float x, float y);
// Returns null if no picture is called `frame`.
Sprite* AddSprite(Node* page, const std::string& frame, const Point& place);
// Adds a line of text that fits `width`. `place` is its left end (anchor 0), middle (0.5) or right end (1).
Label* AddText(Node* page, const std::string& text, float fontSize, const Color& color, const Point& place,
               float anchor, float width, const char* font = kTextFont);

// Returns a label for a text that a player has written.
Label* PlayersText(const std::string& text, float width);

inline constexpr Color kGCGrey{119, 119, 119};
inline constexpr Color kGCHeading{255, 235, 190};  // on dark wood

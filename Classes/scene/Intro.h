// The opening animation with its captions. Opens the title screen at the end.
#pragma once

#include "engine/graphics/Label.h"
#include "engine/scene/Layer.h"
#include "ui/LabelSprite.h"
#include "ui/SheetUse.h"

class Intro : public ColorLayer {
 public:
  static Intro* create();
  bool init() override;
  void onEnter() override;
  void onExit() override;
  bool onKeyReleased(Key key) override;
  void setIntroText(float scale);
  void endCallback(Node* animation) { end(); }
  void menuSkipCallback(Node* item) { end(); }
  void end();

 private:
  SheetUse sheet_{"anim/intro/plist/intro_cutin_ani.plist"};
  bool ended_ = false;
};

// A caption that appears and disappears by itself.
class IntroText : public Label {
 public:
  // Times in seconds. The font shrinks until the text fits into `box`.
  static IntroText* create(const std::string& text, cFontDefinition* style, float fadeIn, float stay,
                           float fadeOut, float startDelay, const Size& box);
  void start(float fadeIn, float stay, float fadeOut, float startDelay);
  void resetFontSize(const Size& box);
};

// A wheel of fortune that may be turned every few hours. The server draws the prize, and the wheel stops
// there.
#pragma once

#include "core/Countdown.h"
#include "minigame/MiniGame.h"
#include "ui/SheetUse.h"

class LabelSprite;

class RouletteGame : public MiniGame {
 public:
  static RouletteGame* create(const Ended& ended);
  bool init(const Ended& ended);
  void onEnter() override;

 private:
  void fetchState();
  void stateFetched(int result, const Json::Value& answer);
  void showAmounts(const Json::Value& answer);
  void turn();
  void drawn(int result, const Json::Value& answer);
  void countDown(float elapsed);

  FixedSheet sheet_{"images/minigame/roulette/roulette.plist"};
  FixedSheet lights_{"aniImage/ui/levelup_ani.plist"};
  Ptr<Node> wheel_;
  Ptr<MenuItem> start_, exit_;
  Ptr<LabelSprite> clock_;
  Countdown time_;
};

// Where in a sector the wheel stops, as an angle from 0 to 359; a sector may lie across the top.
int stopAngle(int startAngle, int endAngle);

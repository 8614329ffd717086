// A wheel of fortune that the player may turn every few hours. The server draws the prize.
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

// The wheel stops at this random angle within a sector. The sector may go from 350 to 10, for example.
int stopAngle(int startAngle, int endAngle);

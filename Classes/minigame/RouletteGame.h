// A wheel of fortune that the player may turn every few hours.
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
  Ptr<Node> wheel_, hub_;
  Ptr<MenuItem> start_, exit_;
  Ptr<Label> clock_;
  Countdown time_;
};

// Returns a random angle in a sector of the wheel, in degrees. A sector may cross 0, as from 350 to 10.
int stopAngle(int startAngle, int endAngle);

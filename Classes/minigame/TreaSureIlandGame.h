// The treasure islands. A ship sails from island to island, and the player opens a box on each.
#pragma once

#include "core/Countdown.h"
#include "minigame/MiniGame.h"
#include "minigame/TreasureMap.h"
#include "ui/SheetUse.h"

class LabelSprite;

class TreaSureIlandGame : public MiniGame {
 public:
  static TreaSureIlandGame* create(const Ended& ended);
  bool init(const Ended& ended);
  void onEnter() override;
  void restore(BaseLayer* child) override;

 private:
  enum Voyage { kReady = 1, kSailing, kArrived, kComplete };
  void fetchState();
  void stateFetched(int result, const Json::Value& answer);
  void countDown(float elapsed);
  void tapped(Node* island);
  void leave(int result, const Json::Value& answer);
  void boxOpened(int result, const Json::Value& answer);
  void goOn(bool merchantComes);

  FixedSheet sheet_{"images/minigame/treasureiland/tresualiland.plist"};
  Ptr<Sprite> map_;
  std::vector<Ptr<TreasureIsland>> islands_;
  Ptr<TreasureShip> ship_;
  Ptr<LabelSprite> clock_;
  Countdown time_;
  int64_t wholeTime_ = 0;
  bool sailing_ = false;
  bool waiting_ = false;
};

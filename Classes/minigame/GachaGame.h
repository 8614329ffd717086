// The egg machine. The player pays charms or coupons for eggs, which contain prizes.
#pragma once

#include <deque>

#include "minigame/EggCatalogue.h"
#include "minigame/MiniGame.h"
#include "minigame/Purse.h"
#include "minigame/WinnersBar.h"
#include "ui/SheetUse.h"

class GachaGame : public MiniGame {
 public:
  static GachaGame* create(const Ended& ended);
  bool init(const Ended& ended);
  void onEnter() override;
  void onExit() override;

 private:
  void addBars();
  void addButtons();
  MenuItem* addButton(int index, int textNo, int cost, void (GachaGame::*play)());

  // --- The machine
  void started(int result, const Json::Value& answer);
  void fetchNews();
  void newsFetched(int result, const Json::Value& answer);
  void setEggs(int machine, int eggs);
  void showHelp();

  // --- Buying and opening eggs
  enum Payment { kCharms = 1, kCoupons, kStraight };  // kStraight: coupons for several eggs at once
  void playWithCharms();
  void playWithCoupons();
  void playStraight();
  void askToPay(Payment payment, int titleNo, int buttonTextNo, const char* button);
  void play(Payment payment);
  void played(int result, const Json::Value& answer);
  void openEgg();
  void opened();
  void credit(const Json::Value& answer);
  void showNextPrize();
  void rest();
  void sparkle(float elapsed);

  struct Costs {
    int charms = 0, coupons = 0, straight = 0, straightEggs = 0;
  } costs_;
  FixedSheet game_{"images/minigame/gacha/game.plist"};
  FixedSheet ui_{"images/minigame/gacha/ui.plist"};
  FixedSheet lights_{"images/leveluppopup.plist"};
  FixedSheet market_{"images/marketmenu.plist"};
  Ptr<Node> background_, controls_;
  Ptr<CustomSuperAnimNode> figure_;
  Ptr<Label> eggCount_;
  Ptr<WinnersBar> winners_;
  Ptr<EggCatalogue> catalogue_;
  int machine_ = 0, eggs_ = 0, pause_ = 3;
  HeldPrize won_;
  std::deque<Prize> prizes_;
  int bestEgg_ = 1;
};

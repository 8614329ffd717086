// The fishing bingo. Every throw costs charms or coupons and catches a fish. Full lines on the board win
// prizes.
#pragma once

#include <array>
#include <deque>

#include "core/Countdown.h"
#include "data/MiniGameRows.h"
#include "minigame/BingoBoard.h"
#include "minigame/BingoHelpWindow.h"
#include "minigame/MiniGame.h"
#include "minigame/Purse.h"
#include "ui/SheetUse.h"

class BingoGame : public MiniGame {
 public:
  static BingoGame* create(const Ended& ended);
  bool init(const Ended& ended);
  void onEnter() override;
  void onExit() override;
  void restore(BaseLayer* child) override;

 private:
  // --- Screen
  void addMenus();
  MenuItem* addPlay(int index, int textNo, void (BingoGame::*play)());
  void showCosts();
  void showBoardPrize();
  void showHelp();
  void showPrizeDetails();
  void countDown(float elapsed);

  // --- Throwing
  enum Payment { kCharms = 1, kCoupons };
  void fetchBoard();
  void boardFetched(int result, const Json::Value& answer);
  void askAutomatic();
  void askToStop();
  void playWithCharms();
  void playWithCoupons();
  void throwLine(Payment payment);
  void thrown(int result, const Json::Value& answer);

  // --- After a throw
  void bite();
  void showCatch(Node* ball);
  void keep(Node* ball);
  void kept();
  void credit(const Json::Value& answer);
  void showNextPrize(float elapsed);
  void rest();

  struct Catch {
    int number = 0, colour = 0;
    int cell = 0;  // 1 to 25; 0 for a fish that is not on the board
  };
  struct Winning {
    int titleNo, textNo;
    Prize prize;
  };
  const MiniBingoCostData& getCosts() const;
  const MiniBingoBoardRewardData* getBoardPrize() const;

  FixedSheet game_{"images/minigame/bingo/game.plist"};
  FixedSheet ui_{"images/minigame/bingo/ui.plist"};
  FixedSheet levelup_{"images/leveluppopup.plist"};
  FixedSheet market_{"images/marketmenu.plist"};
  Ptr<BingoBoard> board_;
  Ptr<CustomSuperAnimNode> fisherman_;
  Ptr<Purse> purse_;
  Ptr<Node> boardPrize_, balloon_, controls_, helps_, plays_;
  Ptr<Menu> stop_;
  WeakPtr<Node> stopQuestion_;
  std::array<std::vector<Ptr<BitmapLabel>>, 3> costs_;
  Countdown time_{"bingo_mission_time"};
  BingoHelp help_;
  LaidCoupons helpPrice_;
  Catch catch_;
  HeldPrize won_;
  std::deque<Winning> prizes_;
  bool automatic_ = false, playing_ = false;
};

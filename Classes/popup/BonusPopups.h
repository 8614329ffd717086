// Popups for the daily bonus, the bonus after a long absence, and new objects in the shop.
#pragma once

#include <string>

#include "data/NotifyManager.h"
#include "popup/WindowPopup.h"
#include "ui/SheetUse.h"

// Shows a bonus on a board, and a picture of a cook beside the board.
class BonusPopup : public ButtonWindow {
 protected:
  struct Board {
    Point place;      // the board's middle
    float cookX = 0;  // the cook's left edge, counted from the middle of the screen
    bool cookLooksLeft = false;
    std::string words;  // what the cook says
    const char* titleIcon = nullptr;
    int titleNo = 0, textNo = 0;
    int64_t gold = 0, coupons = 0;
  };
  bool initWithBoard(const Board& board);

 private:
  FixedSheet sheet_{"images/dailybonus.plist"};
};

class ComebackBonusPopup : public PopupKind<ComebackBonusPopup, BonusPopup> {
 public:
  bool init(const ComebackBonusNotify& bonus);
  void onExit() override;
};

class PopupDailyBonus : public PopupKind<PopupDailyBonus, BonusPopup> {
 public:
  bool init(const DailyBonusNotify& bonus);
  void onEnter() override;
  void onExit() override;
};

// Tells the player that an object can now be bought.
class UnlockPopup : public PopupKind<UnlockPopup, WindowPopup> {
 public:
  bool init(int type, int objectNo);
  virtual int getType() const { return type_; }
  virtual int getObjectNo() const { return objectNo_; }

 private:
  int type_ = 0, objectNo_ = 0;
};

// Presents for coming back, and the news that the shop has something new.
#pragma once

#include "data/NotifyManager.h"
#include "popup/WindowPopup.h"
#include "ui/SheetUse.h"

// A board beside a cook who presents it.
class BonusPopup : public ButtonWindow {
 protected:
  struct Board {
    Point place;      // its middle
    float cookX = 0;  // the left edge of the cook, from the middle of the screen
    bool cookLooksLeft = false;
    const char* titleIcon = nullptr;
    const char* titlePlate = nullptr;  // none: the title stands on the board itself
    int titleNo = 0, textNo = 0;       // of the UI texts and the texts
    int64_t gold = 0, coupons = 0;
  };
  bool initWithBoard(const Board& board);

 private:
  FixedSheet sheet_{"images/dailybonus.plist"};
};

// The bonus after a long absence.
class ComebackBonusPopup : public PopupKind<ComebackBonusPopup, BonusPopup> {
 public:
  bool init(const ComebackBonusNotify& bonus);
  void onExit() override;
};

// The daily bonus.
class PopupDailyBonus : public PopupKind<PopupDailyBonus, BonusPopup> {
 public:
  bool init(const DailyBonusNotify& bonus);
  void onEnter() override;
  void onExit() override;
};

// An object that can be bought from now on.
class UnlockPopup : public PopupKind<UnlockPopup, WindowPopup> {
 public:
  bool init(int type, int objectNo);
  virtual int getType() const { return type_; }
  virtual int getObjectNo() const { return objectNo_; }

 private:
  int type_ = 0, objectNo_ = 0;
};

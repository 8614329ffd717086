// Sells a lure, with which the player chooses the colour or the number of the next fish.
#pragma once

#include <vector>

#include "minigame/MiniGameNote.h"

class ToggleItem;

constexpr NoteLook kBingoLook{"bingo_notetable.png", "popup_labeltable.png", "bingo_popbtn_"};

// The number of a title for `DataManager::text`. The message under the title has the next number.
constexpr int kCouponsLack = 1608;

struct BingoHelp {
  int colour = 0, number = 0, coupons = 0;  // `coupons` is the price
};

class BingoHelpWindow : public ButtonWindow {
 public:
  enum Kind { kColour, kNumber };
  // `caught` lists the numbers or colours that can't be chosen.
  static BingoHelpWindow* create(Kind kind, int coupons, const std::vector<int>& caught);
  bool init(Kind kind, int coupons, const std::vector<int>& caught);
  BingoHelp getHelp() const;  // all 0 if the player has bought nothing

 protected:
  void menuCallback(MenuItem* item) override;
  void end(int tag) override;

 private:
  enum { kBuy = 100 };
  void addColours(const std::vector<int>& caught);
  void addNumbers(const std::vector<int>& caught);
  void pick(ToggleItem* choice);
  Kind kind_ = kColour;
  int coupons_ = 0;
  Ptr<ToggleItem> choice_;
  Ptr<MenuItem> buy_;
};

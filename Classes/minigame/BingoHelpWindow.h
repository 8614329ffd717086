// Sells a lure: the next fish then has the colour, or the number, that the player chooses here.
#pragma once

#include <vector>

#include "minigame/MiniGameNote.h"

class ToggleItem;

constexpr NoteLook kBingoLook{"bingo_poptable.png", "popup_labeltable.png", "bingo_popbtn_"};

constexpr int kCouponsLack = 1608;  // a title; its text follows

struct BingoHelp {
  int colour = 0, number = 0, coupons = 0;  // what it cost
};

class BingoHelpWindow : public ButtonWindow {
 public:
  enum Kind { kColour, kNumber };
  // `caught` cannot be chosen: numbers or colours of which no fish is left.
  static BingoHelpWindow* create(Kind kind, int coupons, const std::vector<int>& caught);
  bool init(Kind kind, int coupons, const std::vector<int>& caught);
  BingoHelp getHelp() const;  // all 0 when none was bought

 protected:
  void menuCallback(MenuItem* item) override;

 private:
  enum { kBuy = 100 };  // the tags below are the choices
  void addColours(const std::vector<int>& caught);
  void addNumbers(const std::vector<int>& caught);
  void pick(ToggleItem* choice);
  Kind kind_ = kColour;
  int coupons_ = 0;
  Ptr<ToggleItem> choice_;
  Ptr<MenuItem> buy_;
};

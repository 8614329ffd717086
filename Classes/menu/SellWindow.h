// The base of the windows in which the player chooses how many of a thing to sell.
#pragma once

#include "engine/graphics/Label.h"
#include "ui/ButtonWindow.h"
#include "ui/Scrollbar.h"

class SellWindow : public ButtonWindow, public ControlBarDelegate {
 public:
  void ControlBarMoved(int count) override;

 protected:
  enum { kSell = 1 };
  bool init(Node* picture, int price, int held);
  void setHeld(int held);
  int getCount() const { return count_; }

 private:
  int price_ = 0, held_ = 0, count_ = 0;
  Ptr<BitmapLabel> countLabel_, priceLabel_;
  Ptr<ControlBar> bar_;
  Ptr<MenuItem> sellButton_;
};

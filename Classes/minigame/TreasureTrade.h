// The merchant who visits the treasure islands. He gives a prize for one to three items of the player's
// collections.
#pragma once

#include <array>

#include "minigame/MiniGameNote.h"

class TreasureTrade : public ButtonWindow {
 public:
  enum { kTrade = 10, kDecline };
  static TreasureTrade* create(const NoteLook& look);
  bool init(const NoteLook& look);
  void restore(BaseLayer* child) override;
  bool onKeyReleased(Key key) override;

 protected:
  void menuCallback(MenuItem* item) override;

 private:
  static constexpr int kSlots = 3, kNone = -1;
  static constexpr int kFirstSlot = 1;
  void lay(int slot, int itemNo);
  void decline();
  void trade();
  void traded(int result, const Json::Value& answer);
  void fail();

  NoteLook look_;
  std::array<int, kSlots> items_{kNone, kNone, kNone};
  Ptr<MenuItem> trade_;
  int slot_ = 0;
};

// An item of a collection with a switch under its picture, for choosing several items at once. No window
// shows it.
class TradeItemToggle : public Node {
 public:
  // `toggled` gets this node after each tap.
  static TradeItemToggle* create(int itemNo, const Callback<void(Node*)>& toggled);
  bool init(int itemNo, const Callback<void(Node*)>& toggled);
  int getItem() const { return itemNo_; }

 private:
  int itemNo_ = 0;
};

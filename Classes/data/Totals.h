// The screen may show other totals than the server has, although no request is under way
// (protocol/Exchange.h). All such cases stand here, so that new totals from the server count nothing twice
// and lose nothing.
#pragma once

#include <functional>

// Something that the server has given and the screen does not show yet: a harvest whose bar is still filling,
// a prize whose egg is still closed.
//
//   won_.hold([=] { addGold(gold); });  // the answer has come
//   won_.give();                        // the egg is open; at the latest when the screen goes
//
// New totals contain the prize already, so it is given out before they are taken over.
class HeldPrize {
 public:
  ~HeldPrize() { give(); }
  HeldPrize() = default;
  HeldPrize(const HeldPrize&) = delete;
  void hold(std::function<void()> give);
  void give();
  void forget();  // its owner has gone, and nothing can show it
  static void giveAll();
  static bool isAny();
  bool isHeld() const { return give_ != nullptr; }

 private:
  std::function<void()> give_;
};

// Coupons that the player has put down for the next play, of which the server does not know yet. The counter
// shows the total without them until they are spent or given back.
class LaidCoupons {
 public:
  ~LaidCoupons() { giveBack(); }
  LaidCoupons() = default;
  LaidCoupons(const LaidCoupons&) = delete;
  void lay(int coupons);  // in place of those that lay there
  void giveBack() { lay(0); }
  void spend();  // the server has taken them too

 private:
  friend class NewTotals;
  int coupons_ = 0;
};

// Make one on the stack before you take over the player's totals from an answer. It first gives out the held
// prizes, which the totals contain already, and at its end takes the laid coupons off again.
class NewTotals {
 public:
  NewTotals();
  ~NewTotals();
  NewTotals(const NewTotals&) = delete;
  static int getCount() { return count_; }  // how often totals were taken over

 private:
  static inline int count_ = 0;
};

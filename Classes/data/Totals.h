// The screen may show other totals (gold, coupons, experience) than the server has. HeldPrize and LaidCoupons
// record these differences, so that new totals from the server count nothing twice and lose nothing.
#pragma once

#include <functional>

// A prize that the server has given but the screen does not show yet, because an egg is still closed or a bar
// is still filling.
//
//   won_.hold([=] { addGold(gold); });  // when the server's answer arrives
//   won_.give();                        // when the egg opens; the destructor calls it too
//
// New totals already include the prize, so NewTotals calls `give` first.
class HeldPrize {
 public:
  ~HeldPrize() { give(); }
  HeldPrize() = default;
  HeldPrize(const HeldPrize&) = delete;
  void hold(std::function<void()> give);
  void give();
  void forget();  // drops the prize without showing it
  static void giveAll();
  static bool isAny();
  bool isHeld() const { return give_ != nullptr; }

 private:
  std::function<void()> give_;
};

// Coupons that the player has put down for the next play. The server does not know of them yet, but the
// screen's total is shown without them.
class LaidCoupons {
 public:
  ~LaidCoupons() { giveBack(); }
  LaidCoupons() = default;
  LaidCoupons(const LaidCoupons&) = delete;
  void lay(int coupons);  // replaces the coupons put down before
  void giveBack() { lay(0); }
  void spend();  // called when the server has taken the coupons

 private:
  friend class NewTotals;
  int coupons_ = 0;
};

// Create one on the stack before you set the player's totals from an answer. It first gives out the held
// prizes, which the totals include; its destructor subtracts the coupons that are put down.
class NewTotals {
 public:
  NewTotals();
  ~NewTotals();
  NewTotals(const NewTotals&) = delete;
  static int getCount() { return count_; }  // how often totals were set

 private:
  static inline int count_ = 0;
};

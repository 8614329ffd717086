// Differences between the totals on the screen (gold, coupons, experience) and those on the server.
#pragma once

#include <functional>

// A prize that the server has given but the screen does not show yet, for example because an egg is still
// closed.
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

// Coupons that the player will pay with the next play of a mini-game. The server has not taken these coupons
// yet, but the total on the screen is already smaller.
class LaidCoupons {
 public:
  ~LaidCoupons() { giveBack(); }
  LaidCoupons() = default;
  LaidCoupons(const LaidCoupons&) = delete;
  void lay(int coupons);  // replaces the earlier number of coupons
  void giveBack() { lay(0); }
  void spend();  // called when the server has taken the coupons

 private:
  friend class NewTotals;
  int coupons_ = 0;
};

// Create a NewTotals on the stack before you set the player's totals from an answer. The constructor calls
// HeldPrize::giveAll. The destructor subtracts the coupons of all LaidCoupons from the new total.
class NewTotals {
 public:
  NewTotals();
  ~NewTotals();
  NewTotals(const NewTotals&) = delete;
  static int getCount() { return count_; }  // how often totals were set

 private:
  static inline int count_ = 0;
};

// Differences between the totals on the screen (gold, coupons, experience) and those on the server.
#pragma once

#include <functional>

// A prize that the server has given but the screen does not show yet.
//
//   won_.hold([=] { addGold(gold); });  // when the server's answer arrives
//   won_.give();                        // when the egg opens; the destructor calls it too
class HeldPrize {
 public:
  ~HeldPrize() { give(); }
  HeldPrize() = default;
  HeldPrize(const HeldPrize&) = delete;
  void hold(std::function<void()> give);
  void give();
  void forget();  // drops the prize without showing it
  static void giveAll();
  static bool isGivingAll();  // no window about a prize opens meanwhile
  static bool isAny();
  bool isHeld() const { return give_ != nullptr; }

 private:
  std::function<void()> give_;
};

// Coupons that the player has agreed to pay with the next play of a mini-game. The number of coupons on the
// screen no longer contains them; the server takes them when that play begins.
class LaidCoupons {
 public:
  ~LaidCoupons() { giveBack(); }
  LaidCoupons() = default;
  LaidCoupons(const LaidCoupons&) = delete;
  void lay(int coupons);  // gives back the coupons that were laid before
  void giveBack() { lay(0); }
  void spend();  // call this when the server has taken the coupons

 private:
  friend class NewTotals;
  int coupons_ = 0;
};

// Create one before you set the player's totals from an answer.
class NewTotals {
 public:
  NewTotals();
  ~NewTotals();
  NewTotals(const NewTotals&) = delete;
  static int getCount() { return count_; }  // how often totals were set

 private:
  static inline int count_ = 0;
};

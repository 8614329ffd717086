// Where the numbers on the screen differ from the server's books for a while, though no question is under way
// (protocol/Exchange.h). All of it stands here, so that new totals count nothing twice and lose nothing.
#pragma once

#include <functional>

// What the server has given and the screen still holds back: a harvest whose bar has to fill, a prize whose
// egg has not opened yet.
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
  void forget();  // there is nobody left to show it
  static void giveAll();
  bool isHeld() const { return give_ != nullptr; }

 private:
  std::function<void()> give_;
};

// Coupons that the player has put down for something the server will hear of with the next play. They are
// missing on the counter, whatever totals come, until they are spent or given back.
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
  static int getCount() { return count_; }  // how often there were some

 private:
  static inline int count_ = 0;
};

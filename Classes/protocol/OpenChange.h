// Where the numbers on the screen differ from the server's books for a while. All of it stands here, so that
// new totals count nothing twice and lose nothing.
#pragma once

#include <functional>

#include "engine/base/Ref.h"

// Whatever is about to change the player's balances, or has changed them before the server knows. While one
// is open, a total that another answer tells would count it twice or lose it.
class OpenChange : public Ref {
 public:
  OpenChange() { ++open_, ++begun_; }
  ~OpenChange() override { --open_; }
  static bool isAny() { return open_ > 0; }

  // Remembers a moment, to ask later whether everything that began since or before has left totals alone.
  class Quiet {
   public:
    // `own`: so many open ones are the asker's, begun since.
    bool lasts(int own = 0) const { return wasQuiet_ && open_ == own && OpenChange::begun_ == begun_ + own; }

   private:
    bool wasQuiet_ = !isAny();
    int begun_ = OpenChange::begun_;
  };

 private:
  static inline int open_ = 0, begun_ = 0;
};

// What the server has given and the screen still holds back, as a prize whose egg has not opened yet:
//
//   won_.hold([=] { addGold(gold); });  // the answer has come
//   won_.settle();                      // the egg is open; at the latest when the screen goes
//
// New totals settle it first, for they hold it already.
class HeldPrize {
 public:
  ~HeldPrize() { settle(); }
  HeldPrize() = default;
  HeldPrize(const HeldPrize&) = delete;
  void hold(std::function<void()> give);
  void settle();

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

// Stands around every take-over of the player's totals from an answer.
class NewTotals {
 public:
  NewTotals();
  ~NewTotals();
  NewTotals(const NewTotals&) = delete;
  static int getCount() { return count_; }  // how often there were some

 private:
  static inline int count_ = 0;
};

// Whatever is about to change the player's balances, or has changed them before the server knows. While one
// is open, a total that another answer tells would count it twice or lose it.
#pragma once

#include "engine/base/Ref.h"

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

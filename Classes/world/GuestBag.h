// Picks random characters for guests or passers-by. None is picked twice before all have been picked once.
#pragma once

#include <vector>

#include "core/MyUtil.h"
#include "data/DataManager.h"

class GuestBag {
 public:
  int draw() {  // the character's number
    if (left_.empty()) left_ = DataManager::Instance().getGuestNoList();
    if (left_.empty()) return 0;
    const auto place = left_.begin() + MyUtil::get_rand() % static_cast<int>(left_.size());
    const int no = *place;
    left_.erase(place);
    return no;
  }

 private:
  std::vector<int> left_;
};

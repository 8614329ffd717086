// Times and prices that the game shows and its server uses.
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <ctime>

namespace rules {

// What the clock on the wall shows, in seconds. Days begin at midnight where the server stands: for most
// players, in their own game.
inline int64_t wallTime(int64_t time) {
  const std::time_t now = time;
  std::tm local{};
  localtime_r(&now, &local);
  return time + local.tm_gmtoff;
}
inline int64_t dayNumber(int64_t time) { return wallTime(time) / (24 * 60 * 60); }

// --- Fields and stoves. Times are in seconds.

struct Growth {
  int64_t start, end;
};

// The pieces on a field grow one after the other.
constexpr int64_t growingTime(int64_t pieces, int64_t timeEach) { return pieces * timeEach; }
constexpr int64_t grownPieces(const Growth& growth, int64_t now, int64_t pieces, int64_t timeEach) {
  if (now >= growth.end || timeEach < 1 || pieces < 1) return pieces;
  return std::clamp<int64_t>((now - growth.start) / timeEach, 0, pieces);
}

// The price in coupons for ripening at once the pieces of a field that have not grown yet.
constexpr int64_t priceOfRipeness(int64_t missing, int64_t harvestXp) {
  constexpr int64_t xpForCoupon = 240;
  return (missing * harvestXp + xpForCoupon - 1) / xpForCoupon;
}

// The price in coupons for finishing a dish at once. Guests will pay `gold` for the whole dish.
inline int64_t priceOfDish(int64_t timeLeft, int64_t wholeTime, int64_t gold) {
  constexpr float goldForCoupon = 10000;
  if (timeLeft <= 0 || wholeTime <= 0) return 0;
  const float part = static_cast<float>(timeLeft) / static_cast<float>(wholeTime);
  return static_cast<int64_t>(std::ceil(part * static_cast<float>(gold) / goldForCoupon));
}

// Whether enough time is left for a friend's cook to help with a dish.
constexpr bool hasTimeForCrew(int64_t timeLeft, int64_t crewTime) { return timeLeft >= crewTime; }

// --- Guests. Times are in seconds.

constexpr int64_t orderTime(int64_t savedByStaff) { return std::max<int64_t>(6 - savedByStaff, 1); }
constexpr int64_t eatTime(int64_t savedByStaff) { return std::max<int64_t>(40 - savedByStaff, 1); }
constexpr int64_t tip(int64_t gold, int64_t percentByStaff) { return gold * (10 + percentByStaff) / 100; }
// The price in coupons for selling all servings of a buffet (keep table) at once.
constexpr int64_t priceOfSellingOut(int64_t servings) { return servings / 1000 + 1; }

// --- Egg machine

// The gold or XP in an egg. `amount` is what players up to level 8 get.
constexpr int64_t prizeOfEgg(int64_t amount, int64_t level) {
  return amount * std::max<int64_t>(level / 3, 2) / 2;
}

}  // namespace rules

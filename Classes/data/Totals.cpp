#include "data/Totals.h"

#include <utility>
#include <vector>

#include "core/Contract.h"
#include "data/User.h"

namespace {

std::vector<HeldPrize*> held;
std::vector<LaidCoupons*> laid;
bool givesAll = false;

void addCoupons(int coupons) { LoginUser::Instance().addCost(CostType::Coupons, coupons); }

}  // namespace

void HeldPrize::hold(std::function<void()> prize) {
  give();
  give_ = std::move(prize);
  held.push_back(this);
}

void HeldPrize::give() {
  std::erase(held, this);
  if (const auto give = std::exchange(give_, nullptr)) give();
}

void HeldPrize::forget() {
  std::erase(held, this);
  give_ = nullptr;
}

bool HeldPrize::isAny() { return !held.empty(); }

void HeldPrize::giveAll() {
  givesAll = true;
  while (!held.empty()) held.front()->give();
  givesAll = false;
}
bool HeldPrize::isGivingAll() { return givesAll; }

void LaidCoupons::lay(int coupons) {
  std::erase(laid, this);
  addCoupons(std::exchange(coupons_, coupons) - coupons);
  if (coupons_ > 0) laid.push_back(this);
}

void LaidCoupons::spend() {
  std::erase(laid, this);
  coupons_ = 0;
}

NewTotals::NewTotals() {
  ++count_;
  // Next, the caller sets the server's totals. They include the held prizes, so a prize given afterwards
  // would count twice.
  HeldPrize::giveAll();
}

// The server has not taken the laid coupons yet, so the totals that were just set contain them.
NewTotals::~NewTotals() {
  for (const LaidCoupons* price : laid) addCoupons(-price->coupons_);
}

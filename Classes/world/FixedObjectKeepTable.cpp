#include "world/FixedObjectKeepTable.h"

#include <algorithm>

#include "core/Marrowgate3.h"
#include "core/MyUtil.h"
#include "core/Rules.h"
#include "core/ServerDefine.h"
#include "data/DataManager.h"
#include "engine/base/Value.h"
#include "ui/IconFactory.h"
#include "ui/MyView.h"
#include "world/Balloon.h"

namespace {
constexpr Point kFoodPlace{0, 44}, kEmptyPlatePlace{0, 34};
constexpr int kMostSales = 99'999'999;
constexpr int kLeastSales = 10;
}  // namespace

void FixedObjectKeepTable::addFood(int foodNo, int count) {
  if (!food_) {
    if (count < 0) return;
    foodNo_ = foodNo;
  }
  const bool wasSoldOut = foodNum_ < 1;
  foodNum_ = std::max(Value::toInteger(int64_t{foodNum_} + count), 0);
  if (!food_ || wasSoldOut != (foodNum_ < 1)) showFood();
  setState(foodNum_ > 0 ? kStocked : kSoldOut);
  showBalloon();
}

void FixedObjectKeepTable::removeFood() {
  if (!food_) return;
  removeChild(std::exchange(food_, nullptr));
  foodNo_ = foodNum_ = 0;
  setState(kEmpty);
  showBalloon();
}

void FixedObjectKeepTable::showFood() {
  removeChild(food_);
  food_ = foodNum_ > 0 ? IconFactory::createFoodIcon(foodNo_, 0.4f)
                       : IconFactory::createEmptyFoodIcon(foodNo_, 1);
  if (!food_) food_ = Sprite::create();
  food_->setOpacity(getOpacity());
  food_->setColor(getColor());
  MyView::addChildNode(this, food_, {0.5f, 0}, foodNum_ > 0 ? kFoodPlace : kEmptyPlatePlace);
}

int FixedObjectKeepTable::foodSellCoupon() const {
  return food_ ? static_cast<int>(rules::priceOfSellingOut(foodNum_)) : 0;
}

int FixedObjectKeepTable::getMinSellFoodNum() {
  const int least = ServerDefine::Instance().getMinSalesSettlementCount();
  return least < 1 ? kLeastSales : least;
}

void FixedObjectKeepTable::setFoodSell(int count, int tips) {
  sales_ = {std::min(count, kMostSales), std::min(tips, kMostSales)};
  showBalloon();
}

void FixedObjectKeepTable::addFoodSell(int count, int tips) {
  setFoodSell(sales_.count + count, sales_.tips + tips);
}

void FixedObjectKeepTable::showIncome() {
  endBalloon(kCount);
  startBalloon(kIncome);
}

void FixedObjectKeepTable::showBalloon() {
  if (Marrowgate3::isVisiting()) return;
  // A sold-out table shows even a small income: collecting it makes room for another dish.
  const bool earns = sales_.count >= getMinSellFoodNum() || (sales_.count > 0 && getState() == kSoldOut);
  if (!earns) endBalloon(kIncome);
  if (earns && !getBalloon(kIncome)) startBalloon(kIncome);
  if (earns || !food_) return endBalloon(kCount);
  if (!getBalloon(kCount)) startBalloon(kCount);
  if (Balloon* count = getBalloon(kCount)) count->setNum(foodNum_);
}

Balloon* FixedObjectKeepTable::createBalloon(BalloonSlot slot) const {
  if (slot != kCount) return FixedObject::createBalloon(slot);
  const GrowObjData* food = DataManager::Instance().getGrowObjData(foodNo_);
  return Balloon::createCount(fmtStr("balloon_food_%d.png", food ? food->getType() : 0).c_str());
}

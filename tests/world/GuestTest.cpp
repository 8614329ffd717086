#include <gtest/gtest.h>

#include "World.h"
#include "core/Marrowgate3.h"
#include "world/Balloon.h"
#include "world/FixedObjectChair.h"
#include "world/FixedObjectKeepTable.h"
#include "world/FixedObjectTable.h"
#include "world/Guest.h"

namespace {

constexpr int kDish = 201;

class GuestTest : public testing::Test {
 protected:
  void SetUp() override {
    counter = world.place(130000, 5, 6);
    table = dynamic_cast<FixedObjectTable*>(world.place(140000, 10, 11));
    chair = world.place(150000, 8, 11, 1);
    food = dynamic_cast<FixedObjectKeepTable*>(world.place(120000, 9, 2));
    food->addFood(kDish, 10);
    world.settle();
  }
  Ptr<GuestObject> welcome() {
    world.store().insertGuest();
    for (const Ptr<Node>& child : world.store().getObjectLayer()->getChildren()) {
      if (auto* guest = dynamic_cast<GuestObject*>(child.get())) return guest;
    }
    return nullptr;
  }
  bool becomes(const Ptr<GuestObject>& guest, int state, float seconds = 30) {
    return world.until([&] { return guest->getState() == state; }, seconds);
  }
  bool goes(const Ptr<GuestObject>& guest) {
    return world.until([&] { return !guest->getParent(); }, 30);
  }

  World world{Area::kStore, 1, 320, 180};
  FixedObject *counter = nullptr, *chair = nullptr;
  FixedObjectTable* table = nullptr;
  FixedObjectKeepTable* food = nullptr;
};

}  // namespace

TEST_F(GuestTest, OrdersEatsPaysAndGoes) {
  const Ptr<GuestObject> guest = welcome();
  ASSERT_TRUE(guest);
  ASSERT_TRUE(becomes(guest, ChaObject::kServed));
  EXPECT_EQ(food->getFoodNum(), 9);
  EXPECT_EQ(food->getSellFoodNum(), 1);
  EXPECT_EQ(food->getSellFoodTipNum(), 1);
  ASSERT_TRUE(becomes(guest, ChaObject::kEating));
  EXPECT_TRUE(table->isFood());
  EXPECT_EQ(guest->getParent(), chair);
  EXPECT_FALSE(world.store().findEatabledChairRand());
  ASSERT_TRUE(becomes(guest, ChaObject::kLeavingFed, 45));
  EXPECT_FALSE(table->isFood());
  EXPECT_TRUE(world.store().findEatabledChairRand());
  EXPECT_TRUE(goes(guest));
}

TEST_F(GuestTest, SitAtHalfOfTheTablesAtFirst) {
  auto* second = dynamic_cast<FixedObjectTable*>(world.place(140000, 10, 15));
  world.place(150000, 8, 15, 1);
  world.settle();
  const auto taken = [&] { return table->isFood() + second->isFood(); };
  world.store().seatGuests();
  EXPECT_EQ(taken(), 1) << "half of the tables";
  EXPECT_EQ(food->getFoodNum(), 10);
  EXPECT_TRUE(world.until([&] { return taken() == 0; }, 45)) << "they go when they have eaten";
  food->addFood(kDish, -food->getFoodNum());
  world.store().removeEatableTable(second);
  world.store().seatGuests();
  EXPECT_TRUE(table->isFood()) << "with the last dish, at the only table";
}

TEST_F(GuestTest, CanBeSeenWhenItHasComeIn) {
  const Ptr<GuestObject> guest = welcome();
  world.wait(0.1f);
  world.frame(0.48f);  // a frame so slow that the guest arrives before its fade-in ends
  EXPECT_EQ(guest->getOpacity(), 255);
}

TEST_F(GuestTest, SpeakWithoutCoveringEachOther) {
  const size_t others = world.store().getBalloonLayer()->getChildren().size();
  for (int i = 0; i < 2; ++i) world.store().insertGuest();
  int guests = 0;
  for (const Ptr<Node>& child : world.store().getObjectLayer()->getChildren()) {
    auto* guest = dynamic_cast<GuestObject*>(child.get());
    if (!guest) continue;
    ++guests;
    guest->startBalloonTextByTouch();
  }
  ASSERT_EQ(guests, 2);
  world.wait(0.1f);
  EXPECT_EQ(world.store().getBalloonLayer()->getChildren().size(), others + 1);
}

TEST_F(GuestTest, SpeaksBelowABuffetsBalloon) {
  const Ptr<GuestObject> guest = welcome();
  const Balloon* portions = food->getBalloon(FixedObject::kCount);
  const auto height = [=] { return portions->convertToWorldSpace({}).y; };
  const float before = height();
  guest->stopAllActions();
  guest->setPosition(portions->getPosition() - Point{0, guest->getContentSize().height});
  guest->startBalloonTextByTouch();
  world.wait(0.1f);
  EXPECT_GT(height(), before + 10);
  world.wait(3.1f);
  EXPECT_FLOAT_EQ(height(), before);
}

TEST_F(GuestTest, ChoosesAmongTheChairsItCanReach) {
  constexpr int kShelf = 120000;
  world.place(150000, 10, 13, 2);
  for (const Point& beside : {Point{8, 13}, {12, 13}, {10, 15}})
    world.place(kShelf, static_cast<int>(beside.x), static_cast<int>(beside.y));
  world.settle();
  for (int i = 0; i < 20; ++i) EXPECT_EQ(world.store().findEatabledChairRand(), chair);
}

TEST_F(GuestTest, LeavesATipWhenItSits) {
  food->addFood(kDish, 30);
  int meals = 0;
  for (int second = 0; second < 200; ++second) {
    if (second % 8 == 0) world.store().insertGuest();
    const bool wasTaken = table->isFood();
    world.wait(1);
    meals += table->isFood() && !wasTaken;
  }
  EXPECT_GT(meals, 2);
  EXPECT_GE(food->getSellFoodTipNum(), meals);
}

TEST_F(GuestTest, TakesTheFoodAwayWithoutASeat) {
  world.store().unplaceFixedObject(chair, true);
  const Ptr<GuestObject> guest = welcome();
  EXPECT_TRUE(becomes(guest, ChaObject::kLeavingWithFood));
  EXPECT_EQ(food->getSellFoodTipNum(), 0);
  EXPECT_TRUE(goes(guest));
}

TEST_F(GuestTest, LeavesAngrilyWhenAllIsSoldOut) {
  food->addFood(kDish, -10);
  const Ptr<GuestObject> guest = welcome();
  ASSERT_TRUE(becomes(guest, ChaObject::kRefused));
  EXPECT_EQ(dynamic_cast<CustomSuperAnimNode&>(*guest->getChildren().front()).getSection(), "refused_rb");
  EXPECT_TRUE(becomes(guest, ChaObject::kLeavingHungry));
  EXPECT_EQ(food->getSellFoodNum(), 0);
  EXPECT_TRUE(goes(guest));
}

TEST_F(GuestTest, BuysNothingInABuddysRestaurant) {
  Marrowgate3::getInstance().setGameType(Marrowgate3::kBuddy);
  const Ptr<GuestObject> guest = welcome();
  EXPECT_TRUE(becomes(guest, ChaObject::kEating));
  Marrowgate3::getInstance().setGameType(Marrowgate3::kOwn);
  EXPECT_EQ(food->getFoodNum(), 10);
  EXPECT_EQ(food->getSellFoodNum(), 0);
}

TEST_F(GuestTest, IsGoneBeforeItsSeatIs) {
  const Ptr<GuestObject> guest = welcome();
  ASSERT_TRUE(becomes(guest, ChaObject::kEating));
  world.store().unplaceFixedObject(table, true);
  EXPECT_FALSE(guest->getParent());
  EXPECT_FALSE(world.store().findEatabledChairRand());
}

TEST_F(GuestTest, StaysAwayWhileTheDoorIsBlockedAndThingsAreMoved) {
  world.store().setState(Area::kSelect);
  EXPECT_FALSE(welcome());
  world.store().setState(Area::kNormal);
  EXPECT_TRUE(welcome());
  world.store().setState(Area::kEdit);
  EXPECT_FALSE(welcome());
  world.store().setState(Area::kNormal);
  world.place(140000, 5, 15);
  world.settle();
  EXPECT_FALSE(world.store().getWayIn());
  EXPECT_FALSE(welcome());
  EXPECT_TRUE(world.store().getEnableCounterArray().empty());
}

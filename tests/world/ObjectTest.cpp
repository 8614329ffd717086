#include <gtest/gtest.h>

#include <limits>
#include <map>
#include <memory>

#include "World.h"
#include "core/MyUtil.h"
#include "core/ServerDefine.h"
#include "data/DataManager.h"
#include "engine/base/Clock.h"
#include "engine/ui/Menu.h"
#include "world/Balloon.h"
#include "world/Crew.h"
#include "world/DropObject.h"
#include "world/FixedObjectChair.h"
#include "world/FixedObjectCook.h"
#include "world/FixedObjectCounter.h"
#include "world/FixedObjectGrow.h"
#include "world/FixedObjectKeepTable.h"
#include "world/FixedObjectNormal.h"
#include "world/FixedObjectTable.h"

namespace {

constexpr int kCarrots = 20010, kChicks = 10000, kStove = 90040, kShelf = 120000, kCounter = 130000;
constexpr int kTable = 140000, kChair = 150000, kWallTile = 160000, kDogHouse = 70020;

int64_t now() { return MyUtil::gettimeofdaysec(); }

CustomSuperAnimNode* picture(const FixedObject* object) { return object->getChild<CustomSuperAnimNode>(-16); }
std::string shown(const FixedObject* object) {
  return picture(object)->getSection() + (picture(object)->isFlippedX() ? " mirrored" : "");
}

// Farm and restaurant, empty at the start of each test.
class Objects : public testing::Test {
 protected:
  static void SetUpTestSuite() { shared_ = std::make_unique<World>(Area::kStore); }
  static void TearDownTestSuite() { shared_.reset(); }
  void TearDown() override {
    for (Area* area : {static_cast<Area*>(&world.farm()), static_cast<Area*>(&world.store())}) {
      for (const Ptr<FixedObject>& object : Area::Objects(area->getFixedObjects()))
        area->unplaceFixedObject(object, false);
      area->refreshAStarMapAll();
    }
    world.events.clear();
  }
  template <class Kind>
  Kind* place(int no, int x, int y, int direction = 0) {
    auto* object = dynamic_cast<Kind*>(world.place(no, x, y, direction));
    EXPECT_TRUE(object) << no;
    return object;
  }

 private:
  static inline std::unique_ptr<World> shared_;

 protected:
  World& world = *shared_;
};

}  // namespace

TEST_F(Objects, ThreeStepCropsRipenByTheClock) {
  auto* plot = place<FixedObjectGrow>(kCarrots, 6, 6);
  const int unit = plot->getData().getMaterialProduceTime(), output = plot->getTotalOutputCount();
  const int64_t start = now(), end = start + int64_t{unit} * output;
  plot->startGrow(start, end);
  EXPECT_EQ(shown(plot), "grow");
  EXPECT_EQ(plot->getOutputCount(), 0);

  plot->process(start + unit * output / 2);
  EXPECT_EQ(shown(plot), "grow");
  plot->process(start + unit * output / 2 + 1);
  EXPECT_EQ(shown(plot), "grow_2");
  EXPECT_EQ(plot->getCompletePercent(), 50);
  EXPECT_EQ(plot->getOutputCount(), output / 2);
  const float missing = static_cast<float>(plot->getData().getMaterialRewardXp() * (output - output / 2));
  EXPECT_EQ(plot->getInstantlyCompleteCoupon(), MyUtil::RoundUp(missing / 240));

  plot->process(end);
  EXPECT_EQ(shown(plot), "grow_complete");
  EXPECT_TRUE(plot->getStateBalloon());
  EXPECT_EQ(plot->getInstantlyCompleteCoupon(), 0);
  plot->resetGrow();
  EXPECT_EQ(shown(plot), "ready");
  EXPECT_FALSE(plot->getStateBalloon());
}

TEST_F(Objects, BuddiesCareForPlots) {
  auto* plot = place<FixedObjectGrow>(kChicks, 6, 6);
  plot->setGrow({.state = 1, .start = now() - 10, .end = now() - 1});
  EXPECT_EQ(plot->getState(), FixedObject::kDone) << "ripe while the player was away";

  plot->setCareState(FixedObject::kCareRequested);
  EXPECT_FALSE(plot->getStateBalloon());
  EXPECT_TRUE(plot->getBalloon(FixedObject::kCareRequest));
  plot->setCareState(FixedObject::kCarePossible);
  EXPECT_TRUE(plot->getStateBalloon()) << "the offer had ended, and the plot is still ripe";
  plot->setCareState(FixedObject::kCareRequested);
  plot->startCare(now(), now() - 1);
  EXPECT_TRUE(plot->getStateBalloon());
  plot->process(now() + ServerDefine::Instance().getCareTimeSec());
  EXPECT_EQ(plot->getCareState(), FixedObject::kCareDone);
  plot->resetGrow();
  EXPECT_EQ(plot->getCareState(), FixedObject::kCarePossible);
}

TEST_F(Objects, StovesCookAndCrewsHelp) {
  auto* stove = place<FixedObjectCook>(kStove, 6, 6);
  world.settle();
  EXPECT_TRUE(stove->getBalloon(FixedObject::kReady));
  const int time = stove->getData().getFoodProduceTime(), output = stove->getTotalOutputCount();
  const int64_t start = now();
  stove->startCook(start, start + time);
  EXPECT_FALSE(stove->getBalloon(FixedObject::kReady));
  stove->process(start + time / 4);
  EXPECT_EQ(stove->getCompletePercent(), 25);
  EXPECT_EQ(stove->getOutputCount(), output / 4);
  const int cost = DataManager::Instance().getGrowObjData(stove->getFoodNo())->getCost();
  EXPECT_EQ(stove->getInstantlyCompleteCoupon(), MyUtil::RoundUp(0.75f * output * cost / 10000));

  EXPECT_EQ(shown(stove), "cook");
  stove->startCare(start, start + time / 2);
  EXPECT_EQ(shown(stove), "cook_alone") << "the helper takes the place of the cook in the picture";
  ASSERT_TRUE(stove->getEmployee());
  EXPECT_TRUE(stove->getEmployee()->isVisible());
  world.place(kShelf, 6, 8);
  world.settle();
  EXPECT_FALSE(stove->getEmployee()->isVisible()) << "there is no room in front of the stove";
  stove->process(start + time / 2);
  EXPECT_EQ(shown(stove), "cook_complete");
  EXPECT_FALSE(stove->getEmployee());
  EXPECT_EQ(stove->getCareState(), FixedObject::kCareDone);
}

TEST_F(Objects, KeepTablesCountPortionsAndSales) {
  auto* shelf = place<FixedObjectKeepTable>(kShelf, 6, 6);
  shelf->addFood(301, -1);
  EXPECT_FALSE(shelf->getFood());
  EXPECT_EQ(shelf->foodSellCoupon(), 0);
  shelf->addFood(301, 5);
  shelf->addFood(301, -9);
  EXPECT_EQ(shelf->getState(), FixedObjectKeepTable::kSoldOut);
  EXPECT_EQ(shelf->getFoodNum(), 0);
  shelf->addFood(201, 1000);
  EXPECT_EQ(shelf->getFoodNo(), 301);
  EXPECT_EQ(shelf->foodSellCoupon(), 2);

  struct Case {
    int sold;
    bool pays;
  };
  for (const Case& c : {Case{9, false}, Case{10, true}, Case{150'000'000, true}, Case{0, false}}) {
    shelf->setFoodSell(c.sold, 3);
    EXPECT_EQ(shelf->getBalloon(FixedObject::kIncome) != nullptr, c.pays) << c.sold;
    EXPECT_EQ(shelf->getBalloon(FixedObject::kCount) != nullptr, !c.pays) << c.sold;
    EXPECT_LE(shelf->getSellFoodNum(), 99'999'999);
  }
  shelf->addFood(301, -shelf->getFoodNum());
  shelf->setFoodSell(1, 0);
  EXPECT_TRUE(shelf->getBalloon(FixedObject::kIncome)) << "an empty plate pays whatever it has sold";
  shelf->setFoodSell(0, 0);
  EXPECT_TRUE(shelf->getBalloon(FixedObject::kCount));
  shelf->removeFood();
  EXPECT_FALSE(shelf->getBalloon(FixedObject::kCount));
}

TEST_F(Objects, CountersNeedRoomOnBothSides) {
  auto* counter = place<FixedObjectCounter>(kCounter, 6, 6);
  world.settle();
  EXPECT_TRUE(counter->getIsRunabled());
  EXPECT_TRUE(counter->getEmployee()->isVisible());
  EXPECT_EQ(counter->getGuestTileCoordinate(), (Point{6, 7}));
  FixedObject* plant = world.place(190000, 6, 8);
  world.settle();
  EXPECT_FALSE(counter->getIsRunabled());
  EXPECT_FALSE(counter->getEmployee()->isVisible());
  world.area().unplaceFixedObject(plant, true);
  EXPECT_TRUE(counter->getIsRunabled());
  FixedObject* table = world.place(kTable, 5, 15);
  world.settle();
  EXPECT_FALSE(counter->getIsRunabled()) << "the table blocks the door";
  world.area().unplaceFixedObject(table, true);
  counter->setDirection(1);
  EXPECT_EQ(counter->getGuestTileCoordinate(), (Point{7, 6}));
}

TEST_F(Objects, ChairsBelongToTheTableTheyFace) {
  auto* table = place<FixedObjectTable>(kTable, 8, 8);
  EXPECT_FALSE(table->getLinkedChairRand());
  auto* below = place<FixedObjectChair>(kChair, 8, 10, 2);
  auto* away = place<FixedObjectChair>(kChair, 10, 8, 1);
  EXPECT_EQ(table->getLinkedChair(0), below);
  EXPECT_EQ(below->getLinkedTable(), table);
  EXPECT_FALSE(away->getLinkedTable());
  world.settle();
  EXPECT_EQ(table->getLinkedChairRand(), below);
  EXPECT_EQ(world.area().getAStarMapField().get(8, 10), PathGrid::kWalkable);
  EXPECT_EQ(world.area().getAStarMapField().get(10, 8), PathGrid::kBlocked);
}

TEST_F(Objects, DecorationsRewardATouchAfterAWhile) {
  auto* house = place<FixedObjectNormal>(kDogHouse, 6, 6);
  const int delay =
      DataManager::Instance().getTouchRewardData(house->getData().getTouchRewardNo())->getDelay();
  house->resetTouchReward();
  Clock::advance(delay - 5);
  world.wait(2);
  EXPECT_EQ(shown(house), "ready");
  world.wait(5);
  EXPECT_EQ(shown(house), "event_enable");
  house->setTouchRewardEnabled(false);
  Clock::advance(delay);
  world.wait(2);
  EXPECT_EQ(shown(house), "ready");
  house->resetTouchReward(static_cast<float>(delay - 5));  // the next reward is due in 5 seconds
  world.wait(2);
  EXPECT_EQ(shown(house), "ready");
  world.wait(5);
  EXPECT_EQ(shown(house), "event_enable");
}

TEST_F(Objects, TurnTheirPictures) {
  auto* chair = place<FixedObjectChair>(kChair, 8, 10);
  for (const char* look : {"ready mirrored", "ready_rb", "ready_rb mirrored", "ready"}) {
    chair->rotate();
    EXPECT_EQ(shown(chair), look);
  }
  chair->setIsInstalled(false);
  chair->rotate();
  EXPECT_EQ(shown(chair), "build");
  FixedObject* wall = world.place(kWallTile, 5, 1);
  wall->rotate();
  EXPECT_EQ(wall->getDirection(), 0);
}

// Tests which buttons surround an object that is being placed or moved.
TEST_F(Objects, OfferWhatCanBeDoneWithThem) {
  auto offered = [this] {
    std::string tags;
    const Node* ring = world.area().getMenuLayer()->getChildren().at(0);
    for (const Node* item : ring->getChildren().at(0)->getChildren())
      if (item->isVisible()) tags += std::to_string(item->getTag());
    return tags;
  };
  for (const auto& [no, tags] : std::map<int, std::string>{{kStove, "012"}, {kWallTile, "0123"}}) {
    FixedObject* object = FixedObject::create(&world, &world.area(), no, 0, false);
    world.area().insertFixedObject(object);
    EXPECT_EQ(offered(), tags) << no;
    object->showEditMenu();
    EXPECT_EQ(offered(), tags) << "one menu at a time";
    world.area().uninsertFixedObject();
    EXPECT_EQ(world.area().getMenuLayer()->getChildCount(), 0u);
  }
  FixedObject* stove = world.place(kStove, 6, 6);
  world.area().editFixedObject(stove);
  EXPECT_EQ(offered(), "45678");
  world.area().uneditFixedObject();
  stove->setIsInstalled(false);
  world.area().editFixedObject(stove);
  EXPECT_EQ(offered(), "456");
}

TEST_F(Objects, RestWhileARequestIsUnderWay) {
  auto* stove = place<FixedObjectCook>(kStove, 6, 6);
  world.settle();
  stove->startProgressBar();
  EXPECT_FALSE(stove->isCtrEnabled());
  EXPECT_FALSE(stove->getBalloon(FixedObject::kReady)->isVisible());
  world.tap(world.find(*stove));
  EXPECT_EQ(world.events, std::vector<std::string>{"nothing"});
  stove->endProgressBar();
  EXPECT_TRUE(stove->getBalloon(FixedObject::kReady)->isVisible());
  EXPECT_EQ(world.area().getProgressLayer()->getChildCount(), 0u);
  world.tap(world.find(*stove));
  EXPECT_EQ(world.events.back(), std::to_string(kStove));
}

TEST_F(Objects, DropTheirRewardBesideThem) {
  Json::Value credited, refused;
  credited["result"] = "1";
  refused["result"] = "0";
  struct Case {
    DropObject::Type type;
    int value;
    Json::Value answer;
    bool dummy;
  };
  for (const Case& c : {Case{DropObject::kItem, 111, credited, false},
                        Case{DropObject::kXp, 5, refused, true}, Case{DropObject::kGold, 20, {}, true}}) {
    const Ptr<DropObject> drop = DropObject::create(&world, &world.area(), c.type, c.value, c.answer);
    EXPECT_TRUE(drop->getFrame()) << c.value;
    EXPECT_EQ(drop->isDummy(), c.dummy) << c.value;
    world.area().insertDropObject(drop, {300, 200}, 0.5f);
    world.wait(0.4f);
    EXPECT_EQ(drop->getOpacity(), 0) << "it waits for its turn";
    EXPECT_TRUE(world.events.empty());
    world.wait(1.2f);
    EXPECT_EQ(world.events, std::vector<std::string>{"drop " + std::to_string(c.value)});
    EXPECT_NEAR(drop->getPositionX(), 300, 40);
    world.events.clear();
  }
}

TEST_F(Objects, SurviveNonsense) {
  EXPECT_FALSE(FixedObject::create(&world, &world.area(), 99999999, 1, false));
  EXPECT_FALSE(FixedObject::create(&world, &world.area(), -1, 1, false));
  constexpr int64_t kHuge = std::numeric_limits<int32_t>::max() * int64_t{1000};
  for (int no : {kStove, kCarrots}) {
    FixedObject* object = world.place(no, 6, 6);
    for (int state : {-7, 1, 99}) {
      object->setGrow(
          {.state = state, .start = -kHuge, .end = kHuge, .careState = state, .careStart = kHuge});
      object->setDirection(state);
      object->process(now());
      EXPECT_GE(object->getCompletePercent(), 0) << state;
      EXPECT_LE(object->getCompletePercent(), 100) << state;
      const auto* stove = dynamic_cast<FixedObjectCook*>(object);
      const auto* plot = dynamic_cast<FixedObjectGrow*>(object);
      EXPECT_GE(stove ? stove->getInstantlyCompleteCoupon() : plot->getInstantlyCompleteCoupon(), 0) << state;
      EXPECT_GE(stove ? stove->getOutputCount() : plot->getOutputCount(), 0) << state;
      world.frame();
    }
  }
}

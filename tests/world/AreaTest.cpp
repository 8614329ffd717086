#include <gtest/gtest.h>

#include "World.h"
#include "engine/input/Input.h"
#include "world/Balloon.h"
#include "world/Crew.h"
#include "world/Street.h"

namespace {

constexpr int kTable = 140000, kChair = 150000, kStove = 90000, kPalm = 190000, kFloor = 170000,
              kOtherFloor = 170010, kChef = 230000, kDeliveryStand = 190650;
using Events = std::vector<std::string>;

class AreaTest : public testing::Test {
 protected:
  AreaStore& store() { return world.store(); }
  Point tileOf(const FixedObject* object) { return object->getTileCoordinate(); }
  // A point on the tile (x, y).
  Point placeOf(float x, float y) {
    return store().convertToWorldSpace(store().calcPositionFromTile({x, y}) + Point{0, 12});
  }
  World world{Area::kStore, 1, 640, 360};
};

}  // namespace

TEST_F(AreaTest, TellsTapsFromDrags) {
  const FixedObject* table = world.place(kTable, 8, 8);
  world.settle();
  const Point place = world.find(*table);
  world.tap(place);
  EXPECT_EQ(std::exchange(world.events, {}), Events{std::to_string(kTable)});
  const Point before = store().getPosition();
  world.drag(place, place + Point{30, 0});
  EXPECT_EQ(std::exchange(world.events, {}), Events{"nothing"});
  EXPECT_NE(store().getPosition(), before);
  world.tap(placeOf(14, 14));
  EXPECT_EQ(world.events, Events{"nothing"});
}

TEST_F(AreaTest, ScootersAnswerATap) {
  world.place(kDeliveryStand, 9, 9);
  world.settle();
  const Node* scooter = store().getParkingSpot()->getCar();
  world.tap(scooter->convertToWorldSpace({0, 30}));
  EXPECT_EQ(store().getBalloonLayer()->getChildCount(), 1u) << "it speaks";
}

TEST_F(AreaTest, BalloonsHangInFrontOfEverybody) {
  world.place(kDeliveryStand, 9, 9);
  const FixedObject* stove = world.place(kStove, 14, 14);
  world.settle();
  const Point place = stove->getBalloon(FixedObject::kReady)->convertToWorldSpace({20, 20});
  Node* scooter = store().getParkingSpot()->getCar();
  scooter->setPosition(scooter->getParent()->convertToNodeSpace(place) - Point{0, 30});
  world.tap(place);
  EXPECT_EQ(world.events, Events{std::to_string(kStove)});
}

TEST_F(AreaTest, ZoomsWhileOneFingerRests) {
  Input& input = Input::instance();
  const float before = store().getScale();
  for (int finger : {1, 2}) {
    input.touchBegan(finger, {200.0f * static_cast<float>(finger), 240});
    world.frame();
  }
  input.touchMoved(2, {500, 240});
  world.frame();
  EXPECT_FLOAT_EQ(store().getScale(), before * 1.5f);
  for (int finger : {1, 2}) input.touchEnded(finger, {200.0f * static_cast<float>(finger), 240});
  world.frame();
  EXPECT_EQ(world.events, Events{}) << "no tap";
}

TEST_F(AreaTest, TwoThumbsTapTwoThings) {
  const FixedObject* table = world.place(kTable, 8, 8);
  const FixedObject* palm = world.place(kPalm, 12, 4);
  world.settle();
  Input& input = Input::instance();
  const Point places[] = {world.find(*table), world.find(*palm)};
  for (int thumb : {0, 1}) {
    input.touchBegan(thumb, places[thumb]);
    world.frame();
  }
  input.touchMoved(0, places[0] + Point{1, 0});
  world.frame();
  for (int thumb : {0, 1}) {
    input.touchEnded(thumb, places[thumb]);
    world.frame();
  }
  EXPECT_EQ(world.events, (Events{std::to_string(kTable), std::to_string(kPalm)}));
}

TEST_F(AreaTest, HiddenThingsCatchNoTaps) {
  const FixedObject* stove = world.place(kStove, 8, 8);
  world.settle();
  const Balloon* balloon = stove->getBalloon(FixedObject::kReady);
  const Size& size = balloon->getContentSize();
  const Point place = balloon->convertToWorldSpace({size.width / 2, size.height - 2});
  store().setState(Area::kSelect);
  world.tap(place);
  EXPECT_EQ(std::exchange(world.events, {}), Events{});
  store().setState(Area::kNormal);
  world.tap(place);
  EXPECT_EQ(world.events, Events{std::to_string(kStove)});
}

TEST_F(AreaTest, ShowsNoControlsAsAWhole) {
  const Point middle{427, 240};
  Input::instance().pinch(middle, 0.2f);
  world.wait(0.1f);
  EXPECT_TRUE(store().isMinScale());
  EXPECT_EQ(std::exchange(world.events, {}), Events{"hide"});
  Input::instance().pinch(middle, 1.5f);
  world.wait(0.1f);
  EXPECT_EQ(std::exchange(world.events, {}), Events{"show"});

  const FixedObject* table = world.place(kTable, 8, 8);
  Input::instance().pinch(middle, 0.2f);
  world.wait(0.1f);
  const float whole = store().getScale();
  const Point place = world.find(*table);
  world.tap(place);
  world.wait(0.5f);
  EXPECT_EQ(world.events, (Events{"hide", "show"})) << "a tap comes closer, and touches nothing";
  EXPECT_GT(store().getScale(), whole * 1.05f);
  EXPECT_LT(world.find(*table).distance(place), 5);
}

TEST_F(AreaTest, MovesAThingWhereThereIsRoom) {
  FixedObject* table = world.place(kTable, 8, 8);
  const FixedObject* stove = world.place(kStove, 12, 8);
  world.settle();
  store().editFixedObject(table);
  store().setState(Area::kEdit);
  world.drag(world.find(*table), placeOf(12, 8));
  EXPECT_EQ(tileOf(table), tileOf(stove));
  EXPECT_FALSE(table->getIsPlaceEnabled());
  store().uneditFixedObject();
  EXPECT_EQ(tileOf(table), (Point{8, 8}));
  EXPECT_TRUE(table->getIsPlaceEnabled());

  store().editFixedObject(table);
  world.drag(world.find(*table), placeOf(8, 12));
  EXPECT_TRUE(table->getIsPlaceEnabled());
  store().placeEditedFixedObject(table);
  store().setState(Area::kNormal);
  EXPECT_EQ(tileOf(table), (Point{8, 12}));
  EXPECT_NE(store().getAStarMapField().get(8, 12), PathGrid::kFree);
  EXPECT_EQ(store().getAStarMapField().get(8, 8), PathGrid::kFree);
}

TEST_F(AreaTest, WhatWasMovedStaysInView) {
  FixedObject* table = world.place(kTable, 8, 8);
  world.settle();
  store().setPosition(store().getPosition() + Point{0, 60 - world.find(*table).y});
  const Point view = store().getPosition();
  store().editFixedObject(table);
  store().bringIntoView(*table);
  EXPECT_NE(store().getPosition(), view);
  store().moveBack();
  EXPECT_EQ(store().getPosition(), view);
  store().setState(Area::kEdit);
  for (int i = 0; i < 2; ++i) world.drag(world.find(*table), {320, 10});
  store().placeEditedFixedObject(table);
  store().moveBack();
  EXPECT_GT(world.find(*table).y, 0);
}

TEST_F(AreaTest, AMovedChairTurnsToTheTableBesideIt) {
  world.place(kTable, 8, 8);
  FixedObject* chair = world.place(kChair, 14, 8);
  world.settle();
  store().editFixedObject(chair);
  store().setState(Area::kEdit);
  world.drag(world.find(*chair), placeOf(8, 10));
  EXPECT_EQ(chair->getDirection(), 2);
}

TEST_F(AreaTest, StaffDoNotHideWhatIsToBeMoved) {
  FixedObject* stove = world.place(kStove, 8, 8);
  FixedObject* cook = world.place(kChef, 10, 10);
  world.settle();
  const Point both = world.find(*stove);
  const std::string stoveTapped = std::to_string(kStove), cookTapped = std::to_string(kChef);
  world.tap(both);
  EXPECT_EQ(std::exchange(world.events, {}), Events{cookTapped});
  store().setState(Area::kSelect);
  world.tap(both);
  EXPECT_EQ(std::exchange(world.events, {}), Events{stoveTapped});
  store().editFixedObject(stove);
  store().setState(Area::kEdit);
  world.tap(both);
  EXPECT_EQ(std::exchange(world.events, {}), (Events{"empty", cookTapped}))
      << "a second tap chooses the cook";
  store().uneditFixedObject();
  store().setState(Area::kSelect);
  world.tap(world.find(*cook));
  EXPECT_EQ(world.events, Events{cookTapped});
}

TEST_F(AreaTest, EditsOneThingAtATime) {
  FixedObject* first = world.place(kTable, 8, 8);
  FixedObject* second = world.place(kTable, 12, 8);
  world.settle();
  store().editFixedObject(first);
  store().setFixedObjectPositionWithCheck(first, {}, {3, 3});
  store().editFixedObject(second);
  EXPECT_EQ(tileOf(first), (Point{8, 8}));
  EXPECT_EQ(store().getEditedFixedObject(), second);
}

TEST_F(AreaTest, TapsReachWhatWasMovedToTheFront) {
  world.place(kTable, 8, 8);
  FixedObject* palm = world.place(kPalm, 4, 4);
  world.settle();
  store().editFixedObject(palm);
  store().setFixedObjectPositionWithCheck(palm, store().calcPositionFromTile({10, 10}), {10, 10});
  store().placeEditedFixedObject(palm);
  world.tap(placeOf(8, 8) + Point{0, 14});  // the palm hides this part of the table
  EXPECT_EQ(world.events, Events{std::to_string(kPalm)});
}

TEST_F(AreaTest, LaysAnotherFloorOverTheOld) {
  world.place(kFloor, 5, 5);
  world.settle();
  FixedObject* same = FixedObject::create(&world, &store(), kFloor, 0, false);
  FixedObject* other = FixedObject::create(&world, &store(), kOtherFloor, 0, false);
  store().insertFixedObject(same, {5, 5});
  EXPECT_FALSE(same->getIsPlaceEnabled());
  store().uninsertFixedObject();
  EXPECT_EQ(same->getParent(), nullptr);
  store().insertFixedObject(other, {5, 5});
  EXPECT_TRUE(other->getIsPlaceEnabled());
  store().insertFixedObject(other, {6, 5});
  EXPECT_FALSE(other->getIsPlaceEnabled());
}

TEST_F(AreaTest, ShowsTheFloorThroughTheFurniture) {
  const FixedObject* table = world.place(kTable, 8, 8);
  FixedObject* floor = world.place(kFloor, 13, 13);
  world.settle();
  store().editFixedObject(floor);
  store().setState(Area::kEdit);
  world.tap(world.find(*table));
  EXPECT_EQ(world.events, Events{"empty"});
  store().uneditFixedObject();
  store().setState(Area::kSelect);
  world.tap(world.find(*table));
  EXPECT_EQ(world.events.back(), std::to_string(kTable));
}

TEST_F(AreaTest, BusyFurnitureLeavesNoTapToTheFloor) {
  FixedObject* stove = world.place(kStove, 8, 8);
  world.place(kFloor, 8, 8);
  world.settle();
  store().setState(Area::kSelect);
  stove->startProgressBar();
  world.tap(placeOf(8, 8));
  EXPECT_EQ(world.events, Events{});
}

TEST_F(AreaTest, KeepsFootprintsInsideAndHangsThingsOnWalls) {
  FixedObject* stove = FixedObject::create(&world, &store(), kStove, 0, false);
  EXPECT_EQ(store().findTileCoordinate(placeOf(-3, -3), stove), (Point{1, 1}));
  EXPECT_EQ(store().findTileCoordinate(placeOf(40, 5), stove).x, 15);
  FixedObject* picture = FixedObject::create(&world, &store(), 180000, 0, false);
  store().findTileCoordinate(placeOf(8, 3), picture);
  EXPECT_EQ(picture->getDirection(), 0);
  store().findTileCoordinate(placeOf(3, 8), picture);
  EXPECT_EQ(picture->getDirection(), 1);

  world.place(kFloor, 9, 9);
  FixedObject* carpet = FixedObject::create(&world, &store(), kFloor + 10, 0, false);
  EXPECT_EQ(store().findTileCoordinate(placeOf(8, 8), carpet), (Point{9, 9}))
      << "takes the other one's place";
  EXPECT_EQ(store().findTileCoordinate(placeOf(8, 8), stove), (Point{8, 8}));
}

TEST_F(AreaTest, GrowsWithItsLevelAndKeepsWhatStands) {
  world.place(kTable, 8, 8);
  world.settle();
  EXPECT_EQ(store().getAStarMapField().get(17, 17), PathGrid::kOutside);
  store().onAreaLevelUpdate(1, 99);
  EXPECT_EQ(store().getMapWidth(), 16);
  store().onAreaLevelUpdate(1, 2);
  EXPECT_EQ(store().getMapWidth(), 20);
  EXPECT_EQ(store().getAStarMapField().get(17, 17), PathGrid::kFree);
  EXPECT_NE(store().getAStarMapField().get(8, 8), PathGrid::kFree);
}

TEST_F(AreaTest, SlidesFromTheFarmToTheRestaurant) {
  world.areas().switchTo(Area::kFarm);
  int ended = 0;
  world.areas().switchToWithAction(Area::kStore, [&] { ++ended; });
  EXPECT_TRUE(world.areas().getIsSwitching());
  const Point place = store().getPosition();
  world.wait(0.3f);
  EXPECT_FALSE(world.areas().getIsSwitching());
  EXPECT_EQ(ended, 1);
  EXPECT_EQ(world.areas().getCurrentArea(), &store());
  EXPECT_LT(store().getPositionX(), place.x);
}

TEST(WholeAreaTest, TheButtonsRoundAThingStayOnTheScreen) {
  World world(Area::kStore, 8, 640, 360);
  FixedObject* table = world.place(kTable, 8, 8);
  world.settle();
  Input::instance().pinch({427, 240}, 0.2f);
  world.wait(0.1f);
  world.area().editFixedObject(table);
  world.area().setState(Area::kEdit);
  world.drag(world.find(*table), {427, 30});
  const Node* buttons = world.area().getMenuLayer()->getChildren().back()->getChildren().front().get();
  EXPECT_EQ(buttons->getChildren().size(), 5u);
  for (const Ptr<Node>& button : buttons->getChildren()) {
    const Point corner = button->convertToWorldSpace({});
    EXPECT_GT(corner.y, 0);
    EXPECT_GT(button->convertToWorldSpace({button->getContentSize().width, 0}).x - corner.x, 40);
  }
}

TEST(WholeAreaTest, OpensOnTheFurniture) {
  World world(Area::kStore, 8, 640, 360);
  const FixedObject* table = world.place(kTable, 2, 42);
  world.settle();
  EXPECT_LT(world.find(*table).x, 0);
  world.area().showThings();
  EXPECT_GT(world.find(*table).x, 100);
}

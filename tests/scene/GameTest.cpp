// Plays the running game in the whole program, with a local server.
#include "core/Marrowgate3.h"
#include "core/ObjectKinds.h"
#include "data/DataManager.h"
#include "data/Inven.h"
#include "data/NotifyManager.h"
#include "data/User.h"
#include "engine/scene/Director.h"
#include "engine/services/SettingsStore.h"
#include "login/Road.h"
#include "menu/CookMenu.h"
#include "mission/MissionDescWindow.h"
#include "popup/HelpPopups.h"
#include "popup/TextPopups.h"
#include "protocol/GameRequest.h"
#include "protocol/GameRequests.h"
#include "scene/Game.h"
#include "scene/Placing.h"
#include "scene/Windows.h"
#include "world/AreaFarm.h"
#include "world/AreaStore.h"
#include "world/FixedObjectCook.h"
#include "world/FixedObjectKeepTable.h"

namespace {

constexpr int kField = 20000, kTree = 80000, kBarn = 50000;

class RunningGame : public Road {
 protected:
  void enter() {
    open();  // sets the game's clock before signUp, because the server stores the time of the sign-up
    signUp("Rosi");
    open();
    goToTitle();
    arrive();
    closeAll();
  }
  void arrive() {
    ASSERT_TRUE(play().until(
        [] { return Game::getInstance() && Game::getInstance()->getState() == Game::kRunning; }, 30))
        << play().texts();
    play().wait(1);
    for (int i = 0; i < 9 && !game().isControlEnabled(); ++i) {  // closes the stories that greet a player
      play().back();
      play().wait(1);
    }
  }
  Game& game() { return *Game::getInstance(); }
  Area& farm() { return *game().getFarm(); }
  User& player() { return LoginUser::Instance(); }
  FixedObject* first(int no) {
    const std::vector<FixedObject*> found = farm().findFixedObjectsByNo(no);
    return found.empty() ? nullptr : found[0];
  }
  FixedObject* ripeField() {
    FixedObject* field = first(kField);
    EXPECT_TRUE(play().until([&] { return field->getState() == FixedObject::kDone; }, 120));
    game().showUI();
    return field;
  }
  Point middleOf(FixedObject* object) {
    return object->getParent()->convertToWorldSpace(object->getPosition() + object->getHotspot());
  }
  void fillPurse(int gold) {
    write("UPDATE players SET gold = " + std::to_string(gold));
    requests::getNotify();
    ASSERT_TRUE(play().until([&] { return player().getGold() == gold; }));
  }
  void closeAll() {
    for (int i = 0; i < 10 && !game().isControlEnabled(); ++i) {
      play().back();
      play().wait(1);
    }
    ASSERT_TRUE(game().isControlEnabled()) << play().texts();
  }
  void press(int tag) {
    play().wait(0.1f);
    const SceneItem* top = nullptr;
    const std::vector<SceneItem> items = play().engine().tree();
    for (const SceneItem& item : items) {
      if (item.type == "MenuItem" && item.tag == tag) top = &item;
    }
    ASSERT_TRUE(top);
    play().tap(top->box.origin + Point{top->box.size.width / 2, top->box.size.height / 2});
  }
};

TEST_F(RunningGame, BuysPlacesMovesAndSells) {
  enter();
  const int64_t gold = player().getGold();
  const int trees = farm().calcFixedObjectCountByNo(kTree);
  const int price = DataManager::Instance().getFixedObjData(kTree)->getCost();

  game().startInsertMode(game().createFixedObjectWithObjectKey(kTree, 0, false));
  FixedObject* tree = farm().getInsertedFixedObject();
  ASSERT_TRUE(tree);
  farm().setFixedObjectPositionWithCheck(tree, farm().calcPositionFromTile({12, 3}), {12, 3});
  placing::pressed(game(), tree, ObjectMenu::kPlace);
  EXPECT_EQ(player().getGold(), gold - price);
  EXPECT_NE(farm().getInsertedFixedObject(), tree);  // the game offers another tree to place
  ASSERT_TRUE(play().until([&] { return tree->getObjectKey() != 0; }));
  play().back();
  play().wait(0.1f);
  EXPECT_EQ(farm().getState(), Area::kNormal);
  EXPECT_EQ(farm().calcFixedObjectCountByNo(kTree), trees + 1);

  placing::select(game());
  game().touch_result(tree);
  EXPECT_EQ(farm().getEditedFixedObject(), tree);
  farm().setFixedObjectPositionWithCheck(tree, farm().calcPositionFromTile({14, 3}), {14, 3});
  placing::pressed(game(), tree, ObjectMenu::kMove);
  ASSERT_TRUE(play().until([&] { return farm().getState() == Area::kSelect; }));
  EXPECT_EQ(farm().findFieldFixedObjectAtTileByNo(14, 3, kTree), tree);

  const int64_t before = player().getGold();
  game().touch_result(tree);
  placing::pressed(game(), tree, ObjectMenu::kSell);
  ASSERT_TRUE(play().untilSees("Sell it?"));
  press(Popup::kYes);
  ASSERT_TRUE(play().until([&] { return player().getGold() > before; })) << play().texts();
  EXPECT_EQ(farm().calcFixedObjectCountByNo(kTree), trees);
}

TEST_F(RunningGame, OffersAHouseWhereItTakesNoTapsFromAField) {
  enter();
  farm().unplaceFixedObject(first(kTree), true);
  const FixedObject* field = first(kField);
  const Point before = farm().calcPositionFromTile(field->getTileCoordinate() + Point{4, 3});
  const Size window = Director::instance().getWinSize();
  farm().setPosition(Point{window.width / 2, window.height / 2} - before * farm().getScale());
  game().startInsertMode(game().createFixedObjectWithObjectKey(kBarn, 0, false));
  const FixedObject* barn = farm().getInsertedFixedObject();
  ASSERT_TRUE(barn && barn->getIsPlaceEnabled());
  for (float step = 1; step <= 3; ++step) {  // the barn hides what is up to 3 tiles behind it
    const Point way = barn->getTileCoordinate() - field->getTileCoordinate() + Point{1 - step, 1 - step};
    EXPECT_FALSE(way.x >= 0 && way.y >= 0 && way.x < 4 && way.y < 4) << "the field's middle";
  }
}

TEST_F(RunningGame, OffersNoFurtherJettyWhenTheRiverIsFull) {
  enter();
  fillPurse(10'000);
  for (float x = 10; x < 16; x += 2)  // leaves room for one
    farm().placeFixedObject(game().createFixedObjectWithObjectKey(kTree, 0, false), {x, 1}, true);
  constexpr int kJetty = 40000;
  game().startInsertMode(game().createFixedObjectWithObjectKey(kJetty, 0, false));
  placing::pressed(game(), farm().getInsertedFixedObject(), ObjectMenu::kPlace);
  EXPECT_EQ(farm().getInsertedFixedObject(), nullptr);
  EXPECT_EQ(farm().getState(), Area::kNormal);
  game().startInsertMode(game().createFixedObjectWithObjectKey(kJetty, 0, false));
  EXPECT_EQ(farm().getState(), Area::kSelect) << "the player can make room";
}

TEST_F(RunningGame, OffersWallpaperUntilBothWallsAreCovered) {
  enter();
  game().setIsStore(true);
  fillPurse(1'000'000);
  constexpr int kWallpaper = 160000;
  game().startInsertMode(game().createFixedObjectWithObjectKey(kWallpaper, 0, false));
  const AreaStore& store = *game().getStore();
  const int room = store.calcMaxInstallFixedObjectCount(kWallpaper);
  for (int i = 0; i < room && store.getInsertedFixedObject(); ++i)
    placing::pressed(game(), store.getInsertedFixedObject(), ObjectMenu::kPlace);
  EXPECT_EQ(store.calcFixedObjectCountByNo(kWallpaper), room);
  EXPECT_EQ(store.getState(), Area::kNormal);
}

TEST_F(RunningGame, OffersAStoveAtTheWallWhereCooksHaveRoom) {
  enter();
  game().setIsStore(true);
  constexpr int kStove = 90000;
  game().startInsertMode(game().createFixedObjectWithObjectKey(kStove, 0, false));
  const Area& store = *game().getStore();
  const auto* offered = dynamic_cast<const FixedObjectCook*>(store.getInsertedFixedObject());
  ASSERT_TRUE(offered && offered->getIsPlaceEnabled());
  EXPECT_TRUE(offered->isFrontFree());
  EXPECT_EQ(offered->getData().getHeight() - 1, offered->getTileCoordinate().y);
  const auto there = store.findFixedObjectsByNo(kStove);
  const auto* other = there.empty() ? nullptr : dynamic_cast<const FixedObjectCook*>(there[0]);
  ASSERT_TRUE(other && other != offered);
  for (const Point& tile : other->getFront()) {
    const Point way = offered->getTileCoordinate() - tile;
    EXPECT_FALSE(way.x >= 0 && way.x < 2 && way.y >= 0 && way.y < 2) << "its cook stands there";
  }
}

TEST_F(RunningGame, ServesADishRightAfterCollectingTheIncomeOfFullBuffets) {
  enter();
  write("UPDATE things SET goods_no = 202, goods_count = 0, sales_volume = 5 WHERE object_no = 120000");
  write("UPDATE things SET start_time = 1, end_time = 2 WHERE object_no = 90000");
  const WeakPtr<Game> old = &game();
  game().reconnect();
  ASSERT_TRUE(play().until([&] { return !old && Game::getInstance(); }));
  arrive();
  const AreaStore& store = *game().getStore();
  for (FixedObject* buffet : store.findFixedObjectsByType(ObjectKind::KeepTable)) game().touch_result(buffet);
  play().wait(0.5f);
  game().touch_result(store.findFixedObjectsByNo(90000).at(0));
  EXPECT_TRUE(play().until([&] { return store.findKeepTableHaveFoodRand(201); }, 4)) << play().texts();
}

TEST_F(RunningGame, KeepsTheFirstDishUntilThereIsARestaurant) {
  enter();
  const FixedObjectKeepTable* buffet = game().getStore()->findKeepTableHaveFoodRand(201);
  ASSERT_TRUE(buffet);
  const int portions = buffet->getFoodNum();
  play().wait(60);
  EXPECT_EQ(buffet->getFoodNum(), portions);
}

TEST_F(RunningGame, CooksWithWhatHasJustBeenHarvested) {
  enter();
  constexpr int kPen = 10000, kStove = 90000;
  FixedObject* pen = first(kPen);
  ASSERT_TRUE(play().until([&] { return pen->getState() == FixedObject::kDone; }, 120));
  auto* stove = dynamic_cast<FixedObjectCook*>(game().getStore()->findFixedObjectsByNo(kStove).at(0));
  ASSERT_NE(CookMenu::create(stove)->getMissingMaterials(), "");
  write("UPDATE players SET xp = 54");  // the harvest brings a new level
  game().touch_result(pen);
  play().wait(0.5f);
  EXPECT_EQ(CookMenu::create(stove)->getMissingMaterials(), "");
  EXPECT_TRUE(game().isControlEnabled()) << "the notice waits until the dish has been chosen";
}

TEST_F(RunningGame, AMissionLeadsToWhatItNeedsInTheStorage) {
  enter();
  ObjectInven::Instance().add(ObjectNo::HarvestHouse, 1);
  constexpr int kToUseIt = 1016;
  game().startMissionDescWindow({.no = kToUseIt, .state = 1, .total = 1});
  play().wait(1);
  play().tap("Show me");
  play().wait(1);
  const FixedObject* offered = farm().getInsertedFixedObject();
  ASSERT_TRUE(offered) << play().texts();
  EXPECT_EQ(ObjectNo::HarvestHouse, offered->getNo());
}

TEST_F(RunningGame, RefusesTheCrewOfTheStoveThatWasTouched) {
  enter();
  const std::vector<FixedObject*> stoves =
      game().getStore()->findFixedObjectsByType(ObjectKind::MainCookTable);
  ASSERT_FALSE(stoves.empty());
  game().windows().open(Windows::kCrewAccept, PopupCrewAccept::create(stoves[0]));
  press(PopupCrewAccept::kRefuse);
  press(Popup::kYes);
  EXPECT_NE(stoves[0]->getKey(), 0) << "the server is being told";
}

TEST_F(RunningGame, ACrewThatWasCalledBackNoLongerAsks) {
  enter();
  FixedObject* stove = game().getStore()->findFixedObjectsByType(ObjectKind::MainCookTable).at(0);
  stove->setCareState(FixedObject::kCareRequested);
  game().windows().open(Windows::kCrewAccept, PopupCrewAccept::create(stove));
  press(PopupCrewAccept::kAccept);
  ASSERT_TRUE(play().until([&] { return stove->getKey() == 0; }));
  EXPECT_EQ(stove->getCareState(), FixedObject::kCarePossible);
}

TEST_F(RunningGame, ShowsTheViewWhenLeftAloneAndOnlyBringsItsButtonsBack) {
  enter();
  FixedObject* field = ripeField();
  play().wait(31);
  EXPECT_FALSE(play().sees("Menu"));
  play().tap(middleOf(field));
  EXPECT_TRUE(play().sees("Menu"));
  EXPECT_EQ(field->getKey(), 0);
  play().tap(middleOf(field));
  EXPECT_NE(field->getKey(), 0);
  ASSERT_TRUE(play().until([&] { return player().getMaterialNum(1) > 0; }));
}

TEST_F(RunningGame, ComesBackToTheSamePlaceWithTheSamePurse) {
  enter();
  play().tap(middleOf(ripeField()));
  ASSERT_TRUE(play().until([&] { return player().getMaterialNum(1) > 0; }));
  play().wait(5);
  const auto purse = [&] {
    return std::tuple(player().getGold(), player().getXP(), player().getMaterialNum(1));
  };
  const auto before = purse();
  game().switchArea(Area::kStore);
  const WeakPtr<Game> old = &game();
  game().reconnect();
  game().relogin();  // does nothing, since reconnect() is leaving the scene already
  ASSERT_TRUE(play().until([&] { return !old && Game::getInstance(); }));
  arrive();
  EXPECT_EQ(game().getCurrentAreaType(), Area::kStore);
  EXPECT_EQ(purse(), before);
}

TEST_F(RunningGame, RefusesWhatCannotBePaidOrPlaced) {
  enter();
  game().startInsertMode(game().createFixedObjectWithObjectKey(kTree, 0, false));
  fillPurse(0);
  FixedObject* tree = farm().getInsertedFixedObject();
  farm().setFixedObjectPositionWithCheck(tree, farm().calcPositionFromTile({12, 3}), {12, 3});
  placing::pressed(game(), tree, ObjectMenu::kPlace);
  ASSERT_TRUE(play().untilSees("Not enough gold"));
  EXPECT_FALSE(game().isControlEnabled());
  play().back();
  play().wait(0.5f);
  EXPECT_TRUE(game().isControlEnabled());
  EXPECT_EQ(farm().getInsertedFixedObject(), tree);
  const Color white{255, 255, 255};
  EXPECT_TRUE(play().until([&] { return tree->getColor() != white; })) << "too dear";
  fillPurse(5000);
  EXPECT_TRUE(play().until([&] { return tree->getColor() == white; }));

  const Point taken = first(kField)->getTileCoordinate();
  farm().setFixedObjectPositionWithCheck(tree, farm().calcPositionFromTile(taken), taken);
  placing::pressed(game(), tree, ObjectMenu::kPlace);
  play().wait(0.5f);
  EXPECT_EQ(farm().getInsertedFixedObject(), tree);
}

TEST_F(RunningGame, TellsItsNewsOneAfterTheOther) {
  enter();
  NotifyManager& news = NotifyManager::Instance();
  news.add(LevelupNotify{2, 10, 1});
  news.add(FreeCouponRewardNotify{7});
  game().checkNotify();
  game().checkNotify();
  EXPECT_TRUE(game().windows().get(Windows::kLevelup));
  EXPECT_FALSE(play().sees("7 free coupons"));
  play().wait(1);
  play().back();
  EXPECT_TRUE(play().untilSees("7 free coupons")) << play().texts();
  EXPECT_FALSE(game().windows().get(Windows::kLevelup));
  play().wait(1);
  play().back();
  play().wait(1);
  EXPECT_TRUE(game().isControlEnabled()) << play().texts();

  // During a visit the game shows only notices about new friends.
  Marrowgate3::getInstance().setGameType(Marrowgate3::kBuddy);
  news.add(LevelupNotify{3, 10, 1});
  news.add(FriendAddNotify{"17", "Olive"});
  news.add(FreeCouponRewardNotify{7});
  game().checkNotify();
  EXPECT_TRUE(play().untilSees("You and Olive are friends now!")) << play().texts();
  Marrowgate3::getInstance().setGameType(Marrowgate3::kOwn);
  news.clear();
  news.addUnread();
  ASSERT_FALSE(news.isEmpty());
  EXPECT_EQ(std::get<LevelupNotify>(news.take()).level, 3);
  ASSERT_FALSE(news.isEmpty());
  EXPECT_EQ(std::get<FreeCouponRewardNotify>(news.take()).coupon, 7);
  EXPECT_TRUE(news.isEmpty());
}

// If the program crashes while it shows a notice, the next start does not show that notice again.
TEST_F(RunningGame, TellsNoNewsAgainThatEndedTheProgram) {
  enter();
  NotifyManager& news = NotifyManager::Instance();
  news.add(LevelupNotify{2, 10, 1});
  SettingsStore::instance().flush();
  game().checkNotify();
  const std::string found = directory_ + "found.json";
  std::filesystem::copy_file(directory_ + "settings.json", found);
  SettingsStore::instance().open(found);
  news.clear();
  news.addUnread();
  EXPECT_TRUE(news.isEmpty());
}

TEST_F(RunningGame, ClosesTheFrontOneOfTwoAlike) {
  enter();
  BaseLayer* const first = PopupOld::create(300);
  BaseLayer* const second = PopupOld::create(402);
  game().windows().open(Windows::kNotice, first);
  game().windows().open(Windows::kNotice, second);
  play().wait(1);
  play().back();
  play().wait(1);
  EXPECT_EQ(game().windows().get(Windows::kNotice), first);
  EXPECT_TRUE(first->isControlEnabled());
  play().back();
  play().wait(1);
  EXPECT_TRUE(game().isControlEnabled()) << play().texts();
}

TEST_F(RunningGame, AWindowUnderATurningWheelGetsAllTouches) {
  enter();
  play().engine().setDrawEvery(60);
  const auto openPopup = [this] { game().addChild(Popup::create(&game(), &game(), 500)); };
  const auto openWindow = [this] { game().windows().openNotice(500); };
  for (const Busy busy : {Busy::Wheel, Busy::WheelOver, Busy::PlatformWheel}) {
    for (const std::function<void()>& open :
         {std::function<void()>(openPopup), std::function<void()>(openWindow)}) {
      SCOPED_TRACE(static_cast<int>(busy));
      ASSERT_TRUE(play().sees("Friends")) << play().texts();
      GameRequest::send({.endpoint = "sell_save.php",
                         .fields = {{"food_list", Json::Value(Json::arrayValue)}},
                         .busy = busy},
                        [](int, const Json::Value&) {});
      open();
      play().wait(1);
      EXPECT_FALSE(game().isControlEnabled());
      EXPECT_FALSE(play().sees("Friends")) << play().texts();  // the HUD is hidden
      play().back();
      play().wait(1);
      EXPECT_TRUE(game().isControlEnabled());
    }
  }
}

}  // namespace

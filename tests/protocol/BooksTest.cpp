// Whatever happens to requests and answers, in the end the screen must show what the server has stored.
#include <random>

#include "core/ObjectKinds.h"
#include "core/Rules.h"
#include "data/BuddyManager.h"
#include "data/DataManager.h"
#include "data/MissionManager.h"
#include "protocol/BooksRoad.h"
#include "protocol/ObjectActions.h"
#include "protocol/PlacedObjects.h"
#include "scene/Windows.h"
#include "world/AreaFarm.h"
#include "world/AreaStore.h"
#include "world/FixedObjectCook.h"
#include "world/FixedObjectGrow.h"
#include "world/FixedObjectKeepTable.h"
#include "world/FixedObjectNormal.h"

namespace {

// A player who does random things. The server refuses some of them.
class Player {
  template <class List>
  auto& pick(List& list) {
    return list[static_cast<size_t>(draw(static_cast<int>(std::size(list))))];
  }

 public:
  explicit Player(unsigned seed) : draws_(seed) {}

  void act() {
    using Move = void (Player::*)();
    static constexpr Move kMoves[] = {
        &Player::harvest,      &Player::harvest,       &Player::cook,
        &Player::cook,         &Player::serve,         &Player::serve,
        &Player::collectSales, &Player::hurry,         &Player::hurry,
        &Player::touchReward,  &Player::buy,           &Player::buy,
        &Player::buy,          &Player::finish,        &Player::tile,
        &Player::move,         &Player::move,          &Player::putAway,
        &Player::sell,         &Player::bringBack,     &Player::tidy,
        &Player::trade,        &Player::expand,        &Player::refill,
        &Player::collect,      &Player::startMissions, &Player::leaveForAMoment};
    (this->*pick(kMoves))();
  }
  int draw(int end) { return std::uniform_int_distribution<int>(0, end - 1)(draws_); }

 private:
  template <class Kind, class Test>
  Kind* find(Test test) {
    std::vector<Kind*> found;
    for (const Area* area : {game()->getArea(Area::kFarm), game()->getArea(Area::kStore)}) {
      for (FixedObject* object : area->getFixedObjects()) {
        auto* kind = dynamic_cast<Kind*>(object);
        if (kind && !kind->getRequest().isPending() && kind->getIsInstalled() && test(*kind))
          found.push_back(kind);
      }
    }
    return found.empty() ? nullptr : pick(found);
  }

  void harvest() {
    if (draw(10) == 0) return requests::batchHarvest();
    if (auto* plot = find<FixedObjectGrow>([](auto& plot) { return plot.getOutputCount() > 0; })) {
      actions::harvest(plot);
    }
  }
  void cook() {
    auto* stove = find<FixedObjectCook>([](auto& stove) { return stove.getState() == FixedObject::kIdle; });
    if (stove) actions::startCook(stove);
  }
  void serve() {
    auto* stove = find<FixedObjectCook>([](auto& stove) { return stove.getState() == FixedObject::kDone; });
    if (stove) actions::harvest(stove);
  }
  void collectSales() {
    auto* table = find<FixedObjectKeepTable>([](auto& table) { return table.getSellFoodNum() > 0; });
    if (!table) return;
    if (draw(4) == 0) return actions::sellFood(table);
    actions::settleSales(table);
  }
  void hurry() {
    const auto isRunning = [](auto& object) { return object.getState() == FixedObject::kRunning; };
    if (draw(2) == 0) {
      if (auto* plot = find<FixedObjectGrow>(isRunning)) actions::growInstantly(plot);
    } else {
      if (auto* stove = find<FixedObjectCook>(isRunning)) actions::cookInstantly(stove);
    }
  }
  void touchReward() {
    auto* object = find<FixedObjectNormal>([](auto& object) {
      return object.getProcessType() == FixedObject::kTouchReward && object.getState() == 1;
    });
    if (object) actions::harvestTouchReward(object);
  }

  Point anyTile(const Area& area) {
    return {static_cast<float>(draw(area.getMapWidth())), static_cast<float>(draw(area.getMapHeight()))};
  }
  bool carry(Area& area, FixedObject* object) {
    for (int i = 0; i < 30 && !object->getIsPlaceEnabled(); ++i) carryOn(area, object);
    return object->getIsPlaceEnabled();
  }
  void carryOn(Area& area, FixedObject* object) {
    const Point tile = anyTile(area);
    area.setFixedObjectPositionWithCheck(object, area.calcPositionFromTile(tile), tile);
  }
  void install(int no, bool stored) {
    FixedObject* object = game()->createFixedObjectWithObjectKey(no, 0, stored);
    if (!object) return;
    game()->startInsertMode(object);
    Area& area = *object->getArea();
    carryOn(area, object);
    if (carry(area, object)) game()->fixedObjectMenuCallback(object, ObjectMenu::kPlace);
    game()->switchArea(game()->getCurrentAreaType());  // ends the insert mode
  }
  std::vector<int> numbers(const char* query, int value) {
    std::vector<int> numbers;
    DataManager::Instance().runQuery(query, numbers, {value, LoginUser::Instance().getLevel()});
    return numbers;
  }
  void buy() {
    constexpr int kTypes = 27;
    auto wares =
        numbers("SELECT no FROM fixedObjectT WHERE type=? AND enabledLevel<=? AND isDelete=0 ORDER BY no",
                1 + draw(kTypes));
    if (!wares.empty()) install(pick(wares), false);
  }
  void finish() {
    for (const Area* area : {game()->getArea(Area::kFarm), game()->getArea(Area::kStore)}) {
      for (FixedObject* object : area->getFixedObjects()) {
        if (!object->getIsInstalled()) return actions::completeInstall(object);
      }
    }
  }
  void tile() {
    constexpr int kFirstTile = 16;  // kinds of tiles: 16 and 17 in the restaurant, 20 on the farm
    const int type = draw(3) == 0 ? 20 : kFirstTile + draw(2);
    auto tiles = numbers("SELECT no FROM fixedObjectT WHERE type=? AND enabledLevel<=? ORDER BY no", type);
    FixedObject* object = game()->createFixedObjectWithObjectKey(pick(tiles), 0, false);
    game()->startInsertMode(object);
    actions::installAll(object);
  }
  void bringBack() {
    std::vector<int> numbers;
    for (const auto& [no, count] : ObjectInven::Instance().getAll()) numbers.push_back(no);
    if (!numbers.empty()) install(pick(numbers), true);
  }
  FixedObject* anything() {
    return find<FixedObject>([](auto& object) { return object.getData().getIsStoreEnable(); });
  }
  void move() {
    FixedObject* object = anything();
    if (!object) return;
    Area& area = *object->getArea();
    if (area.getType() != game()->getCurrentAreaType()) game()->switchArea(area.getType());
    area.editFixedObject(object);
    area.setState(Area::kEdit);
    carryOn(area, object);
    if (carry(area, object)) game()->fixedObjectMenuCallback(object, ObjectMenu::kMove);
  }
  void putAway() {
    if (FixedObject* object = anything()) actions::putAway(object);
  }
  void sell() {
    if (FixedObject* object = anything()) actions::sell(object);
  }
  void tidy() {  // ends the moving or placing of an object
    if (game()->getCurrentArea()->getState() != Area::kNormal)
      game()->switchArea(game()->getCurrentAreaType());
  }
  void trade() {
    const GrowObjData* material = DataManager::Instance().getMaterialData(draw(4));
    if (material) requests::sellMaterial(material->getNo(), 1 + draw(20));
  }
  void expand() { requests::buyExpand((draw(2) + 1) * 100 + 1 + draw(8)); }
  void refill() {
    if (draw(2) == 0) return requests::batchCharge();
    requests::batchChargeHelp();
  }
  void collect() {
    if (draw(2) == 0) return requests::tradeCollection(draw(8), [](int, int) {});
    requests::buyItem(100 + draw(30));
  }
  void startMissions() {
    for (const auto& mission : MissionManager::Instance().getList()) {
      if (mission->getState() == 0) return requests::startMission(mission->getNo());
      if (mission->getState() == 2) return requests::getCompleteMission();
    }
  }
  void leaveForAMoment() { requests::resynchronise(); }

  std::mt19937 draws_;
};

class BooksTest : public BooksRoad {
 protected:
  void endStories() {
    for (int i = 0; i < 3; ++i) {
      pass(2);
      play().back();
    }
    pass(2);
  }
  FixedObjectKeepTable* serveADish() {
    auto* stove = find<FixedObjectCook>([](auto&) { return true; });
    actions::startCook(stove);
    pass(1);
    actions::cookInstantly(stove);
    pass(1);
    actions::harvest(stove);
    pass(1);
    return find<FixedObjectKeepTable>([](auto& table) { return table.getFoodNum() > 0; });
  }
  static bool isBusy() {
    constexpr int kWheel = 41;
    return game()->getChildByTag(kWheel) || GCLoadingCircle::IsBusy();
  }
  void waitForWheel() {
    for (int waited = 0; isBusy(); ++waited) {
      ASSERT_LT(waited, 200) << "it turns for ever\n" << play().texts();
      pass(0.2f);
      if (play().sees("We cannot reach the server")) goTo([this] { play().tap("OK"); });
    }
  }
  void act(Player& player, int moves) {
    for (int i = 0; i < moves; ++i) {
      waitForWheel();
      player.act();
      pass(static_cast<float>(player.draw(8)));
      clearScreen();
    }
  }
};

TEST_F(BooksTest, BalanceAllDay) {
  enter();
  EXPECT_EQ("", compare());
  Player player(1);
  for (int hour = 0; hour < 10; ++hour) {
    act(player, 15);
    ASSERT_EQ("", compare()) << "in hour " << hour;
  }
}

TEST_F(BooksTest, BalanceThroughShortTroubles) {
  using Fault = LocalServer::Fault;
  enter();
  endStories();
  Player player(2);
  for (Fault fault : {Fault::Late, Fault::CutOff, Fault::Empty, Fault::NotJson, Fault::WrongKinds,
                      Fault::Error, Fault::None}) {
    for (int i = 0; i < 12; ++i) {
      if (fault == Fault::None) {
        server().stop();
      } else {
        server().setFault("", fault, std::chrono::milliseconds(300));
      }
      waitsForAnswers_ = fault != Fault::Late;
      for (int moves = 1 + player.draw(2); moves > 0 && !isBusy(); --moves) {
        player.act();
        pass(static_cast<float>(player.draw(3)));
      }
      if (fault == Fault::None) {
        ASSERT_TRUE(server().start());
      }
      server().setFault("", Fault::None);
      waitsForAnswers_ = true;
      waitForWheel();
      act(player, 1);
    }
    ASSERT_EQ("", compare()) << "after trouble " << static_cast<int>(fault);
  }
}

TEST_F(BooksTest, BalanceThoughAnswersCross) {
  constexpr const char* kSlow[] = {"get_notify.php",    "login.php",          "harvest_material.php",
                                   "start_cook.php",    "object_install.php", "buy_item.php",
                                   "instantly_cook.php"};
  enter();
  endStories();
  Player player(4);
  for (int round = 0; round < 5; ++round) {
    for (const char* slow : kSlow)
      server().setFault(slow, LocalServer::Fault::Late, std::chrono::milliseconds(10 + player.draw(90)));
    waitsForAnswers_ = false;
    for (int i = 0; i < 4; ++i) {
      server().command(i % 2 == 0 ? "gift gold 500" : "gift coupon 2");
      requests::getNotify();
      act(player, 3);
    }
    for (const char* slow : kSlow) server().setFault(slow, LocalServer::Fault::None);
    waitsForAnswers_ = true;
    pass(12);  // time for the last answers to arrive
    for (int i = 0; i < 20 && !game()->isControlEnabled(); ++i) {
      play().back();
      pass(1);
    }
    // The game shows this button when the server has refused something.
    if (play().sees("btn_refresh.png")) goTo([] { game()->reconnect(); });
    ASSERT_EQ("", compare()) << "in round " << round;
  }
}

// The game repeats a request whose answer was lost. If the trouble lasts, the player gets a message and
// enters the game again.
TEST_F(BooksTest, WhatGotLostHappensOnce) {
  enter();
  endStories();
  const int charm = 111, tile = 200000;
  const struct {
    const char* what;
    std::function<void()> ask;
  } changes[] = {
      {"material", [] { requests::sellMaterial(101, 3); }},
      {"piece", [] { requests::buyItem(charm); }},
      {"expansion", [no = 102]() mutable { requests::buyExpand(no++); }},
      {"harvests", [] { requests::batchCharge(); }},
      {"floor",
       [] {
         FixedObject* object = game()->createFixedObjectWithObjectKey(tile, 0, false);
         game()->startInsertMode(object);
         actions::installAll(object);
       }},
      {"tree",
       [] {
         FixedObject* object = game()->createFixedObjectWithObjectKey(80010, 0, false);
         game()->startInsertMode(object);
         game()->fixedObjectMenuCallback(object, ObjectMenu::kPlace);
       }},
  };
  for (const float trouble : {2.f, 20.f}) {
    for (const auto& change : changes) {
      SCOPED_TRACE(change.what);
      const Books before = written();
      server().setFault("", LocalServer::Fault::Empty);
      change.ask();
      pass(trouble);
      const Books once = written();
      EXPECT_NE("", compareBooks(before, once)) << "nothing has happened at all";
      const bool isTold = play().sees("We cannot reach the server");
      EXPECT_EQ(trouble > 10, isTold);
      EXPECT_FALSE(isTold && game()->isControlEnabled());
      server().setFault("", LocalServer::Fault::None);
      if (isTold) goTo([this] { play().tap("OK"); });
      EXPECT_EQ("", compare());
      clearScreen();
      for (const char* money : {"gold", "coupons"}) EXPECT_EQ(once.at(money), written().at(money));
    }
  }
}

TEST_F(BooksTest, WhoSleepsOverALostAnswerPaysOnce) {
  enter();
  endStories();
  server().setFault("buy_item.php", LocalServer::Fault::CutOff);
  requests::buyItem(111);
  play().engine().waitForWork();
  const Books once = written();
  server().setFault("buy_item.php", LocalServer::Fault::None);
  platform().leave();
  Clock::advance(7 * 60 * 60);
  platform().comeBack();
  pass(5);
  if (play().sees("We cannot reach the server")) goTo([this] { play().tap("OK"); });
  pass(5);
  EXPECT_EQ(once.at("coupons"), written().at("coupons"));
}

TEST_F(BooksTest, SomethingElseAfterALostAnswerCountsBoth) {
  enter();
  const Books before = written();
  server().setFault("", LocalServer::Fault::Empty);
  requests::sellMaterial(101, 3);
  pass(2);
  server().setFault("", LocalServer::Fault::None);
  clearScreen();
  requests::sellMaterial(101, 5);
  pass(5);
  requests::saveSales();  // a guest may have bought something
  pass(2);
  EXPECT_NE("", compareBooks(before, written()));
  EXPECT_EQ("", compareBooks(shownBooks(), written()));
}

TEST_F(BooksTest, BalanceAfterAVisit) {
  enter();
  const auto& buddies = BuddyManager::Instance().getList();
  const auto friendly =
      std::find_if(buddies.begin(), buddies.end(), [](const auto& buddy) { return buddy->getCareEnable(); });
  ASSERT_NE(friendly, buddies.end());
  const std::string neighbour = (*friendly)->getId();
  goTo([&] { game()->visitBuddy(neighbour); });
  EXPECT_EQ(BuddyUser::Instance().getID(), neighbour);
  Ptr<FixedObjectGrow> plot;
  for (FixedObject* object : game()->getFarm()->getFixedObjects()) {
    if (object->getCareState() == FixedObject::kCarePossible) plot = dynamic_cast<FixedObjectGrow*>(object);
  }
  ASSERT_TRUE(plot);
  server().setFault("request_care.php", LocalServer::Fault::CutOff);
  actions::requestCare(plot);
  pass(2);
  server().setFault("request_care.php", LocalServer::Fault::None);
  pass(6);
  EXPECT_EQ(plot->getCareUserId(), LoginUser::Instance().getID());
  plot = nullptr;
  clearScreen();
  server().command("give coupon 5");
  requests::resynchronise();
  pass(2);
  EXPECT_EQ(written()["coupons"], shownBooks()["coupons"]);
  goTo([] { game()->returnHome(); });
  EXPECT_EQ("", compare());
}

TEST_F(BooksTest, NoServingComesBack) {
  enter();
  endStories();
  FixedObjectKeepTable* buffet = serveADish();
  EXPECT_EQ("", compare());
  buffet->addFood(buffet->getFoodNo(), -1);  // a guest buys a serving, and leaves a tip
  buffet->addFoodSell(1, 1);
  const int left = buffet->getFoodNum(), tips = buffet->getSellFoodTipNum();
  requests::catchUp();
  pass(1);
  EXPECT_EQ(left, buffet->getFoodNum());
  EXPECT_EQ(tips, buffet->getSellFoodTipNum());

  // Now the server has counted that guest itself, without a tip.
  write(
      "UPDATE things SET goods_count = goods_count - 1, sales_volume = sales_volume + 1 WHERE goods_no > 0");
  requests::catchUp();
  pass(1);
  EXPECT_EQ("", compare());
}

TEST_F(BooksTest, GuestsComeWhileTheComputerSleeps) {
  enter();
  endStories();
  const FixedObjectKeepTable* buffet = serveADish();
  EXPECT_GT(buffet->getFoodNum(), 1);
  Clock::advance(60 * 60);
  pass(3);
  EXPECT_EQ(0, buffet->getFoodNum());
  EXPECT_EQ("", compare());
}

// The game sends some requests by itself. If their answers are lost, the player gets no message.
TEST_F(BooksTest, NobodyHearsOfALostUpload) {
  enter();
  endStories();
  server().setFault("", LocalServer::Fault::Empty);
  requests::saveSales();
  requests::getRequestInfo(LoginUser::Instance().getID());
  requests::getNotify();
  requests::getCompleteMission();
  requests::resynchronise();
  pass(1);
  EXPECT_FALSE(GCLoadingCircle::IsBusy()) << "who comes back wants to play";
  pass(60);
  EXPECT_TRUE(game()->isControlEnabled()) << play().texts();
  EXPECT_FALSE(play().sees("btn_refresh.png"));
  server().setFault("", LocalServer::Fault::None);
  pass(12);
  EXPECT_EQ("", compare());
}

// The restaurant opens when the game shows the notice that mission 1005 is complete.
TEST_F(BooksTest, TheRestaurantOpensAfterALostAnswer) {
  enter();
  endStories();
  write("UPDATE missions SET state = 3");
  write("INSERT OR REPLACE INTO missions VALUES (" + LoginUser::Instance().getID() + ", 1005, 2, 0)");
  game()->setIsStore(false);
  game()->switchArea(Area::kFarm);
  server().setFault("get_complete_mission.php", LocalServer::Fault::CutOff);
  requests::getCompleteMission();
  pass(15);
  EXPECT_FALSE(game()->getIsStore());
  server().setFault("get_complete_mission.php", LocalServer::Fault::None);
  Books once = written();
  pass(20);
  EXPECT_TRUE(game()->getIsStore());
  EXPECT_EQ(Area::kStore, game()->getCurrentAreaType()) << play().texts();
  EXPECT_EQ(once["gold"], written()["gold"]);
  clearScreen();
  EXPECT_EQ("", compare());
}

TEST_F(BooksTest, ARewardWaitsUntilThePlayerIsHome) {
  enter();
  endStories();
  write("UPDATE missions SET state = 3");
  write("INSERT OR REPLACE INTO missions VALUES (" + LoginUser::Instance().getID() + ", 1037, 2, 0)");
  server().setFault("get_complete_mission.php", LocalServer::Fault::CutOff);
  requests::getCompleteMission();
  pass(2);
  goTo([] { game()->visitBuddy(BuddyManager::Instance().getList().front()->getId()); });
  server().setFault("get_complete_mission.php", LocalServer::Fault::None);
  pass(5);
  EXPECT_FALSE(game()->windows().get(Windows::kMissionClear));
  goTo([] { game()->returnHome(); });
  pass(5);
  EXPECT_TRUE(game()->windows().get(Windows::kMissionClear)) << play().texts();
  clearScreen();
  EXPECT_EQ("", compare());
}

// A player without a restaurant is visiting a friend when the connection fails.
TEST_F(BooksTest, AFailedVisitLeadsHomeToTheFarm) {
  enter();
  write("DELETE FROM things WHERE object_no = 60000");
  goTo([] { game()->visitBuddy(BuddyManager::Instance().getList().front()->getId()); });
  game()->switchArea(Area::kStore);
  server().setFault("visit_user.php", LocalServer::Fault::Error);
  game()->reconnect();
  ASSERT_TRUE(play().untilSees("We cannot reach the server", 60)) << play().texts();
  goTo([this] { play().tap("OK"); });
  EXPECT_FALSE(game()->isVisiting());
  EXPECT_EQ(Area::kFarm, game()->getCurrentAreaType());
}

TEST_F(BooksTest, TheShelfShowsWhatComesMeanwhile) {
  enter();
  endStories();
  game()->windows().openMarket(Area::kFarm);
  pass(1);
  play().tap("Storage");
  pass(1);
  EXPECT_FALSE(play().sees("Flower Bed")) << play().texts();
  server().command("gift object 80010 2");
  requests::getNotify();
  pass(2);
  EXPECT_TRUE(play().sees("Flower Bed")) << play().texts();
}

TEST_F(BooksTest, WhoNeverRestsHearsOfNewCoupons) {
  enter({"place 20000 15 8"});
  endStories();
  auto* stove = static_cast<FixedObjectCook*>(
      game()->getStore()->findFixedObjectsByType(ObjectKind::MainCookTable).front());
  auto* plot = static_cast<FixedObjectGrow*>(game()->getFarm()->findFixedObjectsByNo(20000).front());
  const auto work = [&](float seconds) {
    for (float passed = 0; passed < seconds; passed += 0.2f) {
      if (stove->getState() == FixedObject::kIdle) actions::startCook(stove);
      if (stove->getState() == FixedObject::kRunning) actions::cookInstantly(stove);
      if (stove->getState() == FixedObject::kDone) actions::harvest(stove);
      if (plot->getState() == FixedObject::kRunning) {
        actions::growInstantly(plot);
      } else {
        actions::harvest(plot);
      }
      pass(0.2f);
    }
  };
  work(1.6f);
  const int64_t before = LoginUser::Instance().getCoupon();
  server().command("give coupon 300");
  requests::getNotify();
  work(10);
  EXPECT_GT(LoginUser::Instance().getCoupon(), before + 200);
  clearScreen();
  EXPECT_EQ("", compare());
}

// The player pays to finish a dish early, and the server takes less than the game has calculated.
TEST_F(BooksTest, WhoHurriesPaysWhatTheServerTakes) {
  enter();
  const auto& objects = game()->getStore()->getFixedObjects();
  const auto found = std::find_if(objects.begin(), objects.end(), [](const auto& object) {
    return object->getProcessType() == FixedObject::kCook;
  });
  ASSERT_NE(found, objects.end());
  auto* stove = static_cast<FixedObjectCook*>(found->get());
  actions::startCook(stove);
  pass(5);
  const int64_t now = MyUtil::gettimeofdaysec();
  stove->startCook(now, now + 10000);
  ASSERT_GT(stove->getInstantlyCompleteCoupon(), 1);
  actions::cookInstantly(stove);
  pass(5);
  EXPECT_EQ("", compare());
}

TEST_F(BooksTest, PricesAreWhatWasAsked) {
  constexpr int kStove = 90090, kPen = 10000, kShelf = 120000, kDish = 201;
  enter();
  const auto enterAgain = [&] { goTo([] { game()->reconnect(); }); };
  const auto first = [](int no) {
    for (const Area* area : {game()->getArea(Area::kFarm), game()->getArea(Area::kStore)}) {
      if (const auto found = area->findFixedObjectsByNo(no); !found.empty()) return found[0];
    }
    return static_cast<FixedObject*>(nullptr);
  };
  const auto written = [&](const char* what) {
    return std::stoll(writtenBooks(directory_ + "server/server.db")[what]);
  };
  const auto expectPrice = [&](const char* what, int64_t asked, const std::function<void()>& act) {
    const int64_t before = written("coupons");
    act();
    pass(3);
    clearScreen();
    EXPECT_GT(asked, 0) << what;
    EXPECT_EQ(asked, before - written("coupons")) << what;
  };
  requests::sellMaterial(101, 50);  // makes room in the barn for the harvest
  pass(3);
  clearScreen();
  auto* pen = static_cast<FixedObjectGrow*>(first(kPen));
  actions::harvest(pen);
  pass(5);
  expectPrice("field", pen->getInstantlyCompleteCoupon(), [&] { actions::growInstantly(pen); });

  for (const char* line : {"place 90090 5 2", "give object 260010 1", "give material 101 200",
                           "give material 102 200", "give material 103 200", "give material 104 200"}) {
    EXPECT_TRUE(server().command(line)) << line;
  }
  enterAgain();
  auto* shelf = static_cast<FixedObjectKeepTable*>(first(kShelf));
  const int64_t dish = DataManager::Instance().getGrowObjData(kDish)->getCost(), gold = written("gold");
  const int bonus = game()->getStore()->getStaffBonus(ObjectKind::Entertainer);
  EXPECT_GT(bonus, 0);
  shelf->addFood(kDish, -2);
  shelf->addFoodSell(2, 2);
  const int64_t sold = shelf->getSellFoodNum(), tips = shelf->getSellFoodTipNum();
  actions::settleSales(shelf);
  pass(3);
  EXPECT_EQ(sold * dish + rules::tip(tips * dish, bonus), written("gold") - gold);
  expectPrice("whole shelf", shelf->foodSellCoupon(), [&] { actions::sellFood(shelf); });

  const auto stove = [&] { return static_cast<FixedObjectCook*>(first(kStove)); };
  ASSERT_TRUE(stove());
  const auto hurryDish = [&] { actions::cookInstantly(stove()); };
  actions::startCook(stove());
  pass(5);
  expectPrice("dish", stove()->getInstantlyCompleteCoupon(), hurryDish);
  actions::harvest(stove());
  pass(5);
  actions::startCook(stove());
  pass(5);
  Clock::advance(stove()->getGrowRemainTime() - stove()->getData().getCrewProduceTime() + 60);
  enterAgain();
  EXPECT_EQ(FixedObject::kCareTimedOut, stove()->getCareState());
  EXPECT_EQ(2, stove()->getInstantlyCompleteCoupon());
  expectPrice("dish for which a crew would come too late", stove()->getInstantlyCompleteCoupon(), hurryDish);

  EXPECT_EQ("", compare());
}

TEST_F(BooksTest, IgnoreThingsThatCannotBe) {
  enter();
  const Books before = shownBooks();
  readPlacedObjects(json(R"({
      'farm_f_list': [{'object_no': '10000', 'object_key': '1', 'pos_x': '99999999999', 'pos_y': '-4'},
                      {'object_no': '7', 'pos_x': '5', 'pos_y': '5'}, 'nothing', {},
                      {'object_no': '140000', 'pos_x': '5', 'pos_y': '5'}],
      'store_o_list': 5, 'store_w_list': {'object_no': '160000'}})"),
                    0, [](int) {});
  EXPECT_EQ("", compareBooks(shownBooks(), before));
  pass(2);
}

}  // namespace

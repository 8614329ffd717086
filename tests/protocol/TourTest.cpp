// Uses the screens where the player spends, sells or wins something, also while the server's answers get
// lost. After each screen the game must show the same balances and objects as the server has stored.
#include <thread>

#include "data/BuddyManager.h"
#include "data/MissionManager.h"
#include "data/NotifyManager.h"
#include "menu/BuyMenu.h"
#include "menu/InfoMenu.h"
#include "menu/MarketMenu.h"
#include "menu/PromotionMenu.h"
#include "mission/CollectionMenu.h"
#include "mission/DailyMissionDescWindow.h"
#include "protocol/BooksRoad.h"
#include "protocol/ObjectActions.h"
#include "scene/ObjectTouch.h"
#include "scene/Placing.h"
#include "scene/Windows.h"
#include "world/AreaFarm.h"
#include "world/AreaStore.h"
#include "world/FixedObjectCook.h"
#include "world/FixedObjectGrow.h"
#include "world/FixedObjectKeepTable.h"
#include "world/FixedObjectNormal.h"

namespace {

// Most steps are a text or a picture to tap. "?OK" taps "OK" only if it is there. "slide" drags a slider,
// "touch" touches the object `about_`, "340,80" taps at a position, "type ABC" enters a promotion code,
// "wait" lets six seconds pass, and "ask" calls `ask_`.
using Steps = std::vector<std::string>;

struct Screen {
  const char* endpoint;
  std::function<void()> prepare;
  std::function<void()> open;
  Steps way;                 // the steps from the opened screen to `change`
  Steps change;              // the steps that make the game send `endpoint`
  bool moreFollows = false;  // after `change` the game collects a reward by itself
};

class TourTest : public BooksRoad {
 protected:
  void enter() {
    BooksRoad::enter({"give coupon 600", "give xp 2000", "give object 80010 9", "give item 11 9",
                      "give item 12 9", "give item 13 9", "give item 14 9", "give item 1 30",
                      "give item 2 30", "give item 3 30", "give item 4 30", "place 60050 9 8",
                      "place 20000 15 8", "place 80040 13 3", "give material 104 9"});
    write("UPDATE missions SET state = 3");         // ends the missions, so that they pay no rewards
    write("UPDATE players SET offer_time = 1e12");  // otherwise neighbours would send presents
    pass(2);
    close();
    goTo([] { game()->reconnect(); });
    close();
  }

  // --- What a player does

  bool tap(const std::string& step) {
    const bool isOptional = step[0] == '?';
    const std::string name = step.substr(isOptional);
    for (int i = 0; i < (isOptional ? 3 : 40) && !play().sees(name); ++i) pass(0.2f);
    return play().tap(name) || isOptional;
  }
  void take(const std::string& step) {
    Point place;
    if (step == "ask") {
      ask_();
    } else if (step.starts_with("type ")) {
      for (const SceneItem& item : play().engine().tree()) {
        if (item.name == "promotion_btn_trade.png") place = item.box.origin + Point{60, 105};
      }
      play().tap(place);
      pass(0.6f);
      play().type(step.substr(5));
    } else if (step == "wait") {
      pass(6);
    } else if (step == "touch") {
      const int area = about_->getData().getAreaType();
      if (game()->getCurrentAreaType() != area) game()->switchArea(area);
      touchObject(*game(), about_);
    } else if (step == "slide") {
      EXPECT_TRUE(play().until([&] { return play().sees("slide_btn.png"); }));
      for (const SceneItem& item : play().engine().tree()) {
        if (item.name == "slide_btn.png") place = item.box.origin + Point{20, 20};
      }
      play().drag(place, place + Point{60, 0});
    } else if (sscanf(step.c_str(), "%f,%f", &place.x, &place.y) == 2) {
      play().tap(place);
    } else {
      EXPECT_TRUE(tap(step)) << step << " is not there, but\n" << play().texts();
    }
    pass(0.6f);
  }
  void take(const Steps& steps) {
    for (const std::string& step : steps) take(step);
  }
  void change(const Screen& screen) {
    if (game()->isControlEnabled()) {
      if (screen.open) screen.open();
      pass(1);
      take(screen.way);
    }
    take(screen.change);
  }
  void close() {
    static constexpr const char* kButtons[] = {"popup_btn_ok.png", "OK", "tr_yes.png", "share_btn_close.png"};
    for (int i = 0; i < 40; ++i) {
      pass(0.6f);
      if (game()->isControlEnabled()) break;
      const char* button = kButtons[i / 2 % 4];
      if (i % 2 == 1 || !play().tap(button)) play().back();
    }
  }
  void leaveForAMoment() {
    platform().leave();
    play().engine().waitForWork();  // answers arrive while the game is in the background
    Clock::advance(2);
    platform().comeBack();
  }
  void goAway() {
    leaveForAMoment();
    pass(1);
    while (play().sees("A present from") && play().tap("popup_btn_ok.png")) pass(0.6f);
  }

  // --- The server's data

  void tellTotals() {
    requests::resynchronise();
    pass(2);
  }
  std::string id() { return LoginUser::Instance().getID(); }
  Books purse() {
    Books books = written();
    sqlite3* database = openInMemory(directory_ + "server/server.db", nullptr);
    {
      SqlQuery offers(database, "SELECT count(*) FROM helps WHERE start_time = 0");
      if (offers.next()) books["offers"] = offers.text(0);
    }
    sqlite3_close(database);
    std::erase_if(books, [](const auto& line) { return line.first.starts_with("object"); });
    return books;
  }

  // --- Objects in the state that a screen needs

  template <class Kind, class Test>
  Kind* find(Test test) {
    Kind* found = BooksRoad::find<Kind>(test);
    EXPECT_TRUE(found) << "no such thing";
    return found;
  }
  void setStove(int state) {
    auto* stove = find<FixedObjectCook>([](auto&) { return true; });
    for (int i = 0; i < 4 && stove->getState() != state; ++i) {
      if (stove->getState() == FixedObject::kIdle) actions::startCook(stove);
      if (stove->getState() == FixedObject::kRunning) actions::cookInstantly(stove);
      if (stove->getState() == FixedObject::kDone) actions::harvest(stove);
      pass(5);
    }
    about_ = stove;
  }
  void setPlot(int state) {
    write("UPDATE players SET material1 = 30, material2 = 0");
    tellTotals();
    auto* plot =
        find<FixedObjectGrow>([](auto& plot) { return plot.getCareState() == FixedObject::kCarePossible; });
    for (int i = 0; i < 3 && plot->getState() != state; ++i) {
      if (plot->getState() == FixedObject::kRunning) {
        actions::growInstantly(plot);
      } else {
        actions::harvest(plot);
      }
      pass(5);
    }
    about_ = plot;
  }
  void setTable() {
    const auto hasFood = [](const FixedObject& object) {
      auto* table = dynamic_cast<const FixedObjectKeepTable*>(&object);
      return table && table->getFoodNum() > 2;
    };
    const auto& objects = game()->getStore()->getFixedObjects();
    if (std::none_of(objects.begin(), objects.end(), [&](const auto& object) { return hasFood(*object); })) {
      setStove(FixedObject::kDone);
      setStove(FixedObject::kIdle);
    }
    auto* table = find<FixedObjectKeepTable>(hasFood);
    if (table && table->getSellFoodNum() > 0) {
      actions::settleSales(table);
      pass(5);
    }
    about_ = table;
  }

  std::vector<Screen> screens();
  template <class Trouble>
  void tour(Trouble trouble) {
    enter();
    ASSERT_FALSE(HasFatalFailure());
    ASSERT_EQ("", compare());
    for (const Screen& screen : screens()) {
      SCOPED_TRACE(std::string(screen.endpoint) + ", " + screen.change.back());
      if (screen.prepare) screen.prepare();
      trouble(screen);
      close();
      const std::string differences = compare();
      EXPECT_EQ("", differences);
      if (differences.empty()) continue;
      goTo([] { game()->reconnect(); });
      close();
    }
  }
  void changeAndLose(
      const Screen& screen, const std::function<void()>& meanwhile = [] {}) {
    const Books before = purse();
    server().setFault(screen.endpoint, LocalServer::Fault::CutOff);
    change(screen);
    meanwhile();
    EXPECT_TRUE(screen.change.front() == "ask" || isChangeUnderWay());
    const Books once = purse();
    EXPECT_NE(before, once) << "nothing has happened at all";
    server().setFault(screen.endpoint, LocalServer::Fault::None);
    EXPECT_TRUE(waitForAnswers());
    EXPECT_FALSE(play().sees("We cannot reach the server"));
    if (!screen.moreFollows) {
      EXPECT_EQ("", compareBooks(once, purse()));
    }
  }

  Ptr<FixedObject> about_;
  std::function<void()> ask_;
};

std::vector<Screen> TourTest::screens() {
  const std::string yes = "popup_btn_yes.png", ok = "popup_btn_ok.png";
  const auto shelf = [] { game()->windows().openMarket(Area::kFarm); };
  const auto shop = [] { game()->startMarketMenuWithFixedObjectNo(80010); };
  const auto collections = [] {
    game()->windows().openKept(Windows::kCollections, [] { return CollectionMenu::create(); });
  };
  const auto mini = [](Windows::Tag tag) { return [tag] { game()->windows().openMiniGame(tag); }; };
  const auto stove = [this](int state) { return [=, this] { setStove(state); }; };
  const auto plot = [this](int state) { return [=, this] { setPlot(state); }; };
  const auto place = [this](int no) {
    return [=, this] { about_ = find<FixedObject>([=](auto& object) { return object.getNo() == no; }); };
  };
  const auto move = [this] {
    if (game()->getCurrentAreaType() != Area::kFarm) game()->switchArea(Area::kFarm);
    placing::edit(*game(), about_);
  };
  const auto harvests = [this, place](int count) {
    return [=, this] {
      setPlot(FixedObject::kDone);
      write("UPDATE players SET batch_count = " + std::to_string(count));
      tellTotals();
      place(60050)();
    };
  };
  const auto site = [this](int timber) {
    return [=, this] {
      write("UPDATE things SET installed = 0 WHERE object_no = 60050; DELETE FROM stock WHERE item_no = 111");
      if (timber > 0) server().command("give item 111 9");
      goTo([] { game()->reconnect(); });
      close();
      about_ = find<FixedObject>([](auto& object) { return object.getNo() == 60050; });
    };
  };
  const auto voyage = [this] {  // the ship is at an island with a closed box and a merchant
    write("INSERT OR REPLACE INTO voyages VALUES (" + id() + ", 1, 3, 0, 0, 1)");
  };
  const auto deeds = [this] {
    for (const char* deed : {"HARVEST", "SELL", "TRADE", "CARE", "HELP"})
      write("INSERT OR REPLACE INTO deeds VALUES (" + id() + ", '" + deed + "', 0, 90000)");
  };
  // Kind 0 is care for a plot, 1 is a crew for a stove.
  const auto offer = [this](int kind) {
    write("DELETE FROM helps WHERE start_time = 0");
    write(
        fmtStr("INSERT INTO helps (kind, owner_id, helper_id, object_key, object_no, asked, end_time) "
               "SELECT %d, user_id, buddy_id, %d, %d, 0, 1e12 FROM friends WHERE user_id = %s LIMIT 1",
               kind, about_->getObjectKey(), about_->getNo(), id().c_str()));
    requests::getRequestInfo(id());
    pass(2);
  };
  return {
      {.endpoint = "sell_material.php",
       .open = [] { game()->startMaterialInvenMenu(); },
       .way = {"Sell", "slide"},
       .change = {"Sell"}},
      {.endpoint = "sell_object_inven.php",
       .open = shelf,
       .way = {"Storage", "Flower Bed", "Sell", "slide"},
       .change = {"popup_btn_sell.png"}},
      {.endpoint = "buy_item.php", .open = collections, .change = {"193,227", yes}},
      {.endpoint = "trade_collection.php", .open = collections, .change = {"764,230"}},
      {.endpoint = "start_cook.php", .prepare = stove(FixedObject::kIdle), .change = {"touch", "Cook"}},
      {.endpoint = "instantly_cook.php",
       .prepare = stove(FixedObject::kRunning),
       .change = {"touch", "couponbtn_complete.png", yes}},
      {.endpoint = "harvest_food.php", .prepare = stove(FixedObject::kDone), .change = {"touch"}},
      {.endpoint = "sell_food.php",
       .prepare = [this] { setTable(); },
       .change = {"touch", "couponbtn_sell.png", yes}},
      {.endpoint = "sales_settlement.php",
       .prepare =
           [this] {
             setTable();
             ask_ = [table = Ptr(static_cast<FixedObjectKeepTable*>(about_.get()))] {
               table->addFood(table->getFoodNo(), -1);
               table->addFoodSell(1, 1);
               actions::settleSales(table.get());
             };
           },
       .change = {"ask"}},
      {.endpoint = "instantly_growth.php",
       .prepare = plot(FixedObject::kRunning),
       .change = {"touch", "couponbtn_complete.png", yes}},
      {.endpoint = "harvest_material.php", .prepare = plot(FixedObject::kDone), .change = {"touch"}},
      {.endpoint = "accept_care.php",
       .prepare =
           [=, this] {
             setPlot(FixedObject::kRunning);
             offer(0);
           },
       .change = {"touch", ok}},
      {.endpoint = "reject_crew.php",
       .prepare =
           [=, this] {
             setStove(FixedObject::kRunning);
             offer(1);
           },
       .change = {"touch", "popup_btn_reject.png", yes}},
      {.endpoint = "accept_crew.php",
       .prepare =
           [=, this] {
             setStove(FixedObject::kRunning);
             offer(1);
           },
       .change = {"touch", "popup_btn_accept.png"}},
      {.endpoint = "cancel_crew.php",
       .prepare =
           [this] {
             // Offers the player's crew to Theo, another player, since a neighbour would soon accept it.
             write("DELETE FROM helps WHERE start_time = 0");
             write("INSERT OR IGNORE INTO accounts (account_id) VALUES ('theo')");
             write(
                 "INSERT OR IGNORE INTO players (account_id, server_num, created, signed_up, nickname) "
                 "VALUES ('theo', 1, 0, 1, 'Theo')");
             write(
                 "INSERT INTO helps (kind, owner_id, helper_id, object_key, object_no, asked, end_time) "
                 "SELECT 1, user_id, " +
                 id() + ", 1, 90030, 0, 1 FROM players WHERE nickname = 'Theo'");
           },
       .open = [] { game()->windows().open(Windows::kInfo, InfoMenu::create()); },
       .way = {"infomenu_toggle_1.png"},
       .change = {"infomenu_btn_crewcancel.png", yes}},
      {.endpoint = "free_event1.php",
       .prepare =
           [this] {
             write("UPDATE players SET rating_time = 0");
             ask_ = requests::evaluateGame;
           },
       .change = {"ask"}},
      {.endpoint = "harvest_material.php",
       .prepare =
           [this] {
             setPlot(FixedObject::kDone);
             const LevelData* level = DataManager::Instance().getLevelData(LoginUser::Instance().getLevel());
             write("UPDATE players SET xp = " + std::to_string(level->getRequiredXp() - 1));
             tellTotals();
           },
       .change = {"touch"}},
      {.endpoint = "batch_harvest.php", .prepare = harvests(3), .change = {"touch", "popup_btn_harvest.png"}},
      {.endpoint = "batch_charge.php",
       .prepare = harvests(0),
       .change = {"touch", "popup_btn_couponcharge.png"}},
      {.endpoint = "batch_charge_help.php",
       .prepare = harvests(0),
       .change = {"touch", "popup_btn_helpcharge.png"}},
      {.endpoint = "object_install.php",
       .open = shop,
       .way = {"Flower Bed", "Buy"},
       .change = {"obj_editbtn_ok.png"}},
      {.endpoint = "get_inven.php",
       .open = shelf,
       .way = {"Storage", "Flower Bed", "Place"},
       .change = {"obj_editbtn_ok.png"}},
      {.endpoint = "put_inven.php",
       .prepare = place(80010),
       .open = move,
       .change = {"obj_editbtn_inven.png", "?" + ok}},
      {.endpoint = "sell_object.php",
       .prepare = place(80010),
       .open = move,
       .change = {"obj_editbtn_sell.png", "?" + ok, yes}},
      {.endpoint = "buy_expand.php",
       .open = [] { game()->startMarketMenuWithAreaExpand(102); },
       .way = {"Wider Fields"},
       .change = {"Buy"}},
      {.endpoint = "buy_item.php", .prepare = site(0), .change = {"touch", "C^1", yes}},
      {.endpoint = "complete_install.php", .prepare = site(9), .change = {"touch", "Finish"}},
      {.endpoint = "instantly_mission.php",
       .prepare = [this] { write("INSERT OR REPLACE INTO missions VALUES (" + id() + ", 1038, 1, 0)"); },
       .open = [] { requests::getMissionInfo(1038); },
       .change = {"Finish now", yes},
       .moreFollows = true},
      {.endpoint = "get_dailymission_subreward.php",
       .prepare = [this] { write("UPDATE tasks SET done_before = -1000000 WHERE user_id = " + id()); },
       .open = [] { game()->windows().open(Windows::kDailyMission, DailyMissionDescWindow::create()); },
       .change = {"640,297"}},
      {.endpoint = "play_bingo.php",
       .open = mini(Windows::kBingo),
       .way = {"?bingo_popbtn_ok.png"},
       .change = {"Use charms"}},
      {.endpoint = "play_bingo.php",
       .open = mini(Windows::kBingo),
       .way = {"?bingo_popbtn_ok.png", "bingo_btn_help1.png", "bingo_colorberhelp_ball1.png", "OK"},
       .change = {"Use coupons", "?bingo_popbtn_yes.png"}},
      {.endpoint = "play_gacha.php",
       .open = mini(Windows::kEggMachine),
       .way = {"?gacha_popbtn_ok.png"},
       .change = {"Use charms"}},
      {.endpoint = "play_gacha.php",
       .open = mini(Windows::kEggMachine),
       .way = {"?gacha_popbtn_ok.png"},
       .change = {"Ten eggs", "Open all"}},
      {.endpoint = "roulette_play.php",
       .prepare = [this] { write("DELETE FROM roulette"); },
       .open = mini(Windows::kRoulette),
       .way = {"?roule_ok.png"},
       .change = {"?roule_button.png"}},
      {.endpoint = "treasure_arrival_reward.php",
       .prepare = voyage,
       .open = mini(Windows::kTreasure),
       .way = {"?tr_ok.png"},
       .change = {"?box.sam"}},
      {.endpoint = "treasure_trade_reward.php",
       .prepare = voyage,
       .open = mini(Windows::kTreasure),
       .way = {"?tr_ok.png", "?box.sam", "wait", "?tr_ok.png", "?tr_event_collection_bg.png", "?^9"},
       .change = {"?Trade", "?tr_yes.png"}},
      {.endpoint = "coupon_event.php",
       .prepare = [this] { write("DELETE FROM redeemed"); },
       .open = [] { game()->openAbove(PromotionMenu::create(), 1, 1); },
       .way = {"type MARROWGATE2026GO", "Done"},
       .change = {"promotion_btn_trade.png"}},
      {.endpoint = "action_save.php",
       .prepare =
           [this] {
             write("UPDATE things SET present_time = 0 WHERE object_no = 80040");
             auto* pond = find<FixedObjectNormal>([](auto& object) { return object.getNo() == 80040; });
             for (int i = 0; i < 1000 && pond->getState() != FixedObject::kRunning; ++i)
               pond->resetTouchReward(1e6f);
             about_ = pond;
           },
       .change = {"touch"}},
      {.endpoint = "object_all_install.php",
       .open = [] { game()->startMarketMenuWithFixedObjectNo(200010); },
       .way = {"Garden Path", "Buy"},
       .change = {"obj_editbtn_all.png", "?" + yes}},
      // Replaces a piece of the garden path.
      {.endpoint = "object_install_change.php",
       .open = [] { game()->startMarketMenuWithFixedObjectNo(200020); },
       .way = {"Stone Path", "Buy"},
       .change = {"obj_editbtn_ok.png"}},
      {.endpoint = "get_complete_mission.php",
       .prepare =
           [this] {
             write("INSERT OR REPLACE INTO missions VALUES (" + id() + ", 1037, 2, 0)");
             ask_ = requests::getCompleteMission;
           },
       .change = {"ask"}},
      // Pays the player for a crew that has finished.
      {.endpoint = "get_notify.php",
       .prepare =
           [this] {
             const std::string now = std::to_string(Clock::epochSeconds());
             write(
                 "INSERT INTO helps (kind, owner_id, helper_id, object_key, object_no, asked, start_time, "
                 "end_time) "
                 "SELECT 1, buddy_id, user_id, 1, 90030, " +
                 now + " - 900, " + now + " - 800, " + now + " - 10 FROM friends WHERE user_id = " + id() +
                 " LIMIT 1");
             ask_ = requests::getNotify;
           },
       .change = {"ask"}},
      {.endpoint = "get_complete_award.php",
       .prepare =
           [=, this] {
             deeds();
             ask_ = requests::getCompleteAward;
           },
       .change = {"ask"},
       .moreFollows = true},
      {.endpoint = "get_complete_eventmission.php",
       .prepare =
           [=, this] {
             write("DELETE FROM tasks WHERE kind = 1");
             requests::startEventMission();
             pass(2);
             close();
             write("UPDATE tasks SET done_before = 0 WHERE kind = 1");
             ask_ = requests::getCompleteEventMission;
           },
       .change = {"ask"}},
  };
}

TEST_F(TourTest, ALostAnswer) {
  tour([this](const Screen& screen) { changeAndLose(screen); });
}

TEST_F(TourTest, ALostAnswerAwayFromHome) {
  enter();
  goTo([] { game()->visitBuddy(BuddyManager::Instance().getList().front()->getId()); });
  close();
  const auto window = [] {
    game()->windows().open(Windows::kBuddyObject, FixedObjectBuyMenu::create(80010));
  };
  changeAndLose({"visit_object_install.php", nullptr, window, {}, {"popup_btn_buy.png"}});
  EXPECT_EQ(written()["gold"], shownBooks()["gold"]);
  close();
  goTo([] { game()->returnHome(); });
  EXPECT_EQ("", compare());
}

TEST_F(TourTest, NewsAndAMomentAway) {
  tour([this](const Screen& screen) {
    if (screen.open) screen.open();
    pass(1);
    take(screen.way);
    for (const char* present : {"gift gold 500", "gift coupon 2", "gift object 80020 1"})
      server().command(present);
    goAway();
    const Books before = purse();
    change(screen);
    EXPECT_TRUE(waitForAnswers());
    const bool isAskedOnReturn = screen.change.front() == "ask";
    EXPECT_TRUE(isAskedOnReturn || before != purse()) << "nothing has happened at all";
  });
}

TEST_F(TourTest, AMomentAwayAfterALostAnswer) {
  tour([this](const Screen& screen) { changeAndLose(screen, [this] { leaveForAMoment(); }); });
}

// The answer with a present is late. Before it arrives, the game gets new totals, which already include the
// present.
TEST_F(TourTest, APresentCountsOnce) {
  enter();
  server().command("gift object 80020 1");
  server().setFault("get_notify.php", LocalServer::Fault::Late, std::chrono::milliseconds(500));
  waitsForAnswers_ = false;
  requests::getNotify();
  std::this_thread::sleep_for(std::chrono::milliseconds(100));
  requests::resynchronise();
  for (int i = 0; i < 300 && !play().sees("A present from"); ++i) {
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
    pass(0.2f);
  }
  server().setFault("get_notify.php", LocalServer::Fault::None);
  waitsForAnswers_ = true;
  close();
  pass(3);
  EXPECT_EQ("", compare());
}

TEST_F(TourTest, ALevelWonInAMiniGameOpensItsMission) {
  enter();
  write("UPDATE players SET xp = 11000 WHERE user_id = " + id());  // enough for level 18
  requests::getNotify();
  pass(3);
  EXPECT_TRUE(MissionManager::Instance().getMissionByNo(1037));
}

TEST_F(TourTest, AnOldEventStillShowsItsReward) {
  enter();
  write("DELETE FROM tasks WHERE kind = 1");
  write("UPDATE players SET level = 1 WHERE user_id = " + id());  // too low for this week's event
  NotifyManager::Instance().add(EventMissionClearNotify{500, 3});
  game()->checkNotify();
  pass(3);
  EXPECT_TRUE(play().sees("Event complete!")) << play().texts();
  EXPECT_FALSE(play().sees("We cannot reach the server."));
}

}  // namespace

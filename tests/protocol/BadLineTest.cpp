// Plays the game on a bad network line: one time in five, a request or its answer is lost or late.
// Nothing may happen more often than the player wanted, every present and finished mission must be shown, and
// the screen must show what the server has stored.
//
// Environment variables change the test, as in SEEDS=5-200 tests_protocol --gtest_filter='*BadLine*':
//   SEEDS=5-200   plays once with each random seed from 5 to 200, instead of 1 and 2
//   PACE=real     plays in real time
//   LOST=3        loses or delays one request in three, or its answer; with LOST=0 the line is good
#include <SDL.h>

#include <cstdlib>
#include <random>
#include <set>
#include <thread>

#include "mission/CollectionMenu.h"
#include "protocol/BooksRoad.h"
#include "scene/ObjectTouch.h"
#include "scene/Placing.h"
#include "scene/Windows.h"
#include "world/AreaFarm.h"
#include "world/AreaStore.h"
#include "world/FixedObjectCook.h"
#include "world/FixedObjectGrow.h"
#include "world/FixedObjectKeepTable.h"

namespace {

struct Deed {
  const char* endpoint;
  std::function<bool()> play;  // returns false when the player cannot do it now
};

class BadLineTest : public BooksRoad, public testing::WithParamInterface<unsigned> {
 protected:
  // --- Time, and what the player has seen

  void live(float seconds) {
    const float frame = isReal_ ? 1 / 30.f : 0.2f;
    for (float passed = 0; passed < seconds && isOpen_; passed += frame) {
      if (isReal_)
        std::this_thread::sleep_until(next_ = std::max(next_ + std::chrono::milliseconds(33), now()));
      if (!isReal_) play().engine().waitForWork(play().countLate);
      platform().update(frame);
      isOpen_ = isOpen_ && play().engine().frame(frame);
    }
    if (isOpen_) screens_.insert(play().texts());
    lived_ += seconds;
  }
  static std::chrono::steady_clock::time_point now() { return std::chrono::steady_clock::now(); }
  bool hasSeen(std::initializer_list<std::string> texts) const {
    return std::any_of(screens_.begin(), screens_.end(), [&](const std::string& screen) {
      return std::all_of(texts.begin(), texts.end(),
                         [&](const std::string& text) { return screen.find(text) != screen.npos; });
    });
  }

  void note(const std::string& what) {
    std::fprintf(stderr, "player, %.0f s: %s\n", static_cast<double>(lived_), what.c_str());
  }

  // --- Closing windows, waiting, tapping

  static bool isPlaying() { return game() && game()->getState() == Game::kRunning; }
  static bool isFree() { return isPlaying() && game()->isControlEnabled() && !GCLoadingCircle::IsBusy(); }

  // Closes all windows, and opens the game again if it has ended. Returns false after ten minutes without
  // success.
  bool rest() {
    static constexpr const char* kButtons[] = {
        "New content",         "SKIP",        "OK",         "popup_btn_ok.png",
        "share_btn_close.png", "Exit",        "tr_yes.png", "gacha_popbtn_ok.png",
        "bingo_popbtn_ok.png", "roule_ok.png"};
    for (float since = lived_; lived_ < since + 600;) {
      live(0.6f);
      if (!isOpen_) {
        ++starts_;
        start();
        continue;
      }
      if (isFree()) {
        if (!play().sees("obj_editbtn_ok.png") && !play().sees("obj_editbtn_cancel.png")) {
          if (!play().sees("Menu")) {  // half a minute without a touch hides the buttons; a tap shows them
            play().tap(Point{640, 60});
            live(0.6f);
          }
          return true;
        }
        if (!play().tap("Exit")) play().tap("obj_editbtn_cancel.png");
        continue;
      }
      if (play().sees("New content")) {
        play().tap("Yes");
        continue;
      }
      if (play().sees("We cannot reach")) {
        ++cutOffs_;
        note("We cannot reach the server.");
      }
      const auto* button = std::find_if(std::begin(kButtons), std::end(kButtons),
                                        [&](const char* name) { return play().sees(name); });
      if (button != std::end(kButtons) && draw(4) > 0) {
        play().tap(*button);
      } else if (isPlaying() && !GCLoadingCircle::IsBusy()) {
        play().back();
      }
    }
    return false;
  }
  // Waits until no request has been under way for `seconds`.
  void waitForAnswers(int seconds) {
    for (int quiet = 0; quiet < seconds && isOpen_; live(1))
      quiet = play().engine().isBusy() || isChangeUnderWay() || HeldPrize::isAny() ? 0 : quiet + 1;
  }
  bool tap(const std::string& step) {
    const bool isOptional = step[0] == '?';
    const std::string name = step.substr(isOptional);
    for (int i = 0; i < (isOptional ? 3 : 60) && isOpen_ && !play().sees(name); ++i) live(0.4f);
    live(0.6f);
    if (!isOpen_) return false;
    const bool done = play().tap(name);
    live(0.2f);
    return done || isOptional;
  }
  int draw(int end) { return std::uniform_int_distribution<int>(0, end - 1)(draws_); }

  bool touch(FixedObject* object) {
    if (!object) return false;
    const int area = object->getData().getAreaType();
    if (game()->getCurrentAreaType() != area) game()->switchArea(area);
    touchObject(*game(), object);
    return true;
  }

  // --- The server's data

  int64_t count(const std::string& query) {
    sqlite3* database = openInMemory(directory_ + "server/server.db", nullptr);
    int64_t result = -1;
    {
      SqlQuery rows(database, query.c_str());
      if (rows.next()) result = rows.number(0);
    }
    sqlite3_close(database);
    return result;
  }
  int64_t countDone(const std::string& endpoint) {
    if (endpoint == "buy_charge.php")
      return count("SELECT count(*) FROM orders");  // the game may report the same purchase several times
    return count("SELECT count(*) FROM answers WHERE endpoint = '" + endpoint + "'");
  }
  bool isMissionPaid(int no) {
    return count("SELECT count(*) FROM missions WHERE state = 3 AND mission_no = " + std::to_string(no)) > 0;
  }

  // --- Starting the game, missions, and what the deeds consist of

  void start() {
    note("opens the game");
    const int64_t now = Clock::epochMillis();
    close();
    Clock::steer(now);
    open();
    isOpen_ = true;
    play().countLate = [this] { return server().countLateRequests(); };
    play().engine().setDrawEvery(1000);
  }
  bool buy(int no, const std::string& name, const std::string& place = "obj_editbtn_ok.png") {
    game()->startMarketMenuWithFixedObjectNo(no);
    return tap(name) && tap("Buy") && tap(place);
  }
  int countOwn(int no) { return game()->getFarm()->calcFixedObjectCountByNo(no); }

  void doFirstMissions() {
    const struct {
      int no;
      std::function<void()> work;
    } missions[] = {
        {1001, [&] { touch(find<FixedObjectGrow>([](auto& pen) { return pen.getOutputCount() >= 6; })); }},
        {1002,
         [&] {
           if (countOwn(20000) < 2) buy(20000, "Cabbage Patch");
         }},
        {1005,
         [&] {
           if (countOwn(60000) < 1) buy(60000, "Restaurant");
         }},
    };
    for (const auto& mission : missions) {
      SCOPED_TRACE("mission " + std::to_string(mission.no));
      for (float since = lived_; !isMissionPaid(mission.no);) {
        ASSERT_TRUE(rest()) << "no way on:\n" << play().texts();
        ASSERT_LT(lived_, since + 1200) << "stuck:\n" << play().texts();
        if (play().tap("ms_icon_new.png")) {
          live(1);
          rest();
        }
        if (isFree()) mission.work();
        live(2);
      }
    }
  }

  bool pay(const char* button) { return tap(button) && tap("popup_btn_yes.png"); }
  template <class Kind>
  Kind* findIn(int state) {
    return find<Kind>(
        [=](auto& object) { return object.getState() == state && !object.getRequest().isPending(); });
  }
  bool slideAndTap(const char* button) {
    if (!tap("?slide_btn.png")) return false;
    for (const SceneItem& item : play().engine().tree()) {
      if (item.name != "slide_btn.png") continue;
      const Point knob = item.box.origin + Point{20, 20};
      play().drag(knob, knob + Point{60, 0});
      return tap(button);
    }
    return false;
  }
  // Selects a flower bed to move, store or sell. Returns null if none can be selected now.
  FixedObject* takeUp() {
    auto* bed = find<FixedObject>(
        [](auto& object) { return object.getNo() == 80010 && !object.getRequest().isPending(); });
    if (!bed) return nullptr;
    if (game()->getCurrentAreaType() != Area::kFarm) game()->switchArea(Area::kFarm);
    placing::edit(*game(), bed);
    return bed;
  }
  bool move() {
    FixedObject* bed = takeUp();
    if (!bed) return false;
    Area& area = *bed->getArea();
    for (int i = 0; i < 60; ++i) {
      const Point tile{static_cast<float>(draw(area.getMapWidth())),
                       static_cast<float>(draw(area.getMapHeight()))};
      area.setFixedObjectPositionWithCheck(bed, area.calcPositionFromTile(tile), tile);
      if (bed->getIsPlaceEnabled()) break;
    }
    return tap("obj_editbtn_ok.png");
  }
  bool payMoney() {
    game()->startMarketMenuWithCharge();
    if (!tap("10 Coupons") || !tap("popup_btn_yes.png")) return false;
    for (int i = 0; i < 20 && !platform().overlay().isModal(); ++i) live(0.4f);
    for (const Uint32 type : {SDL_KEYDOWN, SDL_KEYUP}) {
      SDL_Event event{};
      event.type = type;
      event.key.keysym.sym = SDLK_RETURN;
      platform().overlay().handleEvent(event);
    }
    live(1);
    return true;
  }
  bool receive() {
    const std::string amount = std::to_string(500 + static_cast<int>(presents_.size()));
    presents_.push_back(amount);
    server().command("gift gold " + amount);
    platform().leave();
    live(2);
    platform().comeBack();
    return true;
  }
  bool openMiniGame(Windows::Tag tag, const char* rules, const char* button) {
    game()->windows().openMiniGame(tag);
    live(2);
    return tap(rules) && tap(button);
  }
  std::vector<Deed> deeds();
  static bool isByItself(const Deed& deed) { return deed.endpoint == std::string("get_notify.php"); }
  void act(const Deed& deed);
  void compareWithBooks();
  void check();

  bool isReal_ = std::getenv("PACE") && std::string(std::getenv("PACE")) == "real";
  std::chrono::steady_clock::time_point next_ = now();
  std::mt19937 draws_{GetParam()};
  std::set<std::string> screens_;
  float lived_ = 0;
  bool isOpen_ = true;
  int starts_ = 0;
  int cutOffs_ = 0;
  std::vector<std::string> presents_;
  std::map<std::string, int> wishes_;
  int doneAll_ = 0;
};

std::vector<Deed> BadLineTest::deeds() {
  return {
      {"object_install.php", [&] { return buy(80010, "Flower Bed"); }},
      {"edit_object.php", [&] { return move(); }},
      {"put_inven.php", [&] { return takeUp() && tap("obj_editbtn_inven.png"); }},
      {"sell_object.php",
       [&] { return takeUp() && tap("obj_editbtn_sell.png") && tap("popup_btn_yes.png"); }},
      {"harvest_material.php", [&] { return touch(findIn<FixedObjectGrow>(FixedObject::kDone)); }},
      {"instantly_growth.php",
       [&] {
         return touch(findIn<FixedObjectGrow>(FixedObject::kRunning)) && pay("couponbtn_complete.png");
       }},
      {"start_cook.php", [&] { return touch(findIn<FixedObjectCook>(FixedObject::kIdle)) && tap("Cook"); }},
      {"instantly_cook.php",
       [&] {
         return touch(findIn<FixedObjectCook>(FixedObject::kRunning)) && pay("couponbtn_complete.png");
       }},
      {"harvest_food.php", [&] { return touch(findIn<FixedObjectCook>(FixedObject::kDone)); }},
      {"sales_settlement.php", [&] { return touch(findIn<FixedObjectKeepTable>(FixedObject::kDone)); }},
      {"sell_material.php",
       [&] {
         game()->startMaterialInvenMenu();
         return tap("Sell") && slideAndTap("Sell");
       }},
      {"buy_item.php",
       [&] {
         game()->windows().openKept(Windows::kCollections, [] { return CollectionMenu::create(); });
         live(1);
         play().tap(Point{229, 229});
         return tap("popup_btn_yes.png");
       }},
      {"buy_charge.php", [&] { return payMoney(); }},
      {"get_notify.php", [&] { return receive(); }},
      {"play_gacha.php",
       [&] { return openMiniGame(Windows::kEggMachine, "?gacha_popbtn_ok.png", "Use charms"); }},
      {"play_bingo.php", [&] { return openMiniGame(Windows::kBingo, "?bingo_popbtn_ok.png", "Use charms"); }},
      {"roulette_play.php",
       [&] { return openMiniGame(Windows::kRoulette, "?roule_ok.png", "roule_button.png"); }},
  };
}

void BadLineTest::act(const Deed& deed) {
  SCOPED_TRACE(deed.endpoint);
  for (int tries = 0; tries < 8; ++tries) {
    ASSERT_TRUE(rest()) << "no way on:\n" << play().texts();
    const int64_t before = countDone(deed.endpoint);
    const bool could = deed.play();
    note(deed.endpoint + std::string(could ? "" : " could not"));
    ++wishes_[deed.endpoint];
    const bool waits = draw(2) == 0;
    if (waits) waitForAnswers(2);
    ASSERT_TRUE(rest()) << "no way on:\n" << play().texts();
    const int64_t done = countDone(deed.endpoint) - before;
    if (waits && tries == 0 && !isByItself(deed)) {
      EXPECT_LE(done, 1) << "happened more than once";
    }
    if (done > 0) ++doneAll_;
    if (done > 0 || !could) return;
  }
}

// Before each comparison, the game reports what the buffets have sold: the screen already shows these sales,
// but the server may not know of them yet.
void BadLineTest::compareWithBooks() {
  std::string differences;
  for (int i = 0; i < 10; ++i) {
    ASSERT_TRUE(rest()) << "no way on:\n" << play().texts();
    requests::saveSales();
    live(12);
    differences = isPlaying() ? compareBooks(shownBooks(), written()) : "not there";
    if (differences.empty()) return;
  }
  ADD_FAILURE() << differences;
}

void BadLineTest::check() {
  note("looks whether all is right");
  waitForAnswers(25);
  compareWithBooks();
  for (const Deed& deed : deeds()) {
    if (!isByItself(deed)) {
      EXPECT_LE(countDone(deed.endpoint), wishes_[deed.endpoint]) << deed.endpoint;
    }
  }
  for (const auto& [no, name] :
       {std::pair{1001, "Good Morning, Farmer!"}, {1002, "Room for Greens"}, {1005, "The Old Key"}}) {
    if (isMissionPaid(no)) {
      EXPECT_TRUE(hasSeen({"Mission complete!", name})) << name;
    }
  }
  for (const std::string& amount : presents_) EXPECT_TRUE(hasSeen({"A present", amount})) << amount;
  SCOPED_TRACE("after a fresh start");
  start();
  compareWithBooks();
}

TEST_P(BadLineTest, NothingIsLost) {
  Clock::steer(Play::kStart);
  signUp("Rosi");
  start();
  goToTitle();
  const char* lost = std::getenv("LOST");
  server().setLine(lost ? std::atoi(lost) : 5, GetParam());
  ASSERT_TRUE(rest()) << play().texts();
  doFirstMissions();
  if (HasFatalFailure()) return;
  waitForAnswers(25);
  const std::vector<Deed> all = deeds();
  for (const Deed& deed : all) wishes_[deed.endpoint] = static_cast<int>(countDone(deed.endpoint));
  check();
  for (const char* line : {"give gold 60000", "give coupon 300", "give xp 9000", "give material 101 50",
                           "give item 1 30", "give item 2 30", "give item 3 30", "give item 4 30",
                           "give item 11 9", "give item 12 9", "give item 13 9", "give item 14 9"})
    EXPECT_TRUE(server().command(line)) << line;
  start();
  for (const float since = lived_; doneAll_ < 30 && !HasFatalFailure();) {
    ASSERT_LT(lived_, since + 3600) << "hardly anything can be done";
    const int before = doneAll_;
    act(all[static_cast<size_t>(draw(static_cast<int>(all.size())))]);
    if (doneAll_ > before && doneAll_ % 10 == 0 && !HasFatalFailure()) check();
  }
  note("has done all of it; cut off " + std::to_string(cutOffs_) + " times, opened the game again " +
       std::to_string(starts_) + " times");
}

std::vector<unsigned> seeds() {
  unsigned first = 1, last = 2;
  if (const char* wanted = std::getenv("SEEDS")) std::sscanf(wanted, "%u-%u", &first, &last);
  std::vector<unsigned> all;
  for (unsigned seed = first; seed <= last; ++seed) all.push_back(seed);
  return all;
}
INSTANTIATE_TEST_SUITE_P(Seeds, BadLineTest, testing::ValuesIn(seeds()));

}  // namespace

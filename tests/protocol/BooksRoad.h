// The base of tests that compare what the screen shows with what the server has stored.
#pragma once

#include <thread>

#include "core/MyUtil.h"
#include "core/Sqlite.h"
#include "data/Totals.h"
#include "gamecenter/widgets/GCLoadingCircle.h"
#include "login/Road.h"
#include "protocol/Books.h"
#include "protocol/Exchange.h"
#include "protocol/GameRequests.h"
#include "scene/Game.h"
#include "world/Area.h"
#include "world/FixedObject.h"

inline Game* game() { return Game::getInstance(); }

class BooksRoad : public Road {
 protected:
  void enter(std::initializer_list<const char*> more = {}) {
    Clock::steer(Play::kStart);  // before signUp, because the server stores the time of the sign-up
    signUp("Rosi");
    std::vector<const char*> gifts{"give gold 60000",      "give coupon 300",      "give xp 2500",
                                   "give material 101 50", "give item 111 20",     "give item 112 20",
                                   "give item 113 20",     "give material 102 50", "place 60000 15 15"};
    gifts.insert(gifts.end(), more);
    for (const char* line : gifts) EXPECT_TRUE(server().command(line)) << line;
    open();
    goToTitle();
    ASSERT_TRUE(play().until([] { return game() && game()->getState() == Game::kRunning; }, 30))
        << play().texts();
    play().engine().setDrawEvery(60);
  }

  // Calls `leave`, which ends the game scene, and waits until the next game scene is running.
  void goTo(const std::function<void()>& leave) {
    const WeakPtr<Game> old = game();
    leave();
    ASSERT_TRUE(play().until([&] { return game() != old.get() && game()->getState() == Game::kRunning; }, 30))
        << play().texts();
  }

  void pass(float seconds) {
    constexpr float kFrame = 0.2f;
    for (float passed = 0; passed < seconds; passed += kFrame) {
      if (waitsForAnswers_) {
        play().frame(kFrame);
        continue;
      }
      // Gives the server time to answer.
      if (play().engine().isBusy()) std::this_thread::sleep_for(std::chrono::milliseconds(5));
      play().engine().frame(kFrame);
    }
  }

  // The first object on the farm or in the restaurant that passes the test; or null.
  template <class Kind, class Test>
  Kind* find(Test test) {
    for (const Area* area : {game()->getArea(Area::kFarm), game()->getArea(Area::kStore)}) {
      for (FixedObject* object : area->getFixedObjects()) {
        auto* kind = dynamic_cast<Kind*>(object);
        if (kind && test(*kind)) return kind;
      }
    }
    return nullptr;
  }

  // Closes notices and answers questions.
  void clearScreen() {
    for (const char* button : {"OK", "No", "Close"}) {
      for (int i = 0; i < 5 && play().tap(button); ++i) pass(0.4f);
    }
  }

  // Gives up after a minute, and then returns false.
  bool waitForAnswers() {
    for (int waited = 0, quiet = 0; quiet < 3; ++waited) {
      if (waited > 60) return false;
      quiet = isChangeUnderWay() || HeldPrize::isAny() || GCLoadingCircle::IsBusy() ? 0 : quiet + 1;
      pass(1);
    }
    return true;
  }

  Books written() { return writtenBooks(directory_ + "server/server.db"); }

  // Returns a line for each difference between the screen and the server's data.
  std::string compare() {
    if (!waitForAnswers()) return "something never ends";
    game()->switchArea(game()->getCurrentAreaType());  // ends the moving of an object
    requests::saveSales();
    while (play().engine().isBusy()) play().engine().frame(0);
    return compareBooks(shownBooks(), written());
  }

  bool waitsForAnswers_ = true;  // `pass` stops the game's clock while an answer is under way
};

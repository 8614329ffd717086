// Whatever fault the servers have, the login leads to the game, or to a message with a button.
#include "app/SceneManager.h"
#include "core/GCTextDb.h"
#include "data/DataManager.h"
#include "engine/scene/Director.h"
#include "gamecenter/login/GCLoginCenter.h"
#include "gamecenter/pages/GCProfileEditLayer.h"
#include "gamecenter/widgets/GCLoadingCircle.h"
#include "login/Road.h"
#include "scene/Game.h"
#include "scene/Intro.h"
#include "scene/Title.h"

namespace {

using Fault = LocalServer::Fault;
constexpr int kTermsOfUse = 99, kTermsOfInformation = 100, kTryAgain = 135;  // text numbers for gcText

// Goes through the login as a player does: presses buttons and fills in forms.
class WayIn : public Road {
 protected:
  Node* page() {
    return play().isOpen() && play().scene() ? play().scene()->getChildren()[0].get() : nullptr;
  }
  bool isInGame() { return dynamic_cast<Intro*>(page()) || dynamic_cast<Title*>(page()); }

  // Presses "Yes", "OK" or "Close". Returns false if the screen has none of them. With `reallyPress` off,
  // only looks for them.
  bool press(bool reallyPress = true) {
    const std::vector<SceneItem> items = play().engine().tree();
    for (const std::string& word : {gcText(119), gcText(11), DataManager::uiText(172)}) {
      for (auto item = items.rbegin(); item != items.rend(); ++item) {
        if (!item->onScreen || item->text != word) continue;
        if (reallyPress) play().tap(item->box.origin + Point{5, 5});
        return true;
      }
    }
    return false;
  }

  bool fillIn(bool reallyFill = true) {
    auto* login = dynamic_cast<GCLoginCenter*>(page());
    if (!login) return false;
    if (auto* profile = login->getChild<GCProfileEditLayer>(GCProfileEditLayer::kTag)) {
      if (reallyFill) {
        profile->SetNickName(nickname_);
        profile->Submit(nullptr);
      }
      return true;
    }
    if (!play().sees(gcText(kTermsOfUse))) return false;
    if (reallyFill) {
      play().tap(gcText(kTermsOfUse));
      play().tap(gcText(kTermsOfInformation));
      play().wait(1);
    }
    return true;
  }

  // Presses buttons and fills in forms until the game starts or ends, or offers to try again. Returns false
  // when a screen has no button and no form for 30 seconds.
  bool leadsOn() {
    for (int step = 0; step < 12; ++step) {
      const auto hasMore = [this] {
        return !play().isOpen() || isInGame() ||
               (!GCLoadingCircle::IsBusy() && (press(false) || fillIn(false)));
      };
      if (!play().until(hasMore, 30)) return false;
      if (!play().isOpen() || isInGame() || play().sees(gcText(kTryAgain))) return true;
      if (!press()) fillIn();
      play().frame();
    }
    return true;  // twelve screens in a row had a button or a form
  }

  std::string nickname_;
};

class FaultyRoad : public WayIn, public testing::WithParamInterface<Fault> {
 protected:
  void expectWayOn(const char* endpoint, const std::function<void()>& begin) {
    SCOPED_TRACE(endpoint);
    CustomAssetManager::pause = std::chrono::milliseconds(10);
    server().setFault(endpoint, GetParam(), std::chrono::milliseconds(50));
    begin();
    play().engine().setDrawEvery(1000);
    SceneManager::changeScene(SceneState::Login);
    EXPECT_TRUE(leadsOn()) << play().texts();
    EXPECT_TRUE(play().until([] { return !GCLoadingCircle::IsBusy(); }, 20));
    server().setFault(endpoint, Fault::None);
  }
};

TEST_P(FaultyRoad, OfAKnownPlayerHasNoDeadScreen) {
  signUp("Rosi");
  server().set("notice", R"({"notify_type":1,"title":"News","comment":"Tomatoes are cheap"})");
  int version = 30'000'000;
  for (const char* endpoint : {"update_appversion.php", "user_connect_check.php", "update_data.php",
                               "fixedImage.zip", "get_notify_info.php", "buy_charge.php", ""}) {
    expectWayOn(endpoint, [&] {
      server().set("data_version", std::to_string(version++));
      open();
      platform().store().buy(100, "mg3_item_100");
    });
  }
  open();
  EXPECT_TRUE(leadsOn() && isInGame()) << play().texts();
}

TEST_P(FaultyRoad, OfANewPlayerHasNoDeadScreen) {
  constexpr int kKorean = 1;  // only Korean players see the terms
  int count = 0;
  for (const char* endpoint :
       {"get_clause_term.php", "user_login.php", "user_sign_up.php", "signup.php", ""}) {
    nickname_ = "Rosi" + std::to_string(++count);
    expectWayOn(endpoint, [&] {
      forget(kKorean);
      open(nickname_);
    });
  }
  forget(kKorean);
  open(nickname_ = "Marie");
  EXPECT_TRUE(leadsOn() && isInGame()) << play().texts();
}

constexpr const char* kNames[] = {"None", "Late", "CutOff", "Empty", "NotJson", "WrongKinds", "Error"};
INSTANTIATE_TEST_SUITE_P(Servers, FaultyRoad,
                         testing::Values(Fault::Late, Fault::CutOff, Fault::Empty, Fault::NotJson,
                                         Fault::WrongKinds, Fault::Error),
                         [](const auto& info) { return kNames[static_cast<int>(info.param)]; });

struct Player {
  const char* name;
  int edition;
  bool isKnown;
  friend void PrintTo(const Player& player, std::ostream* out) { *out << player.name; }
};
class BadStart : public WayIn, public testing::WithParamInterface<Player> {};

// The login leads into the game although one time in five, a request or its answer is lost or late. LOST=3
// makes it one time in three, and another SEED picks other requests:
//   SEED=7 LOST=3 tests_login --gtest_filter='*BadStart*'
TEST_P(BadStart, Arrives) {
  const auto setting = [](const char* name, int usual) {
    const char* value = std::getenv(name);
    return value ? std::atoi(value) : usual;
  };
  constexpr int kEnglish = 2;
  forget(kEnglish);
  nickname_ = "Rosi";
  if (GetParam().isKnown) signUp(nickname_);
  open("rosa", GetParam().edition);
  play().engine().setDrawEvery(1000);
  play().countLate = [this] { return server().countLateRequests(); };
  server().setLine(setting("LOST", 5), static_cast<unsigned>(setting("SEED", 1)));
  const auto isPlaying = [] {
    return Game::getInstance() && Game::getInstance()->getState() == Game::kRunning;
  };
  int told = 0, seconds = 0;
  for (; seconds < 600 && play().isOpen() && !isPlaying(); ++seconds) {
    for (int i = 0; i < 20; ++i) play().frame(0.05f);
    if (!play().isOpen() || GCLoadingCircle::IsBusy()) continue;
    if (play().sees("We cannot reach")) ++told;
    if (!press() && !fillIn() && !play().tap("SKIP")) play().tap("Sign in");
  }
  std::fprintf(stderr, "%s: %d s, told of trouble %d times\n", isPlaying() ? "arrived" : "put out", seconds,
               told);
  EXPECT_TRUE(isPlaying()) << (play().isOpen() ? play().texts() : "closed");
}
INSTANTIATE_TEST_SUITE_P(Players, BadStart,
                         testing::Values(Player{"NewWithGoogle", 1, false}, Player{"OldWithGoogle", 1, true},
                                         Player{"NewWithGameBar", 2, false},
                                         Player{"OldWithGameBar", 2, true}, Player{"NewWithKakao", 3, false},
                                         Player{"OldWithKakao", 3, true}),
                         [](const auto& info) { return info.param.name; });

}  // namespace

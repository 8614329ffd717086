// Tests how the game opens the game center's pages and changes the scene.
#include <gtest/gtest.h>

#include "app/GameAdaptor.h"
#include "app/GameCenterManager.h"
#include "app/SceneManager.h"
#include "core/ConfigManager.h"
#include "core/Marrowgate3.h"
#include "engine/scene/Director.h"
#include "gamecenter/core/GCGameCenterInfo.h"
#include "scene/Intro.h"
#include "scene/Title.h"
#include "support/Play.h"

namespace {

class Screen : public BaseLayer {
 public:
  static Screen* in(Play& play) {
    Screen* screen = make<Screen>();
    play.scene()->addChild(screen);
    return screen;
  }
  void back() { ++returns; }
  int returns = 0;
};

std::string state() {
  const GameCenterManager& manager = GameCenterManager::Instance();
  return std::string(manager.getIsGameCenterRunning() ? "pages" : "") +
         (manager.getIsGameRunning() ? "game" : "");
}

TEST(Facades, AScreenRestsWhileAPageIsOpenOverIt) {
  Play play;
  Ptr<Screen> screen = Screen::in(play);
  GameCenterManager& manager = GameCenterManager::Instance();
  const std::function<void()> pages[] = {
      [&] { manager.goGCWithdrawPage(screen); },
      [&] { manager.goGCSharePage(screen); },
      [&] { manager.goGCLogoutPage(screen, false); },
      [&] { manager.changeLanguage(screen); },
  };
  for (const auto& open : pages) {
    open();
    play.frame();
    EXPECT_FALSE(screen->isControlEnabled());
    EXPECT_EQ(state(), "pages");
    screen->ctrBtn(true);  // as when the answer to an earlier request arrives
    EXPECT_FALSE(screen->isControlEnabled());
    play.back();
    play.wait(0.5f);
    EXPECT_TRUE(screen->isControlEnabled());
    EXPECT_EQ(state(), "game");
  }
}

TEST(Facades, ThePageBeforeIsToldOnceAndMayOpenTheNext) {
  Play play;
  Ptr<Screen> screen = Screen::in(play), other = Screen::in(play);
  GameCenterManager& manager = GameCenterManager::Instance();
  GCGameCenterInfo::Instance().ClearNotifications();
  manager.goGCNoticePage(screen, true, {screen.get(), &Screen::back});  // no notices: calls `back` at once
  EXPECT_EQ(screen->returns, 1);
  EXPECT_TRUE(screen->isControlEnabled());

  GCNotificationInfo notice;
  notice.type = 1;
  GCGameCenterInfo::Instance().SetNotifications({notice});
  manager.goGCNoticePage(screen, true, [&] {
    screen->back();
    manager.goGCWithdrawPage(other);
  });
  EXPECT_FALSE(screen->isControlEnabled());
  play.back();
  play.wait(0.5f);
  EXPECT_EQ(screen->returns, 2);
  EXPECT_TRUE(screen->isControlEnabled());
  EXPECT_FALSE(other->isControlEnabled());
  EXPECT_EQ(state(), "pages");
  play.back();
  play.wait(0.5f);
  EXPECT_TRUE(other->isControlEnabled());
  EXPECT_EQ(screen->returns, 2);
  GCGameCenterInfo::Instance().ClearNotifications();
}

TEST(SceneSwitches, LeaveNothingOfTheSceneBefore) {
  Play play;
  Ptr<Screen> screen = Screen::in(play);
  GameCenterManager& manager = GameCenterManager::Instance();
  GCNotificationInfo notice;
  notice.type = 1;
  GCGameCenterInfo::Instance().SetNotifications({notice});
  manager.goGCNoticePage(screen, true, {screen.get(), &Screen::back});
  SceneManager::changeSceneBuddyGame("88");
  EXPECT_EQ(Marrowgate3::getInstance().getGameType(), Marrowgate3::kBuddy);
  EXPECT_EQ(Marrowgate3::getInstance().buddyId, "88");
  play.frame();
  GameAdaptor::ReturnGame(true);
  EXPECT_EQ(screen->returns, 0);
  SceneManager::changeSceneUserGame();
  EXPECT_EQ(Marrowgate3::getInstance().getGameType(), Marrowgate3::kOwn);
  EXPECT_EQ(Marrowgate3::getInstance().buddyId, "");
  GCGameCenterInfo::Instance().ClearNotifications();

  const auto shows = [&](auto* type) {
    play.frame();
    for (Node* layer : play.scene()->getChildren()) {
      if (dynamic_cast<decltype(type)>(layer)) return true;
    }
    return false;
  };
  ConfigManager::Instance().setIntroPlayed(false);
  GameAdaptor::StartGame();
  EXPECT_TRUE(shows(static_cast<Intro*>(nullptr)));
  GameAdaptor::StartGame();
  EXPECT_TRUE(shows(static_cast<Title*>(nullptr)));
  EXPECT_EQ(state(), "game");
  GameAdaptor::ReLogin();
  EXPECT_EQ(state(), "");
}

TEST(Facades, ThePlatformMayEndTheProgramAtAnyTime) {
  // The default style only forks the test program, and the copy would lack the renderer's threads.
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  Play play;
  EXPECT_EXIT(
      {
        GameCenterManager::Instance().goGCWithdrawPage(Screen::in(play));
        play.frame();
        GameAdaptor::Exit();
      },
      testing::ExitedWithCode(0), "");
}

}  // namespace

// Tests the pages of the game center that the login shows, and those that open over the game.
#include "app/GameCenterAdaptor.h"
#include "app/GameCenterManager.h"
#include "app/SceneManager.h"
#include "core/ConfigManager.h"
#include "core/GCTextUtil.h"
#include "core/LanguageUtil.h"
#include "data/Photo.h"
#include "engine/base/Clock.h"
#include "engine/graphics/Texture.h"
#include "engine/scene/Director.h"
#include "gamecenter/login/GCKakaoLogin.h"
#include "gamecenter/login/GCNoticeLayers.h"
#include "gamecenter/pages/GCComboBoxLayer.h"
#include "gamecenter/pages/GCProfileEditLayer.h"
#include "gamecenter/widgets/GCLoadingCircle.h"
#include "gamecenter/widgets/GCNoticePopups.h"
#include "gamecenter/widgets/GCPopup.h"
#include "gamecenter/widgets/TextFieldTTFEx.h"
#include "login/Road.h"
#include "scene/Game.h"
#include "ui/NodeHelpers.h"

namespace {

using Fault = LocalServer::Fault;
constexpr Point kNewGame{217, 60}, kFacebook{427, 60};

class Pages : public Road {
 protected:
  void enterGame() {
    openBare();
    play().tap("Yes");
    ASSERT_TRUE(play().untilSees("SKIP", 30)) << play().texts();
    SceneManager::changeScene(SceneState::Game);
    play().wait(0.1f);
    ASSERT_TRUE(Game::getInstance());
  }
  void endWith(const std::string& button, const Point& choice) {
    ConfigManager::Instance().setMiniEggCheckSkip(true);
    play().wait(0.5f);
    play().tap(button);
    ASSERT_TRUE(play().until([this] { return settings().getText("client_account_id") == "FALSE"; }));
    EXPECT_EQ(settings().getText("play_server"), "0");
    EXPECT_EQ(settings().getInt("LANGUAGE_KEY"), 0);
    EXPECT_FALSE(ConfigManager::Instance().isMiniEggCheckSkip())
        << "whoever plays next is asked before paying";
    play().wait(3);
    play().tap(choice);
    if (play().untilSees("This account has no game yet", 2)) play().tap("OK");
    EXPECT_TRUE(play().untilSees("New Profile")) << play().texts();
  }
  template <class Page>
  Page* show(Page* page) {
    play().scene()->removeAllChildren();
    play().scene()->addChild(page);
    play().wait(0.3f);
    return page;
  }
  void openBare() {
    signUp("Rosi");
    open();
    ASSERT_TRUE(play().untilSees("New content", 20)) << play().texts();
  }
  SettingsStore& settings() { return SettingsStore::instance(); }
};

TEST_F(Pages, ANewLanguageStartsTheGameAnew) {
  enterGame();
  GameCenterManager::Instance().changeLanguage(Game::getInstance());
  ASSERT_TRUE(play().untilSees("Choose a Language"));
  play().tap("한국어");
  ASSERT_TRUE(play().untilSees("The game starts again")) << play().texts();
  play().tap("No");
  play().wait(0.5f);
  EXPECT_EQ(LanguageUtil::Instance().getCurrentLanguageType(), 2);
  play().tap("한국어");
  play().wait(0.5f);
  play().tap("Yes");
  EXPECT_TRUE(play().untilSees("시작하기 전에", 20)) << play().texts();  // Korean players see the terms first
  EXPECT_EQ(settings().getInt("LANGUAGE_KEY"), 1);
}

TEST_F(Pages, ARefusedLanguageStaysAsItWas) {
  enterGame();
  server().setFault("option_update.php", Fault::NotJson);
  GameCenterManager::Instance().changeLanguage(Game::getInstance());
  play().wait(0.5f);
  play().tap("한국어");
  play().wait(0.5f);
  play().tap("Yes");
  ASSERT_TRUE(play().untilSees("Try again?", 20)) << play().texts();
  EXPECT_EQ(LanguageUtil::Instance().getCurrentLanguageType(), 2);
  EXPECT_FALSE(GCLoadingCircle::IsBusy());
  play().tap("No");
  play().wait(0.5f);
  EXPECT_FALSE(play().isOpen());
}

TEST_F(Pages, TheGameMovesToAnotherServer) {
  enterGame();
  server().set("servers", "1:0 2:0 3:2");
  GameCenterManager::Instance().goServerList(Game::getInstance());
  ASSERT_TRUE(play().untilSees("Move to Another Server"));
  EXPECT_TRUE(play().sees("LV 1. Rosi")) << play().texts();
  play().drag({427, 120}, {427, 260});
  play().wait(1);
  play().tap("3 SERVER");
  play().wait(0.5f);
  play().tap("Yes");
  ASSERT_TRUE(play().untilSees("closed")) << play().texts();
  play().tap("OK");
  play().wait(0.5f);
  play().tap("2 SERVER");
  play().wait(0.5f);
  play().tap("Yes");
  EXPECT_TRUE(play().untilSees("New Profile", 20)) << play().texts();
  EXPECT_EQ(settings().getText("play_server"), "2");
  EXPECT_TRUE(settings().getBool("server_move_down"));
}

TEST_F(Pages, TheBackKeyReturnsToTheGameOnce) {
  enterGame();
  GameCenterManager& manager = GameCenterManager::Instance();
  const std::pair<const char*, void (*)(GameCenterManager&)> pages[] = {
      {"Choose a Language", [](GameCenterManager& m) { m.changeLanguage(Game::getInstance()); }},
      {"Move to Another Server", [](GameCenterManager& m) { m.goServerList(Game::getInstance()); }},
      {"Delete Account", [](GameCenterManager& m) { m.goGCWithdrawPage(Game::getInstance()); }},
      {"Sign out now?", [](GameCenterManager& m) { m.goGCLogoutPage(Game::getInstance(), false); }}};
  for (const auto& [title, openPage] : pages) {
    openPage(manager);
    ASSERT_TRUE(play().untilSees(title)) << play().texts();
    EXPECT_TRUE(manager.getIsGameCenterRunning());
    play().back();
    play().back();
    play().wait(0.5f);
    EXPECT_FALSE(play().sees(title));
    EXPECT_FALSE(manager.getIsGameCenterRunning());
  }
}

TEST_F(Pages, AfterSigningOutTheGameAsksWhoPlays) {
  enterGame();
  tie(kConfirmGoogle, "rosi");
  GameCenterManager::Instance().goGCLogoutPage(Game::getInstance(), false);
  endWith("Yes", kFacebook);
}

TEST_F(Pages, AfterLeavingForGoodTheGameAsksWhoPlays) {
  enterGame();
  GameCenterManager::Instance().goGCWithdrawPage(Game::getInstance());
  endWith("OK", kNewGame);
}

TEST_F(Pages, WhateverTheServerAnswersThereIsAWayOut) {
  openBare();
  GameCenterManager& manager = GameCenterManager::Instance();
  const struct {
    const char* endpoint;
    std::function<void()> open;
    const char* row;
    const char* agree;
  } cases[] = {{"get_server_list.php", [&] { manager.goServerList(nullptr); }, nullptr, nullptr},
               {"user_server_move.php", [&] { manager.goServerList(nullptr); }, "2 SERVER", "Yes"},
               {"option_update.php", [&] { manager.changeLanguage(nullptr); }, "한국어", "Yes"},
               {"user_sign_out.php", [&] { manager.goGCWithdrawPage(nullptr); }, nullptr, "OK"}};
  play().engine().setDrawEvery(1000);
  for (const auto& one : cases) {
    for (Fault fault : {Fault::CutOff, Fault::Empty, Fault::NotJson, Fault::Error}) {
      SCOPED_TRACE(one.endpoint + std::string(" ") + std::to_string(static_cast<int>(fault)));
      server().setFault(one.endpoint, fault);
      show(Layer::create());
      one.open();
      for (const char* button : {one.row, one.agree}) {
        if (button && play().untilSees(button)) play().tap(button);
      }
      EXPECT_TRUE(play().untilSees("We cannot reach the server", 20)) << play().texts();
      EXPECT_FALSE(GCLoadingCircle::IsBusy());
      server().setFault(one.endpoint, Fault::None);
    }
  }
}

TEST_F(Pages, OnASilentLineTheBackKeyEndsTheWheel) {
  openBare();
  play().countLate = [] { return 1; };
  play().engine().setDrawEvery(1000);
  GameCenterManager& manager = GameCenterManager::Instance();
  const std::pair<const char*, std::function<void()>> pages[] = {
      {"get_server_list.php", [&] { manager.goServerList(nullptr); }},
      {"newprofile_data.php", [&] { manager.goGCProfilePage(nullptr, GameCenterAdaptor::GetLoginId()); }}};
  for (const auto& [endpoint, open] : pages) {
    SCOPED_TRACE(endpoint);
    server().setFault(endpoint, Fault::Late, std::chrono::seconds(2));
    show(Layer::create());
    open();
    play().back();
    play().wait(0.1f);
    EXPECT_TRUE(GCLoadingCircle::IsBusy()) << "the answer may just be slow";
    Clock::advance(6);
    play().back();
    play().wait(0.1f);
    EXPECT_FALSE(GCLoadingCircle::IsBusy());
    EXPECT_TRUE(play().sees("We cannot reach the server")) << play().texts();
    while (play().engine().isBusy(0)) play().frame();
    play().wait(0.1f);
    EXPECT_TRUE(play().sees("We cannot reach the server"))
        << "the late answer is dropped: " << play().texts();
  }
}

TEST_F(Pages, AMessageLeavesNoQuestionBehindIt) {
  openBare();
  int ended = 0;
  Layer* page = show(Layer::create());
  page->addChild(GCPopup::Popup(
                     "End the game?", [&](Node*) { ++ended; }, nullptr),
                 20010);
  play().frame();
  ShowPopup(GCPopup::Popup("The download did not work."));
  play().frame();
  EXPECT_FALSE(play().sees("End the game?"));
  EXPECT_EQ(ended, 0);
}

TEST_F(Pages, TheBackKeyClosesWhatLiesInFront) {
  openBare();
  Layer* page = show(Layer::create());
  page->addChild(GCPopup::Popup("In front"), 10);
  page->addChild(GCPopup::Popup("Behind, and newer"), 1);
  play().frame();
  play().back();
  play().wait(0.1f);
  EXPECT_TRUE(!play().sees("In front") && play().sees("Behind")) << play().texts();
  play().back();
  play().wait(0.1f);
  EXPECT_FALSE(play().sees("Behind"));
}

TEST_F(Pages, AGuestIsAskedFirst) {
  openBare();
  int guests = 0;
  show(GCGuestConfirmLayer::Layer([&](Node*) { ++guests; }));
  play().back();
  play().wait(0.5f);
  EXPECT_TRUE(play().sees("Do you want to leave the game?")) << play().texts();
  play().back();
  play().wait(0.5f);
  EXPECT_FALSE(play().sees("Do you want to leave the game?"));
  play().tap("OK");
  play().wait(0.5f);
  EXPECT_EQ(guests, 1);
  EXPECT_FALSE(play().sees("Play as Guest"));
}

TEST_F(Pages, AMessageThatComesAgainIsInFrontAndAlone) {
  openBare();
  show(Layer::create());
  GameCenterAdaptor::NetworkErrorPopup(nullptr);
  play().scene()->addChild(Layer::create());
  GameCenterAdaptor::NetworkErrorPopup(nullptr);
  play().frame();
  EXPECT_TRUE(dynamic_cast<GCPopup*>(play().scene()->getChildren().back().get()));
  play().back();
  play().wait(0.1f);
  EXPECT_FALSE(play().sees("We cannot reach the server")) << play().texts();
}

TEST_F(Pages, TheBackKeyEndsTheGameBehindAFatalMessage) {
  openBare();
  const std::function<void()> messages[] = {GameCenterAdaptor::SystemCheckPopup, [this] {
                                              server().setFault("get_server_list.php", Fault::Error);
                                              GameCenterManager::Instance().goServerList(nullptr);
                                            }};
  for (const auto& open : messages) {
    show(Layer::create());
    open();
    EXPECT_TRUE(play().until([this] { return play().sees("OK") || play().sees("Try again?"); }, 20))
        << play().texts();
    play().back();
    play().wait(0.1f);
    EXPECT_FALSE(play().isOpen());
    Road::open();
  }
}

TEST_F(Pages, APageThatJustGoesBringsThePlayerBack) {
  openBare();
  auto* screen = show(make<BaseLayer>());
  screen->ctrBtn(true);
  GameCenterManager::Instance().goServerList(screen);
  ASSERT_TRUE(play().untilSees("Move to Another Server"));
  EXPECT_FALSE(screen->isControlEnabled());
  play().scene()->getChildren().back()->removeFromParent();
  play().wait(0.1f);
  EXPECT_TRUE(screen->isControlEnabled());
}

// --- The profile

TEST_F(Pages, NothingBelowTheProfileCanBePressed) {
  openBare();
  int pressed = 0;
  Layer* below = show(Layer::create());
  below->addChild(Menu::create({EmptyMenuItem({2000, 2000}, [&](Node*) { ++pressed; })}));
  play().tap(Point{427, 80});
  EXPECT_EQ(pressed, 1);
  below->addChild(GCProfileEditLayer::Layer());
  play().frame();
  play().tap(Point{427, 80});
  EXPECT_EQ(pressed, 1);
}

TEST_F(Pages, AWrongNicknameIsNotSent) {
  openBare();
  auto* page = show(GCProfileEditLayer::Layer());
  page->Submit(nullptr);
  play().wait(0.1f);
  EXPECT_TRUE(play().sees("at least two letters")) << play().texts();
  for (const char* name : {"Ro\xF0\x9F\x8D\x95", "Rosi！"}) {
    play().tap("OK");
    page->SetNickName(name);
    page->Submit(nullptr);
    play().wait(0.1f);
    EXPECT_TRUE(play().sees("emoji cannot be used in a nickname")) << name;
  }
}

TEST_F(Pages, PhotosBecomeSmallSquares) {
  openBare();
  std::vector<uint8_t> wide(900 * 500 * 4, 255);
  const std::string photo = PhotoForUpload(Image::createFromPixels(900, 500, wide)->toJpeg());
  const Image* small = Image::create(photo);
  ASSERT_TRUE(small);
  EXPECT_EQ(small->width, 320);
  EXPECT_EQ(small->height, 320);
  EXPECT_EQ(PhotoForUpload("no picture"), "");
  EXPECT_EQ(PhotoForUpload(photo.substr(0, photo.size() / 2)), "");

  auto* page = show(GCProfileEditLayer::Layer());
  page->PhotoFromOS("no picture");
  play().wait(0.3f);
  EXPECT_TRUE(play().sees("This picture cannot be used")) << play().texts();
}

TEST_F(Pages, AListClosesWithoutAChoice) {
  openBare();
  int chosen = -1;
  const auto fill = [&] {
    auto* list = GCComboBoxLayer::Layer("Gender", 3, 41);
    for (int sex = 0; sex <= 2; ++sex) {
      list->AddItem(GCComboSexItem::Item(sex, [&](Node* row) { chosen = row->getTag(); }));
    }
    return list;
  };
  show(fill());
  play().tap(Point{20, 240});
  play().wait(0.1f);
  EXPECT_FALSE(play().sees("Gender"));
  show(fill());
  play().back();
  play().wait(0.1f);
  EXPECT_FALSE(play().sees("Gender"));
  EXPECT_EQ(chosen, -1);
  show(fill());
  play().tap("Woman");
  EXPECT_EQ(chosen, 2);

  auto* page = show(GCProfileEditLayer::Layer());
  page->ChangeSex(nullptr);
  play().frame();
  // This tap hits the list's title. It must not open the text pad of the profile's comment field behind it.
  play().tap(Point{427, 320});
  play().wait(0.1f);
  EXPECT_FALSE(play().sees("Cancel")) << play().texts();
}

// --- Typing

TEST_F(Pages, TheTextPadKeepsOrTakesBack) {
  openBare();
  auto* page = show(Layer::create());
  auto* field = TextFieldTTFEx::textFieldWithPlaceHolderEx("Name", "", 18);
  std::string heard;
  field->SetMaxLen(15);
  field->SetShortLen(11);
  field->SetOnCompleteDelegate([&](Node*) { heard += "done "; }, [&](Node*) { heard += "cancelled "; });
  field->setPosition(200, 100);
  page->addChild(field);

  field->attachWithIME();
  play().frame();
  EXPECT_TRUE(play().sees("0/15"));
  play().type("   ");
  play().tap("Done");
  EXPECT_TRUE(field->isPadOpen()) << "blanks are no text";
  play().type("\xF0\x9F\x8D\x95");
  play().tap("Done");
  play().frame();
  EXPECT_TRUE(play().sees("emoji cannot be used here"));
  play().tap("OK");
  play().tap("Cancel");
  EXPECT_EQ(field->getString(), "");

  field->attachWithIME();
  play().frame();
  play().type("Grandma");
  play().engine().input().keyReleased(Key::Enter);
  play().type(" Rosa！ｏf the hill");  // full-width characters are refused only in nicknames
  EXPECT_TRUE(play().sees("15/15"));
  play().tap("Done");
  EXPECT_EQ(field->OriString(), "Grandma Rosa！ｏf");
  EXPECT_EQ(field->getString(), "Grandma Ro...");
  EXPECT_EQ(field->getPosition(), (Point{200, 100}));

  field->attachWithIME();
  play().frame();
  play().type("!");
  play().back();
  play().wait(0.1f);
  EXPECT_FALSE(field->isPadOpen());
  EXPECT_EQ(field->OriString(), "Grandma Rosa！ｏf");
  EXPECT_EQ(heard, "cancelled done cancelled ");

  field->attachWithIME();
  field->removeFromParent();
  play().type("!");
  play().frame();
  EXPECT_FALSE(play().sees("Cancel")) << "the pad stays on the page";
}

// --- Notices

TEST_F(Pages, ANoticeTickedAwayComesBackAtFourInTheMorning) {
  openBare();
  int confirmed = 0;
  const auto shows = [&] {
    show(GCCheckBoxNoticePopup::Popup("Fresh tomatoes", "NEWS", [&](Node*) { ++confirmed; }));
    return play().sees("Fresh tomatoes");
  };
  const int64_t day = Clock::epochMillis() / 86'400'000 * 86'400'000;
  const auto goTo = [&](int days, double hour) {
    play().engine().steerClock(day + days * 86'400'000LL + static_cast<int64_t>(hour * 3'600'000));
  };
  setenv("TZ", "UTC", 1);
  tzset();
  goTo(1, 10);
  ASSERT_TRUE(shows());
  settings().setBool("NEWS", true);
  goTo(1, 15);
  EXPECT_FALSE(shows());
  EXPECT_EQ(confirmed, 1) << "it confirms itself";
  goTo(2, 3.9);
  EXPECT_FALSE(shows());
  goTo(2, 4.1);
  EXPECT_TRUE(shows());
}

TEST_F(Pages, NoticesFollowEachOtherAndCanBeSwitchedOff) {
  openBare();
  GCNotificationInfo notice;
  notice.type = 5;
  notice.imageUrl = server().address() + "pictures/harvest_week.png";
  GCGameCenterInfo::Instance().SetNotificationState(1, false);
  show(GCNoticePopupLayer::Layer({notice, notice, notice}, false));
  ASSERT_TRUE(play().sees("1 / 2")) << play().texts();
  play().tap("Close");
  play().wait(0.3f);
  ASSERT_TRUE(play().sees("2 / 2"));
  play().tap(Point{427 - 282, 30});
  EXPECT_FALSE(GCGameCenterInfo::Instance().ShowNotification(2)) << "by its place in the whole list";
  play().tap("Close");
  play().wait(0.3f);
  EXPECT_FALSE(play().sees("Close"));
}

}  // namespace

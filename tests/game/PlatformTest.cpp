// Tests how the game and the platform layer work together: sign-ins, friends, purchases and notifications.
#include <SDL.h>
#include <dlfcn.h>
#include <gtest/gtest.h>

#include "app/GameCenterManager.h"
#include "app/InAppManager.h"
#include "app/LocalPushManager.h"
#include "core/ConfigManager.h"
#include "core/ServerDefine.h"
#include "data/User.h"
#include "engine/base/Clock.h"
#include "engine/base/Value.h"
#include "engine/services/Files.h"
#include "engine/services/Native.h"
#include "engine/services/SettingsStore.h"
#include "gamecenter/pages/GCCustomerCenter.h"
#include "gamecenter/pages/ImagePicker.h"
#include "host/platform/Platform.h"
#include "platform/DeviceInfo.h"
#include "platform/Facebook.h"
#include "platform/GooglePlus.h"
#include "platform/Kakao.h"
#include "platform/PlatformCalls.h"
#include "platform/Zeph.h"
#include "support/Play.h"
#include "ui/BaseLayer.h"

namespace {

constexpr const char* kHelper = "lib/tarvane/mg3/videz/MG3Helper";
constexpr const char* kGoogle = "gamecenter/jni/GoogleSignJNI";
constexpr const char* kFacebook = "gamecenter/jni/FacebookJNI";
constexpr const char* kKakao = "gamecenter/jni/KakaoJNI";
constexpr const char* kBar = "com/quorvane/QVPlayInterface";

void* findNative(const std::string& name) { return dlsym(RTLD_DEFAULT, name.c_str()); }

// Gives the game a platform layer whose sign-in methods do nothing: the tests themselves send the answers.
class Bridges : public testing::Test {
 protected:
  Bridges() : machine_(findNative) {
    Native::setMachine(machine_.machine());
    machine_.add(kGoogle, "signIn", [] {});
    machine_.add(kFacebook, "login", [] {});
  }
  ~Bridges() override { Native::setMachine(nullptr); }

  void complete(const char* classPath, const std::string& answer) {
    ASSERT_TRUE(machine_.call(classPath, "nativeOnComplete", answer));
  }

  Play play_;
  Machine machine_;
};

class SignIn : public Node, public SignInPage {
 public:
  static Ptr<SignIn> create() { return make<SignIn>(); }
  void done(int result) { told += "done" + std::to_string(result) + " "; }
  bool failed() {
    told += "failed ";
    return true;
  }
  bool isCheckingSavedAccount() const override { return checking; }
  void showNewGameAndContinueGame() override { told += "chooser "; }

  void google(bool flag = false) {
    GooglePlus::Instance().Login({this, &SignIn::done}, {this, &SignIn::failed}, flag);
  }
  bool checking = false;
  std::string told;
};

TEST_F(Bridges, AnAnswerIsJudgedOnceAndReachesThePage) {
  struct Case {
    const char* answer;
    bool checking;
    const char* told;
    int status;
    const char* user;
  };
  const Case cases[] = {
      {R"({"status":0,"googleType":1,"dataString":"rosa"})", false, "done1 ", 0, "rosa"},
      {R"({"status":0,"googleType":7})", false, "done1 ", 0, "rosa"},
      {R"({"status":0,"googleType":3})", false, "chooser ", 0, "rosa"},
      {R"({"status":0,"googleType":3})", true, "done1 ", 0, "rosa"},
      {R"({"status":"-7","message":"no"})", false, "failed ", -7, "rosa"},
      {"no answer", false, "failed ", -10000, "rosa"},
      {"[1]", false, "failed ", -10000, "rosa"},
  };
  for (const Case& c : cases) {
    Ptr<SignIn> page = SignIn::create();
    page->checking = c.checking;
    page->google();
    complete(kGoogle, c.answer);
    complete(kGoogle, R"({"status":0,"googleType":9})");
    EXPECT_EQ(page->told, c.told) << c.answer;
    EXPECT_EQ(GooglePlus::Instance().UserID(), c.user) << c.answer;
  }
  Ptr<SignIn> page = SignIn::create();
  page->google();
  machine_.call(kGoogle, "nativeOnError", std::string());
  EXPECT_EQ(page->told, "failed ");
}

TEST_F(Bridges, EveryRequestEndsWhateverBecomesOfIt) {
  Ptr<SignIn> first = SignIn::create(), second = SignIn::create();
  first->google();
  second->google();
  EXPECT_EQ(first->told, "failed ") << "replaced";
  EXPECT_EQ(second->told, "");

  machine_.setThrowing("signIn");
  second->google();
  play_.frame();
  EXPECT_EQ(second->told, "failed failed ") << "the replaced one, and the one whose method threw";
  machine_.setThrowing("");

  // The platform layer of this test has no method "signOut", so a sign-out fails in the next frame.
  GooglePlus::Instance().Logout({first.get(), &SignIn::done}, {first.get(), &SignIn::failed});
  EXPECT_EQ(first->told, "failed ");
  play_.frame();
  EXPECT_EQ(first->told, "failed failed ");
  GooglePlus::Instance().Logout({first.get(), &SignIn::done}, {first.get(), &SignIn::failed});
  second->told.clear();
  second->google();
  play_.frame();
  EXPECT_EQ(second->told, "");

  const WeakPtr<SignIn> closed(second);
  second = nullptr;
  play_.frame();
  ASSERT_TRUE(closed);
  complete(kGoogle, R"({"status":0,"googleType":1,"dataString":"late"})");
  EXPECT_FALSE(closed);
  EXPECT_EQ(GooglePlus::Instance().UserID(), "late");
  GooglePlus::Instance().SetUserID("");
}

TEST_F(Bridges, ALateAnswerIsNotForTheNextRequest) {
  machine_.add(kGoogle, "signOut", [] {});
  for (const char* method : {"logout", "postStory"}) machine_.add(kFacebook, method, [] {});
  Ptr<SignIn> page = SignIn::create();
  const SocialResult done{page.get(), &SignIn::done};
  GooglePlus::Instance().SetUserID("old");
  GooglePlus::Instance().Logout(nullptr, nullptr);
  page->google();
  complete(kGoogle, R"({"status":0,"googleType":2})");
  EXPECT_EQ(page->told + GooglePlus::Instance().UserID(), "") << "signed out, and still to sign in";
  complete(kGoogle, R"({"status":0,"googleType":1,"dataString":"rosa"})");
  EXPECT_EQ(page->told + GooglePlus::Instance().UserID(), "done1 rosa");

  page->told.clear();
  Facebook::Instance().Logout(nullptr);
  Facebook::Instance().Login(done, nullptr, false);
  complete(kFacebook, R"({"status":0,"facebookType":4})");
  EXPECT_EQ(page->told, "");
  Facebook::Instance().postStoryWithLogin(done);
  complete(kFacebook, R"({"status":0,"facebookType":1,"dataString":"rosa"})");
  EXPECT_EQ(page->told, "") << "nothing is posted yet";
  complete(kFacebook, R"({"status":0,"facebookType":2,"dataString":"story"})");
  EXPECT_EQ(page->told + Facebook::Instance().PostID(), "done1 story");
  GooglePlus::Instance().SetUserID("");
  Facebook::Instance().SetUserID("");

  // Kakao's answers don't say which request they belong to.
  for (const char* method : {"login", "friends", "sendMessege"}) machine_.add(kKakao, method, [] {});
  page->told.clear();
  Kakao::Instance().SendMessage("a", "b", nullptr, nullptr);
  Kakao::Instance().Friends(done);
  complete(kKakao, R"({"status":0})");
  EXPECT_EQ(page->told, "");
  complete(kKakao, R"({"status":0,"friends_info":[{"user_id":"a"}]})");
  EXPECT_EQ(page->told, "done1 ");
  Kakao::Instance().Friends(done);
  complete(kKakao, R"({"status":0})");
  EXPECT_EQ(page->told, "done1 done1 ") << "there are none";
  EXPECT_TRUE(Kakao::Instance().FriendList().empty());
  page->told = "done1 ";
  Kakao::Instance().Login(done, nullptr);
  complete(kKakao, R"({"status":0})");
  EXPECT_EQ(page->told, "done1 ") << "nobody has signed in";
  Kakao::Instance().Init();
}

TEST_F(Bridges, FacebookOpensTheChooserUnlessASavedAccountIsChecked) {
  for (bool flag : {false, true}) {
    Ptr<SignIn> page = SignIn::create();
    Facebook::Instance().Login({page.get(), &SignIn::done}, nullptr, flag);
    complete(kFacebook, R"({"status":0,"facebookType":5})");
    EXPECT_EQ(page->told, flag ? "done1 " : "chooser ");
  }
  machine_.add(kFacebook, "checkSession", [] {});
  Facebook::Instance().checkSession(nullptr);
  complete(kFacebook, R"({"status":0,"facebookType":3,"dataString":"1"})");
  EXPECT_TRUE(Facebook::Instance().isSessonOpen());
}

TEST_F(Bridges, KakaoKeepsItsTokensUnreadableAndGivesThemBack) {
  std::string handed;
  machine_.add(kKakao, "setTokens",
               [&](std::string access, std::string refresh) { handed = access + " " + refresh; });
  for (const char* method : {"login", "logout", "friends"}) machine_.add(kKakao, method, [] {});
  KakaoService kakao;
  Ptr<SignIn> page = SignIn::create();
  kakao.Login({page.get(), &SignIn::done}, {page.get(), &SignIn::failed}, true);
  machine_.call(kKakao, "nativeOnSetTokens", std::string("secret"), std::string("again"));
  complete(kKakao, R"({"status":10,"user_id":12345678901,"nickname":"Rosa"})");
  EXPECT_EQ(page->told, "done1 ");
  EXPECT_EQ(kakao.SocialID(), "12345678901");
  EXPECT_TRUE(kakao.HasToken());
  EXPECT_EQ(SettingsStore::instance().getText("gc_ak").find("secret"), std::string::npos);
  kakao.Init();
  EXPECT_EQ(handed, "secret again");

  kakao.Friends({page.get(), &SignIn::done});
  complete(kKakao, R"({"status":0,"friends_info":[{"user_id":"a","message_blocked":true},{}]})");
  ASSERT_EQ(kakao.FriendList().size(), 2u);
  EXPECT_EQ(kakao.FriendList()[1].user_id, "0");
  EXPECT_TRUE(kakao.AppFriendList().empty());

  kakao.GuestLogin({page.get(), &SignIn::done});
  complete(kKakao, R"({"status":0,"user_id":"guest"})");
  EXPECT_TRUE(kakao.IsGuest());
  kakao.Logout(nullptr, nullptr);
  complete(kKakao, R"({"status":0})");
  EXPECT_FALSE(kakao.IsGuest() || kakao.HasToken());
}

TEST_F(Bridges, NamesOfFriendsAreOneShortLine) {
  machine_.add(kKakao, "friends", [] {});
  KakaoService kakao;
  kakao.Friends(nullptr);
  complete(kKakao, R"({"status":0,"friends_info":[{"nickname":"Eve\nAdam"},{"nickname":")" +
                       std::string(3000, 'W') + R"("}]})");
  ASSERT_EQ(kakao.FriendList().size(), 2u);
  EXPECT_EQ(kakao.FriendList()[0].nickname, "Eve Adam");
  EXPECT_EQ(kakao.FriendList()[1].nickname, std::string(40, 'W'));
}

TEST_F(Bridges, WhatAPlatformLacksAnswersWithAFailure) {
  Ptr<SignIn> page = SignIn::create();
  const SocialResult done{page.get(), &SignIn::done};
  const SocialFailure failed{page.get(), &SignIn::failed};
  SocialService service(std::make_unique<GooglePlusService>());
  service.Share(done, failed);
  service.SendMessage("a", "b", done, failed);
  service.subMitScore(5, done, failed);
  service.Friends(done);
  ImagePicker::Instance().PickFromAlbum(nullptr, {page.get(), &SignIn::failed});
  EXPECT_EQ(page->told, "failed failed failed done0 failed ");
  EXPECT_FALSE(SocialService(std::make_unique<IOSGameCenterService>()).isGoogleGameCenter());

  EXPECT_EQ(getNetworkStatePLT(), -1);
  EXPECT_EQ(getMarketIdPLT(), 0);
  EXPECT_TRUE(isConsumeAsyncEndPLT());
  EXPECT_EQ(getUncompletePurchaseListPLT(), "");
  EXPECT_FALSE(DeviceInfo::Instance().IsLocalPush(1));
  std::string opened;
  machine_.add(kHelper, "openURL", [&](std::string address) { opened += address; });
  openURLPLT("file:///etc/passwd");
  openURLPLT("https://example.com/");
  EXPECT_EQ(opened, "https://example.com/");
}

TEST_F(Bridges, EachEditionHasItsOwnHelp) {
  int edition = 1;
  std::string opened;
  machine_.add(kHelper, "getSocialType", [&] { return edition; });
  machine_.add("gamecenter/jni/DeviceInfoJNI", "openUrl", [&](std::string address) { opened = address; });
  GooglePlus::Instance().SetUserID("a&b");
  Ptr<GCGameInquiryLayer> help(new GCGameInquiryLayer);
  help->OpenAsk(nullptr);
  EXPECT_TRUE(opened.ends_with("&szUserID=a%26b")) << opened;
  edition = 2;
  help->OpenAsk(nullptr);
  EXPECT_EQ(opened.find("szUserID"), std::string::npos) << opened;
  GooglePlus::Instance().SetUserID("");
}

class Shop : public BaseLayer, public InAppDelegate {
 public:
  static Ptr<Shop> create() { return make<Shop>(); }
  void onCompletePurchase(const std::string& itemNo, const std::string& productId, const std::string& phone,
                          const std::string& orderId, const std::string& data,
                          const std::string& signature) override {
    sold.push_back({itemNo, productId, phone, orderId, data, signature});
  }
  void onCompletePurchase(const PurchaseInfo& purchase) override {
    buddies += purchase.buddyId + ' ';
    InAppDelegate::onCompletePurchase(purchase);
  }
  void retryCompletePurchaseWithDelay(float) override {}
  void buy(int item, bool gift = false) {
    InAppManager::Instance().requestPurchase(this, this, item, 4, gift);
  }
  std::vector<std::array<std::string, 6>> sold;
  std::string buddies;
};

TEST_F(Bridges, ThePublishersEditionSellsAndFindsFriendsByItself) {
  std::string bought;
  machine_.add(kHelper, "getSocialType", [] { return 2; });
  machine_.add(kHelper, "getMarketId", [] { return 3; });
  machine_.add(kHelper, "getAppVersionName", [] { return ByteArray{"1.2.0"}; });
  machine_.add(kBar, "initHubStripLib", [](std::string, std::string, bool) {});
  machine_.add(kBar, "getFriendData",
               [] { return Texts{"", "", "", "a", "Ann", "", "1", "b", "Ben", "", "0", "cut"}; });
  machine_.add(kBar, "customPurchase",
               [&](std::string, std::string product, std::string, std::string, std::string currency,
                   std::string payload) { bought = product + " " + currency + " " + payload; });
  User::Values player;
  player.id = "77";
  LoginUser::Instance().set(player);
  player.id = "88";
  BuddyUser::Instance().set(player);

  // The program was closed while the player paid, and the answer comes after the restart.
  Zeph::Instance();
  machine_.call(kBar, "nativeCustomPurchaseHandler", true, std::string("T0"),
                std::string("zor_20140905_60eggtwd"), std::string("payload"));
  Ptr<Shop> shop = Shop::create();
  InAppManager::Instance().deliverWaiting(shop);
  ASSERT_EQ(shop->sold.size(), 1u);
  EXPECT_EQ(shop->sold[0][3], "T0");
  InAppAdaptor::RequestConsume("T0");

  shop = Shop::create();
  shop->ctrBtn(true);
  shop->buy(205, true);
  EXPECT_TRUE(shop->isControlEnabled());
  EXPECT_EQ(bought, "zor_20140910_2990eggtwd NT$ 3-1.2.0-2-77-205-88");
  machine_.call(kBar, "nativeCustomPurchaseHandler", true, std::string("T1"),
                std::string("zor_20140905_60eggtwd"), std::string("payload"));
  machine_.call(kBar, "nativeCustomPurchaseHandler", false, std::string(), std::string(), std::string());
  ASSERT_EQ(shop->sold.size(), 1u);
  EXPECT_EQ(shop->sold[0][0], "206");
  EXPECT_EQ(shop->sold[0][3], "T1");

  // The publisher's store has no list of unfinished purchases, so the game keeps one in its settings. The
  // test reads the settings from their file again, as after a restart.
  SettingsStore::instance().flush();
  SettingsStore::instance().open(Files::instance().getWritablePath() + "settings.json");
  const std::vector<PurchaseInfo> unfinished = InAppAdaptor::GetUncompletePurchaseList();
  ASSERT_EQ(unfinished.size(), 1u);
  EXPECT_EQ(unfinished[0].orderId + unfinished[0].productId, "T1zor_20140905_60eggtwd");
  EXPECT_EQ(unfinished[0].signature, "payload");
  InAppAdaptor::RequestConsume("T1");
  EXPECT_TRUE(InAppAdaptor::GetUncompletePurchaseList().empty());

  ZephService service;
  Ptr<SignIn> page = SignIn::create();
  service.Friends({page.get(), &SignIn::done});
  EXPECT_EQ(page->told, "done1 ");
  ASSERT_EQ(service.AppFriendList().size(), 1u);
  EXPECT_EQ(service.AppFriendList()[0].nickname, "Ann");
  ASSERT_EQ(service.FriendList().size(), 1u);

  GameCenterManager::Instance().setIsGameRunning(true);
  machine_.call(kBar, "nativeLoginHandler", std::string("A1"), std::string("Rosa"));
  EXPECT_EQ(service.SocialID(), "A1");
  EXPECT_TRUE(GameCenterManager::Instance().getIsGameRunning());
  machine_.call(kBar, "nativeLoginHandler", std::string("A2"), std::string("Rosa"));
  EXPECT_FALSE(GameCenterManager::Instance().getIsGameRunning());
}

class Desktop : public testing::Test {
 protected:
  Desktop() {
    PlatformOptions options;
    options.directory = Files::instance().getWritablePath() + "platform/";
    options.storage = Files::instance().getWritablePath();
    options.storeKey = "key";
    options.desktop = false;
    options.natives = findNative;
    platform_ = std::make_unique<Platform>(play_.engine(), options);
    platform_->attach();
    Native::setMachine(platform_->machine().machine());
  }
  ~Desktop() override {
    platform_->close();
    Native::setMachine(nullptr);
  }
  void press(int key) {
    for (Uint32 type : {SDL_KEYDOWN, SDL_KEYUP}) {
      SDL_Event event{};
      event.type = type;
      event.key.keysym.sym = key;
      EXPECT_TRUE(platform_->overlay().handleEvent(event)) << "the store asks nothing";
    }
    play_.frame();
  }

  Play play_;
  std::unique_ptr<Platform> platform_;
};

TEST_F(Desktop, APurchaseComesBackToItsShopAndNeverGetsLost) {
  Ptr<Shop> shop = Shop::create();
  shop->buy(205);
  EXPECT_FALSE(shop->isControlEnabled());
  press(SDLK_ESCAPE);
  EXPECT_TRUE(shop->isControlEnabled());
  EXPECT_TRUE(shop->sold.empty());

  shop->buy(205);
  press(SDLK_RETURN);
  EXPECT_TRUE(shop->isControlEnabled());
  ASSERT_EQ(shop->sold.size(), 1u);
  const auto [item, product, phone, order, data, signature] = shop->sold[0];
  EXPECT_EQ(item, "205");

  shop->buy(206);
  shop = nullptr;
  play_.frame();
  press(SDLK_RETURN);
  Ptr<Shop> game = Shop::create();
  InAppManager::Instance().deliverWaiting(game);
  InAppManager::Instance().deliverWaiting(game);
  ASSERT_EQ(game->sold.size(), 1u);
  EXPECT_EQ(game->sold[0][0], "206");

  std::vector<PurchaseInfo> unfinished = InAppAdaptor::GetUncompletePurchaseList();
  ASSERT_EQ(unfinished.size(), 2u);
  EXPECT_EQ(unfinished[0].itemNo, 205);
  EXPECT_EQ(unfinished[0].orderId, order);
  EXPECT_EQ(unfinished[0].productId, product);
  EXPECT_EQ(unfinished[0].data, data);
  EXPECT_EQ(unfinished[0].signature, signature);
  for (const PurchaseInfo& purchase : unfinished) InAppAdaptor::RequestCompletePurchase(purchase);
  EXPECT_TRUE(InAppAdaptor::GetUncompletePurchaseList().empty());

  Native::setMachine(nullptr);
  game->buy(205);
  EXPECT_TRUE(game->isControlEnabled());
}

TEST_F(Desktop, AGiftStaysForTheBuddyWhomItWasBoughtFor) {
  const auto visit = [](const char* id) {
    User::Values buddy;
    buddy.id = id;
    BuddyUser::Instance().set(buddy);
  };
  Ptr<Shop> shop = Shop::create(), game = Shop::create();
  visit("88");
  shop->buy(205, true);
  shop = nullptr;
  play_.frame();
  visit("99");
  press(SDLK_RETURN);
  InAppManager::Instance().deliverWaiting(game);
  EXPECT_EQ(game->buddies, "88 ");

  game->buy(206);
  press(SDLK_RETURN);
  EXPECT_EQ(game->buddies, "88  ");
  const std::vector<PurchaseInfo> own = InAppManager::Instance().takeUnfinished();
  ASSERT_EQ(own.size(), 1u);
  EXPECT_EQ(own[0].itemNo, 206);
  InAppManager::Instance().deliverWaiting(game);
  EXPECT_EQ(game->buddies, "88  88 ");

  // A gift that was cancelled or is not paid yet does not turn the next purchase into a gift.
  game->buddies.clear();
  game->buy(205, true);
  press(SDLK_ESCAPE);
  game->buy(205);
  press(SDLK_RETURN);
  platform_->command("silent");
  game->buy(205, true);
  platform_->command("well");
  game->buy(205);
  press(SDLK_RETURN);
  EXPECT_EQ(game->buddies, "  ");
  for (const PurchaseInfo& purchase : InAppAdaptor::GetUncompletePurchaseList())
    InAppAdaptor::RequestCompletePurchase(purchase);
}

TEST_F(Desktop, ANotificationComesWhenTheServersTimeSaysSo) {
  Clock::steer(Play::kStart + 16 * 3'600'000);  // at midnight
  ServerDefine::Instance().set({.differenceServerTime = 100});
  const int64_t serverTime = Clock::epochSeconds() + 100 + 3600;
  LocalPushManager::Instance().setGrowComplete(7, serverTime, "Rice");
  LocalPushManager::Instance().setCookComplete(8, serverTime, "Soup");
  LocalPushManager::Instance().unset(8);
  Json::Value kept = platform_->load("notifications");
  ASSERT_EQ(kept.size(), 1u);
  EXPECT_EQ(Value::number(kept["7"], "time"), serverTime - 100);
  EXPECT_NE(Value::text(kept["7"], "text").find("Rice"), std::string::npos);

  // The player wants no notifications at night, and none about cooked food.
  setenv("TZ", "UTC", 1);
  tzset();
  LocalPushManager::Instance().setCookComplete(8, serverTime, "Soup");
  ConfigManager::Instance().setPush(0, true);
  ConfigManager::Instance().setPush(1, false);
  ConfigManager::Instance().setNightMode(true);
  ConfigManager::Instance().setLocalPushNightModeEndHour(7);
  const auto shown = [&](int hours) {
    platform_->leave();
    Clock::advance(hours * 3600);
    platform_->comeBack();
    std::string texts;
    for (const SceneItem& item : platform_->overlay().items()) texts += item.text;
    return texts;
  };
  EXPECT_EQ(shown(2), "");
  const std::string morning = shown(6);
  EXPECT_NE(morning.find("Rice"), std::string::npos) << morning;
  EXPECT_EQ(morning.find("Soup"), std::string::npos) << morning;

  // `unsetAll` removes all notifications, even those that were set before a restart.
  LocalPushManager::Instance().setGrowComplete(7, serverTime + 100 * 3600, "Rice");
  SettingsStore::instance().open(Files::instance().getWritablePath() + "settings.json");
  LocalPushManager::Instance().unsetAll();
  EXPECT_EQ(platform_->load("notifications").size(), 0u);
  ServerDefine::Instance().set({});
}

}  // namespace

#include "core/GameCenterAdaptor.h"
#include "core/GameCenterManager.h"
#include "core/SceneManager.h"
#include "engine/scene/Director.h"
#include "gamecenter/core/GCGameCenterInfo.h"
#include "gamecenter/login/GCAccountLinkLayers.h"
#include "login/Road.h"
#include "platform/Facebook.h"

namespace {

using Login = Road;
GCGameCenterInfo& info() { return GCGameCenterInfo::Instance(); }

TEST_F(Login, NeedsRoomForAllPackages) {
  signUp("Rosa");
  storage_ = "/proc/";  // never has any
  open();
  EXPECT_TRUE(play().untilSees("There is not enough free space")) << play().texts();
  play().back();
  play().wait(0.1f);
  EXPECT_FALSE(play().isOpen());
}

TEST_F(Login, TellsWhyAnAccountCannotPlay) {
  signUp("Rosa");
  server().set("servers", "1:2 2:0");
  open();
  ASSERT_TRUE(play().untilSees("OK")) << play().texts();  // the server's own words
  play().tap("OK");
  EXPECT_TRUE(play().untilSees("Choose a Server", 2)) << play().texts();

  server().set("servers", "");
  Json::Value account;
  account["account_id"] = SettingsStore::instance().getText("client_account_id");
  ask("user_sign_out.php", account);
  open();
  EXPECT_TRUE(play().untilSees("deleted at its owner's wish")) << play().texts();
  play().back();
  play().wait(0.1f);
  EXPECT_FALSE(play().isOpen());
}

TEST_F(Login, AgainShowsNoNotice) {
  signUp("Rosa");
  open();
  goToTitle();
  server().set("notice", R"({"notify_type":1,"title":"News","comment":"Tomatoes are cheap"})");
  SceneManager::changeScene(SceneState::Relogin);
  play().wait(0.5f);
  EXPECT_TRUE(play().untilSees("TIP")) << play().texts();
  SceneManager::changeScene(SceneState::Login);
  EXPECT_TRUE(play().untilSees("Tomatoes are cheap")) << play().texts();
}

TEST_F(Login, AfterAServerMoveGoesItsOwnWay) {
  signUp("Rosa");
  SettingsStore::instance().setInt("server_move", 2);
  SettingsStore::instance().flush();
  open();
  EXPECT_TRUE(play().untilSees("Done")) << play().texts();  // a profile for the new server
  SettingsStore::instance().setInt("server_move", 1);
  info().SetGameAddress("http://second.server/");  // as the move's answer said
  open();
  EXPECT_TRUE(play().untilSees("New content is ready")) << play().texts();
  EXPECT_EQ(0, SettingsStore::instance().getInt("server_move"));
  EXPECT_EQ("http://second.server/", info().GetGameAddress());
}

TEST_F(Login, LinksTheAccountAndAsksForOneThatIsTaken) {
  signUp("Rosa");
  open("rosa");
  goToTitle();
  const auto link = [this](Layer* layer) {
    Ptr<Layer> held = layer;
    play().scene()->addChild(layer);
    play().wait(0.3f);
    return held;
  };
  Ptr<Layer> page = link(GameCenterAdaptor::CreateFaceBookLogin(false));
  EXPECT_TRUE(info().GetFaceBookStatus() && !info().GetGameCenterStatus());
  EXPECT_FALSE(page->getParent());

  signUp("Marco");
  open("rosa");
  ASSERT_TRUE(play().untilSees("TIP")) << play().texts();
  EXPECT_FALSE(info().GetFaceBookStatus());
  page = link(GameCenterAdaptor::CreateFaceBookLogin(false));
  EXPECT_TRUE(play().sees("already belongs to Rosa")) << play().texts();
  play().tap("No");
  play().wait(0.1f);
  EXPECT_FALSE(page->getParent() || info().GetFaceBookStatus());
  EXPECT_EQ("", Facebook::Instance().UserID());  // signed out, to try another one
  page = link(GameCenterAdaptor::CreateFaceBookLogin(false));
  play().tap("Yes");
  play().wait(0.1f);
  EXPECT_TRUE(!page->getParent() && info().GetFaceBookStatus());

  server().setFault("", LocalServer::Fault::Error);
  page = link(GameCenterAdaptor::CreateGameCenterLogin(false));
  EXPECT_TRUE(page->getParent() && play().sees("We cannot reach the server")) << play().texts();
  play().back();
  play().wait(0.1f);
  EXPECT_FALSE(page->getParent() || info().GetGameCenterStatus());
}

TEST_F(Login, GoesOnWhenTheLinkedPlatformFails) {
  signUp("Rosa");
  Json::Value link = json("{'confirm_type':1,'confirm_id':'rosa','market_id':1}");
  link["account_id"] = SettingsStore::instance().getText("client_account_id");
  ask("user_cover_confirm.php", link);
  open("");
  ASSERT_TRUE(play().until([] { return info().GetGameCenterStatus(); }, 10));
  play().wait(0.5f);
  EXPECT_FALSE(play().sees("New content is ready")) << "it waits for the sign-in";
  platform().machine().call("gamecenter/jni/GoogleSignJNI", "nativeOnError",
                            std::string(R"({"status":-500,"message":"The service is away"})"));
  EXPECT_TRUE(play().untilSees("New content is ready")) << play().texts();
  play().wait(0.5f);
  EXPECT_FALSE(play().sees("The service is away")) << "whose button would end the game";
}

TEST_F(Login, CanStandBehindAChoiceOfServers) {
  open();
  Scene* scene = Scene::create();
  scene->addChild(GameCenterAdaptor::CreateLoginPage("1.0.0", 0, false, true));
  Director::instance().replaceScene(scene);
  play().wait(0.1f);
  play().tap("Test");
  EXPECT_EQ(1, info().AccessType());
  EXPECT_TRUE(play().untilSees("We found no game")) << play().texts();
}

}  // namespace

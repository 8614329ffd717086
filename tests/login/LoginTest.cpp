#include <algorithm>

#include "app/GameCenterAdaptor.h"
#include "app/SceneManager.h"
#include "engine/scene/Director.h"
#include "gamecenter/core/GCGameCenterInfo.h"
#include "gamecenter/login/GCAccountLinkLayers.h"
#include "gamecenter/login/GCNewGameAndContinueLayer.h"
#include "gamecenter/login/ServerMove.h"
#include "gamecenter/pages/GCProfileEditLayer.h"
#include "login/Road.h"
#include "platform/Facebook.h"
#include "scene/Game.h"
#include "server/Database.h"
#include "server/StoreReceipt.h"

namespace {

using Login = Road;
GCGameCenterInfo& info() { return GCGameCenterInfo::Instance(); }

bool isPlaying() { return Game::getInstance() && Game::getInstance()->getState() == Game::kRunning; }

bool hasChooser() {
  const auto& layers = Director::instance().getRunningScene()->getChildren();
  return !layers.empty() && std::any_of(layers[0]->getChildren().begin(), layers[0]->getChildren().end(),
                                        [](const Ptr<Node>& child) {
                                          return dynamic_cast<GCNewGameAndContinueLayer*>(child.get());
                                        });
}

void signUpAs(Play& play, const std::string& nickname) {
  const Node* login = Director::instance().getRunningScene()->getChildren()[0];
  auto* profile = login->getChild<GCProfileEditLayer>(GCProfileEditLayer::kTag);
  profile->SetNickName(nickname);
  profile->Submit(nullptr);
  play.wait(0.1f);
  play.tap("Yes");
}

TEST_F(Login, NeedsRoomForAllPackages) {
  signUp("Rosi");
  storage_ = "/proc/";  // a disk without free space
  open();
  EXPECT_TRUE(play().untilSees("There is not enough free space")) << play().texts();
  play().back();
  play().wait(0.1f);
  EXPECT_FALSE(play().isOpen());
}

TEST_F(Login, TellsWhyAnAccountCannotPlay) {
  signUp("Rosi");
  server().set("servers", "1:2 2:0");
  open();
  ASSERT_TRUE(play().untilSees("OK")) << play().texts();
  play().tap("OK");
  EXPECT_TRUE(play().untilSees("Choose a Server", 2)) << play().texts();

  server().set("servers", "");
  Json::Value account;
  account["account_id"] = SettingsStore::instance().getText("client_account_id");
  send("user_sign_out.php", account);
  open();
  EXPECT_TRUE(play().untilSees("deleted at its owner's wish")) << play().texts();
  play().back();
  play().wait(0.1f);
  EXPECT_FALSE(play().isOpen());
  open();
  EXPECT_TRUE(play().until(hasChooser)) << "the device is not locked out: " << play().texts();

  SettingsStore::instance().setText("client_account_id", "of another world");
  open();
  EXPECT_TRUE(play().untilSees("Please sign in again")) << play().texts();
  play().tap("OK");
  EXPECT_TRUE(play().until(hasChooser)) << play().texts();
  EXPECT_EQ(SettingsStore::instance().getText("client_account_id"), "of another world")
      << "its server may come back";
}

TEST_F(Login, AgainShowsNoNotice) {
  signUp("Rosi");
  open();
  goToTitle();
  server().set("notice", R"({"notify_type":1,"title":"News","comment":"Tomatoes are cheap"})");
  SceneManager::changeScene(SceneState::Relogin);
  play().wait(0.5f);
  EXPECT_TRUE(play().untilSees("TIP")) << play().texts();
  SceneManager::changeScene(SceneState::Login);
  EXPECT_TRUE(play().untilSees("Tomatoes are cheap")) << play().texts();
}

TEST_F(Login, LetsQuestionsStandForDays) {
  signUp("Rosi");
  open();
  ASSERT_TRUE(play().untilSees("New content is ready")) << play().texts();
  Clock::advance(50 * 60 * 60);
  goToTitle();
  EXPECT_TRUE(play().until(isPlaying, 60)) << play().texts();
}

TEST_F(Login, AfterAServerMoveGoesItsOwnWay) {
  signUp("Rosi");
  SettingsStore& settings = SettingsStore::instance();
  const std::string user = settings.getText("client_user_id");
  ServerMove::begin(ServerMove::SignUpThere, "2", {});
  open();
  // "Done" is a button of the form for the player's profile on server 2.
  EXPECT_TRUE(play().untilSees("Done")) << play().texts();
  // Signs the player up on server 2. The game does not learn of it, as if the answer had been lost.
  Json::Value there = profile("Rosalie");
  there["account_id"] = settings.getText("client_account_id");
  there["server_num"] = 2;
  EXPECT_EQ("1", send("user_new_signup.php", there)["result"].asString());

  play().back();
  EXPECT_TRUE(play().untilSees("New content is ready")) << play().texts();
  EXPECT_EQ(user + "1", settings.getText("client_user_id") + settings.getText("play_server"));
  EXPECT_EQ(0, settings.getInt("server_move"));

  ServerMove::begin(ServerMove::Arrived, "2", json("{'game_server':'http://second.server/','user_id':'5'}"));
  open();
  EXPECT_TRUE(play().untilSees("New content is ready")) << play().texts();
  EXPECT_EQ(0, settings.getInt("server_move"));
  EXPECT_EQ("http://second.server/", info().GetGameAddress());
}

TEST_F(Login, NeverSignsUpWhereThePlayerHasARestaurant) {
  signUp("Rosi");
  ServerMove::begin(ServerMove::SignUpThere, "1", {});
  open();
  ASSERT_TRUE(play().untilSees("Done")) << play().texts();
  auto* page = play().scene()->getChildren()[0]->getChild<GCProfileEditLayer>(GCProfileEditLayer::kTag);
  page->SetNickName("Rosalie");
  page->NickNameAgree(nullptr);
  EXPECT_TRUE(play().untilSees("No new account can be opened")) << play().texts();
}

TEST_F(Login, AnswersLateForAPageThatHasGone) {
  signUp("Rosi");
  SettingsStore::instance().setText("client_account_id", "");
  open("");  // nobody is signed in at the platform
  play().wait(4);
  SceneManager::changeScene(SceneState::Intro);
  play().wait(0.1f);
  platform().machine().call("gamecenter/jni/GoogleSignJNI", "nativeOnComplete",
                            std::string(R"({"status":0,"googleType":1,"dataString":"rosa"})"));
  play().wait(1);
  EXPECT_TRUE(play().sees("SKIP") && !play().sees("This account has no game yet")) << play().texts();
}

TEST_F(Login, LinksTheAccountAndAsksForOneThatIsTaken) {
  signUp("Rosi");
  open("rosa");
  goToTitle();
  const auto link = [this](Layer* layer) {
    Ptr<Layer> held = layer;
    play().scene()->addChild(layer);
    play().wait(0.3f);
    return held;
  };
  Database db;
  ASSERT_TRUE(db.open(directory_ + "server/server.db"));
  Ptr<Layer> page = link(GameCenterAdaptor::CreateFaceBookLogin(false));
  EXPECT_TRUE(info().GetFaceBookStatus() && !info().GetGameCenterStatus());
  EXPECT_FALSE(page->getParent());

  signUp("Marco");
  open("rosa");
  ASSERT_TRUE(play().untilSees("TIP")) << play().texts();
  EXPECT_FALSE(info().GetFaceBookStatus());
  page = link(GameCenterAdaptor::CreateFaceBookLogin(false));
  EXPECT_TRUE(play().sees("already belongs to Rosi")) << play().texts();
  play().tap("No");
  play().wait(0.1f);
  EXPECT_FALSE(page->getParent() || info().GetFaceBookStatus());
  EXPECT_EQ("", Facebook::Instance().UserID());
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
  signUp("Rosi");
  tie(kConfirmGoogle, "rosa");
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

TEST_F(Login, OpensTheGameOfItsOwnPlatformOnly) {
  constexpr int kPublisher = 2, kKakao = 3, kEnglish = 2;
  const std::string rosis = leaveTiedGame("Rosi", kConfirmGameService, "1");
  open("1", kPublisher);
  EXPECT_TRUE(play().untilSees("This account has no game yet")) << play().texts();
  forget(kEnglish);
  open("1", kKakao);
  ASSERT_TRUE(play().untilSees("Sign in")) << play().texts();
  play().tap("Sign in");
  EXPECT_TRUE(play().untilSees("New content is ready")) << play().texts();
  EXPECT_EQ(rosis, info().GetClientUserID());
}

class GameBar : public Road {
 protected:
  // Signs Rosa in at the publisher's game bar, and out again if `hasLeft`. Then begins a new game. Returns
  // the user ID of the game that Rosa's next sign-in would open, or an empty text if it would find none.
  std::string findRosasGame(bool hasLeft) {
    open("rosa", 2);
    EXPECT_TRUE(play().untilSees("This account has no game yet")) << play().texts();
    play().back();
    EXPECT_TRUE(play().untilSees("New Profile")) << play().texts();
    play().back();
    EXPECT_TRUE(play().until(hasChooser)) << play().texts();
    if (hasLeft) {
      const std::string nobody;
      platform().machine().call("com/quorvane/QVPlayInterface", "nativeLoginHandler", nobody, nobody);
    }
    play().tap(Point{217, 60});
    EXPECT_TRUE(play().untilSees("New Profile")) << play().texts();
    signUpAs(play(), "Marie");
    EXPECT_TRUE(play().untilSees("New content")) << play().texts();
    Json::Value rosa = json(
        "{'confirm_type':2,'confirm_id':'publisher:rosa','market_id':1,'app_version':'1.0.0','language_type':"
        "2}");
    rosa["confirm_proof"] = proveSignIn("key", 2, "publisher:rosa", Clock::epochSeconds());
    return send("user_login.php", rosa)["user_id"].asString();
  }
};

TEST_F(GameBar, KeepsANewGameForWhomItKnows) { EXPECT_EQ(findRosasGame(false), info().GetClientUserID()); }
TEST_F(GameBar, GivesNobodysGameToWhoHasLeft) { EXPECT_EQ(findRosasGame(true), ""); }

TEST_F(Login, CanStandBehindAChoiceOfServers) {
  open();
  Scene* scene = Scene::create();
  scene->addChild(GameCenterAdaptor::CreateLoginPage("1.0.1", 0, false, true));
  Director::instance().replaceScene(scene);
  play().wait(0.1f);
  play().tap("Test");
  EXPECT_EQ(1, info().AccessType());
  EXPECT_TRUE(play().untilSees("This account has no game yet")) << play().texts();
}

}  // namespace

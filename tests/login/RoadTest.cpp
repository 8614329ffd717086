// Whatever the servers do, the player comes to the game, or to a message with a way on or out.
#include "engine/scene/Director.h"
#include "gamecenter/widgets/GCLoadingCircle.h"
#include "login/Road.h"
#include "scene/Intro.h"
#include "scene/Title.h"

namespace {

using Fault = LocalServer::Fault;

class FaultyRoad : public Road, public testing::WithParamInterface<std::pair<const char*, Fault>> {
 protected:
  bool isInGame() {
    Scene* scene = play().scene();
    if (!scene || scene->getChildren().empty()) return false;
    const Node* page = scene->getChildren()[0];
    return dynamic_cast<const Intro*>(page) || dynamic_cast<const Title*>(page);
  }

  // The button that leads on, or out.
  const char* findButton() {
    for (const char* word : {"Yes", "OK", "Close"}) {
      if (play().sees(word)) return word;
    }
    return nullptr;
  }

  // Presses on until the game starts or ends. False at a dead screen.
  bool leadsOn() {
    for (int step = 0; step < 12; ++step) {
      const auto hasMore = [this] {
        return !play().isOpen() || isInGame() || (!GCLoadingCircle::IsBusy() && findButton());
      };
      if (!play().until(hasMore, 15)) return false;
      if (!play().isOpen() || isInGame()) return true;
      play().tap(findButton());
    }
    return false;
  }
};

TEST_P(FaultyRoad, HasNoDeadScreen) {
  const char* const endpoints[] = {"update_appversion.php",
                                   "user_connect_check.php",
                                   "update_data.php",
                                   "fixedImage.zip",
                                   "get_notify_info.php",
                                   "buy_charge.php",
                                   ""};
  signUp("Rosa");
  server().set("notice", R"({"notify_type":1,"title":"News","comment":"Tomatoes are cheap"})");
  int version = 1;
  for (const char* endpoint : endpoints) {
    SCOPED_TRACE(endpoint);
    server().set("data_version", std::to_string(30'000'000 + version++));
    server().setFault(endpoint, GetParam().second, std::chrono::milliseconds(200));
    open();
    platform().store().buy(100, "mg3_item_100");
    EXPECT_TRUE(leadsOn()) << play().texts();
    EXPECT_FALSE(GCLoadingCircle::IsBusy() && isInGame());
    server().setFault(endpoint, Fault::None);
  }
  open();
  EXPECT_TRUE(leadsOn() && isInGame()) << play().texts();
}

INSTANTIATE_TEST_SUITE_P(Servers, FaultyRoad,
                         testing::Values(std::pair("Late", Fault::Late), std::pair("CutOff", Fault::CutOff),
                                         std::pair("Empty", Fault::Empty),
                                         std::pair("NotJson", Fault::NotJson),
                                         std::pair("WrongKinds", Fault::WrongKinds),
                                         std::pair("Error", Fault::Error)),
                         [](const auto& info) { return info.param.first; });

}  // namespace

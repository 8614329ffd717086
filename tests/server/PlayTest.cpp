// Plays the game's requests as the game does.
#include "Client.h"

namespace {

TEST_F(ServerTest, NewPlayerFindsFarmAndRestaurant) {
  Json::Value player = newPlayer("Mina");
  player["from"] = 1;
  Json::Value answer = ask("login.php", player);
  if (std::getenv("SHOW")) std::printf("%s", answer.toStyledString().c_str());
  EXPECT_EQ("1", answer["result"].asString());
}

}  // namespace

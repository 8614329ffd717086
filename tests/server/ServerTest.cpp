#include "Client.h"
#include "server/Database.h"

void ServerTest::writeContent() {
  std::filesystem::create_directories(options.contentDirectory / "packages");
  auto write = [this](const char* name, const std::string& text) {
    std::ofstream(options.contentDirectory / name, std::ios::binary) << text;
  };
  write("packages.json", R"({"1": {"file": "fluidImage.zip", "version": 7, "size": 11}})");
  write("packages/fluidImage.zip", "zip\0archive");
  write("messages.tsv",
        "~name\tkr\tus\nmaintenance\t점검 중\tBack soon\nserver_closed\t\tClosed\nserver_full\t\tFull\n");
  write("terms_use_us.txt", "First.\n\nSecond\nline.\n");
  Database design;
  ASSERT_TRUE(design.open(options.contentDirectory / "datadb"));
  design.change("CREATE TABLE chargeT (no, type, reward, isBonus, bonusReward, isDelete)");
  design.change("INSERT INTO chargeT VALUES (101, 0, 5000, 0, 900, 0), (201, 1, 10, 1, 2, 0)");
}

namespace {

TEST_F(ServerTest, NewPlayerComesToTheGameAndBack) {
  Json::Value version =
      ask("update_appversion.php", json("{'market_id':1,'app_version':'1.0.0','language_type':2}"));
  EXPECT_EQ("1", version["result"].asString());
  EXPECT_EQ(13u, version["use_language"].size());
  EXPECT_TRUE(version["use_language"][0].isInt());

  Json::Value player = newPlayer("Mina");
  EXPECT_EQ(server.address(), player["game_server"].asString());
  EXPECT_TRUE(player["google_id"].isBool());
  EXPECT_FALSE(player["user_key"].asString().empty());

  Json::Value saved;
  saved["account_id"] = player["account_id"];
  saved["app_version"] = "1.0.0";
  server.stop();
  ASSERT_TRUE(server.start(options));  // the second start finds everything again
  EXPECT_EQ("1", ask("user_connect_check.php", saved)["last_playserver"].asString());
}

}  // namespace

// Plays the mini-games with the game's requests.
#include <map>

#include "PlayTest.h"

namespace {

class MiniGameTest : public PlayTest {
 protected:
  void SetUp() override {
    PlayTest::SetUp();
    server.command("give xp 1650");
    EXPECT_EQ(8, number(send("get_notify.php")["level"]));  // high enough for all mini-games
  }
};

TEST_F(PlayTest, NoGameOpensBeforeItsButton) {
  for (const auto& [game, play] : {std::pair{"minibingo", "start_bingo.php"},
                                   {"minigacha", "play_gacha.php"},
                                   {"minitreasure", "treasure_move_spot.php"}}) {
    Json::Value values = player;
    values["level"] = Json::Int64(number(send("get_notify.php")[std::string(game) + "_level"]));
    for (const int missing : {1, 0}) {
      db.change(
          ("UPDATE players SET level = :level - " + std::to_string(missing) + " WHERE user_id = :user_id")
              .c_str(),
          values);
      EXPECT_EQ(1 - missing, result(play, "{'cost_type':1}")) << game;
    }
  }
}

TEST_F(MiniGameTest, AGameIsNewUntilItWasPlayed) {
  const auto isMarked = [&](const char* mark) { return number(send("get_notify.php")[mark]) == 1; };
  EXPECT_TRUE(isMarked("minigacha_new"));
  EXPECT_EQ(Ok, result("play_gacha.php", "{'cost_type':1}"));
  EXPECT_FALSE(isMarked("minigacha_new"));
  EXPECT_TRUE(isMarked("minigame_new"));  // for the other games
}

TEST_F(MiniGameTest, BingoBoardFillsAndPays) {
  EXPECT_EQ(Ok, result("play_gacha.php", "{'cost_type':1}"));  // uses up the charms of a new player
  Json::Value board = send("start_bingo.php");
  EXPECT_EQ(7 * 86400, number(board["end_time"]));
  const std::string throwOne = "{'board_no':" + board["board_no"].asString() + ",'ball_color':0,'cost_type':";
  EXPECT_EQ(4, result("play_bingo.php", throwOne + "1,'ball_number':0}"));
  server.command("give coupon 400");
  enter();
  int lines = 0, open = 0;
  // A `ball_number` above 0 names the fish to catch.
  for (int fish = 1; fish <= 25; ++fish) {
    if (fish == 25) {  // only one fish is left, so a lure for another colour is refused
      const int64_t colour =
          db.row("SELECT fish_color FROM miniBoardT WHERE board_no = :board_no AND fish_no = 25",
                 board)["fish_color"]
              .asInt64();
      EXPECT_EQ(3, result("play_bingo.php", "{'board_no':" + board["board_no"].asString() +
                                                ",'ball_color':" + std::to_string(colour % 3 + 1) +
                                                ",'cost_type':2,'ball_number':0}"));
    }
    const Json::Value caught =
        send("play_bingo.php", throwOne + "2,'ball_number':" + std::to_string(fish) + "}");
    ASSERT_EQ(Ok, number(caught["result"]));
    EXPECT_EQ(fish, number(caught["ball_index"]) / 100);
    open += number(caught["board_index"]) > 0;
    lines += static_cast<int>(caught["bingo_reward"].size());
    EXPECT_EQ(fish == 25, caught.isMember("board_reward_object"));
  }
  EXPECT_EQ(25, open);
  EXPECT_EQ(12, lines);
  EXPECT_LT(0, number(send("get_notify.php")["level_up"]));
  EXPECT_EQ(25u, send("start_bingo.php")["have_list"].size());
  EXPECT_EQ(3, result("play_bingo.php", throwOne + "2,'ball_number':0}"));
  now += 7 * 86400;
  EXPECT_EQ(2, result("play_bingo.php", throwOne + "2,'ball_number':0}"));
  EXPECT_EQ(0u, send("start_bingo.php")["have_list"].size());
}

TEST_F(MiniGameTest, EveryMachineHoldsOneGoldenEgg) {
  EXPECT_EQ(100, number(send("start_gacha.php")["egg_count"]));
  int eggs = 0;
  std::vector<int> machines;  // for each golden egg, the machine that held it
  const auto play = [&](const char* payment) {
    const Json::Value opened = send("play_gacha.php", payment);
    for (const Json::Value& prize : opened["reward_list"]) {
      if (number(prize["egg_type"]) == 3) machines.push_back(eggs / 100);
      ++eggs;
    }
  };
  play("{'cost_type':1}");
  EXPECT_EQ(2, result("play_gacha.php", "{'cost_type':1}"));
  server.command("give coupon 2000");
  enter();
  for (int i = 0; i < 19; ++i) play("{'cost_type':3}");  // each `play` opens ten eggs
  for (int i = 0; i < 9; ++i) play("{'cost_type':2}");   // each `play` opens one egg
  EXPECT_EQ(200, eggs);
  EXPECT_EQ((std::vector{0, 1}), machines);
  Json::Value theo = newPlayer("Theo");
  theo["key"] = ++key;
  EXPECT_EQ(100, number(ask("start_gacha.php", theo)["egg_count"])) << "a full one for everybody";
  const Json::Value news = send("get_gacha_displayinfo.php", "{'machine_no':0}");
  EXPECT_EQ(3, number(news["machine_no"]));
  EXPECT_FALSE(news["info_list"].empty());
}

TEST_F(MiniGameTest, ShipSailsFromIslandToIsland) {
  EXPECT_EQ(Refused, result("treasure_arrival_reward.php"));
  int merchants = 0;
  for (int island = 1; island <= 6; ++island) {
    EXPECT_EQ(1, number(send("treasure_info.php")["state"]));
    EXPECT_EQ(Ok, result("treasure_move_spot.php"));
    const Json::Value voyage = send("treasure_info.php");
    EXPECT_EQ(2, number(voyage["state"]));
    EXPECT_EQ(island, number(voyage["next_spot"]));
    EXPECT_EQ(Refused, result("treasure_move_spot.php"));
    now += number(voyage["remain_time"]);
    EXPECT_EQ(3, number(send("treasure_info.php")["state"]));
    const Json::Value box = send("treasure_arrival_reward.php");
    EXPECT_LT(0, number(box["reward_qty"]));
    // The merchant comes again until the player has answered his offer.
    merchants += merchants > 0 || number(box["merchant_flag"]) > 0;
    EXPECT_EQ(merchants > 0, number(box["merchant_flag"]) > 0);
    EXPECT_EQ(Refused, result("treasure_arrival_reward.php"));
    EXPECT_EQ(Refused, result("treasure_trade_reward.php", "{'item_1':999,'item_2':-1,'item_3':-1}"));
  }
  EXPECT_LT(1, merchants);
  const Json::Value end = send("treasure_info.php");
  EXPECT_EQ(4, number(end["state"]));
  now += number(end["remain_time"]);
  EXPECT_EQ(1, number(send("treasure_info.php")["state"]));

  merchants = 0;
  for (int island = 1; island <= 6; ++island) {
    result("treasure_move_spot.php");
    now += number(send("treasure_info.php", "{'merchant_gone':1}")["remain_time"]);
    send("treasure_info.php");
    merchants += number(send("treasure_arrival_reward.php")["merchant_flag"]) > 0;
  }
  EXPECT_GT(merchants, 0);
  EXPECT_LT(merchants, 6);
}

TEST_F(MiniGameTest, RouletteTurnsEveryFewHours) {
  const Json::Value wheel = send("roulette_info.php"), prize = send("roulette_play.php");
  EXPECT_EQ(1, number(wheel["play_flage"]));
  EXPECT_LT(0, number(prize["win_no"]));
  EXPECT_EQ(number(wheel["qty_" + prize["win_no"].asString()]), number(prize["reward_qty"]))
      << "as written on it";
  EXPECT_EQ(Refused, result("roulette_play.php"));
  now += number(send("roulette_info.php")["remain_time"]);
  EXPECT_EQ(Ok, result("roulette_play.php"));
}

TEST_F(MiniGameTest, DrawsKeepTheirRates) {
  constexpr int kTurns = 2000, kMachines = 10;
  std::map<int64_t, int> sectors, eggs, whitePrizes;
  for (int i = 0; i < kTurns; ++i) {
    ++sectors[number(send("roulette_play.php")["win_no"])];
    now += 14400;
  }
  const std::map<int64_t, int> fortieths = {{1, 8}, {2, 8}, {3, 6}, {4, 3}, {5, 7}, {6, 5}, {7, 2}, {8, 1}};
  for (const auto& [sector, share] : fortieths)
    EXPECT_NEAR(kTurns * share / 40, sectors[sector], kTurns * share / 200 + 10) << "sector " << sector;

  server.command("give coupon 2000");
  for (int i = 0; i < kMachines * 10; ++i) {
    const Json::Value opened = send("play_gacha.php", "{'cost_type':3}");
    for (const Json::Value& egg : opened["reward_list"]) {
      ++eggs[number(egg["egg_type"])];
      if (number(egg["egg_type"]) == 1) ++whitePrizes[number(egg["reward_type"])];
    }
  }
  EXPECT_EQ((std::map<int64_t, int>{{1, 87 * kMachines}, {2, 12 * kMachines}, {3, kMachines}}), eggs);
  // White eggs have eight prizes: two of gold, two of experience, one of coupons and three objects.
  const std::map<int64_t, int> eighths = {{1, 2}, {2, 2}, {3, 1}, {4, 3}};
  for (const auto& [prize, share] : eighths)
    EXPECT_NEAR(87 * kMachines * share / 8, whitePrizes[prize], 87 * kMachines * share / 40) << prize;
}

}  // namespace

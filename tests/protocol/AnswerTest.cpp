// Tests how the game reads its server's answers.
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <regex>

#include "core/GCBase64P.h"
#include "data/BuddyManager.h"
#include "data/Inven.h"
#include "data/MissionManager.h"
#include "data/User.h"
#include "engine/base/Value.h"
#include "engine/services/Files.h"
#include "protocol/GameHttpClientHelper.h"
#include "protocol/PlayerLists.h"
#include "protocol/Rewards.h"
#include "server/Client.h"

namespace {

std::string coded(const std::string& text) {
  std::string data;
  GCBase64P::base64_encode(text, data);
  return data;
}

TEST(Answer, IsReadFromItsEnvelopeOrNotAtAll) {
  const std::string good = coded("{\"result\":\"1\"}\n");
  struct Case {
    int status;
    std::string body;
    bool isAnswer;
  };
  const Case cases[] = {
      {200, "ret=1,x,data=" + good, true},
      {200, "ret=1,x,data=" + good + "\n", true},
      {200, "ret=," + good, true},  // with a single comma, all after the first five characters is data
      {200, "", false},
      {200, "tag=1,x,data=" + good, false},
      {200, "ret,x,data=" + good, false},
      {200, "ret=1,x,dat", false},
      {200, "ret=1,x,data=" + good.substr(0, 5), false},
      {200, "ret=1,x,data=" + coded("{\"result\":"), false},
      {500, "ret=1,x,data=" + good, false},
      {0, "", false},
  };
  for (const Case& c : cases) {
    HttpResponse response;
    response.status = c.status;
    response.body = c.body;
    int code = -1;
    Json::Value answer;
    EXPECT_EQ(GameHttpClientHelper::ParseData(response, code, answer), c.isAnswer) << c.body;
    EXPECT_EQ(Value::integer(answer, "result"), c.isAnswer ? 1 : 0) << c.body;
  }
}

TEST(Answer, DiagnosticLinesHaveAFileOfTheirOwn) {
  const std::string writable = Files::instance().getWritablePath();
  Files::instance().setWritablePath(testing::TempDir() + "answer." + std::to_string(getpid()));
  const std::filesystem::path path = Files::instance().getWritablePath() + "MG3.UrlOpen.log";
  std::filesystem::remove(path);
  GameHttpClientHelper::DebugLog("opened");
  GameHttpClientHelper::DebugLog("100%s closed");
  Files::instance().setWritablePath(writable);
  std::vector<std::string> lines(1);
  for (std::ifstream file(path); std::getline(file, lines.back());) lines.emplace_back();
  std::filesystem::remove_all(path.parent_path());
  ASSERT_EQ(lines.size(), 4u);
  EXPECT_EQ(lines[0], "//" + std::string(66, '-') + " Emul start");
  EXPECT_TRUE(std::regex_match(lines[1], std::regex(R"(\d{4}-\d+-\d+ \d\d:\d\d:\d\d\topened)"))) << lines[1];
  EXPECT_TRUE(lines[2].ends_with("\t100%s closed"));
}

struct Reports : IBuddyListObserver {
  void onBuddyListUpdate(const BuddyList&, const BuddyList&) override { ++count; }
  int count = 0;
};

TEST(Answer, FillsBuddiesMissionsAndInventories) {
  BuddyManager& buddies = BuddyManager::Instance();
  buddies.clear();
  const Json::Value answer = json(R"({
      'promotion_list': [{'promotion_id': '900', 'nickname': 'News'}],
      'buddy_list': [{'buddy_id': '11', 'nickname': 'Anna', 'care': '1', 'crew': '0'}, 'nobody',
                     {'buddy_id': '11', 'nickname': 'Anna again'}, {'buddy_id': '12', 'nickname': 'Ben'}],
      'mission_list': [{'mission_no': '1001', 'state': '1'}, {'mission_no': '4000'}, 7],
      'inven_list': [{'item_type': '0', 'item_no': '5', 'count': '3'}, {'item_type': '1', 'item_no': '5', 'count': '9'},
                     {'item_type': '2', 'item_no': '6', 'count': 99999999999}]})");
  readBuddies(answer);
  readMissions(answer);
  readInventories(answer);
  ASSERT_EQ(buddies.getList().size(), 3u);
  EXPECT_EQ(buddies.get("900")->getType(), 3);
  EXPECT_EQ(buddies.get("11")->getNickName(), "Anna");
  EXPECT_TRUE(buddies.get("11")->getCareEnable());
  EXPECT_FALSE(buddies.get("11")->getCrewEnable());
  EXPECT_EQ(MissionManager::Instance().getList().size(), 1u);
  EXPECT_EQ(ObjectInven::Instance().getNum(5), 3);
  EXPECT_EQ(ItemInven::Instance().getNum(5), 0);
  EXPECT_EQ(ItemInven::Instance().getNum(6), 2'000'000'000);

  // When the player returns from the background, readBuddies reads the new list: known buddies keep their
  // names, missing ones are removed. Observers are called once.
  Reports reports;
  buddies.attach(&reports);
  readBuddies(
      json("{'buddy_list': [{'buddy_id': '11', 'nickname': 'New', 'crew': '1'}, {'buddy_id': '13'}]}"));
  EXPECT_EQ(buddies.getList().size(), 2u);
  EXPECT_EQ(buddies.get("11")->getNickName(), "Anna");
  EXPECT_TRUE(buddies.get("11")->getCrewEnable());
  EXPECT_TRUE(buddies.isBuddy("13"));
  EXPECT_EQ(reports.count, 1);
  readBuddies(json("{'buddy_list': [{'buddy_id': '14'}, {'buddy_id': '11'}, {'buddy_id': '13'}]}"));
  EXPECT_EQ(buddies.getList().front()->getId(), "14") << "a friend of a higher level";
  buddies.clear();
  MissionManager::Instance().clear();
  ObjectInven::Instance().clear();
  ItemInven::Instance().clear();
}

TEST(Answer, ADropPickedUpLateTakesNothingBack) {
  const User& player = LoginUser::Instance();
  creditLevel(json("{'level': '5', 'xp': '40'}"));
  for (const char* late : {"{'level': '4', 'xp': '90'}", "{'level': '5', 'xp': '30'}"}) {
    creditLevel(json(late));
    EXPECT_EQ(player.getLevel(), 5);
    EXPECT_EQ(player.getXP(), 40);
  }
}

}  // namespace

// Base of tests that send the requests of one player to the server.
#pragma once

#include "Client.h"
#include "server/Database.h"
#include "server/Request.h"

inline int64_t number(const Json::Value& value) {
  return value.isString() ? std::stoll(value.asString()) : -1;
}

class PlayTest : public ServerTest {
 protected:
  void SetUp() override {
    ServerTest::SetUp();
    ASSERT_TRUE(db.open(options.dataDirectory / "server.db"));
    ASSERT_TRUE(db.attachContent(options.contentDirectory));
    player = newPlayer("Mina");
    enter();
  }

  void enter() {
    Json::Value request = player;
    request["app_version"] = "1.0.0";
    EXPECT_EQ(Ok, resultOf("user_connect_check.php", request));
    request["from"] = 1;
    home = ask("login.php", request);
    player["user_key"] = home["user_key"];
    EXPECT_EQ(Ok, number(home["result"]));
  }

  Json::Value send(const std::string& endpoint, const std::string& fields = "{}") {
    Json::Value request = json(fields);
    for (const char* name : {"user_id", "user_key"}) request[name] = player[name];
    request["key"] = ++key;
    last = request;
    Json::Value answer = ask(endpoint, request);
    if (std::getenv("SHOW"))
      std::printf("%s %s -> %s\n", endpoint.c_str(), fields.c_str(), writeJson(answer).c_str());
    EXPECT_EQ(key, number(answer["key"]));
    return answer;
  }
  int result(const std::string& endpoint, const std::string& fields = "{}") {
    return static_cast<int>(number(send(endpoint, fields)["result"]));
  }

  // The request fields for the first object with this number in `home`: "'object_key':3,'object_no':10000".
  std::string thing(int no) {
    for (const std::string& list : home.getMemberNames()) {
      for (const Json::Value& entry : home[list].isArray() ? home[list] : Json::Value(Json::arrayValue)) {
        if (entry.isObject() && entry.isMember("object_key") && number(entry["object_no"]) == no)
          return "'object_key':" + entry["object_key"].asString() + ",'object_no':" + std::to_string(no);
      }
    }
    ADD_FAILURE() << "no " << no;
    return "'object_key':1,'object_no':1";
  }
  static std::string spot(int no, int area, int x, int y, int direction = 0) {
    return "{'object_key':0,'object_state':0,'object_no':" + std::to_string(no) +
           ",'area_type':" + std::to_string(area) + ",'x':" + std::to_string(x) +
           ",'y':" + std::to_string(y) + ",'object_direction':" + std::to_string(direction) + "}";
  }

  Database db;
  Json::Value player, home, last;  // `home`: the answer to the login
  int key = 1000;
};

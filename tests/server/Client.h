// Talks to the local server over real HTTP, as the game does.
#pragma once

#include <curl/curl.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <string>

#include "core/GCBase64P.h"
#include "server/Frame.h"
#include "server/LocalServer.h"
#include "server/StoreReceipt.h"

struct Reply {
  CURLcode transfer = CURLE_OK;
  long status = 0;
  std::string body;
};

inline Reply fetch(const std::string& address, const std::string* body = nullptr,
                   const char* range = nullptr) {
  Reply reply;
  CURL* curl = curl_easy_init();
  curl_easy_setopt(curl, CURLOPT_URL, address.c_str());
  curl_easy_setopt(curl, CURLOPT_TIMEOUT, 600L);
  curl_easy_setopt(curl, CURLOPT_RANGE, range);
  if (body) {
    curl_easy_setopt(curl, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(body->size()));
    curl_easy_setopt(curl, CURLOPT_POSTFIELDS, body->data());
  }
  curl_easy_setopt(
      curl, CURLOPT_WRITEFUNCTION, +[](char* bytes, size_t one, size_t count, void* out) {
        static_cast<std::string*>(out)->append(bytes, one * count);
        return one * count;
      });
  curl_easy_setopt(curl, CURLOPT_WRITEDATA, &reply.body);
  reply.transfer = curl_easy_perform(curl);
  curl_easy_getinfo(curl, CURLINFO_RESPONSE_CODE, &reply.status);
  curl_easy_cleanup(curl);
  return reply;
}

inline std::string frame(const std::string& json) {
  std::string data;
  GCBase64P::base64_encode(json, data);
  return "tag=1&size=" + std::to_string(data.size()) + "&data=" + data;
}

// Returns the JSON in an answer, or null when it cannot be read.
inline Json::Value unpack(const Reply& reply) {
  size_t first = reply.body.find(','), second = reply.body.find(',', first + 1);
  std::string json;
  if (reply.status != 200 || second == std::string::npos) return Json::Value();
  GCBase64P::base64_decode(reply.body.substr(second + 6), json);
  return readJson(json);
}

// Parses JSON with single quotes, as "{'user_id': 5}", which is easier to read in a test.
inline Json::Value json(std::string text) {
  for (char& c : text) {
    if (c == '\'') c = '"';
  }
  return readJson(text);
}

class ServerTest : public testing::Test {
 protected:
  void SetUp() override {
    options.dataDirectory = testing::TempDir() + "server." + std::to_string(getpid());
    std::filesystem::remove_all(options.dataDirectory);
    options.contentDirectory = options.dataDirectory / "content";
    options.clock = [this] { return now.load(); };
    writeContent();
    ASSERT_TRUE(server.start(options));
  }
  void TearDown() override {
    server.stop();
    std::filesystem::remove_all(options.dataDirectory);
  }

  Json::Value ask(const std::string& endpoint, Json::Value request) {
    if (request.isMember("confirm_id") && !request.isMember("confirm_proof"))
      request["confirm_proof"] =
          proveSignIn(readStoreKey(options.dataDirectory), std::stoll(request["confirm_type"].asString()),
                      request["confirm_id"].asString(), now);
    std::string body = frame(writeJson(request));
    return unpack(fetch(server.address() + endpoint, &body));
  }
  int resultOf(const std::string& endpoint, const Json::Value& request) {
    Json::Value answer = ask(endpoint, request);
    return answer["result"].isString() ? std::stoi(answer["result"].asString()) : -1;
  }

  static Json::Value profile(const std::string& nickname) {
    Json::Value fields = json(
        "{'language_type':2,'user_sex':1,'user_age':1990,'user_area':'Seoul','user_state':'Hello','pushid':''"
        ","
        "'push_type':0,'market_id':1,'app_version':'1.0.0','nation_type':190,'confirm_type':0,'confirm_id':0,"
        "'photo':0,'device_id':'phone'}");
    fields["nickname"] = nickname;
    return fields;
  }
  // Signs up a player, who enters the game. Returns "account_id", "user_id" and "user_key".
  Json::Value newPlayer(const std::string& nickname) {
    Json::Value player = ask("user_sign_up.php", profile(nickname));
    EXPECT_EQ("1", player["result"].asString());
    EXPECT_EQ(1, resultOf("signup.php", player));
    player["from"] = 1;
    player["user_key"] = ask("login.php", player)["user_key"];
    return player;
  }

  std::atomic<int64_t> now = 1'766'620'000;
  LocalServer::Options options;
  LocalServer server;

 private:
  void writeContent();
};

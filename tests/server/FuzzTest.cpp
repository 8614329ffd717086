// Tests the server with damaged and random data. Each of the two tests lasts a second, or FUZZ_SECONDS:
//   FUZZ_SECONDS=600 tests_server --gtest_filter='*Fuzz*'
#include <random>

#include "Client.h"
#include "server/requests/Families.h"

namespace {

std::mt19937 random(7);
int below(int end) { return static_cast<int>(random() % static_cast<unsigned>(end)); }

class Moment {
 public:
  bool lasts() const { return std::chrono::steady_clock::now() < end; }

 private:
  static int seconds() {
    const char* text = std::getenv("FUZZ_SECONDS");
    return text ? std::atoi(text) : 1;
  }
  std::chrono::steady_clock::time_point end =
      std::chrono::steady_clock::now() + std::chrono::seconds(seconds());
};

void spoil(std::string& text) {
  for (int i = below(4); i >= 0 && !text.empty(); --i) {
    size_t place = static_cast<size_t>(below(static_cast<int>(text.size())));
    switch (below(4)) {
      case 0:
        text[place] = static_cast<char>(random());
        break;
      case 1:
        text.erase(place, 1 + below(8));
        break;
      case 2:
        text.insert(place, text.substr(place / 2, below(40)));
        break;
      case 3:
        text[place] ^= 1 << below(8);
        break;
    }
  }
}

Json::Value anyValue() {
  switch (below(10)) {
    case 0:
      return Json::Value();
    case 1:
      return below(20) - 5;
    case 2:
      return Json::Int64(random()) << below(31);
    case 3:
      return 0.5 * below(100);
    case 4:
      return below(2) == 0;
    case 5:
      return Json::Value(Json::arrayValue);
    case 6:
      return Json::Value(Json::objectValue);
    case 7:
      return std::to_string(below(20));
    case 8: {
      Json::Value list(Json::arrayValue);
      list[0] = Json::Value(Json::objectValue);
      for (const char* name :
           {"object_key", "food_count", "sales_volume", "tip_count", "push_no", "user_id"}) {
        list[below(2)][name] = Json::Int64(random()) << below(33);
      }
      return list;
    }
    default: {
      std::string text(static_cast<size_t>(below(30)), ' ');
      for (char& c : text) c = static_cast<char>(random());
      return text;
    }
  }
}

TEST(Fuzz, RequestReader) {
  const std::string json =
      R"({"a": [1, 2.5, "\u00e9", {"b": null}], "key": 12345678, "text": "\ud83c\udf73"})";
  int read = 0;
  for (Moment moment; moment.lasts() || read == 0;) {
    std::string inside = json, body;
    if (below(2)) spoil(inside);
    body = frame(inside + "\n");
    if (below(2)) spoil(body);
    auto request = readRequestFrame(body);
    if (!request) continue;
    ++read;
    ASSERT_TRUE(request->isObject());
    ASSERT_FALSE(writeJson(*request).empty());
  }
  EXPECT_GT(read, 0);
}

TEST_F(ServerTest, FuzzEveryRequest) {
  Json::Value player = newPlayer("Mina");
  player["from"] = 1;
  player["user_key"] = ask("login.php", player)["user_key"];
  std::vector<Request> requests;
  for (auto family : kFamilies) {
    for (Request& request : family()) requests.push_back(request);
  }
  for (Moment moment; moment.lasts();) {
    const Request& request = requests[static_cast<size_t>(below(static_cast<int>(requests.size())))];
    Json::Value fields = profile("Jiho");
    for (const char* name : {"account_id", "user_id", "user_key"}) fields[name] = player[name];
    for (const Field& field : request.fields) {
      if (!fields.isMember(field.name) || below(8) == 0) fields[field.name] = anyValue();
    }
    if (std::string(request.endpoint) == "user_sign_out.php") continue;
    ASSERT_TRUE(ask(request.endpoint, fields)["result"].isString()) << request.endpoint << writeJson(fields);
  }
}

}  // namespace

// Tests when the game applies the server's answer to a request about an object, and when it takes back what
// the screen has shown in advance.
#include <gtest/gtest.h>

#include "engine/base/Value.h"
#include "world/World.h"

namespace {

constexpr int kTable = 140000, kKey = 7;

TEST(Request, EndsWithItsBar) {
  struct Case {
    const char* what;
    float after;  // seconds until the answer comes or is lost
    int result;   // -1: the answer is lost
    const char* ending;
    float end;
  };
  const Case cases[] = {
      {"answered while the bar fills", 0.5f, 1, "applied 1", 3},
      {"answered late", 10, 1, "applied 1", 10},
      {"answered last of all", 35, 1, "applied 1", 35},
      {"refused", 1, 5, "undone applied 5", 3},
      {"lost at once", 1, -1, "undone ", 6},
      {"lost while it waits", 15, -1, "undone ", 18},
  };
  World world(Area::kStore, 3, 160, 90);
  FixedObject* table = world.place(kTable, 9, 8);
  world.settle();
  ObjectRequest& request = table->getRequest();
  for (const Case& c : cases) {
    std::string ending;
    request.start(kKey, [&](FixedObject&) { ending = "undone "; });
    EXPECT_FALSE(table->isCtrEnabled()) << c.what;
    float waited = 0;
    constexpr float kStep = 0.25f;
    for (bool told = false; ending.empty() && waited < 40; waited += kStep) {
      if (!told && waited >= c.after) {
        told = true;
        Json::Value answer;
        answer["result"] = std::to_string(c.result);
        if (c.result < 0) {
          request.fail();
        } else {
          request.answer(answer, [&](FixedObject&, const Json::Value& kept) {
            ending += "applied " + Value::text(kept, "result");
          });
        }
      }
      world.frame(kStep);
    }
    EXPECT_EQ(ending, c.ending) << c.what;
    EXPECT_NEAR(waited, c.end, 0.6f) << c.what;
    EXPECT_EQ(request.getKey(), 0) << c.what;
    EXPECT_TRUE(table->isCtrEnabled()) << c.what;
  }
}

}  // namespace

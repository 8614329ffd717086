// Timers and actions: what they do, and in which frame.
#include <gtest/gtest.h>

#include "engine/base/Clock.h"
#include "engine/scene/Action.h"
#include "engine/scene/Director.h"
#include "support/StageTest.h"

namespace {
class Time : public StageTest {
 protected:
  void SetUp() override {
    StageTest::SetUp();
    node = Node::create();
    play->scene()->addChild(node);
  }
  void frames(int count, float seconds) {
    for (int i = 0; i < count; ++i) play->frame(seconds);
  }
  Action* say(const std::string& word) {
    return Actions::call([this, word](Node*) { log += word + " "; });
  }
  Ptr<Node> node;
  std::string log;
};
}  // namespace

TEST_F(Time, Schedules) {
  float waited = 0;
  int calls = 0;
  node->schedule("often", [&](float) { ++calls; });
  node->schedule(
      "second", [&](float elapsed) { waited += elapsed, log += "s"; }, 1);
  node->scheduleOnce(
      "once", [&](float) { log += "o"; }, 0.5f);
  frames(10, 0.1f);
  EXPECT_EQ(log, "os");
  EXPECT_EQ(calls, 10);
  EXPECT_NEAR(waited, 1, 1e-4);
  // A timer stays on time even when its interval is no multiple of a frame.
  frames(10, 0.3f);
  EXPECT_EQ(log, "ossss");
  EXPECT_NEAR(waited, 4, 0.2);
  // A new timer replaces the node's timer of the same name, even when started from that timer's callback.
  log.clear();
  node->schedule(
      "second",
      [&](float) {
        log += "a";
        node->schedule(
            "second", [&](float) { log += "b"; }, 0.2f);
      },
      0.4f);
  frames(8, 0.1f);
  EXPECT_EQ(log, "abb");
  int first = 0;
  Director::instance().post([&] { node->schedule("new", [&](float) { ++first; }); });
  frames(1, 0.1f);
  EXPECT_EQ(first, 0);
  frames(1, 0.1f);
  EXPECT_EQ(first, 1);
}

TEST_F(Time, LongGapsCountAsOneFrame) {
  float elapsed = 0;
  node->schedule("gap", [&](float seconds) { elapsed = seconds; });
  const int64_t before = Clock::epochSeconds();
  play->frame(3600);
  EXPECT_LT(elapsed, 0.1);
  EXPECT_EQ(Clock::epochSeconds() - before, 3600);
  play->engine().background();
  play->frame(0.1f);
  EXPECT_LT(elapsed, 0.05f);  // in the background no timer runs
  play->engine().foreground();
  play->frame(0.1f);
  EXPECT_FLOAT_EQ(elapsed, 0.1f);
}

TEST_F(Time, ActionsChangeNodes) {
  struct Case {
    const char* name;
    std::function<Action*()> make;
    std::function<float(Node&)> value;
    float half, end;  // the values after 0.5 and 1 s
  };
  const auto x = [](Node& n) { return n.getPositionX(); };
  const auto y = [](Node& n) { return n.getPositionY(); };
  const auto scale = [](Node& n) { return n.getScaleX(); };
  const auto turn = [](Node& n) { return n.getRotation(); };
  const auto opacity = [](Node& n) { return float(n.getOpacity()); };
  const std::vector<Case> cases = {
      {"move to",
       [] {
         return Actions::moveTo(1, {110, 0});
       },
       x, 60, 110},
      {"move by",
       [] {
         return Actions::moveBy(1, {100, 0});
       },
       x, 60, 110},
      {"two ways add up",
       [] {
         return Actions::together({Actions::moveBy(1, {100, 0}), Actions::moveBy(0.5f, {-10, 0})});
       },
       x, 50, 100},
      {"jump",
       [] {
         return Actions::jumpTo(1, {0, 0}, 40, 1);
       },
       y, 45, 0},
      {"scale", [] { return Actions::scaleTo(1, 2); }, scale, 1.5f, 2},
      {"turn the short way", [] { return Actions::rotateTo(1, 350); }, turn, 355, 350},
      {"turn on", [] { return Actions::rotateBy(1, 720); }, turn, 360, 720},
      {"fade in from nothing", [] { return Actions::fadeIn(1); }, opacity, 128, 255},
      {"fade out", [] { return Actions::fadeOut(1); }, opacity, 128, 0},
      {"chain",
       [] {
         return Actions::sequence({Actions::scaleTo(0.5f, 3), nullptr, Actions::scaleTo(0.5f, 1)});
       },
       scale, 3, 1},
      {"repeat", [] { return Actions::repeat(Actions::rotateBy(0.25f, 90), 3); }, turn, 180, 270},
      {"swing in", [] { return Actions::elasticOut(Actions::rotateBy(1, 100), 10); }, turn, 97.028f, 100},
      {"at once",
       [] {
         return Actions::moveTo(0, {7, 0});
       },
       x, 7, 7},
  };
  for (const auto& test : cases) {
    SCOPED_TRACE(test.name);
    Node* one = Node::create();
    one->setPosition(10, 10);
    play->scene()->addChild(one);
    one->runAction(test.make());
    frames(5, 0.1f);
    EXPECT_NEAR(test.value(*one), test.half, 0.01);
    frames(5, 0.1f);
    EXPECT_FLOAT_EQ(test.value(*one), test.end);
    EXPECT_EQ(one->getActionCount(), 0u);
  }
}

TEST_F(Time, ActionsKeepTheirOrder) {
  // After a step that removes the node, the sequence ends before its next timed step.
  node->runAction(Actions::sequence({say("a"), Actions::delay(0.1f), Actions::removeSelf(), say("b"),
                                     say("c"), Actions::delay(0), say("never")}));
  EXPECT_EQ(log, "");
  frames(3, 0.1f);
  EXPECT_EQ(log, "a b c ");
  EXPECT_EQ(node->getParent(), nullptr);

  log.clear();
  play->scene()->addChild(node);
  node->runAction(Actions::sequence({Actions::call([&](Node* runner) {
                                       runner->stopAllActions();
                                       runner->runAction(say("new"));
                                       log += "stop ";
                                     }),
                                     say("never")}));
  frames(1, 0.1f);
  EXPECT_EQ(log, "stop ");
  frames(2, 0.1f);
  EXPECT_EQ(log, "stop new ");

  log.clear();
  const Ptr<Action> kept = Actions::sequence({Actions::delay(0.2f), say("done")});
  node->runAction(kept);
  frames(1, 0.1f);
  node->stopAction(kept);
  node->stopAction(kept);
  Node* other = Node::create();
  play->scene()->addChild(other);
  other->runAction(kept);
  frames(1, 0.1f);
  EXPECT_EQ(log, "");
  frames(1, 0.1f);
  EXPECT_EQ(log, "done ");

  log.clear();
  node->runAction(Actions::repeatForever(say("x")));
  frames(3, 0.1f);
  EXPECT_EQ(log, "x x x ");
}

// Which listeners get touches and keys, and in what order.
#include <gtest/gtest.h>

#include <map>

#include "engine/scene/Director.h"
#include "engine/scene/Layer.h"
#include "support/StageTest.h"

namespace {
std::string heard;

class Ear : public Layer {
 public:
  static Ear* create(const std::string& name, bool takes = true) {
    Ear* ear = make<Ear>();
    ear->setName(name);
    ear->takes = takes;
    ear->setTouchEnabled(true);
    ear->setKeypadEnabled(true);
    return ear;
  }
  bool takes = true;
  std::function<void()> then;

  bool onTouchBegan(Touch*) override {
    say("+");
    return takes;
  }
  void onTouchMoved(Touch*) override { say(">"); }
  void onTouchEnded(Touch*) override { say("-"); }
  void onTouchCancelled(Touch*) override { say("x"); }
  void onTouchesBegan(const std::vector<Touch*>& touches) override {
    say("+" + std::to_string(touches.size()));
  }
  void onTouchesMoved(const std::vector<Touch*>& touches) override {
    say(">" + std::to_string(touches.size()));
  }
  void onTouchesEnded(const std::vector<Touch*>& touches) override {
    say("-" + std::to_string(touches.size()));
  }
  bool onKeyReleased(Key) override {
    say("k");
    return takes;
  }

 private:
  void say(const std::string& what) {
    heard += getName() + what + " ";
    if (then) std::exchange(then, nullptr)();
  }
};

class Hearing : public StageTest {
 protected:
  void SetUp() override {
    StageTest::SetUp();
    heard.clear();
  }
  Ear* add(const std::string& name, bool takes = true, int z = 0, Node* parent = nullptr) {
    Ear* ear = Ear::create(name, takes);
    (parent ? parent : play->scene())->addChild(ear, z);
    return ear;
  }
  std::string tap() {
    heard.clear();
    play->tap(Point{100, 100});
    return heard;
  }
  std::string back() {
    heard.clear();
    play->back();
    return heard;
  }
  Input& input = Input::instance();
};
}  // namespace

TEST_F(Hearing, FrontmostFirst) {
  Ear* low = add("low");
  Ear* mid = add("mid", false, 5);
  add("under", false, -1, mid);
  add("over", false, 0, mid);
  add("top", false, 9);
  EXPECT_EQ(tap(), "top+ over+ mid+ under+ low+ low- ");
  EXPECT_EQ(back(), "topk overk midk underk lowk ");
  mid->takes = true;
  EXPECT_EQ(tap(), "top+ over+ mid+ mid- ");
  EXPECT_EQ(back(), "topk overk midk ");
  mid->setSwallowsTouches(false);
  EXPECT_EQ(tap(), "top+ over+ mid+ under+ low+ mid- low- ");
  mid->setVisible(false);
  EXPECT_EQ(tap(), "top+ low+ low- ");
  EXPECT_EQ(back(), "topk lowk ");
  low->setZOrder(10);
  EXPECT_EQ(tap(), "low+ low- ");
}

TEST_F(Hearing, ChangesDuringAnEvent) {
  Ear* window = add("window", false);
  Ear* popup = add("popup", false, 1);
  popup->then = [&] {
    add("new", false, 2);
    window->setKeypadEnabled(false);
    popup->removeFromParent();
  };
  EXPECT_EQ(back(), "popupk ");
  EXPECT_EQ(back(), "newk ");
  window->then = [&] {
    window->setTouchEnabled(false);
    window->setTouchEnabled(true);
  };
  play->scene()->removeAllChildren();
  play->scene()->addChild(window);
  EXPECT_EQ(tap(), "window+ ");
}

TEST_F(Hearing, ASecondQuickPressDoesNothingAfterAChange) {
  const auto press = [&](const Point& place) {
    heard.clear();
    input.touchBegan(1, place);
    input.touchEnded(1, place);
    play->wait(0.1f);
    return heard;
  };
  add("page");
  play->wait(0.4f);
  EXPECT_EQ(press({100, 100}), "page+ page- ");
  EXPECT_EQ(press({100, 100}), "page+ page- ") << "nothing has changed";
  Ear* popup = add("popup", true, 1);
  play->frame(1);
  EXPECT_EQ(press({100, 100}), "") << "nobody has seen the popup before the end of a slow frame";
  EXPECT_EQ(press({200, 100}), "popup+ popup- ") << "at another place";
  input.noteChange();
  play->wait(0.27f);
  EXPECT_EQ(press({200, 100}), "") << "a slow double click";
  input.setEnabled(false);
  play->wait(0.4f);
  input.setEnabled(true);
  EXPECT_EQ(press({200, 100}), "popup+ popup- ") << "after an answer";
  popup->then = [popup] { popup->removeFromParent(); };
  heard.clear();
  for (int i = 0; i < 2; ++i) {
    input.keyReleased(Key::Back);
    play->frame();
  }
  EXPECT_EQ(heard, "popupk ");
}

TEST_F(Hearing, EndsInMidTouch) {
  const std::map<std::string, std::function<void(Ear*)>> ways = {
      {"switched off", [](Ear* ear) { ear->setTouchEnabled(false); }},
      {"hidden", [](Ear* ear) { ear->setVisible(false); }},
      {"removed", [](Ear* ear) { ear->removeFromParent(); }},
      {"all input off", [](Ear*) { Input::instance().setEnabled(false); }},
      {"by the system", [](Ear*) { Input::instance().touchCancelled(1); }},
      {"background", [](Ear*) { play->engine().background(), play->engine().foreground(); }},
  };
  for (size_t i = 0; i < 2 * ways.size(); ++i) {
    const auto& [name, end] = *std::next(ways.begin(), static_cast<long>(i / 2));
    const bool byItself = i % 2;  // whether the layer's own handler ends the touch
    SCOPED_TRACE(name);
    heard.clear();
    const Ptr<Ear> ear = add("a");
    if (byItself) ear->then = [&end = end, &ear] { end(ear); };
    play->wait(0.4f);
    input.touchBegan(1, {10, 10});
    play->frame();
    if (!byItself) end(ear);
    input.touchMoved(1, {20, 10});
    play->frame();
    input.touchEnded(1, {20, 10});
    play->frame();
    EXPECT_EQ(heard, "a+ ax ");
    input.setEnabled(true);
    play->frame();
    EXPECT_EQ(heard, "a+ ax ");  // the layer does not get the missed events afterwards
    ear->removeFromParent();
  }
}

TEST_F(Hearing, FingersTogether) {
  Ear* all = add("all");
  all->setTouchMode(TouchMode::AllAtOnce);
  input.pinch({400, 240}, 2);
  play->frame();
  EXPECT_EQ(heard, "all+2 all>2 ");
  heard.clear();
  Ear* button = add("button", true, 1);
  input.pinch({100, 240}, 2);
  play->frame();
  EXPECT_EQ(heard, "button+ button+ button> button> buttonx buttonx ") << "a pinch presses nothing";
  heard.clear();
  input.touchBegan(1, {1, 1});
  play->frame();
  button->takes = false;
  input.touchBegan(2, {2, 2});
  play->frame();
  input.touchMoved(1, {3, 3});
  input.touchMoved(2, {4, 4});
  input.touchMoved(1, {5, 5});
  play->frame();
  EXPECT_EQ(heard, "button+ button+ all+1 button> all>1 ");
  // With TouchMode::AllAtOnce, a layer gets the resting finger 2, too, when finger 3 moves.
  input.touchBegan(3, {6, 6});
  play->frame();
  heard.clear();
  input.touchMoved(3, {7, 7});
  play->frame();
  EXPECT_EQ(heard, "all>2 ");
}

TEST_F(Hearing, ClipsAndHandsOver) {
  struct Window : Layer {
    bool clipsChildren() const override { return true; }
  };
  const Ptr<Layer> window = new Window;
  window->setContentSize({50, 50});
  play->scene()->addChild(window);
  Ear* row = add("row", true, 0, window);
  EXPECT_EQ(tap(), "");
  window->setPosition(80, 80);
  EXPECT_EQ(tap(), "row+ row- ");

  Ear* list = add("list", false);
  heard.clear();
  const Ptr<TouchListener> listener = TouchListener::create(row);
  listener->began = [](Touch*) { return true; };
  listener->moved = [&](Touch* touch) {
    list->takes = true;
    EXPECT_TRUE(Input::instance().handOver(touch, list));
  };
  listener->cancelled = [](Touch*) { heard += "cancelled "; };
  row->setTouchEnabled(false);
  input.add(listener);
  play->drag({100, 100}, {100, 120}, 0.05f);
  EXPECT_EQ(heard, "list+ list+ cancelled list> list> list- ");
  input.remove(listener);
}

TEST_F(Hearing, PlacesCountInPointsFromBothCorners) {
  const Ptr<Touch> touch = new Touch(1, {100, 80});
  EXPECT_EQ(touch->getLocationInView(), Point(100, 400));
}

TEST_F(Hearing, OneNodeHearsAPressOnce) {
  Ear* ear = add("a", false);
  const Ptr<KeyListener> second = KeyListener::create(ear);
  second->released = [ear](Key key) { return ear->onKeyReleased(key); };
  input.add(second);
  input.add(second);
  EXPECT_EQ(back(), "ak ");
  ear->setKeypadEnabled(false);
  EXPECT_EQ(back(), "ak ");
  input.remove(second);
  EXPECT_EQ(back(), "");
}

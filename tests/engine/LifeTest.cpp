// Every callback may remove and destroy nodes. A node gets one onEnter each time it enters the running scene,
// and one onExit each time it leaves.
#include <gtest/gtest.h>

#include "engine/scene/Action.h"
#include "engine/scene/Director.h"
#include "engine/scene/Layer.h"
#include "support/StageTest.h"

namespace {
using Deed = std::function<void()>;

class Actor : public Layer {
 public:
  static Actor* create() { return make<Actor>(); }
  Deed entering, leaving, touched, pressed, stepped;
  int entered = 0, left = 0, calls = 0;

  void onEnter() override {
    ++entered;
    Layer::onEnter();
    run(entering);
  }
  void onExit() override {
    ++left;
    run(leaving);
    Layer::onExit();
  }
  bool onTouchBegan(Touch*) override {
    run(touched);
    return true;
  }
  bool onKeyReleased(Key) override {
    run(pressed);
    return true;
  }
  void step(float) { run(stepped); }
  void act(Node*) { run(stepped); }

 private:
  void run(const Deed& deed) {
    const Deed copy = deed;
    if (copy) copy();
    ++calls;  // if the actor was destroyed too early, the sanitizer reports this access
  }
};

using Life = StageTest;
}  // namespace

TEST_F(Life, EveryCallbackMayDestroyEverything) {
  using Start = void (*)(Actor&, Deed);
  const std::vector<std::pair<const char*, Start>> callbacks = {
      {"touch",
       [](Actor& actor, Deed deed) {
         actor.touched = deed;
         actor.setTouchEnabled(true);
         play->tap(Point{10, 10});
       }},
      {"key",
       [](Actor& actor, Deed deed) {
         actor.pressed = deed;
         actor.setKeypadEnabled(true);
         play->back();
       }},
      {"schedule",
       [](Actor& actor, Deed deed) {
         actor.stepped = deed;
         actor.schedule(&Actor::step);
         actor.schedule("another", [&actor](float) { actor.calls++; });
       }},
      {"action",
       [](Actor& actor, Deed deed) {
         actor.stepped = deed;
         actor.runAction(Actions::repeatForever(Actions::moveBy(1, {1, 1})));
         actor.runAction(Actions::together({Actions::call({&actor, &Actor::act}), Actions::fadeOut(1)}));
         actor.runAction(Actions::repeatForever(Actions::moveBy(1, {1, 1})));
       }},
      {"frame step",
       [](Actor& actor, Deed deed) {
         actor.stepped = deed;
         Director::instance().addFrameStep(&actor, [&actor](float elapsed) { actor.step(elapsed); });
       }},
      {"answer",
       [](Actor& actor, Deed deed) {
         actor.stepped = deed;
         const Callback<void(Node*)> answer(&actor, &Actor::act);
         Director::instance().post([answer] { answer(nullptr); });
       }},
      {"enter hook",
       [](Actor& actor, Deed deed) {
         Node* parent = actor.getParent();
         actor.removeFromParent(false);
         actor.entering = deed;
         parent->addChild(&actor);
       }},
      {"exit hook",
       [](Actor& actor, Deed deed) {
         actor.leaving = deed;
         actor.removeFromParent();
       }},
  };
  using End = void (*)(Node&);
  const std::vector<std::pair<const char*, End>> ends = {
      {"itself", [](Node& node) { node.removeFromParent(); }},
      {"its parent", [](Node& node) { node.getParent()->removeFromParent(); }},
      {"all around it", [](Node& node) { node.getParent()->removeAllChildren(); }},
      {"everything",
       [](Node&) {
         play->scene()->removeAllChildren();
         Director::instance().replaceScene(Scene::create());
       }},
  };
  for (const auto& [callback, start] : callbacks) {
    for (const auto& [what, end] : ends) {
      SCOPED_TRACE(std::string(callback) + " ends " + what);
      Node* parent = Node::create();
      Actor* actor = Actor::create();
      play->scene()->addChild(parent);
      parent->addChild(Node::create());
      parent->addChild(actor);
      parent->addChild(Node::create());
      play->frame();
      bool done = false;
      int entered = 0, left = 0;
      const WeakPtr<Actor> watched = actor;
      start(*actor, [&, end = end, actor] {
        if (std::exchange(done, true)) return;
        if (actor->getParent()) end(*actor);
        entered = actor->entered;
        left = actor->left;
      });
      play->wait(0.1f);
      EXPECT_TRUE(done);
      EXPECT_EQ(entered, left);
      EXPECT_FALSE(watched) << "still there";
      Director::instance().replaceScene(Scene::create());
      play->frame();
    }
  }
}

TEST_F(Life, HooksMayBuildAndClearElsewhere) {
  Node* first = Node::create();
  const Ptr<Actor> builder = Actor::create(), guest = Actor::create(), mover = Actor::create();
  Node* last = Node::create();
  first->addChild(builder);
  first->addChild(mover);
  // One onEnter adds a node to a branch that has not entered yet, another onEnter moves its own node there.
  builder->entering = [&] { last->addChild(guest); };
  mover->entering = [&] {
    if (mover->getParent() == first) last->addChild(mover);
  };
  Node* stage = Node::create();
  stage->addChild(first);
  stage->addChild(last);
  play->scene()->addChild(stage);
  EXPECT_EQ(guest->entered, 1);
  EXPECT_EQ(mover->entered - mover->left, 1);
  EXPECT_EQ(mover->getParent(), last);

  // While a tree leaves, an onExit adds a node to a branch that has not left yet.
  const Ptr<Actor> late = Actor::create();
  builder->leaving = [&] { last->addChild(late); };
  stage->removeFromParent();
  for (const auto& actor : {builder, guest, mover, late}) EXPECT_EQ(actor->entered, actor->left);
  EXPECT_EQ(late->entered, 1);

  Node* home = Node::create();
  play->scene()->addChild(home);
  const Ptr<Actor> fugitive = Actor::create();
  play->scene()->addChild(fugitive);
  fugitive->leaving = [&] {
    fugitive->leaving = nullptr;
    home->addChild(fugitive);
  };
  fugitive->removeFromParent();
  EXPECT_EQ(fugitive->getParent(), home);
  EXPECT_TRUE(fugitive->isRunning());
  home->addChild(home);  // refused: a node cannot hold itself
  EXPECT_EQ(home->getParent(), play->scene());
}

TEST_F(Life, SleepsOutsideTheScene) {
  const Ptr<Actor> actor = Actor::create();
  int ticks = 0;
  actor->schedule(
      "tick", [&](float) { ++ticks; }, 0.5f);
  actor->runAction(Actions::moveBy(1, {100, 0}));
  play->wait(2);
  EXPECT_EQ(ticks, 0);
  play->scene()->addChild(actor);
  play->wait(0.75f);
  EXPECT_EQ(ticks, 1);
  EXPECT_NEAR(actor->getPositionX(), 75, 0.1);
  actor->removeFromParent(false);
  play->wait(2);
  play->scene()->addChild(actor);
  play->wait(0.5f);
  EXPECT_EQ(ticks, 2);
  EXPECT_FLOAT_EQ(actor->getPositionX(), 100);
  actor->removeFromParent();  // unlike removeFromParent(false), ends the node's timers and actions
  play->scene()->addChild(actor);
  play->wait(1);
  EXPECT_EQ(ticks, 2);
}

TEST_F(Life, CallActionsKeepTheirTargetOnlyInTheScene) {
  const auto callOf = [](Actor* target, float delay) {
    return Actions::sequence({Actions::delay(delay), Actions::call({target, &Actor::act})});
  };
  Node* runner = Node::create();
  WeakPtr<Actor> target = Actor::create();
  int called = 0;
  target->stepped = [&] { ++called; };
  runner->runAction(callOf(target.get(), 0.5f));
  play->scene()->addChild(runner);
  play->wait(0.4f);
  EXPECT_TRUE(target);
  play->wait(0.2f);
  EXPECT_EQ(called, 1);
  EXPECT_FALSE(target);

  const std::pair<const char*, void (*)(Node*)> ways[] = {
      {"never entered", [](Node*) {}},
      {"left without clean-up",
       [](Node* node) {
         play->scene()->addChild(node);
         play->frame();
         node->removeFromParent(false);
       }},
      {"stopped",
       [](Node* node) {
         play->scene()->addChild(node);
         play->frame();
         node->stopAllActions();
         node->removeFromParent(false);
       }},
  };
  for (const auto& [name, live] : ways) {
    const WeakPtr<Actor> parent = Actor::create();
    Node* child = Node::create();
    parent->addChild(child);
    parent->runAction(callOf(parent.get(), 9));
    child->runAction(callOf(parent.get(), 9));
    live(parent.get());
    play->frame();
    play->frame();
    EXPECT_FALSE(parent) << name;
  }
}

TEST_F(Life, AFunctionIsNotCalledAfterTheEndOfItsTarget) {
  Ptr<Actor> actor = Actor::create();
  int calls = 0;
  const Callback<void(Node*)> guarded(actor.get(), [&](Node*) { ++calls; }),
      open([&](Node*) { calls += 10; });
  guarded(nullptr);
  actor = nullptr;
  releaseKept();
  EXPECT_FALSE(guarded);
  guarded(nullptr);
  open(nullptr);
  EXPECT_EQ(calls, 11);
}

TEST_F(Life, PointersDoNotDestroyObjectsOutsideTheHeap) {
  struct Holder {
    Actor part;
  };
  static Actor lasting;
  const auto holder = std::make_unique<Holder>();
  Actor local;
  for (Actor* actor : {&lasting, &holder->part, &local}) {
    const Callback<void(Node*)> call(actor, &Actor::act);
    call(nullptr);
    EXPECT_EQ(actor->calls, 1);
  }
  WeakPtr<Actor> gone;
  {
    const Ptr<Actor> short_lived = new Actor;
    gone = short_lived;
    EXPECT_TRUE(gone);
  }
  EXPECT_FALSE(gone);
}

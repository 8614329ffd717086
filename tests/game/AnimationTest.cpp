// Tests the node that plays the animations of characters, objects and effects.
#include <gtest/gtest.h>

#include "core/CustomSuperAnimNode.h"
#include "core/DownFileUtils.h"
#include "core/ResourcePack.h"
#include "data/DataManager.h"
#include "engine/graphics/RenderTarget.h"
#include "engine/scene/Director.h"
#include "engine/scene/Layer.h"
#include "support/Play.h"

namespace {

// Counts how often a section reaches its end, then hands over to the base class, whose own work at
// the end must still happen.
struct Actor : CustomSuperAnimNode {
  void onSectionEnd() override {
    ++ends;
    CustomSuperAnimNode::onSectionEnd();
  }
  int ends = 0;
};

class Animation : public testing::Test {
 protected:
  void SetUp() override {
    DownFileUtils& files = DownFileUtils::Instance();
    RpkCache::sharedRpkCache().addMemFilesWithFile(files.getFluidFullPath("rpk/character_sam.rpk"));
    // `make<Actor>` finds its animation in the pack only after a call of `create`, which lets the engine
    // read packs.
    ASSERT_TRUE(CustomSuperAnimNode::create(name(), sheet()));
    guest = make<Actor>(name(), sheet());
    ASSERT_TRUE(guest);
    guest->setPosition(200, 200);
    play.scene()->addChild(guest);
  }
  void TearDown() override {
    // The fixture's members live on after TearDown, so the actor is released by hand before the
    // data manager goes.
    guest = nullptr;
    DataManager::destroyInstance();
  }
  static const ChaObjData& record() { return *DataManager::Instance().getGuestData(0); }
  static std::string name() { return record().getImageName() + ".sam"; }
  static std::string sheet() {
    return DownFileUtils::Instance().getFluidFullPath(record().getTextureFilePath());
  }

  Play play;
  Ptr<Actor> guest;
};

TEST_F(Animation, CallsOnceAndThenRepeats) {
  int calls = 0;
  guest->setCallback([&](Node* node) {
    EXPECT_EQ(node, guest.get());
    ++calls;
  });
  ASSERT_TRUE(guest->PlaySection("move"));
  play.wait(4);
  // The section ended several times in these four seconds, as the checks of ends show, yet the
  // callback ran once.
  EXPECT_EQ(calls, 1);
  EXPECT_EQ(guest->getSection(), "move");
  EXPECT_GT(guest->ends, 2) << "it goes on";
  EXPECT_LT(guest->ends, 20) << "it rests on its last frame";
  // An unknown name is refused and leaves the running section as it is.
  EXPECT_FALSE(guest->PlaySection("no such section"));
  EXPECT_EQ(guest->getSection(), "move");

  // Starts another section from inside the callback, while the node is still busy with the end of
  // the old one.
  guest->setCallback([&](Node*) { guest->PlaySection("ready"); });
  play.wait(4);
  EXPECT_EQ(guest->getSection(), "ready");
  // Goes further and takes the node out of the scene from its own callback. The fixture's pointer
  // keeps it alive for the check of its parent.
  guest->setCallback([](Node* node) { node->removeFromParent(); });
  play.wait(4);
  EXPECT_FALSE(guest->getParent());
}

TEST_F(Animation, AlikeOnesDontMoveAsOne) {
  const Ptr<Actor> twin = make<Actor>(name(), sheet());
  play.scene()->addChild(twin);
  guest->PlayOutOfStep("ready");
  twin->PlayOutOfStep("ready");
  // Stops at the first end of either actor. Had both started at the same point, both would have
  // ended in the same frame and the sum would be 2.
  ASSERT_TRUE(play.until([&] { return guest->ends + twin->ends > 0; }, 10));
  EXPECT_EQ(guest->ends + twin->ends, 1) << "one is at the end of its round, the other one somewhere else";
  play.wait(10);
  EXPECT_GT(guest->ends, 1);
  EXPECT_GT(twin->ends, 1);
}

TEST_F(Animation, PlaysItsFirstSectionOverAndOver) {
  ASSERT_TRUE(guest->Play());
  const std::string first = guest->getSection();
  play.wait(8);
  EXPECT_EQ(guest->getSection(), first);
  EXPECT_GT(guest->ends, 1);
  EXPECT_LT(guest->ends, 40);
}

TEST_F(Animation, IsTouchedWhereItCanBeSeen) {
  ASSERT_TRUE(guest->Play());
  play.frame();
  const Size& size = guest->getContentSize();
  int hits = 0, misses = 0;
  // Samples the content box every 8 units. Both hits and misses must occur, which shows that the
  // touch follows the drawn shape and not the rectangle.
  for (float x = 2; x < size.width; x += 8) {
    for (float y = 2; y < size.height; y += 8) {
      const Ptr<Touch> touch = new Touch(1, guest->convertToWorldSpace({x, y}));
      ++(guest->containsTouch(touch) ? hits : misses);
    }
  }
  EXPECT_GT(hits, 10);
  EXPECT_GT(misses, 10);
  const Ptr<Touch> outside = new Touch(1, guest->convertToWorldSpace({-5, 5}));
  EXPECT_FALSE(guest->containsTouch(outside));
  EXPECT_EQ(guest->getPosition(), (Point{200, 200}));
}

TEST_F(Animation, ClippedShowsNothingBesideItself) {
  ASSERT_TRUE(guest->Play());
  ColorLayer* sign = ColorLayer::create({255, 0, 0, 255}, 10, 10);
  // The sign covers -30 to -20, left of the actor's own box, and the pixel read below is its
  // middle.
  sign->setPosition(-30, 0);
  guest->addChild(sign);
  play.frame();
  const Point place = guest->convertToWorldSpace({-25, 5});
  RenderTarget* target = RenderTarget::create(400, 400);
  // The unclipped round comes first and proves that the sign is drawn at that pixel at all;
  // otherwise an empty pixel in the second round would mean nothing.
  for (bool clipped : {false, true}) {
    guest->setClipped(clipped);
    target->begin();
    target->draw(guest);
    // Read between begin and end, while the target is still the one being drawn to.
    EXPECT_EQ(target->readPixel(place).a, clipped ? 0 : 255);
    target->end();
  }
}

}  // namespace

#include <gtest/gtest.h>

#include "engine/scene/Director.h"
#include "engine/scene/Layer.h"
#include "support/Play.h"

TEST(Scene, Shows) {
  Play play;
  ASSERT_TRUE(play.isOpen());
  play.scene()->addChild(ColorLayer::create({200, 60, 40}, 300, 200));
  play.wait(1);
  EXPECT_TRUE(play.shot("/tmp/scene.png"));
}

// Base of tests that share one open window. Each test begins with an empty scene.
#pragma once

#include <gtest/gtest.h>

#include <memory>

#include "engine/scene/Director.h"
#include "support/Play.h"

class StageTest : public testing::Test {
 protected:
  static void SetUpTestSuite() { play = std::make_unique<Play>(); }
  static void TearDownTestSuite() { play.reset(); }
  void SetUp() override {
    play->scene()->removeAllChildren();
    Director::instance().replaceScene(Scene::create());
    play->frame();
  }
  static inline std::unique_ptr<Play> play;
};

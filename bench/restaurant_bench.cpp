// Measures the drawing of a full restaurant: 600 animated objects of all kinds, and 60 people who walk, so
// that the drawing order changes in every frame. Limits: 10 draw calls a frame, and 1 ms of the main thread's
// time, without the graphics driver.
#include <benchmark/benchmark.h>

#include <ctime>
#include <filesystem>
#include <map>
#include <random>

#include "bench/Window.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/SpriteFrame.h"
#include "engine/graphics/SuperAnimNode.h"
#include "engine/graphics/TileMap.h"
#include "engine/services/Files.h"
#include "tests/engine/Pack.h"

namespace {
const std::string kWorld = "download/files/fluidImage/";
constexpr int kObjects = 600, kPeople = 60;

std::map<std::string, std::string> animationsOf(const std::string& pack) {
  return readPack(CONTENT_DIR + kWorld + "rpk/" + pack + "_sam.rpk");
}

class Restaurant {
 public:
  Restaurant() {
    for (const char* room : {"fixedObject", "character"}) {
      for (const auto& file :
           std::filesystem::directory_iterator(CONTENT_DIR + kWorld + "aniImage/" + room)) {
        if (file.path().extension() == ".plist") SpriteFrameCache::instance().add(file.path());
      }
    }
    for (const auto& pack : std::filesystem::directory_iterator(CONTENT_DIR + kWorld + "rpk")) {
      const std::string name = pack.path().stem();
      if (name.starts_with("fixedObject_")) objects_.merge(animationsOf(name.substr(0, name.size() - 4)));
    }
    people_ = animationsOf("character");
    setSuperAnimReader([this](const std::string& name, std::string& bytes) {
      const auto& from = objects_.count(name) ? objects_ : people_;
      if (from.contains(name)) bytes = from.at(name);
      return from.contains(name);
    });

    scene_ = Scene::create();
    map_ = TileMap::create(kWorld + "tilemaps/store_field.tmx");
    scene_->addChild(map_);
    map_->setScale(0.3f);
    put(objects_, kObjects);
    put(people_, kPeople);
    Director::instance().replaceScene(scene_);
  }

  void move() {
    for (size_t i = kObjects; i < things_.size(); ++i) {
      const Point at = things_[i]->getPosition() + Point{i % 2 ? 0.5f : -0.5f, i % 3 ? 0.25f : -0.25f};
      things_[i]->setPosition(at);
      things_[i]->setZOrder(depthOf(*things_[i]));
    }
  }

 private:
  static int depthOf(const Node& thing) { return 100000 - static_cast<int>(thing.getPositionY() * 4); }
  void put(const std::map<std::string, std::string>& animations, int count) {
    const Size& ground = map_->getContentSize();
    for (auto next = animations.begin(); count > 0; --count, ++next) {
      if (next == animations.end()) next = animations.begin();
      SuperAnimNode* thing = make<SuperAnimNode>(next->first);
      thing->play();
      thing->setPosition(ground.width * share_(random_), ground.height * share_(random_));
      map_->addChild(thing, depthOf(*thing));
      things_.push_back(thing);
    }
  }
  std::map<std::string, std::string> objects_, people_;
  std::mt19937 random_{1};
  std::uniform_real_distribution<float> share_{0.25f, 0.75f};
  Ptr<Scene> scene_;
  TileMap* map_ = nullptr;
  std::vector<SuperAnimNode*> things_;
};

double mainThreadSeconds() {
  timespec time{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

void frame(benchmark::State& state, bool withDriver) {
  Restaurant restaurant;
  for (int i = 0; i < 60; ++i) Director::instance().frame(1 / 60.f);
  const int calls = Director::instance().getRenderer().getStats().calls;
  Director::instance().getRenderer().setBlind(!withDriver);
  for (auto _ : state) {
    restaurant.move();
    const double start = mainThreadSeconds();
    Director::instance().frame(1 / 60.f);
    state.SetIterationTime(mainThreadSeconds() - start);
  }
  Director::instance().getRenderer().setBlind(false);
  state.counters["calls"] = calls;
  state.counters["quads"] = Director::instance().getRenderer().getStats().quads;
}
BENCHMARK_CAPTURE(frame, whole, true)
    ->Name("a frame of a full restaurant (limit 10 calls)")
    ->UseManualTime()
    ->Iterations(300)
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(frame, own, false)
    ->Name("our own part of it (limit 1 ms)")
    ->UseManualTime()
    ->Iterations(300)
    ->Unit(benchmark::kMillisecond);
}  // namespace

int main(int argc, char** argv) {
  Files::instance().setPackagePath(CONTENT_DIR);
  if (!openWindow()) return 1;
  benchmark::Initialize(&argc, argv);
  benchmark::RunSpecifiedBenchmarks();
  Director::instance().close();
}

// Measures the engine's drawing. Limits: 1.3 times as long as SDL alone for 5,000 moving sprites, and 2 ms to
// visit a tree of 20,000 nodes, of which 300 are visible.
#include <SDL.h>
#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <vector>

#include "bench/Window.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/Sprite.h"
#include "engine/scene/Director.h"

namespace {
constexpr Size kPoints{853.33f, 480};
constexpr int kParents = 500;
constexpr int kChildren = 10;
constexpr float kSide = 16;

Texture* makeSheet() {
  constexpr int kPixels = 256;
  std::vector<uint8_t> pixels(kPixels * kPixels * 4);
  for (size_t i = 0; i < pixels.size(); ++i) pixels[i] = i % 4 == 3 ? 255 : static_cast<uint8_t>(i * 31);
  return Texture::create(*Image::createFromPixels(kPixels, kPixels, std::move(pixels)));
}

struct Crowd {
  Ptr<Node> root = Node::create();
  std::vector<Node*> parents, sprites;

  explicit Crowd(Texture* sheet) {
    for (int i = 0; i < kParents; ++i) {
      Node* parent = Node::create();
      root->addChild(parent);
      parents.push_back(parent);
      for (int k = 0; k < kChildren; ++k) {
        float left = static_cast<float>(k * 16);
        Sprite* sprite = Sprite::createWithFrame(SpriteFrame::create(sheet, {left, 0, kSide, kSide}));
        sprite->setPosition(static_cast<float>(k % 5) * 18, static_cast<float>(k) * 9);
        parent->addChild(sprite);
        sprites.push_back(sprite);
      }
    }
  }

  void move(int frame) {
    for (size_t i = 0; i < parents.size(); ++i) {
      auto turn = static_cast<float>(frame + static_cast<int>(i) * 7);
      parents[i]->setPosition(20 + std::fmod(turn * 3, kPoints.width - 120),
                              20 + std::fmod(turn * 11, 360.0f));
    }
    for (size_t i = 0; i < sprites.size(); ++i) {
      sprites[i]->setRotation(static_cast<float>(frame * 3 + static_cast<int>(i)));
    }
  }
};

// Draws the crowd's quads in a single call to SDL, without the engine, for comparison.
struct SingleCall {
  std::vector<SDL_Vertex> vertices;
  std::vector<int> indices;

  SingleCall(const Crowd& crowd, float scale) {
    for (const Node* sprite : crowd.sprites) {
      Transform world = sprite->getWorldTransform();
      auto start = static_cast<int>(vertices.size());
      for (const Point& corner : {Point{0, 0}, Point{1, 0}, Point{1, 1}, Point{0, 1}}) {
        Point at = world.apply(corner * kSide);
        vertices.push_back({{at.x * scale, (kPoints.height - at.y) * scale},
                            {255, 255, 255, 255},
                            {corner.x / 16, corner.y / 16}});
      }
      for (int corner : {0, 1, 2, 0, 2, 3}) indices.push_back(start + corner);
    }
  }
  void draw(SDL_Renderer* device, Texture* sheet) const {
    SDL_SetRenderDrawColor(device, 0, 0, 0, 255);
    SDL_RenderClear(device);
    SDL_RenderGeometry(device, sheet->getDevice(), vertices.data(), static_cast<int>(vertices.size()),
                       indices.data(), static_cast<int>(indices.size()));
  }
};

template <class Work>
double secondsOf(Work work) {
  auto start = std::chrono::steady_clock::now();
  work();
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

double medianOf(std::vector<double> values) {
  std::nth_element(values.begin(), values.begin() + static_cast<ptrdiff_t>(values.size() / 2), values.end());
  return values[values.size() / 2];
}

void movingSprites(benchmark::State& state) {
  Renderer& renderer = Director::instance().getRenderer();
  SDL_Renderer* device = renderer.getDevice();
  float scale = Director::instance().getView()->getPixelsPerPoint();
  Ptr<Texture> sheet = makeSheet();
  Crowd crowd(sheet);
  std::vector<double> ours, theirs;
  int frame = 0;
  for (auto _ : state) {
    crowd.move(++frame);
    SingleCall single(crowd, scale);
    waitForDevice();
    theirs.push_back(secondsOf([&] {
      single.draw(device, sheet);
      waitForDevice();
    }));
    ours.push_back(secondsOf([&] {
      crowd.move(frame);
      renderer.begin(kPoints, scale);
      crowd.root->visit(renderer, {});
      renderer.end();
      waitForDevice();
    }));
    state.SetIterationTime(ours.back());
  }
  state.counters["ratio"] = medianOf(ours) / medianOf(theirs);
  state.counters["single_ms"] = medianOf(theirs) * 1000;
  state.counters["calls"] = renderer.getStats().calls;
  state.counters["quads"] = renderer.getStats().quads;
  releaseKept();
}
BENCHMARK(movingSprites)
    ->Name("5000 moving sprites (limit: ratio 1.3)")
    ->UseManualTime()
    ->Iterations(200)
    ->Unit(benchmark::kMillisecond);

void largeTree(benchmark::State& state) {
  Renderer& renderer = Director::instance().getRenderer();
  Ptr<Texture> sheet = makeSheet();
  SpriteFrame* frame = SpriteFrame::create(sheet, {0, 0, kSide, kSide});
  Ptr<Node> root = Node::create();
  for (int i = 0; i < 2000; ++i) {
    Node* group = Node::create();
    group->setPosition(static_cast<float>(i % 50) * 170, static_cast<float>(i / 50) * 80);
    root->addChild(group);
    for (int k = 0; k < 9; ++k) {
      Sprite* sprite = Sprite::createWithFrame(frame);
      sprite->setPosition(static_cast<float>(k) * 17, 30);
      group->addChild(sprite);
    }
  }
  std::vector<double> own;
  for (auto _ : state) {
    renderer.begin(kPoints, 1.5f);
    own.push_back(secondsOf([&] { root->visit(renderer, {}); }));
    renderer.end();
    waitForDevice();
    state.SetIterationTime(own.back());
  }
  state.counters["median_ms"] = medianOf(own) * 1000;
  state.counters["visible"] = renderer.getStats().quads;
  releaseKept();
}
BENCHMARK(largeTree)
    ->Name("20000 nodes, 300 visible (limit 2 ms)")
    ->UseManualTime()
    ->Iterations(200)
    ->Unit(benchmark::kMillisecond);
}  // namespace

int main(int argc, char** argv) {
  if (!openWindow()) return 1;
  benchmark::Initialize(&argc, argv);
  benchmark::RunSpecifiedBenchmarks();
  Director::instance().setView(nullptr);
}

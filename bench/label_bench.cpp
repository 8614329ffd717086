// Measures how long it takes to find the font size at which a caption fits its box, as for most buttons.
// Limits: 150 ms for 300 new captions, 10 ms for 300 that were fitted before.
#include <benchmark/benchmark.h>

#include <random>
#include <string>
#include <vector>

#include "bench/Window.h"
#include "engine/graphics/Label.h"
#include "engine/scene/Director.h"
#include "engine/services/Files.h"
#include "ui/LabelSprite.h"

namespace {
std::vector<std::string> makeCaptions(unsigned seed) {
  static const std::vector<std::string> kSigns[] = {
      {"a", "e", "n", "r", "t", "s", "W", "M", " ", "o", "i", "B"},
      {"요", "리", "가", "게", "정", "원", "친", "구", " ", "상", "점", "꽃"},
      {"料", "理", "店", "花", "園", "友", "達", "商", "の", "を", "へ", "に"},
      {"ж", "к", "у", "х", "н", "я", "д", "р", " ", "С", "а", "М"},
  };
  std::mt19937 random(seed);
  std::vector<std::string> captions(300);
  for (std::string& caption : captions) {
    const auto& signs = kSigns[random() % std::size(kSigns)];
    for (unsigned length = 5 + random() % 16; length > 0; --length) caption += signs[random() % signs.size()];
  }
  return captions;
}

void fitAll(const std::vector<std::string>& captions) {
  for (const std::string& caption : captions) {
    fitLabel(Label::create(caption, kTextFont, 38), {120, 40});
  }
  releaseKept();
}

void fitNewCaptions(benchmark::State& state) {
  unsigned seed = 0;
  for (auto _ : state) {
    state.PauseTiming();
    std::vector<std::string> captions = makeCaptions(++seed);
    state.ResumeTiming();
    fitAll(captions);
  }
}
// The very first run also finds and opens the fonts, so it is measured separately.
BENCHMARK(fitNewCaptions)
    ->Name("first 300 captions (limit 150 ms)")
    ->Iterations(1)
    ->Unit(benchmark::kMillisecond);
BENCHMARK(fitNewCaptions)
    ->Name("300 new captions (limit 150 ms)")
    ->Iterations(20)
    ->Unit(benchmark::kMillisecond);

void fitKnownCaptions(benchmark::State& state) {
  std::vector<std::string> captions = makeCaptions(1);
  fitAll(captions);
  for (auto _ : state) fitAll(captions);
}
BENCHMARK(fitKnownCaptions)->Name("300 known captions (limit 10 ms)")->Unit(benchmark::kMillisecond);

void drawCountdowns(benchmark::State& state) {
  Renderer& renderer = Director::instance().getRenderer();
  Ptr<Label> label = Label::create("", kTextFont, 20);
  int seconds = 0;
  for (auto _ : state) {
    renderer.begin({853, 480}, 1.5f);
    for (int i = 0; i < 20; ++i) {
      ++seconds;
      label->setString(std::to_string(seconds / 3600) + "h " + std::to_string(seconds % 3600) + "s");
      label->draw(renderer, {1, 0, 0, 1, 100, 100});
    }
    renderer.end();
  }
}
BENCHMARK(drawCountdowns)->Name("20 countdowns that change on every frame")->Unit(benchmark::kMillisecond);
}  // namespace

int main(int argc, char** argv) {
  Files::instance().setPackagePath(CONTENT_DIR);
  if (!openWindow()) return 1;
  benchmark::Initialize(&argc, argv);
  benchmark::RunSpecifiedBenchmarks();
  Director::instance().setView(nullptr);
}

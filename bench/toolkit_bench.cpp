// Measures popups and lists. Limits: each popup shows its first frame within 10 ms. A list of 1,000 rows
// scrolls as fast as a list of 20 rows. In the game center, a list of 1,000 rows opens within 100 ms, and
// scrolling takes at most 0.2 ms a frame more than in a list of 20 rows.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <string>
#include <vector>

#include "bench/Window.h"
#include "core/DownFileUtils.h"
#include "data/DataManager.h"
#include "engine/base/Log.h"
#include "engine/graphics/Renderer.h"
#include "engine/input/Input.h"
#include "engine/scene/Director.h"
#include "engine/services/Files.h"
#include "gamecenter/core/DimHelper.h"
#include "gamecenter/pages/GCAddFriendsLayer.h"
#include "gamecenter/pages/GCBoardListLayer.h"
#include "gamecenter/pages/GCMessageDialogLayer.h"
#include "gamecenter/pages/GCMessagePartnerListLayer.h"
#include "ui/ListLayer.h"
#include "ui/MyView.h"
#include "ui/NodeHelpers.h"
#include "ui/Popup.h"

namespace {
constexpr float kFrame = 1 / 60.0f;

void frame() {
  Director::instance().frame(kFrame);
  waitForDevice();
}

BaseLayer* newScreen() {
  Director::instance().replaceScene(Scene::create());
  frame();
  BaseLayer* screen = make<BaseLayer>();
  Director::instance().getRunningScene()->addChild(screen);
  frame();
  return screen;
}

double openMs(BaseLayer* screen, int no) {
  auto start = std::chrono::steady_clock::now();
  Popup* popup = Popup::create(screen, nullptr, no);
  screen->addChild(popup);
  frame();
  double ms = std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
  popup->removeFromParent();
  frame();
  return ms;
}

void openPopups(benchmark::State& state) {
  std::vector<int> numbers;
  DataManager::Instance().runQuery("SELECT no FROM popupT", numbers);
  BaseLayer* screen = newScreen();
  std::vector<std::vector<double>> times(numbers.size());
  for (int no : numbers) openMs(screen, no);
  for (auto _ : state) {
    for (size_t i = 0; i < numbers.size(); ++i) times[i].push_back(openMs(screen, numbers[i]));
  }
  double worst = 0;
  for (auto& one : times) {
    std::sort(one.begin(), one.end());
    worst = std::max(worst, one[one.size() / 2]);
  }
  state.counters["worst_ms"] = worst;
}
BENCHMARK(openPopups)->Name("all popups (limit: worst 10 ms)")->Iterations(15)->Unit(benchmark::kMillisecond);

void scrollList(benchmark::State& state) {
  BaseLayer* screen = newScreen();
  ListLayer* list = ListLayer::layer(screen, 1, 6, {172, 60}, {0, 8}, true, true, false);
  const int rows = static_cast<int>(state.range(0));
  for (int i = 0; i < rows; ++i) {
    list->addListItem(
        MyView::createMenuItem({.normal = "popup_btn_evaluate.png", .text = "Row " + std::to_string(i % 20)}),
        {0, 1}, i, i + 1 == rows);
  }
  screen->addChild(list);
  frame();
  Ptr<Touch> finger = new Touch(1, {50, 10});
  list->onTouchBegan(finger);
  int step = 0;
  for (auto _ : state) {
    finger->moveTo({50, 10 + static_cast<float>(++step % 100) * 8});
    list->onTouchMoved(finger);
    frame();
  }
}
BENCHMARK(scrollList)->Name("scrolling a list of rows:")->Arg(20)->Arg(1000)->Unit(benchmark::kMicrosecond);

template <class Row, class Record>
GCListLayer<Row, GCBaseMoreNode, Record>* openRows(Record record, std::string Record::*words, int count) {
  std::vector<Record> records;
  for (int i = 0; i < count; ++i) {
    record.*words = "Good morning! " + std::to_string(i * 7919) + " carrots are ripe, come and take some.";
    records.push_back(record);
  }
  BaseLayer* screen = newScreen();
  auto* list = GCListLayer<Row, GCBaseMoreNode, Record>::Layer({800, 313});
  list->pageSize = count + 1;
  screen->addChild(list);
  list->Add(records);
  return list;
}

template <class Row, class Record>
void measurePage(const std::string& name, const Record& record, std::string Record::*words) {
  const auto open = [=](benchmark::State& state) {
    for (auto _ : state) {
      openRows<Row>(record, words, static_cast<int>(state.range(0)));
      frame();
    }
  };
  const auto scroll = [=](benchmark::State& state) {
    auto* list = openRows<Row>(record, words, static_cast<int>(state.range(0)));
    const float way = list->GetScrollView()->getScrolledSize().height - 313;
    float y = 0;
    for (auto _ : state) {
      y = y < 15 - way ? 0 : y - 15;
      list->GetScrollView()->setContentOffset({0, y});
      frame();
    }
  };
  benchmark::RegisterBenchmark(("opening " + name).c_str(), open)->Arg(1000)->Unit(benchmark::kMillisecond);
  benchmark::RegisterBenchmark(("scrolling " + name).c_str(), scroll)
      ->Arg(20)
      ->Arg(1000)
      ->Unit(benchmark::kMicrosecond);
}

void measurePages() {
  for (const char* sheet : {"gc_common_1", "gc_gamecenter", "gc_profile", "gc_social"}) LoadPVRCCZ(sheet);
  DimHelper::Init();
  measurePage<GCMessagePartnerNode>("partners", GCMessageInfo{.buddy_id = "7", .nickname = "Olive"},
                                    &GCMessageInfo::msg_content);
  measurePage<GCBoardCommentNode>("posts", GCBoardComment{.user_id = "7", .nickname = "Olive"},
                                  &GCBoardComment::text);
  measurePage<GCMessageDialogNode>("messages", GCMessageListInfo{}, &GCMessageListInfo::msg_content);
  measurePage<GCUserInfoNode>("friends", GCUserInfo{.buddy_id = "7"}, &GCUserInfo::nickname);
}

}  // namespace

int main(int argc, char** argv) {
  char directory[] = "/tmp/toolkit_bench.XXXXXX";
  if (!mkdtemp(directory)) return 1;
  Files::instance().setWritablePath(std::string(directory) + "/");
  Files::instance().setPackagePath(CONTENT_DIR);
  setLogListener([](LogPriority, const std::string&, const std::string&) {});
  if (!openWindow()) return 1;
  Director::instance().replaceScene(Scene::create());
  MyView::AddSpriteFramesWithFile(DownFileUtils::Instance().getFixedFullPath("images/share.plist"));
  measurePages();
  benchmark::Initialize(&argc, argv);
  benchmark::RunSpecifiedBenchmarks();
  DataManager::destroyInstance();
  Director::instance().close();
  std::filesystem::remove_all(directory);
}

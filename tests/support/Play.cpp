#include "support/Play.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <thread>

#include "engine/base/Clock.h"
#include "engine/scene/Application.h"
#include "engine/scene/Director.h"

namespace {
class EmptyApplication : public Application {
  bool onLaunched() override {
    auto& director = Director::instance();
    director.setView(View::create("Tests"));
    director.replaceScene(Scene::create());
    return director.getView();
  }
  void onBackground() override { Director::instance().stopLoop(); }
  void onForeground() override { Director::instance().startLoop(); }
};

constexpr float kFrame = 1.f / 60;
constexpr float kLook = 0.4f;
constexpr int kDrawEvery = 60;  // draws only every 60th frame, since drawing takes most of a test's time
}  // namespace

LaunchOptions Play::defaults() {
  LaunchOptions options;
  options.offscreen = true;
  options.silent = true;
  options.packagePath = CONTENT_DIR;
  return options;
}

Play::Play(const LaunchOptions& wanted) {
  LaunchOptions options = wanted;
  if (options.writablePath.empty()) {
    std::string name = (std::filesystem::temp_directory_path() / "play.XXXXXX").string();
    if (mkdtemp(name.data())) directory_ = name;
    options.writablePath = directory_ + "/";
  }
  if (!Application::current()) own_ = std::make_unique<EmptyApplication>();
  if (!Clock::isSteered()) engine().steerClock(kStart);
  open_ = engine().launch(options);
  engine().setDrawEvery(kDrawEvery);
  frame();
  keepLibrariesLoaded();
}

Play::~Play() {
  engine().finish();
  std::error_code ignored;
  if (!directory_.empty()) std::filesystem::remove_all(directory_, ignored);
}

Scene* Play::scene() const { return Director::instance().getRunningScene(); }

void Play::frame(float elapsed) {
  while (open_ && elapsed > 0 && engine().isBusy(countLate())) {
    std::this_thread::sleep_for(std::chrono::microseconds(200));
    open_ = engine().frame(0);
  }
  if (open_) open_ = engine().frame(elapsed);
}

void Play::wait(float seconds) {
  const int frames = static_cast<int>(std::ceil(seconds / kFrame - 0.001f));
  for (int i = 0; i < frames && open_; ++i) frame();
}

bool Play::until(const std::function<bool()>& condition, float seconds) {
  for (float waited = 0; !condition(); waited += kFrame) {
    if (waited >= seconds || !open_) return false;
    frame();
  }
  return true;
}

bool Play::untilSees(const std::string& text, float seconds) {
  return until([&] { return sees(text); }, seconds);
}

const SceneItem* Play::find(const std::vector<SceneItem>& items, const std::string& text) const {
  const auto shows = [&](const SceneItem& item) {
    return item.onScreen && !item.text.empty() && item.text.find(text) != std::string::npos;
  };
  auto found = std::find_if(items.rbegin(), items.rend(), shows);  // the frontmost match
  if (found == items.rend())
    found = std::find_if(items.rbegin(), items.rend(),
                         [&](const SceneItem& item) { return item.onScreen && item.name == text; });
  return found == items.rend() ? nullptr : &*found;
}

bool Play::sees(const std::string& text) const { return find(engine().tree(), text); }

std::string Play::texts() const {
  std::string all;
  for (const auto& item : engine().tree()) {
    if (item.onScreen && !item.text.empty()) all += item.text + "\n";
  }
  return all;
}

void Play::tap(const Point& place) {
  wait(kLook);
  engine().input().touchBegan(1, place);
  frame();
  engine().input().touchEnded(1, place);
  frame();
}

bool Play::tap(const std::string& text) {
  const auto items = engine().tree();
  const SceneItem* item = find(items, text);
  if (!item) return false;
  tap(item->box.origin + Point{item->box.size.width / 2, item->box.size.height / 2});
  return true;
}

void Play::drag(const Point& from, const Point& to, float seconds) {
  const int frames = std::max(1, static_cast<int>(seconds / kFrame));
  wait(kLook);
  engine().input().touchBegan(1, from);
  for (int i = 1; i <= frames; ++i) {
    frame();
    engine().input().touchMoved(1, from + (to - from) * (static_cast<float>(i) / static_cast<float>(frames)));
  }
  frame();
  engine().input().touchEnded(1, to);
  frame();
}

void Play::back() {
  wait(kLook);
  engine().input().keyReleased(Key::Back);
  frame();
}

void Play::type(const std::string& text) {
  engine().input().insertText(text);
  frame();
}

bool Play::shot(const std::string& file) const { return engine().saveScreenshot(file); }

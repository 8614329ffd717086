#include "engine/Entry.h"

#include <SDL.h>
#include <SDL_image.h>
#include <cxxabi.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <map>
#include <memory>
#include <thread>
#include <typeinfo>

#include "engine/base/BusyWork.h"
#include "engine/base/Clock.h"
#include "engine/graphics/Label.h"
#include "engine/graphics/RenderTarget.h"
#include "engine/graphics/SuperAnimNode.h"
#include "engine/scene/Application.h"
#include "engine/scene/Director.h"
#include "engine/services/Audio.h"
#include "engine/services/Files.h"
#include "engine/services/Http.h"
#include "engine/services/Native.h"
#include "engine/services/SettingsStore.h"
#include "engine/ui/Menu.h"
#include "engine/ui/TableView.h"
#include "engine/ui/TextField.h"

namespace {
constexpr int kMouse = 1, kWheel = 1000;
constexpr float kWheelZoom = 1.1f;
constexpr float kWheelScroll = 60;   // points for each notch of the mouse wheel
constexpr float kWheelPace = 24;     // in 1/60 s the imitated finger moves 24/60 of the way that is left
constexpr float kWheelRest = 0.15f;  // seconds; longer than the pauses of slow fingers on a trackpad

// --- The scene as a list ---

std::string className(const Node& node) {
  int status = 0;
  const std::unique_ptr<char, void (*)(void*)> name(
      abi::__cxa_demangle(typeid(node).name(), nullptr, nullptr, &status), std::free);
  return name ? name.get() : typeid(node).name();
}

std::string textOf(const Node* node) {
  if (auto* label = dynamic_cast<const Label*>(node)) return label->getString();
  if (auto* label = dynamic_cast<const BitmapLabel*>(node)) return label->getString();
  if (auto* box = dynamic_cast<const EditBox*>(node)) return box->getText();
  return {};
}

std::string nameOf(const Node* node) {
  if (!node->getName().empty()) return node->getName();
  if (auto* sprite = dynamic_cast<const Sprite*>(node))
    return sprite->getFrame() ? sprite->getFrame()->name : "";
  if (auto* animation = dynamic_cast<const SuperAnimNode*>(node)) return animation->getFileName();
  return {};
}

bool isControl(const Node* node) {
  if (auto* item = dynamic_cast<const MenuItem*>(node)) {
    auto* menu = dynamic_cast<const Menu*>(node->getParent());
    return menu && menu->isEnabled() && item->isEnabled();
  }
  if (auto* box = dynamic_cast<const EditBox*>(node)) return box->isEnabled();
  return dynamic_cast<const TableViewCell*>(node);
}

bool overlaps(const Rect& box, const Rect& window, const Rect& common) {
  const bool flat = box.size.width <= 0 || box.size.height <= 0;
  return flat ? box.intersects(window) : common.size.width > 0 && common.size.height > 0;
}

void list(Node& node, int depth, const Transform& parent, const Rect& window, std::vector<SceneItem>& items) {
  const Transform world = parent * node.getParentTransform();
  SceneItem item;
  item.type = className(node);
  item.name = nameOf(&node);
  item.text = textOf(&node);
  item.tag = node.getTag();
  item.depth = depth;
  item.box = world.apply(Rect({}, node.getContentSize()));
  item.visible = node.isShown();
  item.seen = item.box.intersection(window);
  item.onScreen = item.visible && overlaps(item.box, window, item.seen);
  item.touchable = item.visible && isControl(&node);
  const Rect inside = node.clipsChildren() ? item.seen : window;
  items.push_back(std::move(item));
  for (const auto& child : node.getChildren()) list(*child, depth + 1, world, inside, items);
}

Node* nodeAt(Node& node, size_t& index) {
  if (index == 0) return &node;
  for (const auto& child : node.getChildren()) {
    if (Node* found = nodeAt(*child, --index)) return found;
  }
  return nullptr;
}

// --- Window events ---

Key keyOf(SDL_Keycode code) {
  switch (code) {
    case SDLK_ESCAPE:
    case SDLK_AC_BACK:
      return Key::Back;
    case SDLK_RETURN:
    case SDLK_KP_ENTER:
      return Key::Enter;
    case SDLK_BACKSPACE:
      return Key::Backspace;
    default:
      return Key::Other;
  }
}

bool hasListAt(const Node* node, const Point& world) {
  if (!node || !node->isVisible()) return false;
  if (node->clipsChildren() && node->containsWorldPoint(world)) return true;
  const auto& children = node->getChildren();
  return std::any_of(children.begin(), children.end(), [&](auto& child) { return hasListAt(child, world); });
}

class Host : public EngineHost {
 public:
  bool launch(const LaunchOptions& options) override {
    Files::instance().setWritablePath(options.writablePath);
    Files::instance().setPackagePath(options.packagePath);
    SettingsStore::instance().open(Files::instance().getWritablePath() + "settings.json");
    for (const auto& [key, value] : options.settings) SettingsStore::instance().setText(key, value);
    Audio::instance().setSilent(options.silent);
    Native::setMachine(options.machine);
    setDeviceLanguage(options.deviceLanguage);
    std::srand(options.seed);
    View::setOptions({options.width, options.height, options.offscreen});
    Application* application = Application::current();
    const bool started = application && application->onLaunched() && Director::instance().getView();
    if (!started) platformLog(LogPriority::Error, "engine", "the application did not start");
    return started;
  }

  bool frame(float elapsed) override {
    if (Clock::isSteered()) Clock::advance(elapsed);
    rollWheel(elapsed);
    Director::instance().frame(elapsed);
    return !Director::instance().hasEnded();
  }

  void background() override {
    if (std::exchange(away_, true)) return;
    Input::instance().reset();
    if (auto* application = Application::current()) application->onBackground();
    SettingsStore::instance().flush();  // a phone may end the game while it is in the background
  }
  void foreground() override {
    if (!std::exchange(away_, false)) return;
    if (auto* application = Application::current()) application->onForeground();
  }

  void finish() override {
    HttpClient::destroy();
    Input::instance().reset();
    Director::instance().close();
    Audio::instance().end();
    SettingsStore::instance().flush();
    fingers_.clear();
    wheelRest_ = 0;
    away_ = false;
    Clock::release();
  }

  Input& input() override { return Input::instance(); }
  void post(std::function<void()> call) override { Director::instance().post(std::move(call)); }
  void setDrawEvery(int frames) override { Director::instance().setDrawEvery(frames); }
  void redraw() override { Director::instance().drawNow(); }

  SDL_Window* window() override { return view() ? view()->getWindow() : nullptr; }
  SDL_Renderer* renderer() override { return view() ? view()->getDevice() : nullptr; }
  Size frameSize() override { return view() ? view()->getFrameSize() : Size(); }
  Size designSize() override { return Director::instance().getWinSize(); }
  void setOverlay(std::function<void()> draw) override { Director::instance().setOverlay(std::move(draw)); }
  void setMessageBoxHandler(std::function<void(const std::string&, const std::string&)> handler) override {
    ::setMessageBoxHandler(std::move(handler));
  }
  void setLogListener(LogListener listener) override { ::setLogListener(std::move(listener)); }

  void steerClock(int64_t startEpochMillis) override { Clock::steer(startEpochMillis); }
  bool isBusy(int late) override {
    return HttpClient::instance().getPendingCount() > late || BusyWork::isAny();
  }
  void waitForWork(const std::function<int()>& countLate) override {
    while (HttpClient::instance().countTransfers() > (countLate ? countLate() : 0) || BusyWork::isAny()) {
      std::this_thread::sleep_for(std::chrono::microseconds(100));
    }
  }

  std::vector<SceneItem> tree() override {
    std::vector<SceneItem> items;
    const Rect window({}, designSize());
    if (Scene* scene = Director::instance().getRunningScene()) list(*scene, 0, {}, window, items);
    return items;
  }

  Point aimAt(size_t item, const Point& place) override {
    Scene* scene = Director::instance().getRunningScene();
    Node* node = scene ? nodeAt(*scene, item) : nullptr;
    if (!node || hitsPixel(node, place)) return place;
    constexpr int kSteps = 16;
    const Rect box =
        node->getWorldTransform().apply(Rect({}, node->getContentSize())).intersection({{}, designSize()});
    Point best = place;
    float nearest = box.size.width + box.size.height;
    for (int i = 0; i < kSteps * kSteps; ++i) {
      const Point at = box.origin + Point{box.size.width * (static_cast<float>(i % kSteps) + 0.5f) / kSteps,
                                          box.size.height * (static_cast<float>(i / kSteps) + 0.5f) / kSteps};
      const float distance = at.distance(place);
      if (distance >= nearest || !hitsPixel(node, at)) continue;
      nearest = distance;
      best = at;
    }
    return best;
  }

  int drawCalls() override { return view() ? view()->getRenderer().getStats().calls : 0; }
  size_t textureBytes() override { return view() ? view()->getRenderer().getTextureBytes() : 0; }
  bool saveScreenshot(const std::string& file) override {
    if (!view()) return false;
    const Size size = frameSize();
    const std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)> picture(
        SDL_CreateRGBSurfaceWithFormat(0, static_cast<int>(size.width), static_cast<int>(size.height), 24,
                                       SDL_PIXELFORMAT_RGB24),
        SDL_FreeSurface);
    if (!picture) return false;
    Director::instance().paint();
    return SDL_RenderReadPixels(renderer(), nullptr, picture->format->format, picture->pixels,
                                picture->pitch) == 0 &&
           IMG_SavePNG(picture.get(), file.c_str()) == 0;
  }

  void handleEvent(const void* sdlEvent) override {
    if (!view()) return;
    const auto& event = *static_cast<const SDL_Event*>(sdlEvent);
    switch (event.type) {
      case SDL_MOUSEBUTTONDOWN:
        if (event.button.button != SDL_BUTTON_LEFT) break;
        stopWheel();  // the click is meant for what lies below the pointer now
        input().touchBegan(kMouse, atMouse(event.button));
        break;
      case SDL_MOUSEMOTION:
        if (event.motion.state & SDL_BUTTON_LMASK) input().touchMoved(kMouse, atMouse(event.motion));
        break;
      case SDL_MOUSEBUTTONUP:
        if (event.button.button == SDL_BUTTON_LEFT) input().touchEnded(kMouse, atMouse(event.button));
        break;
      case SDL_MOUSEWHEEL:
        turnWheel(event.wheel);
        break;
      case SDL_FINGERDOWN:
      case SDL_FINGERMOTION:
      case SDL_FINGERUP:
        moveFinger(event.tfinger);
        break;
      case SDL_WINDOWEVENT:
        // A window without the focus may not learn that a held mouse button has been released.
        if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) input().reset();
        break;
      case SDL_KEYDOWN:
        pressKey(keyOf(event.key.keysym.sym));
        break;
      case SDL_KEYUP:
        releaseKey(keyOf(event.key.keysym.sym));
        break;
      case SDL_TEXTINPUT:
        drafting_ = false;
        input().insertText(event.text.text);
        break;
      case SDL_TEXTEDITING:
        compose(event.edit.text);
        break;
      case SDL_TEXTEDITING_EXT:  // a long draft
        compose(event.editExt.text);
        break;
      default:
        break;
    }
  }

 private:
  static View* view() { return Director::instance().getView(); }

  // SDL gives the mouse's place in units of the window. On a dense screen, such a unit is more than a pixel.
  Point atWindow(float x, float y) {
    int width = 1, height = 1;
    SDL_GetWindowSize(window(), &width, &height);
    const Size frame = frameSize();
    return view()->toWorld(
        {x * frame.width / static_cast<float>(width), y * frame.height / static_cast<float>(height)});
  }
  template <class MouseEvent>
  Point atMouse(const MouseEvent& event) {
    return atWindow(static_cast<float>(event.x), static_cast<float>(event.y));
  }

  void turnWheel(const SDL_MouseWheelEvent& wheel) {
    if (SDL_GetMouseState(nullptr, nullptr) & SDL_BUTTON_LMASK) return;  // would disturb what the mouse drags
    const float notches = wheel.preciseY;
    const Point place = atWindow(static_cast<float>(wheel.mouseX), static_cast<float>(wheel.mouseY));
    if (!hasListAt(Director::instance().getRunningScene(), place)) {
      return input().pinch(place, std::pow(kWheelZoom, notches));
    }
    // A vertical list follows only the finger's y, a horizontal one only its x.
    const float back = Node::mirrored() ? -notches : notches;
    wheelWay_ = wheelWay_ + Point{back - wheel.preciseX, -notches} * kWheelScroll;
    if (std::exchange(wheelRest_, kWheelRest) > 0) return;
    wheelPlace_ = place;
    input().touchBegan(kWheel, place);
  }
  // Over a list, the mouse wheel imitates a finger that drags the list for a moment. In the end the touch is
  // cancelled, so that it is no tap and the list does not glide on.
  void rollWheel(float elapsed) {
    if (wheelRest_ <= 0) return;
    const Point step = wheelWay_ * (wheelWay_.distance({}) < 1 ? 1 : std::min(1.f, kWheelPace * elapsed));
    wheelWay_ = wheelWay_ - step;
    wheelPlace_ = wheelPlace_ + step;
    if (step != Point{}) return input().touchMoved(kWheel, wheelPlace_);
    wheelRest_ -= elapsed;
    if (wheelRest_ <= 0) stopWheel();
  }
  void stopWheel() {
    wheelWay_ = {};
    wheelRest_ = 0;
    input().touchCancelled(kWheel);
  }

  void moveFinger(const SDL_TouchFingerEvent& finger) {
    const Size frame = frameSize();
    const Point place = view()->toWorld({finger.x * frame.width, finger.y * frame.height});
    if (finger.type == SDL_FINGERDOWN) {
      if (!Rect({}, designSize()).contains(place)) return;  // a thumb holds the phone beside the game
      int id = kMouse + 1;
      for (const auto& [device, used] : fingers_) id = std::max(id, used + 1);
      fingers_[finger.fingerId] = id;
      return input().touchBegan(id, place);
    }
    const auto found = fingers_.find(finger.fingerId);
    if (found == fingers_.end()) return;
    const int id = found->second;
    if (finger.type == SDL_FINGERMOTION) return input().touchMoved(id, place);
    fingers_.erase(found);
    input().touchEnded(id, place);
  }

  void compose(const char* draft) {
    drafting_ = draft[0] != 0;
    input().composeText(draft);
  }

  // While the player types a text, Enter and Backspace work when pressed instead of when released, and repeat
  // while held. While an input method composes a word, these keys are left to the input method.
  void pressKey(Key key) {
    if (!input().getTextInputTarget() || key == Key::Back || key == Key::Other) return;
    typed_ = key;
    if (!drafting_) input().keyReleased(key);
  }
  void releaseKey(Key key) {
    if (std::exchange(typed_, Key::None) != key) input().keyReleased(key);
  }

  std::map<SDL_FingerID, int> fingers_;
  Key typed_ = Key::None;
  Point wheelPlace_;
  Point wheelWay_;       // points that the imitated finger still has to move
  float wheelRest_ = 0;  // seconds from the end of its way until it is lifted; 0: there is no such finger
  bool drafting_ = false;
  bool away_ = false;
};
}  // namespace

EngineHost* engineEntry() {
  static Host host;
  return &host;
}

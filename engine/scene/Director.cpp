#include "engine/scene/Director.h"

#include <SDL.h>

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/SpriteFrame.h"
#include "engine/graphics/Texture.h"
#include "engine/input/Input.h"

namespace {
constexpr float kLongGap = 0.5f;
constexpr float kOrdinaryFrame = 1.f / 60;
View::Options options;

// Without a display SDL chooses a driver that shows nothing.
bool hasDisplay() {
  const std::string driver = SDL_GetCurrentVideoDriver();
  if (driver != "offscreen" && driver != "dummy") return true;
  SDL_SetError("there is no display");
  return false;
}

// Whether a window of the usual size fits in beside the desktop's panels and is not tiny, as on a 4K screen.
bool suitsScreen() {
  constexpr int kTitleBar = 40;
  SDL_Rect room;
  if (options.height != View::Options().height || SDL_GetDisplayUsableBounds(0, &room) != 0) return true;
  return options.width <= room.w && options.height + kTitleBar <= room.h && room.h <= 2 * options.height;
}
}  // namespace

// --- Scene ---

Scene* Scene::create() { return make<Scene>(); }

bool Scene::init() {
  setContentSize(Director::instance().getWinSize());
  turns_ = true;
  return true;
}

// --- View ---

void View::setOptions(const Options& next) { options = next; }

View* View::create(const std::string& name) { return make<View>(name); }

View::View() = default;

bool View::init(const std::string& name) {
  SDL_SetHint(SDL_HINT_RENDER_DRIVER, "opengl");
  SDL_SetHint(SDL_HINT_RENDER_SCALE_QUALITY, "linear");
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
  SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
  if (options.offscreen) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
  const int position = SDL_WINDOWPOS_CENTERED;
  const Uint32 look = SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI | SDL_WINDOW_OPENGL;
  const Uint32 pace = options.offscreen ? 0 : SDL_RENDERER_PRESENTVSYNC;
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) == 0 && (options.offscreen || hasDisplay())) {
    window_ = SDL_CreateWindow(name.c_str(), position, position, options.width, options.height, look);
  }
  if (window_) {
    device_ = SDL_CreateRenderer(window_, -1, SDL_RENDERER_ACCELERATED | SDL_RENDERER_TARGETTEXTURE | pace);
  }
  if (!device_) {
    platformLog(LogPriority::Error, "view", "no window: %s", SDL_GetError());
    return false;
  }
  if (options.offscreen) flush_ = reinterpret_cast<void (*)()>(SDL_GL_GetProcAddress("glFlush"));
  SDL_SetWindowMinimumSize(window_, 320, 180);
  if (!options.offscreen && !suitsScreen()) SDL_MaximizeWindow(window_);
  SDL_StopTextInput();
  renderer_ = std::make_unique<Renderer>(device_);
  return true;
}

View::~View() {
  renderer_.reset();
  if (device_) SDL_DestroyRenderer(device_);
  if (window_) SDL_DestroyWindow(window_);
}

Size View::getFrameSize() const {
  int width = 0, height = 0;
  SDL_GetRendererOutputSize(device_, &width, &height);
  return {static_cast<float>(width), static_cast<float>(height)};
}

// Off-screen, the driver only collects the drawing commands until flush_ is called.
void View::show() {
  SDL_RenderPresent(device_);
  if (flush_) flush_();
}

void View::setDesignSize(const Size& size) {
  if (size.width > 0 && size.height > 0) design_ = size;
}

float View::getPixelsPerPoint() const {
  const Size frame = getFrameSize();
  return std::max(0.01f, std::min(frame.height / design_.height, frame.width / design_.width));
}

Point View::getMargin() const {
  const Size frame = getFrameSize();
  const float scale = getPixelsPerPoint();
  return {(frame.width - design_.width * scale) / 2, (frame.height - design_.height * scale) / 2};
}

Point View::toWorld(const Point& view) const {
  const Point inside = view - getMargin();
  const float scale = getPixelsPerPoint();
  return {inside.x / scale, design_.height - inside.y / scale};
}

Point View::toView(const Point& world) const {
  const float scale = getPixelsPerPoint();
  return getMargin() + Point{world.x * scale, (design_.height - world.y) * scale};
}

// --- Director ---

Director& Director::instance() {
  // Never destroyed: objects that are destroyed at process exit may still use the director.
  static auto* director = new Director;
  return *director;
}

Size Director::getWinSize() const { return view_ ? view_->getDesignSize() : Size{853.33f, 480}; }

Renderer& Director::getRenderer() { return view_->getRenderer(); }

void Director::replaceScene(Scene* scene) {
  if (scene) next_ = scene;
}

void Director::stopLoop() { looping_ = false; }

void Director::startLoop() { looping_ = true; }

void Director::end() {
  ended_ = true;
  std::vector<std::function<void()>> dropped;
  std::lock_guard guard(postMutex_);
  dropped.swap(posted_);
}

void Director::post(std::function<void()> call) {
  std::lock_guard guard(postMutex_);
  if (!ended_ && call) posted_.push_back(std::move(call));
}

void Director::runPosted() {
  std::vector<std::function<void()>> calls;
  {
    std::lock_guard guard(postMutex_);
    calls.swap(posted_);
  }
  for (const auto& call : calls) {
    if (!ended_) call();
  }
}

void Director::addFrameStep(Ref* target, std::function<void(float)> step) {
  removeFrameStep(target);
  if (target && step) frameSteps_.push_back(std::make_shared<FrameStep>(target, std::move(step)));
}

void Director::removeFrameStep(Ref* target) {
  for (const auto& step : frameSteps_) {
    if (step->target.get() == target) step->target = nullptr;
  }
}

void Director::runFrameSteps(float elapsed) {
  std::erase_if(frameSteps_, [](const auto& step) { return !step->target; });
  const auto steps = frameSteps_;
  for (const auto& step : steps) {
    const Ptr<Ref> alive = step->target.get();
    if (alive) step->step(elapsed);
  }
}

void Director::frame(float elapsed) {
  if (ended_ || !looping_) return;
  if (!(elapsed >= 0 && elapsed <= kLongGap)) elapsed = kOrdinaryFrame;
  TimerList::beginFrame();
  Input::instance().dispatch();
  runPosted();
  runFrameSteps(elapsed);
  Node::stepAll(elapsed);
  swapScene();
  TimerList::endFrame();
  if (drawEvery_ == 1) {
    drawNow();
  } else if (++undrawn_ >= drawEvery_) {
    drawBlind();
  }
  releaseKept();
  SpriteFrameCache::instance().dropIdlePictures();
}

void Director::swapScene() {
  if (!next_) return;
  const Ptr<Scene> old = running_, scene = std::exchange(next_, nullptr);
  if (old == scene) return;
  keepForFrame(old);
  if (old) {
    old->leaveTree();
    old->cleanupTree();
  }
  running_ = scene;
  scene->enterTree();
}

void Director::paintSides() {
  const Size& scene = view_->getDesignSize();
  const Rect& window = getRenderer().getClip();
  const auto open = [](const std::string& file, float room) {
    return room >= 1 && !file.empty() ? TextureCache::instance().add(file) : nullptr;
  };
  const auto paint = [this](Texture* picture, const Point& place, bool isMirrored = false) {
    const auto width = static_cast<float>(picture->getPixelWidth());
    const auto height = static_cast<float>(picture->getPixelHeight());
    const Rect source = isMirrored ? Rect{width, 0, -width, height} : Rect{0, 0, width, height};
    getRenderer().picture(picture, source, {place, picture->getSize()}, {}, {255, 255, 255, 255});
  };
  if (Texture* side = open(sides_, window.maxX() - scene.width)) {
    const float width = side->getSize().width;
    for (float x = scene.width; x < window.maxX(); x += width) {
      paint(side, {x, 0});
      paint(side, {scene.width - x - width, 0}, /*isMirrored=*/true);
    }
  }
  if (Texture* shelf = open(shelves_, window.maxY() - scene.height)) {
    const Size size = shelf->getSize();
    for (float y = scene.height; y < window.maxY(); y += size.height) {
      for (float x = 0; x < scene.width; x += size.width) {
        paint(shelf, {x, y});
        paint(shelf, {x, scene.height - y - size.height});
      }
    }
  }
}

void Director::paintScene() {
  Renderer& renderer = getRenderer();
  renderer.begin(view_->getDesignSize(), view_->getPixelsPerPoint());
  paintSides();
  renderer.pushClip({{}, view_->getDesignSize()}, {});
  if (running_) running_->visit(renderer, {});
  renderer.popClip();
  renderer.end();
}

void Director::paint() {
  if (!view_ || painting_) return;
  painting_ = true;
  paintScene();
  if (overlay_) overlay_();
  painting_ = false;
}

void Director::drawBlind() {
  undrawn_ = 0;
  if (!view_ || !running_) return;
  getRenderer().setBlind(true);
  paintScene();
  getRenderer().setBlind(false);
}

void Director::drawNow() {
  if (!view_ || painting_) return;
  paint();
  view_->show();
}

void Director::close() {
  end();
  next_ = nullptr;
  if (running_) {
    const Ptr<Scene> old = running_;
    old->leaveTree();
    old->cleanupTree();
    running_ = nullptr;
  }
  frameSteps_.clear();
  overlay_ = nullptr;
  setSides({}, {});
  next_ = nullptr;
  releaseKept();
  releaseKept();  // for objects that destructors passed to keepForFrame during the first call
  view_ = nullptr;
  ended_ = false;
  looping_ = true;
}

// The director has the window and the running scene, and runs the frame loop.
//
// One frame is: input; queued calls of other threads and of the platform; frame steps; timers; actions;
// the change to a new scene; drawing; release of the objects that keepForFrame kept.
#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "engine/base/Callback.h"
#include "engine/base/Ref.h"
#include "engine/scene/Node.h"

class Renderer;
struct SDL_Renderer;
struct SDL_Window;

class Scene : public Node {
 public:
  static Scene* create();
  bool init() override;  // takes the size of the design area
};

// The window the game is drawn in.
class View : public Ref {
 public:
  struct Options {
    int width = 1280;  // pixels
    int height = 720;
    bool offscreen = false;
  };
  // The options of the next window. Set them before the application is launched.
  static void setOptions(const Options& options);
  // Opens the window; null when that fails.
  static View* create(const std::string& name);
  View();
  ~View() override;
  bool init(const std::string& name);
  Size getFrameSize() const;  // pixels
  // The design area is the scene's place in the window: as large as fits, in the middle. Director::setSides
  // fills the rest of the window.
  void setDesignSize(const Size& size);
  const Size& getDesignSize() const { return design_; }
  float getPixelsPerPoint() const;
  // View coordinates: pixels from the window's upper left corner.
  Point toWorld(const Point& view) const;
  Point toView(const Point& world) const;
  void show();  // shows the finished frame
  SDL_Window* getWindow() const { return window_; }
  SDL_Renderer* getDevice() const { return device_; }
  Renderer& getRenderer() const { return *renderer_; }

 private:
  Point getMargin() const;  // pixels left of and above the design area
  SDL_Window* window_ = nullptr;
  SDL_Renderer* device_ = nullptr;
  void (*flush_)() = nullptr;  // off-screen only
  std::unique_ptr<Renderer> renderer_;
  Size design_{853.33f, 480};
};

class Director {
 public:
  static Director& instance();

  View* getView() const { return view_; }
  void setView(View* view) { view_ = view; }
  Size getWinSize() const;  // the design size, in points
  Renderer& getRenderer();  // needs a view

  // The scene changes after the actions of this frame. Until then the old scene goes on, and layers can be
  // added to the new one.
  void replaceScene(Scene* scene);
  Scene* getRunningScene() const { return running_; }  // may be null

  void stopLoop();  // nothing moves or is drawn until startLoop
  void startLoop();
  void end();  // ends the application after this frame
  bool hasEnded() const { return ended_; }

  // Runs `call` on the main thread, in the next frame at the latest; after `end`, never. `post` itself may be
  // used on any thread.
  void post(std::function<void()> call);
  // Calls `step` in every frame, whatever the scene, as long as the target lives.
  void addFrameStep(Ref* target, std::function<void(float)> step);
  void removeFrameStep(Ref* target);

  // One turn of the frame loop. A long gap (a pause, a blocking load) counts as one ordinary frame.
  void frame(float elapsed);
  // Saves time in runs without a viewer. With `frames` above 1, no frame is shown, and the drawing code runs
  // only once in so many frames.
  void setDrawEvery(int frames) { drawEvery_ = frames; }
  // Draws and shows the scene at once, also while a call blocks the frame loop.
  void drawNow();
  void paint();  // draws the frame without showing it, so that its pixels can be read
  // Pictures that fill the window around a scene of another shape: `beside` it, mirrored on the left, or
  // `above` and below it.
  void setSides(const std::string& beside, const std::string& above) {
    sides_ = beside;
    shelves_ = above;
  }
  // Called after the scene is drawn and before it is shown, to draw the platform's overlays.
  void setOverlay(std::function<void()> overlay) { overlay_ = std::move(overlay); }
  // Closes the scene and the window. The game can be launched again afterwards.
  void close();

 private:
  struct FrameStep {
    WeakPtr<Ref> target;
    std::function<void(float)> step;
  };
  Director() = default;
  void runPosted();
  void runFrameSteps(float elapsed);
  void swapScene();
  void drawBlind();
  void paintScene();
  void paintSides();
  Ptr<View> view_;
  Ptr<Scene> running_;
  Ptr<Scene> next_;
  std::string sides_, shelves_;
  std::function<void()> overlay_;
  std::vector<std::shared_ptr<FrameStep>> frameSteps_;
  std::mutex postMutex_;
  std::vector<std::function<void()>> posted_;
  int drawEvery_ = 1, undrawn_ = 0;
  bool looping_ = true;
  bool painting_ = false;
  std::atomic<bool> ended_ = false;
};

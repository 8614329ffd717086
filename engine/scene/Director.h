// The director has the window and the running scene, and runs the frame loop.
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
  bool init() override;  // makes the scene as large as Director::getWinSize
};

// The window the game is drawn in.
class View : public Ref {
 public:
  struct Options {
    int width = 1280;  // pixels
    int height = 720;
    bool offscreen = false;
  };
  // Call this before the application is launched.
  static void setOptions(const Options& options);
  static View* create(const std::string& name);  // opens the window; null when that fails
  View();
  ~View() override;
  bool init(const std::string& name);
  Size getFrameSize() const;             // pixels
  void setDesignSize(const Size& size);  // the scene's size, in points
  const Size& getDesignSize() const { return design_; }
  float getPixelsPerPoint() const;
  // View coordinates are pixels from the window's upper left corner, world coordinates are points from the
  // scene's lower left corner.
  Point toWorld(const Point& view) const;
  Point toView(const Point& world) const;
  void show();  // shows the finished frame
  SDL_Window* getWindow() const { return window_; }
  SDL_Renderer* getDevice() const { return device_; }
  Renderer& getRenderer() const { return *renderer_; }

 private:
  Point getMargin() const;
  SDL_Window* window_ = nullptr;
  SDL_Renderer* device_ = nullptr;
  void (*flush_)() = nullptr;
  std::unique_ptr<Renderer> renderer_;
  Size design_{853.33f, 480};
};

class Director {
 public:
  static Director& instance();

  View* getView() const { return view_; }
  void setView(View* view) { view_ = view; }
  Size getWinSize() const;  // the design size, in points
  Renderer& getRenderer();  // call it only while there is a view

  void replaceScene(Scene* scene);                     // takes effect within `frame`, before the drawing
  Scene* getRunningScene() const { return running_; }  // may be null

  void stopLoop();  // `frame` does nothing until startLoop
  void startLoop();
  void end();  // ends the application after this frame
  bool hasEnded() const { return ended_; }

  // Runs `call` on the main thread. Any thread may use `post`.
  void post(std::function<void()> call);
  // Calls `step` in every frame, whatever the scene, as long as the target lives.
  void addFrameStep(Ref* target, std::function<void(float)> step);
  void removeFrameStep(Ref* target);

  void frame(float elapsed);
  // Saves time when nobody watches: only one frame in `frames` is drawn.
  void setDrawEvery(int frames) { drawEvery_ = frames; }
  void drawNow();  // draws and shows the scene at once
  void paint();    // draws the scene without showing the frame, so that its pixels can be read
  // Picture files for the parts of the window that the scene leaves free: `beside` the scene, or `above` and
  // below the scene.
  void setSides(const std::string& beside, const std::string& above) {
    sides_ = beside;
    shelves_ = above;
  }
  // `overlay` draws over the scene.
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

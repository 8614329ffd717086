// The desktop application uses the engine through the object that `engineEntry` returns.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/base/Geometry.h"
#include "engine/base/Log.h"
#include "engine/input/Input.h"

struct _JavaVM;
struct SDL_Renderer;
struct SDL_Window;

struct LaunchOptions {
  int width = 1280;  // pixels
  int height = 720;
  bool offscreen = false;  // no display needed
  bool silent = false;
  std::string writablePath;                     // the player's own files
  std::string packagePath;                      // the content that came with the application
  std::map<std::string, std::string> settings;  // written over the player's stored settings
  int deviceLanguage = 0;                       // `deviceNumber` in Classes/core/Languages.h
  unsigned seed = 1;                            // for std::rand
  _JavaVM* machine = nullptr;  // through which the game calls the platform layer; null: no platform layer
};

// One node of the scene, as scripts and tests see it.
struct SceneItem {
  std::string type;
  std::string name;  // for a nameless node: the name of its sprite frame or animation file
  std::string text;
  int tag = -1;
  int depth = 0;
  Rect box;   // world points
  Rect seen;  // the part of the box that neither the window nor a list cuts off
  bool visible = false;
  bool onScreen = false;   // visible and not wholly cut off, but perhaps covered by other nodes
  bool touchable = false;  // a visible menu item, text box or table cell that is enabled
};

class EngineHost {
 public:
  virtual ~EngineHost() = default;
  // Starts the application and opens its window; false when that fails.
  virtual bool launch(const LaunchOptions& options) = 0;
  // Runs one frame, `elapsed` seconds after the last one; false once the application has ended.
  virtual bool frame(float elapsed) = 0;
  virtual void background() = 0;
  virtual void foreground() = 0;
  virtual void finish() = 0;  // frees what launch made

  virtual void handleEvent(const void* sdlEvent) = 0;
  virtual Input& input() = 0;
  // Calls the function on the main thread. Safe on any thread.
  virtual void post(std::function<void()> call) = 0;
  // Saves time when nobody watches: only one frame in `frames` is drawn.
  virtual void setDrawEvery(int frames) = 0;
  virtual void redraw() = 0;  // draws and shows the scene at once

  virtual SDL_Window* window() = 0;
  virtual SDL_Renderer* renderer() = 0;
  virtual Size frameSize() = 0;                             // pixels
  virtual Size designSize() = 0;                            // points
  virtual void setOverlay(std::function<void()> draw) = 0;  // called after the scene is drawn
  virtual void setMessageBoxHandler(
      std::function<void(const std::string& text, const std::string& title)>) = 0;
  virtual void setLogListener(LogListener listener) = 0;

  // From now on the game's time moves only by the seconds given to `frame`.
  virtual void steerClock(int64_t startEpochMillis) = 0;
  // Whether more than `late` HTTP requests wait for their callback, or other threads are at work. `late` is
  // the number of answers that the server holds back on purpose.
  virtual bool isBusy(int late = 0) = 0;
  // Waits until other threads have finished their work. `countLate` returns how many answers the server holds
  // back on purpose; these are not waited for.
  virtual void waitForWork(const std::function<int()>& countLate = nullptr) = 0;
  virtual std::vector<SceneItem> tree() = 0;
  // Returns a point near `place` at which the node with the index `item` in `tree` is not transparent, or
  // `place` when no such point is found.
  virtual Point aimAt(size_t item, const Point& place) = 0;
  virtual int drawCalls() = 0;  // in the last drawn frame
  virtual size_t textureBytes() = 0;
  virtual bool saveScreenshot(const std::string& file) = 0;
};

#define MARROWGATE_EXPORT __attribute__((visibility("default")))
extern "C" MARROWGATE_EXPORT EngineHost* engineEntry();

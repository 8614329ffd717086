// Plays the program without a window: steered time, taps on what can be seen. A test reads like play:
//   Play play;
//   play.tap("Shop");
//   play.wait(3);
//   EXPECT_TRUE(play.sees("Welcome"));
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/Entry.h"

class Application;
class Scene;

void keepLibrariesLoaded();  // of the graphics driver, for leak reports

class Play {
 public:
  static constexpr int64_t kStart = 1'420'099'200'000;  // 1 January 2015, 08:00 UTC: far from a new day

  // Starts the current application object, or with none an empty scene of the engine alone.
  explicit Play(const LaunchOptions& options = defaults());
  ~Play();
  // Off-screen, silent, 1280 x 720, with the built content and a new directory for the player's files.
  static LaunchOptions defaults();

  bool isOpen() const { return open_; }  // false once the program has ended
  Scene* scene() const;
  EngineHost& engine() const { return *engineEntry(); }

  // One frame. Before game time goes on, it waits for transfers under way, except for `countLate` of them.
  void frame(float elapsed = 1.f / 60);
  void wait(float seconds);
  // Waits until the condition holds; false when it does not within these seconds.
  bool until(const std::function<bool()>& condition, float seconds = 10);
  bool untilSees(const std::string& text, float seconds = 10);

  // Whether a label on the screen contains the text, or a picture has that name.
  bool sees(const std::string& text) const;
  std::string texts() const;  // all that can be read on the screen, for failure messages

  void tap(const Point& place);
  bool tap(const std::string& text);  // false when it cannot be seen
  void drag(const Point& from, const Point& to, float seconds = 0.3f);
  void back();
  void type(const std::string& text);
  bool shot(const std::string& file) const;
  std::function<int()> countLate = [] { return 0; };  // answers that the server holds back on purpose

 private:
  const SceneItem* find(const std::vector<SceneItem>& items, const std::string& text) const;
  std::unique_ptr<Application> own_;
  std::string directory_;
  bool open_ = false;
};

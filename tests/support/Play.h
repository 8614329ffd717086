// Plays the game off-screen and with steered time (see Clock.h). A test does what a player does:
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

void keepLibrariesLoaded();  // leak reports can only name libraries that are still loaded

class Play {
 public:
  static constexpr int64_t kStart = 1'420'099'200'000;  // 1 January 2015, 08:00 UTC

  // Launches `Application::current()`. If there is none, shows an empty scene.
  explicit Play(const LaunchOptions& options = defaults());
  ~Play();
  // Off-screen, silent, 1280 x 720, with the built content. `writablePath` is empty, so that Play makes a new
  // directory for the player's files.
  static LaunchOptions defaults();

  bool isOpen() const { return open_; }  // false once the program has ended
  Scene* scene() const;
  EngineHost& engine() const { return *engineEntry(); }

  // Plays one frame. Unless `elapsed` is 0, first waits for the work of other threads.
  void frame(float elapsed = 1.f / 60);
  void wait(float seconds);
  // Plays until the condition holds. Returns false when `seconds` have passed or the program has ended.
  bool until(const std::function<bool()>& condition, float seconds = 10);
  bool untilSees(const std::string& text, float seconds = 10);

  // Whether the screen shows `text` as part of a text, or a node with the name `text` (see SceneItem).
  bool sees(const std::string& text) const;
  std::string texts() const;  // all that can be read on the screen, for failure messages

  // A tap, a drag and the back key come after a moment, as from a player who has seen the screen (see
  // Input.h).
  void tap(const Point& place);
  bool tap(const std::string& text);  // false when `sees(text)` is false
  void drag(const Point& from, const Point& to, float seconds = 0.3f);
  void back();
  void type(const std::string& text);
  bool shot(const std::string& file) const;
  // How many answers the server holds back on purpose: `frame` does not wait for them.
  std::function<int()> countLate = [] { return 0; };

 private:
  const SceneItem* find(const std::vector<SceneItem>& items, const std::string& text) const;
  std::unique_ptr<Application> own_;
  std::string directory_;
  bool open_ = false;
};

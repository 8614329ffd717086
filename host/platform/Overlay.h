// What the platform shows over the game: busy wheel, loading bar, short messages, message boxes and
// questions. Lengths are design points, origin lower left, as in the game.
#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/Entry.h"

union SDL_Event;

// A question with up to three buttons; the first is what Enter chooses, the last what the back key chooses.
struct Question {
  std::string title, text;
  std::vector<std::string> buttons = {"OK"};
  bool asksText = false;  // a line of text, `input` to begin with
  std::string input;
  std::function<void(int button, const std::string& input)> answer;
};

class Overlay {
 public:
  explicit Overlay(EngineHost& engine);
  ~Overlay();

  void showWheel(bool shown);
  void showBar(bool shown);
  void setBar(int percent);  // draws at once, since the game may be loading without frames
  void showToast(const std::string& text);
  void ask(Question question);  // one after another; answered outside of event handling
  // A small round button over the game.
  void showButton(const Point& center, std::function<void()> press);
  void hideButton();

  // True when the overlay took the event: the wheel takes all touches, an open question the keys too. Questions
  // lie over the wheel, since the game may be waiting for their answer.
  bool handleEvent(const SDL_Event& event);
  void update(float elapsed);
  void draw();
  void close();  // frees its pictures, before the renderer goes

  // What it shows, frontmost last, as the driver sees it.
  std::vector<SceneItem> items() const;
  bool isModal() const { return wheel_ || !questions_.empty(); }

 private:
  class Picture;
  struct Place {  // of a question's parts, from the panel's upper left corner
    Size size;
    float textTop = 0;
    Rect input;
    std::vector<Rect> buttons;
  };
  Place layOut(const Question& question) const;
  Point corner(const Size& size) const;  // upper left, so that a panel is centred
  Rect toWorld(const Rect& part, const Size& panel) const;
  Point toWorld(float x, float y) const;  // from window coordinates
  int buttonAt(const Point& point) const;
  bool press(const Point& point, bool down);
  bool handleKey(int key, bool down);
  void choose(int button);
  void openQuestion();
  void drawQuestion();
  void drawWheel();
  void drawBar();
  void drawToast();
  void drawButton();

  EngineHost& engine_;
  std::deque<Question> questions_;
  std::deque<std::string> toasts_;
  std::set<int64_t> passed_;  // fingers that went down on the game, which also gets their end
  std::string draft_;         // of an input method
  std::function<void()> press_;
  Point button_;
  bool wheel_ = false, bar_ = false, startedInput_ = false;
  int percent_ = 0, pressed_ = -1;
  int key_ = 0;            // that went down while the question was open
  uint64_t barDrawn_ = 0;  // milliseconds
  float time_ = 0, wheelTime_ = 0, toastTime_ = 0;
  std::unique_ptr<Picture> questionPicture_, wheelPicture_, barPicture_, toastPicture_, buttonPicture_;
};

// What the platform shows over the game: busy wheel, loading bar, messages, questions and a round button.
#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/Entry.h"

union SDL_Event;

// Enter chooses the first button, the back key the last one.
struct Question {
  static constexpr size_t kLongestInput = 40;  // in bytes
  std::string title, text;
  std::vector<std::string> buttons = {"OK"};
  bool asksText = false;   // whether there is a line in which the player can type
  std::string input;       // the text in that line, at first a proposal or nothing
  bool isProposed = true;  // `input` is still the proposal
  std::string& edit();     // returns `input` to change it; the first change takes the proposal's place
  std::function<void(int button, const std::string& input)> answer;
};

class Overlay {
 public:
  explicit Overlay(EngineHost& engine);
  ~Overlay();

  void showWheel(bool shown);
  void showBar(bool shown);
  void setBar(int percent);  // may redraw the screen at once
  void showToast(const std::string& text);
  void ask(Question question);  // earlier questions are shown first
  // `center`: design points from the lower left corner.
  void showButton(const Point& center, std::function<void()> press);
  void hideButton();

  bool handleEvent(const SDL_Event& event);  // true when the overlay took the event
  void update(float elapsed);
  void draw();
  void close();  // frees the pictures; the renderer must still exist

  // The things that the overlay shows, for scripts.
  std::vector<SceneItem> items() const;
  bool isModal() const { return wheel_ || !questions_.empty(); }

 private:
  class Picture;
  struct Place {  // where a question's parts lie, from the panel's upper left corner
    Size size;
    float textTop = 0;
    Rect input;
    std::vector<Rect> buttons;
  };
  Place layOut(const Question& question) const;
  Point corner(const Size& size) const;  // the upper left corner of a centred panel
  Rect toWorld(const Rect& part, const Size& panel) const;
  Point toWorld(float x, float y) const;  // converts window coordinates to design points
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
  std::set<int64_t> passed_;  // fingers whose touch began on the game, not on the overlay
  std::string draft_;         // text that an input method is composing
  std::function<void()> press_;
  Point button_;
  bool wheel_ = false, bar_ = false, startedInput_ = false;
  int percent_ = 0, pressed_ = -1;
  int key_ = 0;            // the key that went down while the question was open
  uint64_t barDrawn_ = 0;  // when setBar last redrew the screen, in milliseconds
  double time_ = 0;
  float wheelTime_ = 0, toastTime_ = 0;
  float unseen_ = 0;  // seconds until the player has seen that a question came or went
  std::unique_ptr<Picture> questionPicture_, wheelPicture_, barPicture_, toastPicture_, buttonPicture_;
};

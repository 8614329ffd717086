// The messages, questions and prizes of the mini-games.
#pragma once

#include <json/json.h>

#include <deque>
#include <functional>
#include <string>

#include "core/SoundManager.h"
#include "data/NotifyManager.h"
#include "engine/ui/Menu.h"
#include "ui/ButtonWindow.h"

// The pictures of a mini-game's notes. `buttons` is a prefix, such as "bingo_popbtn_" in "bingo_popbtn_ok".
struct NoteLook {
  const char *table, *plate, *buttons;
  const char *objectTable = nullptr, *objectInner = nullptr;  // shown behind an object that was won
};

struct Note {
  std::string title, text;
  Node* picture = nullptr;     // shown above the text
  Node* table = nullptr;       // replaces `NoteLook::table`
  bool asks = false;           // shows Yes and No in place of OK
  MenuItem* button = nullptr;  // replaces OK
  std::string price;           // the text before the number of coupons
  int coupons = 0;
  std::string warning;  // shown in red
  // If set, adds a box "Don't show again". Gets true if the box is ticked.
  std::function<void(bool)> remember{};
  // Called for OK, Yes or `button`.
  std::function<void()> agreed{};
};

// Shows a note over any screen. The note removes itself.
class MiniGameNote : public ButtonWindow {
 public:
  static MiniGameNote* show(BaseLayer* over, const NoteLook& look, const Note& note);
  bool init(const NoteLook& look, const Note& note);
  void agreeSoon();  // presses OK after half a second
  bool onKeyReleased(Key key) override;

 protected:
  void menuCallback(MenuItem* item) override;

 private:
  enum { kAgree = 1, kRefuse, kTick };
  void close(bool agreed);
  void addText(const Note& note);
  void addButtons(const NoteLook& look, const Note& note);
  void addPrice(const Note& note);
  bool hasChoice_ = false, ticked_ = false;
  std::function<void(bool)> remember_;
  std::function<void()> agreed_;
};

constexpr int kHelpTitle = 1800, kTimeText = 1622;  // numbers for `DataManager::text`
std::string miniGameText(int no);                   // from the mini-games' own text table
inline void sound(SoundIndex index) { SoundManager::Instance().playSound(index, false); }

// --- Prizes

// For gold, the texts "bingo_reward_" and "_l" give the picture "bingo_reward_gold_l.png".
Node* createPrizePicture(const Prize& prize, const std::string& before, const std::string& after = "_l");
// Reads the prize from an answer for the islands or the roulette.
Prize readPrize(const Json::Value& answer);
// Reads the prizes from the answer to a play of any mini-game.
std::deque<Prize> readPrizes(const Json::Value& answer);
// After this, call `showPrize` when the screen is ready to show the prize.
void takePrize(const Prize& prize);
MiniGameNote* showPrize(BaseLayer* over, const NoteLook& look, const Prize& prize,
                        const std::function<void()>& agreed);
// `firstTextNo` is the number of the first of four texts: for experience, gold, coupons and an object.
std::string prizeText(const Prize& prize, int firstTextNo = 1715);

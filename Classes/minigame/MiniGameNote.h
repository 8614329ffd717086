// Notes: the windows in which a mini-game shows a message, a question or a prize.
#pragma once

#include <json/json.h>

#include <deque>
#include <functional>
#include <string>

#include "core/SoundManager.h"
#include "data/NotifyManager.h"
#include "engine/ui/Menu.h"
#include "ui/ButtonWindow.h"

// The names of the pictures in a mini-game's notes: `table` is the background, `plate` is behind the title.
// `buttons` is only the beginning of several names, such as "bingo_popbtn_" in "bingo_popbtn_ok".
struct NoteLook {
  const char *table, *plate, *buttons;
  const char *shiningTable = "levelup_table.png", *shiningPanel = "levelup_table2.png";  // for great prizes
};

struct Note {
  std::string title, text;
  Node* picture = nullptr;     // shown above the text
  bool shines = false;         // with golden rays behind the picture
  bool asks = false;           // shows Yes and No in place of OK
  MenuItem* button = nullptr;  // replaces the OK button
  std::string price;           // the text before the number of coupons
  int coupons = 0;
  std::string warning;  // shown in red
  // If set, the note has a box "Don't show again". Called before `agreed`, with true if the box is ticked.
  std::function<void(bool)> remember{};
  // Called for OK, Yes or `button`, and for the back key if the note has an OK button.
  std::function<void()> agreed{};
};

// The window that shows a `Note` over any screen. When it closes, it removes itself from the screen.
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
  bool hasChoice_ = false, ticked_ = false;
  std::function<void(bool)> remember_;
  std::function<void()> agreed_;
};

// Shows the text and the number of coupons side by side, in the middle of the panel.
void addPrice(Node* panel, const std::string& text, int coupons, float y);

constexpr int kHelpTitle = 1800, kTimeText = 1622;  // numbers for `DataManager::text`
std::string miniGameText(int no);                   // from the table minigametextT
inline void sound(SoundIndex index) { SoundManager::Instance().playSound(index, false); }

// --- Prizes

// For gold, "bingo_reward_" and "_l" give the picture "bingo_reward_gold_l.png".
Node* createPrizePicture(const Prize& prize, const std::string& before, const std::string& after = "_l");
// Reads the prize from a server's answer about the treasure islands or the roulette.
Prize readPrize(const Json::Value& answer);
// Reads all prizes from a server's answer. Works for every mini-game.
std::deque<Prize> readPrizes(const Json::Value& answer);
// Adds a won object to the storage. If the mini-game ends before you call `showPrize`, a notice tells the
// player about the prize.
void takePrize(const Prize& prize);
MiniGameNote* showPrize(BaseLayer* over, const NoteLook& look, const Prize& prize,
                        const std::function<void()>& agreed);
// `firstTextNo` is the number of the first of four texts: for experience, gold, coupons and an object.
std::string prizeText(const Prize& prize, int firstTextNo = 1715);

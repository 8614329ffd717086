// What a mini-game tells or asks: a title, a text and a button or two, with a picture of what has been won.
#pragma once

#include <json/json.h>

#include <functional>
#include <string>

#include "core/SoundManager.h"
#include "data/NotifyManager.h"
#include "engine/ui/Menu.h"
#include "ui/ButtonWindow.h"

// Each mini-game has its own table and buttons: "bingo_popbtn_" is what "ok", "yes" and "no" follow.
struct NoteLook {
  const char *table, *plate, *buttons;
  const char *objectTable = nullptr, *objectInner = nullptr;  // behind an object that was won
};

struct Note {
  std::string title, text;
  Node* picture = nullptr;     // over the text
  Node* table = nullptr;       // in place of the game's own
  bool asks = false;           // Yes and No in place of OK
  MenuItem* button = nullptr;  // in place of OK; beside it a cross closes the note
  std::string price;           // the words before what it costs
  int coupons = 0;
  std::string warning;                   // in red
  std::function<void(bool)> remember{};  // "do not show again": called when the player agrees
  std::function<void()> agreed{};        // OK or Yes; in a note with OK alone the back key, too
};

// Any screen can show one. The note removes itself.
class MiniGameNote : public ButtonWindow {
 public:
  static MiniGameNote* show(BaseLayer* over, const NoteLook& look, const Note& note);
  bool init(const NoteLook& look, const Note& note);
  void agreeSoon();  // closes the note after half a second, as if the player had pressed OK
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

constexpr int kHelpTitle = 1800, kTimeText = 1622;  // texts of several games
std::string miniGameText(int no);                   // of the mini-games' own table
inline void sound(SoundIndex index) { SoundManager::Instance().playSound(index, false); }

// --- Prizes

// "bingo_reward_" and "_l" make "bingo_reward_gold_l.png"; an object shows its icon.
Node* createPrizePicture(const Prize& prize, const std::string& before, const std::string& after = "_l");
// "reward_type", "reward_no" and "reward_qty" of an answer about islands or the roulette.
Prize readPrize(const Json::Value& answer);
// An object goes to the storage; gold and the like come with the restaurant's next news. A prize waits among
// the game's notices until it has been shown: the player may leave before.
void takePrize(const Prize& prize);
MiniGameNote* showPrize(BaseLayer* over, const NoteLook& look, const Prize& prize,
                        const std::function<void()>& agreed);
// Four texts follow each other: experience, gold, coupons, object.
std::string prizeText(const Prize& prize, int firstTextNo = 1715);

// What a mini-game tells or asks: a title, a text and a button or two, with a picture of what has been won.
#pragma once

#include <json/json.h>

#include <functional>
#include <string>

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
  std::function<void()> agreed{};        // OK or Yes. A note without a choice agrees however it ends.
};

// Any screen can show one; the note goes by itself.
class MiniGameNote : public ButtonWindow {
 public:
  static MiniGameNote* show(BaseLayer* over, const NoteLook& look, const Note& note);
  bool init(const NoteLook& look, const Note& note);
  void agreeSoon();  // by itself, after half a second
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

std::string miniGameText(int no);  // of the mini-games' own table
void addTitlePlate(Node* body, const char* picture, const std::string& title);  // over its upper edge

// --- Prizes

struct Prize {
  enum Kind { kNone, kGold, kXp, kCoupons, kObject };
  Kind kind = kNone;
  int amount = 0, objectNo = 0;
};
// "bingo_reward_" and "_l" make "bingo_reward_gold_l.png"; an object shows its icon.
Node* createPrizePicture(const Prize& prize, const std::string& before, const std::string& after = "_l");
// "reward_type", "reward_no" and "reward_qty" of an answer about islands or the roulette.
Prize readPrize(const Json::Value& answer);
// An object goes to the storage; gold and the like come with the restaurant's next news.
void takePrize(const Prize& prize);
MiniGameNote* showPrize(BaseLayer* over, const NoteLook& look, const Prize& prize,
                        const std::function<void()>& agreed);
// In the texts of one game, which are numbered experience, gold, coupons, object.
std::string prizeText(const Prize& prize, int firstTextNo);

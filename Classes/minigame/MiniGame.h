// The base of the mini-games: a screen that covers the game, sends its own requests, and has its own music
// and message windows (notes).
#pragma once

#include <json/json.h>

#include <map>
#include <string>

#include "core/CustomSuperAnimNode.h"
#include "core/SoundManager.h"
#include "data/Totals.h"
#include "minigame/MiniGameNote.h"
#include "protocol/GameRequest.h"

class MiniGame : public BaseLayer {
 public:
  using Ended = Callback<void(Node*)>;
  void exit();
  void onEnter() override;
  void onExit() override;
  bool onKeyReleased(Key key) override;
  void restore(BaseLayer* child) override;

 protected:
  // `pack` names the file with the mini-game's animations. It is empty if there is no such file.
  bool init(const Ended& ended, SoundIndex music, const std::string& pack, const NoteLook& look);
  // In Arabic the picture is mirrored like the buttons before it, unless it keeps its sides.
  Node* addBackground(Sprite* picture, bool keepsSides = false);
  MenuItem* createExitButton(const char* frame, int textNo = 1);
  Menu* menuOf(Node* parent);  // adds an empty menu to `parent`, for buttons

  using Answered = Callback<void(int result, const Json::Value& answer)>;
  // Sends a request that changes what the player owns.
  void send(const char* endpoint, const Answered& answered,
            const std::map<std::string, Json::Value>& fields = {});
  // Sends a request that doesn't change what the player owns.
  void fetch(const char* endpoint, const Answered& answered,
             const std::map<std::string, Json::Value>& fields = {}, Busy busy = Busy::PlatformWheel);
  void fail();                 // shows a network error, then closes the mini-game
  void correctTotals() const;  // call this when the screen shows a prize

  MiniGameNote* show(const Note& note);
  // Shows a note and plays a warning sound. The title is text `titleNo`, the message text `titleNo` + 1.
  void warn(int titleNo, const std::function<void()>& agreed = nullptr);
  // Shows a note, unless the player has once ticked "Don't show again" on it. The setting `key` stores that.
  void tellUntilTicked(const char* key, const std::string& title, const std::string& text);
  const NoteLook& look() const { return look_; }
  bool hasKeys_ = true;  // whether requests by `fetch` have an id, the field "key"

  // Repeats a section of the animation. Calls `ended` once: after the first round, or at once if the
  // animation is null or lacks the section.
  static void playSection(CustomSuperAnimNode* animation, const std::string& section,
                          const CustomSuperAnimNode::EndCallback& ended = nullptr);

 private:
  Ended ended_;
  bool areTotalsCurrent_ = true;
  SoundIndex music_ = 0;
  NoteLook look_;
};

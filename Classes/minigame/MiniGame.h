// The base of the mini-games: a screen over the whole game, with its own requests, notes and music.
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
  void exit();  // calls `ended_` and removes the screen
  void onEnter() override;
  void onExit() override;
  bool onKeyReleased(Key key) override;
  void restore(BaseLayer* child) override;

 protected:
  // `pack` names the file with the mini-game's animations, or is empty. `look` is the style of the notes.
  bool init(const Ended& ended, SoundIndex music, const std::string& pack, const NoteLook& look);
  // Adds a black background with the picture in the middle.
  Node* addBackground(Node* picture);
  MenuItem* createExitButton(const char* picture, const char* pressedPicture, int textNo = 1);
  Menu* menuOf(Node* parent);  // adds a menu, which `ctrBtn` switches on and off

  using Answered = Callback<void(int result, const Json::Value& answer)>;
  // Sends a play. If the answer gets lost, the player enters the main game anew and sees the prizes there.
  void send(const char* endpoint, const Answered& answered,
            const std::map<std::string, Json::Value>& fields = {});
  // Sends a request that doesn't change what the player owns. If the answer gets lost, calls `fail`.
  void fetch(const char* endpoint, const Answered& answered,
             const std::map<std::string, Json::Value>& fields = {}, Busy busy = Busy::PlatformWheel);
  void fail();  // shows a network error, then closes the mini-game
  // Call this when the screen shows the prize of a play. Fetches the totals if they may be out of date.
  void checkBalances() const;

  MiniGameNote* show(const Note& note);
  // Shows a note with a warning sound. The message below the title is text `titleNo` + 1.
  void warn(int titleNo, const std::function<void()>& agreed = nullptr);
  // Shows a note, unless the setting `key` says that the player has ticked "Don't show again" in it.
  void tellUntilTicked(const char* key, const std::string& title, const std::string& text);
  const NoteLook& look() const { return look_; }
  bool hasKeys_ = true;  // whether `fetch` sends a "key": the islands and the roulette don't

  // Plays a section again and again. Calls `ended` after the first time, or at once if there is no such
  // section.
  static void playSection(CustomSuperAnimNode* animation, const std::string& section,
                          const CustomSuperAnimNode::EndCallback& ended = nullptr);

 private:
  Ended ended_;
  bool areTotalsCurrent_ = true;  // false if the totals may have changed since the last play was sent
  SoundIndex music_ = 0;
  NoteLook look_;
};

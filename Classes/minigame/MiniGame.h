// The base of all mini-games: a screen over the restaurant that sends requests and shows notes.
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
  void exit();  // calls `ended` and removes the screen
  void onEnter() override;
  void onExit() override;
  bool onKeyReleased(Key key) override;
  void restore(BaseLayer* child) override;

 protected:
  // `pack` is the file with the game's animations, `look` the style of its notes.
  bool init(const Ended& ended, SoundIndex music, const std::string& pack, const NoteLook& look);
  // Adds a black background with the picture in the middle.
  Node* addBackground(Node* picture);
  MenuItem* createExitButton(const char* picture, const char* pressedPicture, int textNo = 1);
  Menu* menuOf(Node* parent);  // adds a menu, which `ctrBtn` switches on and off

  using Answered = Callback<void(int result, const Json::Value& answer)>;
  // If the answer gets lost, the restaurant shows the prizes when the player enters the game again.
  void send(const char* endpoint, const Answered& answered,
            const std::map<std::string, Json::Value>& fields = {});
  // Sends a request that changes nothing on the server.
  void fetch(const char* endpoint, const Answered& answered,
             const std::map<std::string, Json::Value>& fields = {}, Busy busy = Busy::PlatformWheel);
  void fail();  // shows a network error, then closes the game
  // Called after the totals of a play have been shown. Fetches new totals if other requests have changed them
  // since the server answered.
  void checkBalances() const;

  MiniGameNote* show(const Note& note);  // shows the note over everything else
  // Shows a note with a warning sound. The number of its text is `titleNo` + 1.
  void warn(int titleNo, const std::function<void()>& agreed = nullptr);
  // Shows a note at every visit until the player has ticked "do not show again".
  void tellUntilTicked(const char* key, const std::string& title, const std::string& text);
  const NoteLook& look() const { return look_; }
  bool hasKeys_ = true;  // whether `fetch` sends a "key": the islands and the roulette don't

  // Plays a section, then calls `ended` (at once if there is no such section). Without `ended`, the section
  // is repeated.
  static void playSection(CustomSuperAnimNode* animation, const std::string& section,
                          const CustomSuperAnimNode::EndCallback& ended = nullptr);

 private:
  Ended ended_;
  bool areTotalsCurrent_ = true;  // whether the last play's answer has the current totals
  SoundIndex music_ = 0;
  NoteLook look_;
};

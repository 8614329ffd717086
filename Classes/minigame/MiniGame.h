// What all mini-games have in common: a screen over the restaurant, its requests to the server, and its
// notes.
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
  // The pack holds its animations; `look` is that of its notes.
  bool init(const Ended& ended, SoundIndex music, const std::string& pack, const NoteLook& look);
  // Black, with the picture in the middle.
  Node* addBackground(Node* picture);
  MenuItem* createExitButton(const char* picture, const char* pressedPicture, int textNo = 1);
  Menu* menuOf(Node* parent);  // a new one, switched with the game's other controls

  using Answered = Callback<void(int result, const Json::Value& answer)>;
  void send(const char* endpoint, const Answered& answered,
            const std::map<std::string, Json::Value>& fields = {}, bool needsAnswer = false);
  // Reads something and changes nothing.
  void fetch(const char* endpoint, const Answered& answered,
             const std::map<std::string, Json::Value>& fields = {}, Busy busy = Busy::PlatformWheel);
  void fail();  // says that the network is to blame, then ends
  // Called after the totals of a play have been shown. They may lack what other requests changed meanwhile:
  // then new totals are fetched.
  void checkBalances() const;

  MiniGameNote* show(const Note& note);  // over everything else
  // The same with a sound; the text follows its title.
  void warn(int titleNo, const std::function<void()>& agreed = nullptr);
  // Shows a note at every visit until the player has ticked "do not show again".
  void tellUntilTicked(const char* key, const std::string& title, const std::string& text);
  const NoteLook& look() const { return look_; }
  bool hasKeys_ = true;  // whether `fetch` sends a "key": the islands and the roulette don't

  // Plays a section once and calls `ended`, at once if there is no such section. Without `ended` it repeats.
  static void playSection(CustomSuperAnimNode* animation, const std::string& section,
                          const CustomSuperAnimNode::EndCallback& ended = nullptr);

 private:
  Ended ended_;
  bool areTotalsCurrent_ = true;  // those of the last play
  SoundIndex music_ = 0;
  NoteLook look_;
};

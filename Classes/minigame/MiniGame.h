// What all mini-games have in common: a screen over the restaurant that ends once, the way to the server, and
// a clock that runs down.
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
  void exit();  // tells who opened it, once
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
  // Only asks how things stand.
  void fetch(const char* endpoint, const Answered& answered,
             const std::map<std::string, Json::Value>& fields = {}, Busy busy = Busy::PlatformWheel);
  void fail();  // says that the network is to blame, then ends
  // Once the totals of a play have been taken over: what else was under way may be in them or not, and then
  // they are asked for again. The end of the game asks in any case.
  void checkBalances() const;

  MiniGameNote* show(const Note& note);  // over everything else
  // The same with a sound; the text follows its title.
  void warn(int titleNo, const std::function<void()>& agreed = nullptr);
  // Until the player has ticked "do not show again".
  void tellOnce(const char* key, const std::string& title, const std::string& text);
  const NoteLook& look() const { return look_; }
  bool hasKeys_ = true;  // a "key" with what only asks, too; the islands and the wheel send none

  // Plays a section once, then calls; without a callback it repeats. What cannot be played has ended.
  static void playSection(CustomSuperAnimNode* animation, const std::string& section,
                          const CustomSuperAnimNode::EndCallback& ended = nullptr);

 private:
  Ended ended_;
  bool areTotalsCurrent_ = true;  // those of the last play
  SoundIndex music_ = 0;
  NoteLook look_;
};

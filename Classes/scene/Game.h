// The restaurant and the farm. So far the scene shows its loading page; it can be left for the login, home or
// a buddy.
#pragma once

#include <functional>
#include <string>

#include "ui/BaseLayer.h"

class Game : public BaseLayer {
 public:
  static Game* create();
  static Game* getInstance();  // the scene that runs, or null
  ~Game() override;
  bool init() override;

  void checkNotify() {}          // shows the next queued notification: none are queued yet
  void willEnterForeground() {}  // asks the server anew: nothing of it is shown yet
  void updatePhoto() {}          // asks for photos anew: none are shown yet
  void parseLiveOpsDeepLink(const std::string& json) {}  // opens the shop it names: there is none yet
  void tryInappPurchase(int itemNo) {}  // offers what a notice advertises: there is no shop yet
  void startCreateExitPoupUp();         // asks whether to end the game

  // Each leaves the scene a moment later. Once it is being left, further ways are ignored.
  void relogin();
  void returnHome();
  void visitBuddy(const std::string& userId);

 private:
  void createExitPopUp(float elapsed);
  enum class State { Loading = 1, Running = 2, Leaving = 3 };
  void leave(std::function<void()> go);
  State state_ = State::Loading;
};

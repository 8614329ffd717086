// Decides which screen gets touches and keys: the one in front, and none below it.
#pragma once

#include <vector>

#include "engine/base/WeakInterface.h"
#include "engine/scene/Node.h"

// A screen, window or panel whose controls are off while something is open above it. `ctrBtn(true)` may be
// called at any time: the controls come back as soon as nothing is open above any more, and only then.
class BaseDelegate {
 public:
  virtual ~BaseDelegate() = default;
  void ctrBtn(bool enabled);
  bool isControlEnabled() const { return controls_ == Controls::On; }

  // `above` opens over this screen, in front of all that was open there before. It counts as open until
  // `uncover`, or until it is removed from the scene.
  void cover(Node* above);
  void uncover(Node* above);

  // Makes this a panel of a screen: on only while the screen is on too, and what opens above the panel lies
  // above the screen.
  void joinScreen(BaseDelegate* screen);
  void followScreen();  // after the screen's controls were switched

 protected:
  // Switches the screen's menus, touches and back key together. Called only when the value changes.
  virtual void switchControls(bool enabled) {}
  bool forget(Node* above);  // false when it did not count as open above
  void endAbove();           // this one has closed: the screen below may come back
  bool isSwitchedOff() const { return controls_ == Controls::Off; }  // false before the first `ctrBtn`

 private:
  enum class Controls { Untold, Off, On };
  bool isCovered();
  bool isBehind() const;  // another window was opened later over the same screen
  void updateControls();
  void updateControlsAbove();
  std::vector<WeakPtr<Node>> above_;
  WeakInterface<BaseDelegate> screen_;   // of a panel
  WeakInterface<BaseDelegate> covered_;  // what this one was opened above
  Controls controls_ = Controls::Untold;
  bool wanted_ = true;
};

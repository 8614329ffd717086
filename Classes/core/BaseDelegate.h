// Gives touches and keys to the frontmost screen only.
#pragma once

#include <vector>

#include "engine/base/WeakInterface.h"
#include "engine/scene/Node.h"

// A screen, window or panel. `ctrBtn(true)` switches its controls on. If another window is open above it, the
// controls stay off until that window closes.
class BaseDelegate {
 public:
  virtual ~BaseDelegate() = default;
  void ctrBtn(bool enabled);
  bool isControlEnabled() const { return controls_ == Controls::On; }

  // Shows `above` in front of the windows opened earlier, and keeps this screen's controls off until
  // `uncover`, or until `above` is removed from the scene.
  void cover(Node* above);
  void uncover(Node* above);

  // Makes this a panel of `screen`. While the screen's controls are off, the panel's are off too. A window
  // above the panel switches off the controls of both.
  void joinScreen(BaseDelegate* screen);
  void followScreen();  // called when the screen's controls were switched

 protected:
  // Switches the screen's menus, touches and back key together. Called only when `enabled` changes.
  virtual void switchControls(bool enabled) {}
  bool forget(Node* above);  // false when `above` was not open above this screen
  void endAbove();           // called when this window closes, to switch the screen below on again
  bool isSwitchedOff() const { return controls_ == Controls::Off; }

 private:
  enum class Controls { Untold, Off, On };
  bool isCovered();
  bool isBehind() const;
  void updateControls();
  void updateControlsAbove();
  std::vector<WeakPtr<Node>> above_;
  WeakInterface<BaseDelegate> screen_;   // for a panel: the screen that it belongs to
  WeakInterface<BaseDelegate> covered_;  // the screen that this window was opened above
  Controls controls_ = Controls::Untold;
  bool wanted_ = true;
};

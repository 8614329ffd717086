// Gives touches and keys to the frontmost screen only.
#pragma once

#include <vector>

#include "engine/base/WeakInterface.h"
#include "engine/scene/Node.h"

// A screen, window or panel. `ctrBtn` switches its controls, which stay off while a window above is open.
class BaseDelegate {
 public:
  virtual ~BaseDelegate() = default;
  void ctrBtn(bool enabled);
  bool isControlEnabled() const { return controls_ == Controls::On; }

  // Keeps this screen's controls off while `above` is open. Call `uncover` when `above` closes, unless
  // `above` is a BaseLayer, which does so itself.
  void cover(Node* above);
  void uncover(Node* above);

  // Makes this a panel of `screen`. While the screen's controls are off, the panel's are off.
  void joinScreen(BaseDelegate* screen);
  void followScreen();  // to be called on a panel when its screen's controls were switched

 protected:
  // Switches the screen's menus, touches and back key.
  virtual void switchControls(bool enabled) {}
  bool forget(Node* above);  // false when `above` was not open above this screen
  void endAbove();           // to be called when this window closes
  bool isSwitchedOff() const { return controls_ == Controls::Off; }

 private:
  enum class Controls { Untold, Off, On };
  bool isCovered();
  bool isBehind() const;
  void updateControls();
  void updateControlsAbove();
  std::vector<WeakPtr<Node>> above_;
  WeakInterface<BaseDelegate> screen_;   // the screen to which this panel belongs
  WeakInterface<BaseDelegate> covered_;  // the screen over which this window is open
  Controls controls_ = Controls::Untold;
  bool wanted_ = true;
};

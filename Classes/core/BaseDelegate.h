// Who hears the player: what lies in front, and nothing below it.
#pragma once

#include <vector>

#include "core/WeakInterface.h"
#include "engine/scene/Node.h"

// Whatever can be switched off while something is open above it.
//
// Screens do not ask themselves whether their controls may come back: they, services and answers just call
// `ctrBtn`. With true the controls come back as soon as nothing is open above any more, and only then.
class BaseDelegate {
 public:
  virtual ~BaseDelegate() = default;
  void ctrBtn(bool enabled);
  bool isControlEnabled() const { return controls_ == Controls::On; }

  // Something opens above this screen, and ends. What has left the tree has ended too. Whatever was open
  // above it before, whoever opened it, lies behind until then.
  void cover(Node* above);
  void uncover(Node* above);

  // Makes this a panel of a screen: on only while the screen is on too, and what opens above the panel lies
  // above the screen.
  void joinScreen(BaseDelegate* screen);
  void followScreen();  // the screen has been switched

 protected:
  // Switches the screen's menus, touches and back key together. Comes only when the value changes.
  virtual void switchControls(bool enabled) {}
  bool forget(Node* above);  // false when it did not count as open above
  void endAbove();           // this one has closed: whoever it covered may come back
  bool isSwitchedOff() const { return controls_ == Controls::Off; }  // false before the first `ctrBtn`

 private:
  enum class Controls { Untold, Off, On };
  bool isCovered();
  bool isBehind() const;  // another window came later
  void updateControls();
  void updateControlsAbove();
  std::vector<WeakPtr<Node>> above_;
  WeakInterface<BaseDelegate> screen_;   // of a panel
  WeakInterface<BaseDelegate> covered_;  // what this one was opened above
  Controls controls_ = Controls::Untold;
  bool wanted_ = true;
};

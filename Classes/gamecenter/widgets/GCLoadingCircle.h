// The busy state of the game center: between Show and Hide the player can touch nothing, and a progress
// wheel turns. Each Show needs a Hide.
#pragma once

#include "engine/base/Callback.h"
#include "engine/scene/Node.h"

class GCLoadingCircle : public Node {
 public:
  static void Show();
  static void Hide();
  // The back key calls `end`, but not in the first 5 seconds of the busy state.
  static void OnBack(const Callback<void()>& end);
  static void Reset();  // ends the busy state, even if several Hides are missing
  static bool IsBusy() { return count_ > 0; }

  static GCLoadingCircle* Node();  // a turning wheel for the place of a picture that is loading
  bool Init();

 private:
  static int count_;
};

// The busy state while the game waits for a social network, which may never answer. If no answer has come
// after 10 seconds, the busy state ends and `over` is called. The back key can do the same earlier.
class GCPatience : public Node {
 public:
  static GCPatience* On(::Node* page, const Callback<void()>& over = nullptr);
  bool End();  // call this when the answer comes; false if the busy state had already ended
  void onEnter() override;
  void onExit() override;

 private:
  void giveUp(float elapsed);
  Callback<void()> over_;
};

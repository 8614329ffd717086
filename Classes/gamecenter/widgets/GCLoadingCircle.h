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
  static void Reset();  // ends the busy state when the game starts again
  static bool IsBusy() { return count_ > 0; }

  static GCLoadingCircle* Node();  // a turning wheel to show while a picture loads
  bool Init();

 private:
  static int count_;
};

// The busy state during a call to a platform, which may never answer: after 10 seconds `over` is called.
class GCPatience : public Node {
 public:
  static GCPatience* On(::Node* page, const Callback<void()>& over = nullptr);
  bool End();  // call this when the answer comes; false if the state had already ended
  void onEnter() override;
  void onExit() override;

 private:
  void giveUp(float elapsed);
  Callback<void()> over_;
};

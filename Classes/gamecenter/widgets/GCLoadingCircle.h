// The busy state of the game center: between Show and Hide the player can touch nothing, and the platform's
// wheel turns. Several requests may show it at once: it ends with the last Hide.
#pragma once

#include "engine/base/Callback.h"
#include "engine/scene/Node.h"

class GCLoadingCircle : public Node {
 public:
  static void Show();
  static void Hide();
  // What the back key calls when the wheel has turned for some seconds. Before, the answer may just be slow.
  static void OnBack(const Callback<void()>& end);
  static void Reset();  // ends the busy state when the game starts again
  static bool IsBusy() { return count_ > 0; }

  static GCLoadingCircle* Node();  // only a turning picture, for where a picture still loads
  bool Init();

 private:
  static int count_;
};

// The busy state while a platform is called, which may never answer: after 10 seconds, or earlier with the
// back key, it ends and calls `over`. It also ends with its page.
class GCPatience : public Node {
 public:
  static GCPatience* On(::Node* page, const Callback<void()>& over = nullptr);
  bool End();  // call it when the answer comes; false when the time was over already
  void onEnter() override;
  void onExit() override;

 private:
  void giveUp(float elapsed);
  Callback<void()> over_;
};

// The busy state of the game center: while any request is under way the player can touch nothing and the
// platform's wheel turns. Every Show needs its Hide; a Hide too many does nothing. The spinner node has
// nothing to do with it.
#pragma once

#include "engine/scene/Node.h"

class GCLoadingCircle : public Node {
 public:
  static void Show();
  static void Hide();
  static void Reset();  // for a new launch: the requests of the last one have gone
  static bool IsBusy() { return count_ > 0; }

  static GCLoadingCircle* Node();  // a spinner for pictures that still load; its sheet must be loaded
  bool Init();

 private:
  static int count_;
};

// The busy state while a platform is asked, which may never answer: it lasts as long as this stands on a
// running page. When the time is over it goes by itself and calls.
class GCPatience : public Node {
 public:
  static GCPatience* On(::Node* page, const Callback<void()>& over = nullptr);
  bool End();  // the answer has come; answers whether it was still awaited
  void onEnter() override;
  void onExit() override;

 private:
  void giveUp(float elapsed);
  Callback<void()> over_;
};

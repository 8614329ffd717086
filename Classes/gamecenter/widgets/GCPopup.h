// The message box of the game center: a framed text with a confirm button, or with yes and no. Its buttons
// and the back key are its only controls; it blocks nothing below.
#pragma once

#include <string>

#include "engine/scene/Layer.h"
#include "engine/ui/Menu.h"
#include "gamecenter/core/GCKeyBackManager.h"

class GCPopup : public Layer, public GCKeyBackManagerDelegate {
 public:
  static GCPopup* Popup(const std::string& message, const ItemCallback& ok = nullptr);
  static GCPopup* Popup(const std::string& message, const ItemCallback& yes, const ItemCallback& no);
  // One button, and the back key does the same.
  static GCPopup* Message(const std::string& message, const ItemCallback& closed);
  bool Init(const std::string& message, const ItemCallback& ok);
  bool Init(const std::string& message, const ItemCallback& yes, const ItemCallback& no);

  void Ok(Node* sender);       // confirm, or yes
  void OkClose(Node* sender);  // no, and the back key; closes a box with one button without calling anyone
  void SetBackCallback(const ItemCallback& back) { close_ = back; }  // unless this says whom
  void onEnter() override;
  bool onKeyReleased(Key key) override;
  void closeByKeyBackManager() override;

 private:
  bool build(const std::string& message, const std::vector<MenuItem*>& buttons);
  void close(const ItemCallback& callback, Node* sender);
  ItemCallback ok_, close_;
  bool closed_ = false;
};

// For messages, questions and pages: what opens over a question ends it, or a tap beside the message would
// find its hidden "Yes"; and it ends with the page that it is about. Only a question whose "No" calls nobody.
void EndQuestion();

// Shows a popup on the running scene, in front of everything.
void ShowPopup(Node* popup);

// Shows a popup on the game-center page that is open, or on the running scene.
void AddGlobalPopup(GCPopup* popup);

// For the end of a road: its button ends the application, and so does the back key, since nothing lies
// behind.
GCPopup* QuitPopup(const std::string& message);

// For a road that may be tried again: "No" and the back key end the application.
GCPopup* TryAgainPopup(const std::string& question, const ItemCallback& again);

// Ends the application in order: the sound first, then the frame loop.
void QuitGame();

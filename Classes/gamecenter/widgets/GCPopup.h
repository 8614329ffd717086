// The message box of the game center: a framed text with "OK", or with "Yes" and "No". What lies below can
// still be touched.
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
  void OkClose(Node* sender);  // no, or the back key
  void SetBackCallback(const ItemCallback& back) { close_ = back; }
  void onEnter() override;
  bool onKeyReleased(Key key) override;
  void closeByKeyBackManager() override;

 private:
  bool build(const std::string& message, const std::vector<MenuItem*>& buttons);
  void close(const ItemCallback& callback, Node* sender);
  ItemCallback ok_, close_;
  bool closed_ = false;
};

// Answers the last question with "No", if "No" does nothing. Popups and pages call this when they open, since
// the hidden "Yes" below could still be tapped, and pages also when they close.
void EndQuestion();

// Shows a popup on the running scene, in front of everything.
void ShowPopup(Node* popup);

// Shows a popup on the game-center page that is open, or on the running scene.
void AddGlobalPopup(GCPopup* popup);

// A notice whose button ends the application, as does the back key.
GCPopup* QuitPopup(const std::string& message);

// A question whose "Yes" tries again; "No" and the back key end the application.
GCPopup* TryAgainPopup(const std::string& question, const ItemCallback& again);

// Ends the application.
void QuitGame();

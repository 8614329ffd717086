// The message box of the game center: a framed text with "OK", or with "Yes" and "No". The page behind it
// can still be touched.
#pragma once

#include <string>

#include "engine/scene/Layer.h"
#include "engine/ui/Menu.h"
#include "gamecenter/core/GCKeyBackManager.h"

class GCPopup : public Layer, public GCKeyBackManagerDelegate {
 public:
  static GCPopup* Popup(const std::string& message, const ItemCallback& ok = nullptr);
  static GCPopup* Popup(const std::string& message, const ItemCallback& yes, const ItemCallback& no);
  // A message with one button. The button and the back key call `closed`.
  static GCPopup* Message(const std::string& message, const ItemCallback& closed);
  bool Init(const std::string& message, const ItemCallback& ok);
  bool Init(const std::string& message, const ItemCallback& yes, const ItemCallback& no);

  void Ok(Node* sender);       // the button "OK" or "Yes"
  void OkClose(Node* sender);  // the button "No" or the back key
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

// Closes an open question, unless its "No" calls a function. Call this when a page or popup opens.
void EndQuestion();

// Shows a popup on the running scene, in front of everything.
void ShowPopup(Node* popup);

// Shows a popup on the open game-center page, or on the running scene if no page is open.
void AddGlobalPopup(GCPopup* popup);

// A notice. Its button and the back key end the application.
GCPopup* QuitPopup(const std::string& message);

// A question whose "Yes" calls `again`; "No" and the back key end the application.
GCPopup* TryAgainPopup(const std::string& question, const ItemCallback& again);

// Asks on the page whether to end the application, or takes the question back if the page shows it already.
void AskToQuit(Node* page);

void QuitGame();

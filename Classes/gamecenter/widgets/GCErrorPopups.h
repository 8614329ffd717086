// Popups after which the application ends, unless the player can sign in otherwise.
#pragma once

#include "gamecenter/widgets/GCPopup.h"

// The server lets the player no further: the game behind it has no controls any more, so the back key ends
// the application, too.
class GCGameErrorPopup : public GCPopup {
 public:
  static GCPopup* ErrorPopup(const std::string& message) { return QuitPopup(message); }
};

// On the way into the game, which "Yes" begins anew.
GCPopup* NoServerPopup();

// Errors of the social platforms. Each shows itself, a moment later, so that it can be asked for from inside
// a platform callback. The back key closes it and ends nothing.
class GCKakaoPopup : public GCPopup {
 public:
  static void PopupNotAuthError();
  static void PopupUnregisterUser();
  static void PopupUnkown(int code);
  static void PopupNotFound();
  static void PopupWithdraw();
  static void PopupMaintenance();
  static void PopupMessage(const std::string& message);  // the platform's own words

 private:
  enum class Kind { Plain, NotAuthorised, Unregistered };
  static void show(const std::string& message, Kind kind = Kind::Plain);
  void DeleyInit(float elapsed);
  void Close(Node* sender);
  std::string message_;
  Kind kind_ = Kind::Plain;
};

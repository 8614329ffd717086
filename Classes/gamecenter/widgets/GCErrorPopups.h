// Popups for errors that stop the game or the sign-in.
#pragma once

#include "gamecenter/widgets/GCPopup.h"

// Says why the player cannot go on. The button and the back key end the application.
class GCGameErrorPopup : public GCPopup {
 public:
  static GCPopup* ErrorPopup(const std::string& message) { return QuitPopup(message); }
};

// Says that the server cannot be reached. "Yes" starts the login again, "No" ends the application.
GCPopup* NoServerPopup();

// Tells the player about an error of a social platform. The button ends the application, unless the player
// is choosing how to sign in.
class GCKakaoPopup : public GCPopup {
 public:
  static void PopupNotAuthError();
  static void PopupUnregisterUser();
  static void PopupUnkown(int code);
  static void PopupNotFound();
  static void PopupWithdraw();
  static void PopupMaintenance();
  static void PopupMessage(const std::string& message);  // a text from the platform

 private:
  enum class Kind { Plain, NotAuthorised, Unregistered };
  static void show(const std::string& message, Kind kind = Kind::Plain);
  void DeleyInit(float elapsed);
  void Close(Node* sender);
  std::string message_;
  Kind kind_ = Kind::Plain;
};

// Popups after which the application ends. The back key closes them and ends nothing.
#pragma once

#include "gamecenter/widgets/GCPopup.h"

class GCGameErrorPopup : public GCPopup {
 public:
  static GCGameErrorPopup* ErrorPopup(const std::string& message);
};

// Errors of the social platforms. Each shows itself, a moment later, so that it can be asked for from inside
// a platform callback, and leaves the busy state that the failed request had entered.
class GCKakaoPopup : public GCPopup {
 public:
  static void PopupNotAuthError();
  static void PopupUnregisterUser();
  static void PopupUnkown(int code);
  static void PopupBlockedMsg();
  static void PopupNotFound();
  static void PopupWithdraw();
  static void PopupMaintenance();
  static void PopupMessage(const std::string& message);  // the platform's own words

 private:
  enum class Kind { Plain, NotAuthorised, Unregistered };
  static void show(const std::string& message, Kind kind = Kind::Plain);
  void onExit() override;
  void DeleyInit(float elapsed);
  void Close(Node* sender);
  std::string message_;
  Kind kind_ = Kind::Plain;
};

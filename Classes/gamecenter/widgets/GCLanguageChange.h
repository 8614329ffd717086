// The page to choose a language: the choice is sent to the login server, then the game logs in again.
#pragma once

#include "engine/services/Http.h"
#include "gamecenter/widgets/GCListPage.h"

class GCLanguageChange : public GCListPage {
 public:
  static GCLanguageChange* Layer();
  bool init() override;
  void menuCallback(Node* sender) override;
  void requestLanguage(int language);
  void onExit() override;
  bool onKeyReleased(Key key) override;

 protected:
  void ask(MenuItem* row) override;

 private:
  void responseLanguage(const HttpResponse& response);
  int language_ = 0;
};

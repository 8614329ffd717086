// The language page: the player picks one, the login server is told, and the game logs in anew in it.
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
  int language_ = 0;  // the one the server was told
};

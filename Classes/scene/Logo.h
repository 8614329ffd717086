// Shows the game studio's logo, then opens the login page.
#pragma once

#include "ui/BaseLayer.h"
#include "ui/SheetUse.h"

class Logo : public BaseLayer {
 public:
  static Logo* create();
  void onEnter() override;
  void finish();

 private:
  SheetUse sheet_{"client_images/logo.plist"};
};

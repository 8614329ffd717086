// The maker's logo, then the login page.
#pragma once

#include "ui/BaseLayer.h"

class Logo : public BaseLayer {
 public:
  static Logo* create();
  Logo();
  ~Logo() override;
  void onEnter() override;
  void finish();
};

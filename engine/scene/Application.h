// The application object: the engine calls it when the game starts, goes to the background and comes back.
#pragma once

#include "engine/base/Ref.h"

class Application {
 public:
  Application();  // from now on, `current` returns this object
  virtual ~Application();
  static Application* current();  // null when there is none

  virtual bool onLaunched() = 0;  // true: the frame loop may start
  virtual void onBackground() = 0;
  virtual void onForeground() = 0;
};

// The device's language, as a number of the platform layer: see `deviceNumber` in Classes/core/Languages.h.
int getDeviceLanguage();
void setDeviceLanguage(int number);

// The application object: the engine calls it when the game starts, goes to the background and comes back.
#pragma once

#include "engine/base/Ref.h"

class Application {
 public:
  Application();           // becomes `current`
  virtual ~Application();  // `current` becomes null
  static Application* current();

  virtual bool onLaunched() = 0;  // true: the frame loop may start
  virtual void onBackground() = 0;
  virtual void onForeground() = 0;
};

// The device's language as the platform counts it: 0 English, 1 Chinese, 2 French, 3 Italian, 4 German, 5
// Spanish, 6 Dutch, 7 Russian, 8 Korean, 9 Japanese, 10 Hungarian, 11 Portuguese, 12 Arabic; above 12 any
// other.
int getDeviceLanguage();
void setDeviceLanguage(int number);

// The page that shows while the game loads: a picture, a tip and the loading bar.
#pragma once

#include <string>

#include "engine/scene/Layer.h"

class SplashPage : public ColorLayer {
 public:
  static SplashPage* create(const std::string& picture);  // null if the file is missing
  ~SplashPage() override;
  using ColorLayer::init;
  bool init(const std::string& picture);
  void setProgressBarValue(int value);  // percent
  void removeProgressBar();
  void onEnter() override;
  void onExit() override;

 private:
  Node* createTip();
  std::string picture_;
};

// The loading page of the game scene: a picture, the version, a random tip, and the platform's loading bar.
#pragma once

#include <string>

#include "engine/scene/Layer.h"

class SplashPage : public ColorLayer {
 public:
  static SplashPage* create(const std::string& picture);  // null if the file is missing
  ~SplashPage() override;
  using ColorLayer::init;
  bool init(const std::string& picture);
  void setProgressBarValue(int value);
  void removeProgressBar();
  void onEnter() override;
  void onExit() override;

 private:
  Node* createTip();
  std::string picture_;
};

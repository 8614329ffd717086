// What the game scene loads before it begins.
#pragma once

#include <functional>

class SplashPage;

SplashPage* createSplashPage(bool visiting);  // the next picture each time; null without one
// Animations and pictures of everything that stands, walks and shows in the game. Tells how far it is, in
// percent; the server's answer fills the rest.
void loadGameContent(const std::function<void(int)>& progress);

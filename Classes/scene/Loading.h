// What the game scene loads before it begins.
#pragma once

#include <functional>

class SplashPage;

SplashPage* createSplashPage(bool visiting);  // the next picture each time; null without one
// The animations and pictures of the whole game. Reports its progress in percent; the rest of the hundred
// belongs to the server's answer.
void loadGameContent(const std::function<void(int)>& progress);

// Loads what the game scene needs before it begins.
#pragma once

#include <functional>

class SplashPage;

SplashPage* createSplashPage(bool visiting);  // another picture each time; null without any
// Loads the animations and pictures of the whole game, and reports the progress up to 38 percent. The rest of
// the bar fills when the server's answer comes.
void loadGameContent(const std::function<void(int)>& progress);

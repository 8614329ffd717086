// Loads the pictures and animations that the game scene needs, and makes its loading page.
#pragma once

#include <functional>

class SplashPage;

SplashPage* createSplashPage(bool visiting);  // with the next splash picture; null if the file is missing
// Calls `progress` with percents from 1 to 38. The rest of the bar fills when the server's answer comes.
void loadGameContent(const std::function<void(int)>& progress);

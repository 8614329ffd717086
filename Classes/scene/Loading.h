// Loads the pictures and animations that the game scene needs, and makes its loading page.
#pragma once

#include <functional>

class SplashPage;

SplashPage* createSplashPage(bool visiting);  // null if the picture is missing
// `progress` gets percents of the whole way into the game, from 1 to 38.
void loadGameContent(const std::function<void(int)>& progress);

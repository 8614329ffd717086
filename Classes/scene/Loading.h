// Loads the pictures and animations that the game scene needs, and makes the page that shows meanwhile.
#pragma once

#include <functional>

class SplashPage;

SplashPage* createSplashPage(bool visiting);  // null if the picture is missing
// Calls `progress` with percentages for the loading bar, from 1 to 38. Later requests fill the rest.
void loadGameContent(const std::function<void(int)>& progress);

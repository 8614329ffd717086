// Loads the pictures and animations that the game scene needs, and makes the page that shows meanwhile.
#pragma once

#include <functional>

class SplashPage;

SplashPage* createSplashPage(bool visiting);  // null if the picture is missing
// Calls `progress` with percentages for the loading bar, from 1 to 38. The rest of the bar fills while
// the game reads the server's answer.
void loadGameContent(const std::function<void(int)>& progress);

// Opens the window for a notice.
#pragma once

#include "data/NotifyManager.h"

class Game;

void showNotice(Game& game, const Notify& notice);

// Opens the window that belongs to each kind of notice.
#pragma once

#include "data/NotifyManager.h"

class Game;

void showNotice(Game& game, const Notify& notice);

// How each kind of news is shown to the player.
#pragma once

#include "data/NotifyManager.h"

class Game;

void showNotice(Game& game, const Notify& notice);

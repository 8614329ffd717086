// Shows the player a notice, for example of a gift, a new level or a finished mission.
#pragma once

#include "data/NotifyManager.h"

class Game;

void showNotice(Game& game, const Notify& notice);

// Carries out a tap on a placed object: at home, during a visit, or while the player moves objects.
#pragma once

class FixedObject;
class Game;

void touchObject(Game& game, FixedObject* object);

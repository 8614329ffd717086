// What a tap on a placed object does, by its kind and state, and by whose restaurant it is.
#pragma once

class FixedObject;
class Game;

void touchObject(Game& game, FixedObject* object);

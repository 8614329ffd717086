// New objects, and those that the player moves: what the buttons on them and on the HUD do.
#pragma once

class FixedObject;
class Game;

namespace placing {

void insert(Game& game, FixedObject* object);  // a new one follows the finger
void showWhatCanBeHad(const Game& game);       // it is red while it costs too much, or there are enough
void select(Game& game);                       // the player picks one to move
void edit(Game& game, FixedObject* object);    // it follows the finger
void end(Game& game);                          // whatever is under way is taken back
void cancel(Game& game);                       // the same, by the player
void confirmMove(Game& game, FixedObject* object);

void pressed(Game& game, FixedObject* object, int tag);  // a button of the object's own menu

}  // namespace placing

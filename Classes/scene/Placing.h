// Placing new objects, and moving, selling and storing those that stand there.
#pragma once

class FixedObject;
class Game;

namespace placing {

void insert(Game& game, FixedObject* object);  // offers a new object, which follows the finger
void refreshOffer(const Game& game);           // the offered object is red while the player cannot have it
void select(Game& game);                       // waits for the player to tap an object to move
void edit(Game& game, FixedObject* object);    // this object follows the finger
void confirmMove(Game& game, FixedObject* object);
void end(Game& game);     // takes back what is not confirmed
void cancel(Game& game);  // the same with a sound

void pressed(Game& game, FixedObject* object, int tag);  // a button of the object's own menu

}  // namespace placing

// Placing new objects, and moving, selling and storing objects that are already placed.
#pragma once

class FixedObject;
class Game;

namespace placing {

void insert(Game& game, FixedObject* object);  // lets the player drag a new object to its place
void refreshOffer(const Game& game);           // colours the new object red if the player can't get it
void select(Game& game);                       // lets the player choose an object to move
void edit(Game& game, FixedObject* object);    // lets the player move this object
void confirmMove(Game& game, FixedObject* object);
void end(Game& game);     // ends placing and moving, and undoes what is not confirmed
void cancel(Game& game);  // like `end`, with a sound

void pressed(Game& game, FixedObject* object, int tag);  // handles a button of the object's menu

}  // namespace placing

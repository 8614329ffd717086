// Requests to the server for the player's actions on placed objects.
#pragma once

class FixedObject;
class FixedObjectCook;
class FixedObjectGrow;
class FixedObjectKeepTable;
class FixedObjectNormal;

namespace actions {

// Places a bought or stored object. Replaces the tile `under` the object, if there is one.
void install(FixedObject* object, FixedObject* under = nullptr);
void completeInstall(FixedObject* object);
void installAll(FixedObject* object);  // covers the whole floor or all walls with this tile

void edit(FixedObject* object);  // reports the new place and direction of a moved object
void change(FixedObject* object, FixedObject* under);  // reports a move that replaces the tile `under`
void sell(FixedObject* object);
void putAway(FixedObject* object);  // moves the object to the inventory

void harvest(FixedObjectGrow* plot);
void growInstantly(FixedObjectGrow* plot);
void startCook(FixedObjectCook* stove);
void cookInstantly(FixedObjectCook* stove);
void harvest(FixedObjectCook* stove);
void harvestTouchReward(FixedObjectNormal* object);
void settleSales(FixedObjectKeepTable* table);
void sellFood(FixedObjectKeepTable* table);  // sells all food on the table at once; this costs coupons

// --- Help between buddies
void requestCare(FixedObjectGrow* plot);
void acceptCare(FixedObjectGrow* plot);
void requestCrew(FixedObjectCook* stove);
void acceptCrew(FixedObjectCook* stove);
void rejectCrew(FixedObjectCook* stove);

}  // namespace actions

// The player's actions on placed objects. An action changes the object and the player's balances at once,
// sends a request, and takes the change back when the server refuses or never answers. Until the answer
// comes, the object accepts no other action.
#pragma once

class FixedObject;
class FixedObjectCook;
class FixedObjectGrow;
class FixedObjectKeepTable;
class FixedObjectNormal;

namespace actions {

// Places a new object, or one from the inventory. It may replace the object `under` it.
void install(FixedObject* object, FixedObject* under = nullptr);
void completeInstall(FixedObject* object);
void installAll(FixedObject* object);  // fills the area with copies

void edit(FixedObject* object);  // moves or turns the object
void change(FixedObject* object, FixedObject* under);
void sell(FixedObject* object);
void putAway(FixedObject* object);  // moves the object to the inventory

void harvest(FixedObjectGrow* plot);
void growInstantly(FixedObjectGrow* plot);
void startCook(FixedObjectCook* stove);
void cookInstantly(FixedObjectCook* stove);
void harvest(FixedObjectCook* stove);
void harvestTouchReward(FixedObjectNormal* object);
void settleSales(FixedObjectKeepTable* table);
void sellFood(FixedObjectKeepTable* table);  // sells all food on the table, for coupons

// Buddies help each other: care on the farm, crews at the stoves.
void requestCare(FixedObjectGrow* plot);
void acceptCare(FixedObjectGrow* plot);
void requestCrew(FixedObjectCook* stove);
void acceptCrew(FixedObjectCook* stove);
void rejectCrew(FixedObjectCook* stove);

}  // namespace actions

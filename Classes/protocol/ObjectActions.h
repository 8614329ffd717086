// What the player does to a placed object. Each changes the object and the player's balances at once, sends
// its request, and takes the change back when the server refuses or never answers. While the request is under
// way, the object takes no second one.
#pragma once

class FixedObject;
class FixedObjectCook;
class FixedObjectGrow;
class FixedObjectKeepTable;
class FixedObjectNormal;

namespace actions {

// A new object, or one from the inventory, where it has just been placed; it may replace the one below.
void install(FixedObject* object, FixedObject* under = nullptr);
void completeInstall(FixedObject* object);
void installAll(FixedObject* object);  // fills the area with copies

void edit(FixedObject* object);  // moved or turned; it may replace the one below
void change(FixedObject* object, FixedObject* under);
void sell(FixedObject* object);
void putAway(FixedObject* object);  // into the inventory

void harvest(FixedObjectGrow* plot);
void growInstantly(FixedObjectGrow* plot);
void startCook(FixedObjectCook* stove);
void cookInstantly(FixedObjectCook* stove);
void harvest(FixedObjectCook* stove);
void harvestTouchReward(FixedObjectNormal* object);
void settleSales(FixedObjectKeepTable* table);
void sellFood(FixedObjectKeepTable* table);  // all that is left on it, for coupons

// Buddies help each other: care on the farm, crews at the stoves.
void requestCare(FixedObjectGrow* plot);
void acceptCare(FixedObjectGrow* plot);
void requestCrew(FixedObjectCook* stove);
void acceptCrew(FixedObjectCook* stove);
void rejectCrew(FixedObjectCook* stove);

}  // namespace actions

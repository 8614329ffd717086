// What the game scene asks of its server besides actions on single objects (ObjectActions.h). The answers go
// straight into the player's data, the areas and the notifications.
#pragma once

#include <string>
#include <vector>

class FixedObject;

namespace requests {

void login();                           // fills the own farm and restaurant
void visit(const std::string& userId);  // those of a buddy
void resynchronise();                   // after a while in the background
void saveSales();                       // what guests have bought meanwhile

void getPhotos(const std::vector<std::string>& userIds);
void getNotify();
void getRequestInfo(const std::string& userId);  // who has asked for care and crews

void batchHarvest();
void batchCharge();      // for coupons
void batchChargeHelp();  // for items of buddies

void buyExpand(int expandNo);
void addBuddy(const std::string& userId);

void startMission(int no);
void getMissionInfo(int no);
void getCompleteMission();
void getCompleteAward();
void getCompleteDailySubMission();
void startEventMission();
void getCompleteEventMission();
void evaluateGame();

}  // namespace requests

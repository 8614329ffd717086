// What the game scene asks of its server besides actions on single objects (ObjectActions.h). The answers go
// straight into the player's data, the areas and the notifications.
#pragma once

#include <functional>
#include <string>
#include <vector>

class BaseLayer;
struct PurchaseInfo;

namespace requests {

void login();                           // fills the own farm and restaurant
void visit(const std::string& userId);  // those of a buddy
void resynchronise();                   // after a while in the background
void catchUp();                         // the same, unseen: when the screen may lack something
void saveSales();                       // what guests have bought meanwhile

void getPhotos(const std::vector<std::string>& userIds);  // those that are newer than ours
void getNotify();
void greetNewDay();                              // asks for news once a new day has begun
void getRequestInfo(const std::string& userId);  // who has asked for care and crews

void batchHarvest(const std::function<void()>& harvested = [] {});
void batchCharge();      // for coupons
void batchChargeHelp();  // for items of buddies

void buyExpand(int expandNo);
void buyItem(int itemNo);
void tradeCollection(int no, const std::function<void(int rewardType, int value)>& traded);
// Records what the store has sold, for the player or the buddy it was bought for; the store forgets the
// purchase when that has worked. `retry` may take a refusal on itself, to ask again later.
void buyCharge(const PurchaseInfo& purchase, BaseLayer* shop, const std::function<bool()>& retry = nullptr);
void getOfferWallRewards();  // coupons earned outside the game, where that is offered
void addBuddy(const std::string& userId);
void sellMaterial(int materialNo, int count);

void startMission(int no);
void getMissionInfo(int no);
void getCompleteMission();
void getCompleteAward();
void startEventMission();
void getCompleteEventMission();
void collectMissedRewards();  // those whose answer got lost with the last scene
void evaluateGame();

}  // namespace requests

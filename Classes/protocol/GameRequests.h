// The requests of the game scene, besides those about single objects (ObjectActions.h). The answers go
// straight into the player's data, the areas and the notices.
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
void catchUp();                         // the same without a wheel, once no change is under way
void saveSales();                       // reports what guests have bought

void getPhotos(const std::vector<std::string>& userIds);  // those that are newer than ours
void getNotify();
void greetNewDay();                              // calls getNotify when a new day has begun
void getRequestInfo(const std::string& userId);  // which buddies offer care and crews

void batchHarvest(const std::function<void()>& harvested = [] {});
void batchCharge();      // for coupons
void batchChargeHelp();  // for items of buddies

void buyExpand(int expandNo);
void buyItem(int itemNo);
void tradeCollection(int no, const std::function<void(int rewardType, int value)>& traded);
// Reports what was bought in the store, for the player or for a buddy. When the server has credited it, the
// store is told to forget the purchase. After a refusal `retry` is called: with true it tries again later,
// and the player is not told.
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

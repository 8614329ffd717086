// The requests of the game scene, except those about single objects (ObjectActions.h). Their answers change
// the player's data, the areas and the notices.
#pragma once

#include <functional>
#include <string>
#include <vector>

class BaseLayer;
struct PurchaseInfo;

namespace requests {

void login();                           // loads the player's farm and restaurant
void visit(const std::string& userId);  // loads a buddy's farm and restaurant
void resynchronise();                   // updates the game after a return from the background
void catchUp();                         // does the same without a wheel, when no change is under way
void saveSales();                       // reports what guests have bought

void getPhotos(const std::vector<std::string>& userIds);  // gets photos that are newer than the stored ones
void getNotify();
void greetNewDay();                              // calls getNotify when a new day has begun
void getRequestInfo(const std::string& userId);  // gets the buddies' offers of care and crews

void batchHarvest(const std::function<void()>& harvested = [] {});
void batchCharge();      // refills the batch harvests for coupons
void batchChargeHelp();  // refills them for items

void buyExpand(int expandNo);
void buyItem(int itemNo);
void tradeCollection(int no, const std::function<void(int rewardType, int value)>& traded);
// Reports a product that was paid in the store, for the player or for a buddy. When the server has credited
// the product, the store deletes the purchase. After a refusal `retry` is called. If it returns true, it
// tries again later and the player is not told.
void buyCharge(const PurchaseInfo& purchase, BaseLayer* shop, const std::function<bool()>& retry = nullptr);
void getOfferWallRewards();  // coupons that were earned outside the game
void addBuddy(const std::string& userId);
void sellMaterial(int materialNo, int count);

void startMission(int no);
void getMissionInfo(int no);
void getCompleteMission();
void getCompleteAward();
void startEventMission();
void getCompleteEventMission();
void collectMissedRewards();  // asks again for rewards whose answer was lost
void evaluateGame();

}  // namespace requests

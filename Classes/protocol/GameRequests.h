// The game scene's requests to the server, except the actions in ObjectActions.h.
#pragma once

#include <functional>
#include <string>
#include <vector>

class BaseLayer;
struct PurchaseInfo;

namespace requests {

void login();                           // loads the player's farm and restaurant
void visit(const std::string& userId);  // loads another player's farm and restaurant
void resynchronise();                   // updates the game after a return from the background
void catchUp();                         // updates the game without a wheel, as soon as no change is under way
void saveSales();                       // reports what guests have bought

void getPhotos(const std::vector<std::string>& userIds);  // gets photos that are newer than the stored ones
void getNotify();
void greetNewDay();                              // calls getNotify when a new day has begun
void getRequestInfo(const std::string& userId);  // gets the buddies' offers to help the player `userId`

void batchHarvest(const std::function<void()>& harvested = [] {});
void batchCharge();      // buys more batch harvests with coupons
void batchChargeHelp();  // trades items for more batch harvests

void buyExpand(int expandNo);
void buyItem(int itemNo);
void tradeCollection(int no, const std::function<void(int rewardType, int value)>& traded);
// Reports a product that was paid for with money, for the player or for a buddy. After a refusal, calls
// `retry`. If `retry` itself reports the purchase again, it returns true, and the player is not told.
void buyCharge(const PurchaseInfo& purchase, BaseLayer* shop, const std::function<bool()>& retry = nullptr);
void getOfferWallRewards();  // gets coupons that the player has earned outside the game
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

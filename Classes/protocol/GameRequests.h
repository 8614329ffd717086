// The game scene's requests to the server, except those about a single object.
#pragma once

#include <functional>
#include <string>
#include <vector>

class BaseLayer;
struct PurchaseInfo;

namespace requests {

void login();                           // loads the player's farm and restaurant
void visit(const std::string& userId);  // loads another player's farm and restaurant

// These fetch the player's balances, inventories and buddies anew.
void resynchronise();  // after a return from the background
void catchUp();        // during play; waits for the answers to recent changes

void saveSales();  // reports what guests have bought

void getPhotos(const std::vector<std::string>& userIds);  // gets photos that are newer than the stored ones
void getNotify();                                         // gets news, such as presents and finished help
void greetNewDay();                                       // gets the news if a new day has begun
void getRequestInfo(const std::string& userId);           // gets the offers to help the player `userId`

void batchHarvest(const std::function<void()>& harvested = [] {});
void batchCharge();      // buys more batch harvests with coupons
void batchChargeHelp();  // trades items for more batch harvests

void buyExpand(int expandNo);
void buyItem(int itemNo);
void tradeCollection(int no, const std::function<void(int rewardType, int value)>& traded);
// Reports a product that was paid for with money. After a refusal, calls `retry`, which returns true if it
// will report the purchase again.
void buyCharge(const PurchaseInfo& purchase, BaseLayer* shop, const std::function<bool()>& retry = nullptr);
void getOfferWallRewards();  // gets coupons that the player has earned with advertisers' offers
void addBuddy(const std::string& userId);
void sellMaterial(int materialNo, int count);

void startMission(int no);
void getMissionInfo(int no);
void getCompleteMission();
void getCompleteAward();
void startEventMission();
void getCompleteEventMission();
void collectMissedRewards();  // asks again for lost answers with rewards of missions, awards and mini-games
void evaluateGame();

}  // namespace requests

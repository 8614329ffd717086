// Calls into the application's platform layer.
#pragma once

#include <cstdint>
#include <string>

int getNetworkStatePLT();
std::string getPhoneNumberPLT();
std::string getUUIDPLT();
std::string getSignInProofPLT(int type, const std::string& id);  // empty if the player is not signed in
std::string getAppVersionNamePLT();
int getDataVersionPLT();  // the version of the data shipped with the application
int getMarketIdPLT();
int getSocialTypePLT();
bool isPublisherEdition();  // social type 2: the publisher's own platform
bool isKakaoEdition();      // social type 3
int getPushTypePLT();
int64_t getFreeMemoryPLT();
int64_t getTotalMemoryPLT();

void startProgressWheelPLT();
void endProgressWheelPLT();
void startProgressBarPLT();
void endProgressBarPLT();
void setProgressBarValuePLT(int value);
void showToastPLT(const std::string& text);
void showEndDialogPLT();  // asks the player whether to leave the game
void openURLPLT(const std::string& url);
void showLivsOpsPopUp();
void setSleepMode(int flag);

void traceUserSetIdPLT(const std::string& userId);
void traceUserFirstTimePLT(const std::string& event);
void traceUserRetentionPLT(const std::string& event);
void traceUserBuyPLT(const std::string& event);

// Buys an item in the platform's store or, in the publisher's edition, from the publisher.
void purchasePLT(int itemNo, int price, bool gift);
void consumeFromInvenPLT(const std::string& orderId);  // tells the store that the player has the item
bool isConsumeAsyncEndPLT();
std::string getUncompletePurchaseListPLT();

// Calls into the application's platform layer. A missing method never fails: it gives the value named here,
// or does nothing.
#pragma once

#include <cstdint>
#include <string>

int getNetworkStatePLT();  // missing: -1
std::string getPhoneNumberPLT();
std::string getUUIDPLT();
std::string getSignInProofPLT(int type, const std::string& id);  // empty where the platform layer has none
std::string getAppVersionNamePLT();
int getDataVersionPLT();  // of the data shipped with the application
int getMarketIdPLT();
int getSocialTypePLT();
bool isPublisherEdition();  // social type 2: the edition publisher's platform
bool isKakaoEdition();      // social type 3
int getPushTypePLT();

void startProgressWheelPLT();
void endProgressWheelPLT();
void startProgressBarPLT();
void endProgressBarPLT();
void setProgressBarValuePLT(int value);
void showToastPLT(const std::string& text);
void openURLPLT(const std::string& url);
void showLivsOpsPopUp();
void setSleepMode(int flag);

void traceUserSetIdPLT(const std::string& userId);
void traceUserFirstTimePLT(const std::string& event);
void traceUserRetentionPLT(const std::string& event);
void traceUserBuyPLT(const std::string& event);

// In the publisher's edition purchases go to the publisher, and the store is never asked.
void purchasePLT(int itemNo, int price, bool gift);
void consumeFromInvenPLT(const std::string& orderId);
bool isConsumeAsyncEndPLT();  // missing: true, or the login would wait for ever
std::string getUncompletePurchaseListPLT();

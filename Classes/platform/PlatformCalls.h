// Calls into the application's platform layer. If a method is missing there, the call does nothing or returns
// 0, an empty text or the value named here.
#pragma once

#include <cstdint>
#include <string>

int getNetworkStatePLT();  // -1 if the method is missing
std::string getPhoneNumberPLT();
std::string getUUIDPLT();
std::string getSignInProofPLT(int type, const std::string& id);  // may be empty
std::string getAppVersionNamePLT();
int getDataVersionPLT();  // the version of the data shipped with the application
int getMarketIdPLT();
int getSocialTypePLT();
bool isPublisherEdition();  // social type 2: the publisher's own platform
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

// In the publisher's edition, purchases go to the publisher instead of the platform's store.
void purchasePLT(int itemNo, int price, bool gift);
void consumeFromInvenPLT(const std::string& orderId);
bool isConsumeAsyncEndPLT();  // true if the method is missing, so that the login does not wait for ever
std::string getUncompletePurchaseListPLT();

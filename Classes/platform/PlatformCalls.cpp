#include "platform/PlatformCalls.h"

#include "app/GameAdaptor.h"
#include "engine/base/Log.h"
#include "engine/services/Http.h"
#include "engine/services/Native.h"
#include "platform/Zeph.h"

namespace {

constexpr const char* kClass = "lib/tarvane/mg3/videz/MG3Helper";

int askInt(const char* method, int missing = 0) {
  return Native::Call(kClass, method, "()I").runInt(missing);
}
void tell(const char* method) { Native::Call(kClass, method, "()V").run(); }
void tell(const char* method, const std::string& text) {
  Native::Call(kClass, method, "(Ljava/lang/String;)V").arg(text).run();
}

std::string askShortText(const char* method) {
  return Native::Call(kClass, method, "()[B").runBytes().value_or("");
}

}  // namespace

int getNetworkStatePLT() { return askInt("getNetworkState", -1); }
std::string getPhoneNumberPLT() { return askShortText("getPhoneNumber"); }
std::string getUUIDPLT() { return askShortText("getUUID"); }
std::string getSignInProofPLT(int type, const std::string& id) {
  return Native::Call(kClass, "getSignInProof", "(ILjava/lang/String;)Ljava/lang/String;")
      .arg(type)
      .arg(id)
      .runText()
      .value_or("");
}
std::string getAppVersionNamePLT() { return askShortText("getAppVersionName"); }
int getDataVersionPLT() { return askInt("getDataVersion"); }
int getMarketIdPLT() { return askInt("getMarketId"); }
int getSocialTypePLT() { return askInt("getSocialType"); }
bool isPublisherEdition() { return getSocialTypePLT() == 2; }
bool isKakaoEdition() { return getSocialTypePLT() == 3; }
int getPushTypePLT() { return askInt("getPushType"); }
int64_t getFreeMemoryPLT() { return Native::Call(kClass, "getFreeMemory", "()J").runLong(); }
int64_t getTotalMemoryPLT() { return Native::Call(kClass, "getTotalMemory", "()J").runLong(); }

void startProgressWheelPLT() { tell("startProgressWheel"); }
void endProgressWheelPLT() { tell("endProgressWheel"); }
void startProgressBarPLT() { tell("startProgressBar"); }
void endProgressBarPLT() { tell("endProgressBar"); }
void setProgressBarValuePLT(int value) {
  Native::Call(kClass, "setProgressBarValue", "(I)V").arg(value).run();
}
void showToastPLT(const std::string& text) { tell("showToast", text); }
void showEndDialogPLT() { tell("showEndDialog"); }
void openURLPLT(const std::string& url) {
  if (isWebAddress(url)) tell("openURL", url);
}
void showLivsOpsPopUp() { tell("showLiveOpsPopUp"); }
void setSleepMode(int flag) { Native::Call(kClass, "setSleepMode", "(I)V").arg(flag).run(); }

void traceUserSetIdPLT(const std::string& userId) {
  logLine("user id transmission");  // the id itself stays out of the log
  tell("traceUserSetId", userId);
}
void traceUserFirstTimePLT(const std::string& event) { tell("traceUserFirstTime", event); }
void traceUserRetentionPLT(const std::string& event) { tell("traceUserRetention", event); }
void traceUserBuyPLT(const std::string& event) { tell("traceUserBuy", event); }

void purchasePLT(int itemNo, int price, bool gift) {
  if (isPublisherEdition()) return Zeph::customPurchase(itemNo, price, gift);
  Native::Call call(kClass, "purchase", "(II)V");
  call.arg(itemNo).arg(price).run();
  if (!call) GameAdaptor::FailInAppPurchaseFromMarket();
}

void consumeFromInvenPLT(const std::string& orderId) {
  if (!isPublisherEdition()) tell("requestCompletePurchase", orderId);
}

bool isConsumeAsyncEndPLT() {
  if (isPublisherEdition()) return true;
  return Native::Call(kClass, "isConsumeAsyncEnd", "()Z").runBool(true);
}

std::string getUncompletePurchaseListPLT() {
  if (isPublisherEdition()) return {};
  return Native::Call(kClass, "getUncompletePurchaseList", "()[B").runBytes().value_or("");
}

// The game's calls for device values, busy wheel, loading bar, store and analytics.
#include <SDL.h>

#include <cstdio>
#include <random>

#include "Classes/core/Contract.h"
#include "Classes/core/PlatformIds.h"
#include "engine/base/Log.h"
#include "engine/base/Value.h"
#include "host/platform/Desktop.h"
#include "host/platform/Platform.h"
#include "server/StoreReceipt.h"

namespace {

constexpr const char* kClass = "lib/tarvane/mg3/videz/MG3Helper";
constexpr const char* kPurchases = "lib/tarvane/mg3/videz/jni/InAppPurchaseJNI";
constexpr const char* kVersion = "1.0.1";
constexpr int kMarket = 4, kPush = 1;

std::string deviceId(Platform& platform) {
  Json::Value device = platform.load("device");
  std::string id = Value::text(device, "id");
  if (!id.empty()) return id;
  std::random_device random;
  char text[40];
  snprintf(text, sizeof text, "%08x-%08x-%08x", random(), random(), random());
  device["id"] = text;
  platform.save("device", device);
  return text;
}

// Proves to the game's servers that the player with this id is signed in on this device.
std::string proofOf(Platform& platform, int type, const std::string& id) {
  const bool isPublishers = id.starts_with(kPublishersId);
  const char* others = isPublishers ? "publisher" : "kakao";
  const char* service = type == kConfirmGoogle ? "google" : type == kConfirmFacebook ? "facebook" : others;
  const std::string name = isPublishers ? id.substr(std::string(kPublishersId).size()) : id;
  if (platform.account(service) != name) return "";
  return proveSignIn(platform.options().storeKey, type, id, platform.options().serverClock());
}

void purchase(Platform& platform, int item) {
  Question question;
  question.title = "Store";
  question.text = "This store is a stand-in: nothing is charged.";
  question.buttons = {"Buy", "Cancel"};
  question.answer = [&platform, item](int button, const std::string&) {
    if (button != 0) {
      platform.machine().call(kPurchases, "nativeOnFailPurchase");
      return;
    }
    Purchase bought = platform.store().buy(item, "mg3_item_" + std::to_string(item));
    platform.machine().call(kPurchases, "nativeOnCompletePurchase", std::to_string(bought.item),
                            bought.product, bought.phone, bought.order, bought.data, bought.signature);
  };
  platform.ask(std::move(question));
}

// Shows the offer of the day if the file offer.json has one: {"text": ..., "link": {"type": 1, "no": 201}}.
void showOffer(Platform& platform) {
  Json::Value offer = platform.load("offer");
  if (Value::text(offer, "text").empty()) return;
  Question question;
  question.title = "Today";
  question.text = Value::text(offer, "text");
  question.buttons = {"Look", "Later"};
  question.answer = [&platform, link = Value::write(Value::member(offer, "link"))](int button,
                                                                                   const std::string&) {
    if (button == 0) platform.machine().call(kClass, "nativeLivsOpsDeepLink", link);
  };
  platform.ask(std::move(question));
}

void trace(const std::string& event) { platformLog(LogPriority::Info, "Analytics", "%s", event.c_str()); }

}  // namespace

void addHelper(Platform& platform) {
  Machine& machine = platform.machine();
  Overlay& overlay = platform.overlay();

  machine.add(kClass, "getNetworkState", [] { return getNetworkState(); });
  machine.add(kClass, "getPhoneNumber", [] { return ByteArray(); });
  machine.add(kClass, "getUUID", [id = deviceId(platform)] { return ByteArray{id}; });
  machine.add(kClass, "getSignInProof",
              [&platform](int type, std::string id) { return proofOf(platform, type, id); });
  machine.add(kClass, "getAppVersionName", [] { return ByteArray{kVersion}; });
  machine.add(kClass, "getDataVersion", [&platform] { return platform.options().dataVersion; });
  machine.add(kClass, "getMarketId", [] { return kMarket; });
  machine.add(kClass, "getSocialType", [&platform] { return platform.options().edition; });
  machine.add(kClass, "getPushType", [] { return kPush; });
  machine.add(kClass, "getFreeMemory", [] { return getFreeMemoryBytes(); });
  machine.add(kClass, "getTotalMemory", [] { return getTotalMemoryBytes(); });

  machine.add(kClass, "startProgressWheel", [&overlay] { overlay.showWheel(true); });
  machine.add(kClass, "endProgressWheel", [&overlay] { overlay.showWheel(false); });
  machine.add(kClass, "startProgressBar", [&overlay] { overlay.showBar(true); });
  machine.add(kClass, "endProgressBar", [&overlay] { overlay.showBar(false); });
  machine.add(kClass, "setProgressBarValue", [&overlay](int percent) { overlay.setBar(percent); });
  machine.add(kClass, "showToast", [&overlay](std::string text) { overlay.showToast(text); });
  machine.add(kClass, "showEndDialog", [&platform] { platform.answer(kClass, "nativeEndDialog"); });
  machine.add(kClass, "openURL", [&platform](std::string address) { platform.openAddress(address); });
  machine.add(kClass, "showLiveOpsPopUp", [&platform] { showOffer(platform); });
  machine.add(kClass, "setSleepMode", [](int allowed) {
    if (allowed) return SDL_EnableScreenSaver();
    SDL_DisableScreenSaver();
  });

  machine.add(kClass, "traceUserSetId",
              [](std::string) { trace("signed in"); });  // the player's id stays out of the log
  for (const char* name : {"traceUserFirstTime", "traceUserRetention", "traceUserBuy"}) {
    machine.add(kClass, name, [](std::string event) { trace(event); });
  }

  machine.add(kClass, "purchase", [&platform](int item, int) { purchase(platform, item); });
  machine.add(kClass, "requestCompletePurchase",
              [&platform](std::string order) { platform.store().finish(order); });
  machine.add(kClass, "isConsumeAsyncEnd", [] { return true; });
  machine.add(kClass, "getUncompletePurchaseList",
              [&platform] { return ByteArray{platform.store().getUnfinished()}; });
}

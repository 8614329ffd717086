#include "platform/Zeph.h"

#include "app/GameAdaptor.h"
#include "core/GCTextDb.h"
#include "core/MyUtil.h"
#include "data/DataManager.h"
#include "data/User.h"
#include "engine/base/Log.h"
#include "engine/base/Value.h"
#include "gamecenter/core/GCGameCenterInfo.h"
#include "gamecenter/core/ServerSettings.h"
#include "gamecenter/login/GCWithdrawLayer.h"
#include "platform/Facebook.h"
#include "platform/Kakao.h"
#include "platform/PlatformCalls.h"
#include "platform/QVHubstripUtil.h"
#include "scene/Game.h"

namespace {

struct Product {
  int itemNo;
  const char* date;
  int amount;
};

constexpr Product kProducts[] = {
    {200, "20140910", 60},   {201, "20140910", 150},  {202, "20140910", 300},  {203, "20140910", 890},
    {204, "20140910", 1590}, {205, "20140910", 2990}, {206, "20140905", 60},   {207, "20140905", 150},
    {208, "20140905", 300},  {209, "20140905", 890},  {210, "20140905", 1590}, {211, "20140905", 2990},
    {212, "20140910", 5},    {213, "20140910", 10},   {214, "20140910", 15},   {215, "20140910", 20},
    {216, "20140910", 50},   {217, "20140910", 100},  {218, "20140910", 200},  {219, "20140910", 250},
    {220, "20140910", 350},  {221, "20140910", 400},  {222, "20140910", 450},  {223, "20140910", 500},
    {224, "20140910", 1000}, {225, "20140910", 1150}, {226, "20140910", 1350}, {227, "20140910", 2000},
    {228, "20140910", 3000}, {229, "20140910", 5000}};

constexpr const char *kSignedIn = R"({"status":0})", *kNobody = R"({"status":-1})";
constexpr int kUseTheButton = 134, kOptions = 76, kLinkAccount = 239;

std::string productId(const Product& product) {
  return fmtStr("zor_%s_%deggtwd", product.date, product.amount);
}

void onCustomPurchase(bool success, const std::string& tradeNumber, const std::string& productId,
                      const std::string& payload) {
  if (!success) return GameAdaptor::FailInAppPurchaseFromMarket();
  GameAdaptor::CompleteInAppPurchaseFromMarket(std::to_string(Zeph::getItemNo(productId)), productId,
                                               getPhoneNumberPLT(), tradeNumber, "", payload);
}

}  // namespace

Zeph& Zeph::Instance() {
  static Zeph zeph;
  return zeph;
}

Zeph::Zeph() {
  QVHubstripUtil::Callbacks callbacks;
  callbacks.login = [this](const std::string& id, const std::string& name) { loginCallback(id, name); };
  callbacks.nicknameChanged = [this](const std::string& nickname) { SetCurrUserNickname(nickname); };
  callbacks.customPurchase = onCustomPurchase;  // for the answer to a purchase from before a restart
  QVHubstripUtil::initHubStripLib(ServerSettings::publisherKey(), "zh-tw", getAppVersionNamePLT() == "8.0.0",
                                  callbacks);
  QVHubstripUtil::setupButtonPosition(10, 5);
}

void Zeph::Login(const SocialResult& result, const SocialFailure& failure) {
  const int number = wait(std::make_unique<BridgeListener>(result, failure));
  if (!user_.user_id.empty()) return answerLater(number, kSignedIn);
  if (offered_) return showToastPLT(gcText(kUseTheButton));
  if (hasDeclined_) answerLater(number, kNobody);
}

void Zeph::OfferSignIn(bool offered) {
  if (std::exchange(offered_, offered) != offered_) HideButton(!offered_);
}

void Zeph::loginCallback(const std::string& accountId, const std::string& nickname) {
  user_ = {};
  hasDeclined_ = accountId.empty();
  if (hasDeclined_) return OnError(kNobody);
  user_.user_id = accountId;
  user_.nickname = nickname;
  user_.message_blocked = true;
  const bool isFirst = latest_.empty(), isOther = std::exchange(latest_, accountId) != accountId;
  const bool isLinking = offered_ && Game::getInstance(), isPlaying = !offered_ && Game::getInstance();
  if (!isPlaying || !isFirst) HideButton(true);  // otherwise the HUD shows and hides it
  offered_ = false;
  // Guests stay in their own game, which this account doesn't keep yet.
  if (isPlaying && GCGameCenterInfo::Instance().GetGuestStatus())
    showToastPLT(DataManager::uiText(kOptions) + ": " + DataManager::uiText(kLinkAccount));
  if (isFirst || isLinking) return OnComplete(kSignedIn);
  if (isOther) switchAccount();
  GameAdaptor::ReLogin();
}

void Zeph::HideButton(bool hide) { QVHubstripUtil::hideButton(hide); }

void Zeph::ClearAllFriendList() {
  friends_.clear();
  appFriends_.clear();
}

int Zeph::getItemNo(const std::string& id) {
  for (const Product& product : kProducts) {
    if (productId(product) == id) return product.itemNo;
  }
  return 0;
}

std::string Zeph::getPid(int itemNo) {
  for (const Product& product : kProducts) {
    if (product.itemNo == itemNo) return productId(product);
  }
  return {};
}

void Zeph::Friends(const SocialResult& result) {
  ClearAllFriendList();
  wait(makeFriendsListener(result));
  ZephFriends();
}

void Zeph::ZephFriends() { ZephFriendsCallback(QVHubstripUtil::getFriendData()); }

void Zeph::ZephFriendsCallback(const std::vector<std::string>& texts) {
  Json::Value answer;
  answer["status"] = 0;
  answer["friends_info"] = answer["app_friends_info"] = Json::arrayValue;
  constexpr size_t kLeading = 3, kGroup = 4;
  for (size_t i = kLeading; i + kGroup <= texts.size(); i += kGroup) {
    Json::Value user;
    user["user_id"] = texts[i];
    user["nickname"] = texts[i + 1];
    user["profile_image_url"] = texts[i + 2];
    user["hashed_talk_user_id"] = "";
    user["message_blocked"] = true;
    answer[texts[i + 3] == "1" ? "app_friends_info" : "friends_info"].append(user);
  }
  logLine("ZEPH ONCOMPLETE");
  OnComplete(Value::write(answer));
}

void Zeph::customPurchase(int itemNo, int, bool gift) {
  const ChargeData* charge = DataManager::Instance().getChargeData(itemNo);
  const std::string product = getPid(itemNo);
  if (!charge || product.empty()) return GameAdaptor::FailInAppPurchaseFromMarket();
  std::string payload = fmtStr("%d-%s-%d-%s-%d", getMarketIdPLT(), getAppVersionNamePLT().c_str(),
                               gift ? 2 : 1, LoginUser::Instance().getID().c_str(), itemNo);
  if (gift) payload += "-" + BuddyUser::Instance().getID();
  Instance();  // starts Zeph if it has not started yet
  logLine("ZEPH::customPurchase()");
  QVHubstripUtil::customPurchase({getUUIDPLT(), product, charge->getName(),
                                  std::to_string(static_cast<int>(charge->getCost())), "NT$", payload},
                                 onCustomPurchase);
}

void ZephService::Share(const SocialResult& result, const SocialFailure& failure) {
  Facebook::Instance().postStoryWithLogin(result, failure);
}

#include "gamecenter/login/GCCompletePurchaseLayer.h"

#include "app/GameAdaptor.h"
#include "app/InAppManager.h"
#include "data/DataManager.h"
#include "engine/base/Log.h"
#include "gamecenter/core/DimHelper.h"
#include "gamecenter/core/GCGameCenterInfo.h"
#include "gamecenter/core/GCMake.h"
#include "gamecenter/core/HttpClientHelper.h"
#include "gamecenter/login/GCLoginCenter.h"
#include "gamecenter/requests/GCRecords.h"
#include "gamecenter/widgets/GCLoadingCircle.h"
#include "platform/PlatformCalls.h"
#include "platform/SocialService.h"
#include "ui/NodeHelpers.h"

namespace {
constexpr int kText = 186;
constexpr float kPoll = 0.5f, kPatience = 10;
constexpr float kLessPatience = 1;
constexpr int kCredited = 1;
}  // namespace

Layer* GCCompletePurchaseLayer::Layer(const std::vector<PurchaseInfo>& purchases) {
  return gcMake<GCCompletePurchaseLayer>(purchases);
}

bool GCCompletePurchaseLayer::Init(const std::vector<PurchaseInfo>& purchases) {
  if (!Layer::init()) return false;
  LoadPVRCCZ("gc_update");
  GCLoadingCircle::Show();
  Node* sign = LabelSprite::createWithSpriteFrameName("gc_repurchase.png", DataManager::gameCenterText(kText),
                                                      LabelTypeManager::Instance()->labelType2);
  if (sign) {
    sign->setPosition(DimHelper::Instance().Center() - Point{0, 124});
    addChild(sign);
  }
  queue_.assign(purchases.begin(), purchases.end());
  logLine("CP: Start");
  ConsumePurchase();
  return true;
}

void GCCompletePurchaseLayer::ConsumePurchase() {
  waited_ = 0;
  schedule(&GCCompletePurchaseLayer::TryConsume, kPoll);
}
bool GCCompletePurchaseLayer::isEndPurchaseRefreshInven() { return isConsumeAsyncEndPLT(); }

void GCCompletePurchaseLayer::TryConsume(float) {
  waited_ += kPoll;
  if (!isEndPurchaseRefreshInven() && waited_ < kPatience) return;
  unschedule(&GCCompletePurchaseLayer::TryConsume);
  ProcessFrontPurchase();
}

void GCCompletePurchaseLayer::ProcessFrontPurchase() {
  if (queue_.empty()) return;
  current_ = queue_.front();
  queue_.pop_front();
  Json::Value request;
  const std::string& player = SocialService::Instance().GameID();
  request["user_id"] = current_.payerId.empty() ? player : current_.payerId;
  request["item_id"] = current_.itemNo;
  request["market_id"] = GameAdaptor::GetMarketId();
  request["phone"] = current_.phone;
  request["order_id"] = current_.orderId;
  request["pid"] = current_.productId;
  request["data"] = current_.data;
  request["sig"] = current_.signature;
  HttpClientHelper::SendUntilAnswered(GCGameCenterInfo::Instance().GetGameAddress() + "buy_charge.php",
                                      request, {this, &GCCompletePurchaseLayer::OnReceive}, patience_);
}

// A purchase that the server has not credited stays open in the app store, and the next login sends it again.
void GCCompletePurchaseLayer::OnReceive(const HttpResponse& response) {
  int code = 0;
  Json::Value answer;
  if (HttpClientHelper::ParseData(response, code, answer)) {
    logLine("CP PARSE OK");
    if (gcNumber(answer, "result") == kCredited) {
      logLine("CP REQ COM PURCHASE");
      InAppAdaptor::RequestCompletePurchase(current_);
    } else {
      logLine("CP ERROR FOM SERVER");
    }
  } else {
    patience_ = kLessPatience;
  }
  if (!queue_.empty()) return ConsumePurchase();
  logLine("CP START GAME");
  GCLoadingCircle::Hide();
  GCLoginCenter::startGame();
}

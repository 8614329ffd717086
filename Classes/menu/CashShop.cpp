#include "menu/CashShop.h"

#include "app/InAppManager.h"
#include "core/LanguageUtil.h"
#include "data/DataManager.h"
#include "data/User.h"
#include "engine/base/Log.h"
#include "platform/PlatformCalls.h"
#include "platform/Zeph.h"
#include "popup/TextPopups.h"
#include "protocol/GameRequests.h"
#include "scene/Game.h"
#include "ui/BaseLayer.h"

namespace {
constexpr int kLocalLanguage = 1;
constexpr float kRetryAfter = 5;
}  // namespace

CashPrice priceOf(const ChargeData& item) {
  const bool local =
      isPublisherEdition() || LanguageUtil::Instance().getCurrentLanguageType() == kLocalLanguage;
  return local ? CashPrice{false, item.getCost()} : CashPrice{true, item.getCostUSD()};
}

void dropUnsold(std::vector<int>& chargeNos) {
  if (isPublisherEdition()) std::erase_if(chargeNos, [](int no) { return Zeph::getPid(no).empty(); });
}

void CashShop::askToBuy(int chargeNo) {
  const User* receiver = gifts_ ? &BuddyUser::Instance() : nullptr;
  auto* question = PurchaseCheckPopup::create(&window_, nullptr, chargeNo, receiver);
  Popup::ask(&window_, question, [=, this](int button) {
    const ChargeData* item = DataManager::Instance().getChargeData(chargeNo);
    if (button != Popup::kYes || !item) return;
    const int price = static_cast<int>(priceOf(*item).amount);
    InAppManager::Instance().requestPurchase(&window_, this, chargeNo, price, gifts_);
  });
}

void CashShop::onCompletePurchase(const PurchaseInfo& purchase) {
  retried_ = false;
  purchase_ = purchase;
  record();
}

void CashShop::record() {
  requests::buyCharge(purchase_, &window_, [this] {
    if (!isPublisherEdition() || retried_) return false;
    retryCompletePurchaseWithDelay(kRetryAfter);
    return true;
  });
}

void CashShop::retryCompletePurchaseWithDelay(float seconds) {
  window_.ctrBtn(false);
  Node* game = Game::getInstance();  // the game's timers still run when the shop has closed
  (game ? game : &window_)
      ->scheduleOnce(
          "retry",
          [this, shop = Ptr<BaseLayer>(&window_)](float) {
            logLine("Retry CompletePurchase");
            window_.ctrBtn(true);
            retried_ = true;
            record();
          },
          seconds);
}

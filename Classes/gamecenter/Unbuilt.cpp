// Pages that are still to be built: asking for one gives none, and the player keeps the screen.
#include "gamecenter/login/GCNewGameAndContinueLayer.h"
#include "gamecenter/login/GCNoticeLayers.h"
#include "gamecenter/login/GCServerList.h"
#include "gamecenter/login/GCTermAgreeLayer.h"
#include "gamecenter/login/GCWithdrawLayer.h"
#include "gamecenter/pages/GCPages.h"
#include "gamecenter/pages/GCProfileEditLayer.h"
#include "gamecenter/widgets/GCLanguageChange.h"
#include "gamecenter/widgets/GCNoticePopups.h"

using std::string;
GCTermAgreeLayer* GCTermAgreeLayer::Layer(const Terms&, const Terms&) { return nullptr; }
GCNewGameAndContinueLayer* GCNewGameAndContinueLayer::Layer() { return nullptr; }
GCNoticePopupLayer* GCNoticePopupLayer::Layer(const std::vector<GCNotificationInfo>&, bool) {
  return nullptr;
}
GCTargetNoticeLayer* GCTargetNoticeLayer::Layer(const Callback<void()>&) { return nullptr; }
GCServerList* GCServerList::Layer(int) { return nullptr; }
GCWithdrawLayer* GCWithdrawLayer::Layer() { return nullptr; }
GCLogoutLayer* GCLogoutLayer::Layer(bool) { return nullptr; }
GCLanguageChange* GCLanguageChange::Layer() { return nullptr; }
GCTextNoticePopup* GCTextNoticePopup::Popup(const string&, const ItemCallback&) { return nullptr; }
GCCheckBoxNoticePopup* GCCheckBoxNoticePopup::Popup(const string&, const string&, const ItemCallback&) {
  return nullptr;
}
GCProfileEditLayer* GCProfileEditLayer::Layer(bool) { return nullptr; }
Layer* GCGameCenter::Layer(const string&) { return nullptr; }
Layer* GCCustomerCenter::Layer() { return nullptr; }
Layer* GCSocialCenter::Layer() { return nullptr; }
Layer* GCSendMessageLayer::Layer(const string&) { return nullptr; }
Layer* GCTodayFriendRecommendLayer::Layer() { return nullptr; }
Layer* GCAddFriendsListLayer::Layer() { return nullptr; }

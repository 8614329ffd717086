#include "gamecenter/pages/GCSharePage.h"

#include <algorithm>

#include "app/GameAdaptor.h"
#include "core/GCTextDb.h"
#include "core/TextFormat.h"
#include "data/DataManager.h"
#include "engine/base/Log.h"
#include "gamecenter/core/GCGameCenterInfo.h"
#include "gamecenter/core/GCMake.h"
#include "gamecenter/pages/GCAddFriendsLayer.h"
#include "gamecenter/pages/GCRewards.h"
#include "gamecenter/requests/GCSend.h"
#include "gamecenter/widgets/GCFrame.h"
#include "gamecenter/widgets/GCLoadingCircle.h"
#include "gamecenter/widgets/GCPopup.h"
#include "platform/Facebook.h"
#include "ui/NodeHelpers.h"

namespace {

constexpr int kShare = 24, kADay = 349, kShared = 350;
constexpr int kNoPlatform = -10000;  // Facebook::Status if the platform layer gave no readable answer

std::string text(int no) { return DataManager::gameCenterText(no); }

// Tells the server that the player has shared a story. `counted` gets the text to show: "Shared!", or the
// reason why the story does not count.
class CountRequest : public GCBaseFacebookShareHandler {
 public:
  explicit CountRequest(const Callback<void(const std::string&)>& counted) : counted_(counted) {}
  void OnOk() override { OnLimit(fillText(text(kShared), {""})); }
  void OnLimit(const std::string& message) override {
    counted_(message);
    removeFromParent();
  }

 private:
  Callback<void(const std::string&)> counted_;
};

}  // namespace

bool GCShareBar::Init() {
  const int aDay =
      std::max(1, GCGameCenterInfo::Instance().FacebookLimitPerDay());  // the limit is 0 while unknown
  AddSprite(this, "gc_subtable_reward_mini2.png", {});
  rewards_ = GCRewardBar::Bar(GCRewardKind::Sharing, "btn_reward_facebook_share", 368,
                              {fillText(text(kADay), {aDay}), kGCHeading});
  rewards_->setPosition(-268, 0);
  addChild(rewards_);
  AddMenu(this,
          {SpriteMenuItem("btn_facebook_share", text(kShare), LabelTypeManager::Instance()->labelType4,
                          {this, &GCShareBar::share})},
          {214, 0});
  return true;
}

void GCShareBar::share() {
  const Ptr<GCPatience> patience = GCPatience::On(this);
  const SocialResult done{this, [=, this](int result) {
                            patience->End();
                            requestReward(result);
                          }};
  const SocialFailure failed = [patience] {
    if (patience->End() && Facebook::Instance().Status() == kNoPlatform)
      AddGlobalPopup(GCPopup::Popup(gcText(kGCNetworkError)));
    return false;
  };
  Facebook::Instance().postStoryWithLogin(done, failed);
}

void GCShareBar::requestReward(int done) {
  const std::string& story = Facebook::Instance().PostID();
  if (done != 1 || story.empty()) return;
  logLine("FaceBook Post ID");  // the id is not logged, since it contains the player's account
  GameCenterServer::Instance().SendAlways(this, new CountRequest({this, &GCShareBar::showCounted}),
                                          GCMine({{"post_id", story}}));
}

void GCShareBar::showCounted(const std::string& message) {
  AddGlobalPopup(GCPopup::Popup(message));
  rewards_->Refresh();
}

GCFaceBookShareLayer* GCFaceBookShareLayer::Layer() { return gcMake<GCFaceBookShareLayer>(); }

bool GCFaceBookShareLayer::Init() {
  LoadPVRCCZ("gc_social");
  if (!buildWindow(text(kShare))) return false;
  auto* bar = gcMake<GCShareBar>();
  bar->setPosition(FromCentre(0, 119));
  addChild(bar);
  AddSprite(this, "backimage.png", FromCentre(0, -56));
  return true;
}

void GCFaceBookShareLayer::Close(Node* sender) {
  const Ptr<Node> alive = this;
  auto* tab = PageOf<GCAddFriendsLayer>(this);
  removeFromParent();
  if (tab) return tab->PageClosed(false);
  GameAdaptor::ReturnGame(false);
}

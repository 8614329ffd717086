#include "gamecenter/pages/GCMiniProfile.h"

#include <utility>

#include "app/GameAdaptor.h"
#include "core/Contract.h"
#include "core/GCTextDb.h"
#include "core/GCTextUtil.h"
#include "core/LanguageUtil.h"
#include "core/MyUtil.h"
#include "core/TextFormat.h"
#include "data/DataManager.h"
#include "engine/scene/Director.h"
#include "gamecenter/core/GCGameCenterInfo.h"
#include "gamecenter/core/GCMake.h"
#include "gamecenter/pages/GCMessages.h"
#include "gamecenter/pages/GCProfileCard.h"
#include "gamecenter/requests/GCCommonHandlers.h"
#include "gamecenter/requests/GCSend.h"
#include "gamecenter/widgets/GCFrame.h"
#include "gamecenter/widgets/GCLoadingCircle.h"
#include "gamecenter/widgets/GCPage.h"
#include "gamecenter/widgets/GCPopup.h"
#include "ui/MyView.h"
#include "ui/NodeHelpers.h"

namespace {
constexpr int kNotFound = 2;
constexpr int kTitle = 108, kRemove = 88, kAdd = 90, kMessage = 92, kVisit = 94;
constexpr int kDepth = 1000;
constexpr float kFriendDelay = 2;

class AddFriendRequest : public GCCommonAddFriendHandler {
 public:
  void OnOk() override {
    UpdateCurrHomeUserState();
    card()->FriendAdded();
    removeFromParent();
  }

 private:
  GCMiniProfileLayer* card() const { return static_cast<GCMiniProfileLayer*>(getParent()); }
};
}  // namespace

void showMiniProfile(const std::string& userId) {
  if (Scene* scene = Director::instance().getRunningScene()) GCMiniProfileHandler::Open(scene, userId);
}

void GCMiniProfileHandler::Open(Node* opener, const std::string& userId) {
  if (userId == SocialService::Instance().GameID() || isAdmin(userId)) return;
  const Json::Value language = LanguageUtil::Instance().getCurrentLanguageType();
  GameCenterServer::Instance().Send(opener, new GCMiniProfileHandler,
                                    GCMine({{"buddy_id", userId}, {"language_type", language}}));
}

void GCMiniProfileHandler::OnOk(const GCMiniProfile& profile) {
  Node* place = GCGameCenterInfo::Instance().GetMasterLayer();
  if (!place) place = Director::instance().getRunningScene();
  if (Layer* card = GCMiniProfileLayer::Layer(profile)) place->addChild(card, kDepth);
  removeFromParent();
}

void GCMiniProfileHandler::OnFail(int code) {
  AddGlobalPopup(GCPopup::Popup(gcText(kNotFound)));
  removeFromParent();
}

// --- The card

GCMiniProfileLayer* GCMiniProfileLayer::Layer(const GCMiniProfile& profile) {
  return gcMake<GCMiniProfileLayer>(profile);
}

bool GCMiniProfileLayer::Init(const GCMiniProfile& profile) {
  EndQuestion();
  LoadPVRCCZ("gc_profile");
  LoadPVRCCZ("gc_common_1");
  MenuItem* close = SpriteMenuItem("gc_share_btn_close", {this, &GCMiniProfileLayer::Close});
  if (!ColorLayer::init() || !close) return false;
  GCPage::shadeBehind(this);
  Sprite* table = AddSprite(this, "gc_table_miniprofile.png", FromCentre(0, 0));
  if (!table) return false;
  readPictureFromRight(table);
  profile_ = profile;
  AddTitle(this, "gc_title_miniprofile.png", DataManager::gameCenterText(kTitle), FromCentre(0, 186));

  GCProfileCard* card = GCProfileCard::Card(profile);
  card->setPosition(FromCentre(0, 4));
  addChild(card);
  AddSprite(this, "gc_lv_table_miniprofile.png", FromCentre(-171, 137));
  AddText(this, fillText(gcText(kGCLevel), {profile.level}), 17, kTitleColor, FromCentre(-171, 138), 0.5f,
          70);
  if (profile.user_lastlogin > 0) {
    AddText(this, gcText(kGCLastSeen) + BeforeTimeString(profile.user_lastlogin), 13, kInk,
            FromCentre(277, -30), 1, 190);
  }
  AddMenu(this, {close}, FromCentre(290, 176));
  showActions(profile.buddy_relation == 1);
  setTouchEnabled(true);
  setKeypadEnabled(true);
  return true;
}

void GCMiniProfileLayer::showActions(bool isFriend) {
  if (actions_) actions_->removeFromParent();
  actions_ = Node::create();
  actions_->setContentSize(getContentSize());
  addChild(actions_);
  profile_.buddy_relation = isFriend;
  std::vector<MenuItem*> buttons;
  const auto add = [&](const char* frame, int text, void (GCMiniProfileLayer::*action)(Node*)) {
    buttons.push_back(SpriteMenuItem(frame, DataManager::gameCenterText(text),
                                     LabelTypeManager::Instance()->labelType15, {this, action}));
  };
  const bool isOpen = profile_.user_type == UserType::Promotion;  // to all visitors, but never a friend
  if (!isOpen && isFriend) add("gc_btn_miniprofile_00", kRemove, &GCMiniProfileLayer::DelFriend);
  if (!isOpen && !isFriend) add("gc_btn_miniprofile_01", kAdd, &GCMiniProfileLayer::AddFriend);
  add("gc_btn_miniprofile_02", kMessage, &GCMiniProfileLayer::Write);
  if (isOpen || isFriend) add("gc_btn_miniprofile_03", kVisit, &GCMiniProfileLayer::Visit);
  AddMenu(actions_, buttons, FromCentre(82, -140), 12);
}

void GCMiniProfileLayer::AddFriend(Node* sender) {
  FriendsChange();
  GameCenterServer::Instance().Send(this, new AddFriendRequest, GCMine({{"buddy_id", profile_.user_id}}));
}

void GCMiniProfileLayer::FriendAdded() {
  if (!std::exchange(busy_, true)) GCLoadingCircle::Show();
  scheduleOnce(&GCMiniProfileLayer::showAsFriend, kFriendDelay);
}

void GCMiniProfileLayer::showAsFriend(float elapsed) {
  endBusy();
  SetFriendMenu();
}

void GCMiniProfileLayer::endBusy() {
  if (std::exchange(busy_, false)) GCLoadingCircle::Hide();
}

void GCMiniProfileLayer::DelFriend(Node* sender) {
  FriendsChange();
  GCSend<GCBaseFriendDeleteHandler>(this, GCMine({{"buddy_id", profile_.user_id}}),
                                    {this, &GCMiniProfileLayer::friendRemoved});
}

void GCMiniProfileLayer::friendRemoved() {
  GCGameCenterInfo::Instance().UpdateCurrHomeUserState(profile_.user_id, false);
  SetNoFriendMenu();
}

void GCMiniProfileLayer::Write(Node* sender) {
  WriteMessage(this, profile_.user_id, {this, &GCMiniProfileLayer::FriendsChange});
}

void GCMiniProfileLayer::Visit(Node* sender) {
  const Ptr<Node> alive = this, page = GCGameCenterInfo::Instance().GetMasterLayer();
  removeFromParent();
  if (page) page->removeFromParent();
  GameAdaptor::VisitBuddy(profile_.user_id);
}

void GCMiniProfileLayer::Close(Node* sender) {
  const Ptr<Node> alive = this;
  removeFromParent();
  if (!changed_) return;
  auto* page = dynamic_cast<GCFriendStateDelegate*>(GCGameCenterInfo::Instance().GetMasterLayer());
  if (page) return page->UpdateFriendState(profile_.user_id, profile_.buddy_relation);
  GameAdaptor::CatchUp();  // also brings the row of friends
}

bool GCMiniProfileLayer::onKeyReleased(Key key) {
  return CloseOnBack(this, key, {this, &GCMiniProfileLayer::Close});
}

void GCMiniProfileLayer::onExit() {
  endBusy();
  ColorLayer::onExit();
}

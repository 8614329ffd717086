#include "gamecenter/pages/GCPlatformFriends.h"

#include <algorithm>

#include "core/GCTextDb.h"
#include "core/TextFormat.h"
#include "data/DataManager.h"
#include "engine/services/SettingsStore.h"
#include "gamecenter/core/GCGameCenterInfo.h"
#include "gamecenter/core/GCMake.h"
#include "gamecenter/pages/GCRewards.h"
#include "gamecenter/pages/GCSharePage.h"
#include "gamecenter/requests/GCSend.h"
#include "gamecenter/widgets/GCFrame.h"
#include "gamecenter/widgets/GCLoadingCircle.h"
#include "gamecenter/widgets/GCNoticePopups.h"
#include "gamecenter/widgets/GCPopup.h"
#include "platform/Kakao.h"
#include "platform/PlatformCalls.h"
#include "ui/NodeHelpers.h"

namespace {

constexpr int kKakao = 116, kShare = 24, kInvite = 139, kNoInvitations = 180, kFriendNow = 229;
constexpr int kInvited = 30, kInviteThis = 31, kDayLimit = 32, kMessage = 33, kNoMessages = 34,
              kFriendLimit = 35, kHint = 41, kPlatformLimit = 42, kEveryDay = 89;
constexpr const char* kHideHint = "gc_hide_kakao_friend_tip";
constexpr size_t kPage = 100;

void showNotice(const std::string& text) { AddGlobalPopup(GCPopup::Popup(text)); }
void showDayLimit() {
  showNotice(fillText(gcText(kDayLimit), {GCGameCenterInfo::Instance().KakaoLimitPerDay()}));
}
void showFriendLimit() {
  showNotice(fillText(gcText(kFriendLimit), {GCGameCenterInfo::Instance().KakaoLimitPerUser()}));
}

void showNoAnswer() { showNotice(gcText(kGCNetworkError)); }

}  // namespace

// --- One friend

bool GCKakaoFriendNode::Init(const GCKakaoNodeData& data) {
  user_ = data.user;
  GCUserInfo player;
  player.buddy_id = user_.game_user_id;
  player.nickname = user_.nickname;
  player.user_photo = user_.profile_image_url;
  if (!GCNickSearchNode::Init(player)) return false;
  if (data.isAppUser) return true;
  add_->setVisible(false);
  if (isPublisherEdition()) {
    AddSprite(this, "mark_not_installed.png", done_->getPosition());
  } else if (user_.message_blocked) {
    showRefusal();
  } else if (data.isInvitable) {
    showState(AddMenu(
        this,
        {SpriteMenuItem("gc_btn_invite", DataManager::gameCenterText(kInvite),
                        LabelTypeManager::Instance()->labelType4, {this, &GCKakaoFriendNode::askToInvite})},
        done_->getPosition()));
  } else {
    showInvited();
  }
  return true;
}

void GCKakaoFriendNode::Added() {
  GCNickSearchNode::Added();
  showNotice(fillText(DataManager::gameCenterText(kFriendNow), {user_.nickname}));
}

void GCKakaoFriendNode::showState(Node* state) {
  if (state_) state_->removeFromParent();
  state_ = state;
}

void GCKakaoFriendNode::showInvited() {
  showState(AddSprite(this, "mark_complete_01.png", done_->getPosition()));
}

void GCKakaoFriendNode::showRefusal() {
  LabelSprite* mark =
      LabelSprite::createWithSpriteFrameName("mark_refuse.png", DataManager::gameCenterText(kNoInvitations),
                                             LabelTypeManager::Instance()->labelType4, false, {88, 30});
  showState(mark);
  if (!mark) return;
  mark->setPosition(done_->getPosition());
  addChild(mark);
}

void GCKakaoFriendNode::askToInvite() {
  AddGlobalPopup(GCPopup::Popup(gcText(kInviteThis), {this, &GCKakaoFriendNode::requestPermission}, nullptr));
}

void GCKakaoFriendNode::requestPermission() {
  GCSend<GCBaseKakaoInviteCheckHandler, int>(this, GCMine({{"buddy_id", user_.hashed_talk_user_id}}),
                                             {this, &GCKakaoFriendNode::sendInvitation});
}

void GCKakaoFriendNode::sendInvitation(int permission) {
  enum { Fine = 1, DayIsFull, FriendIsFull };
  if (permission == DayIsFull) return showDayLimit();
  if (permission == FriendIsFull) return showFriendLimit();
  if (permission != Fine) return;
  const Ptr<GCPatience> patience = GCPatience::On(this, showNoAnswer);
  const SocialResult done{this, [=, this](int result) {
                            patience->End();
                            countInvitation(result);
                          }};
  // When `patience` has run out, the player has already seen an error, so a later failure shows none.
  const SocialFailure failed{this, [=, this] { return !patience->End() || showFailure(); }};
  SocialService::Instance().SendMessage(user_.user_id, fillText(gcText(kMessage), {user_.nickname}), done,
                                        failed);
}

void GCKakaoFriendNode::countInvitation(int done) {
  if (done != 1) return;
  const Callback<void()> counted{this, &GCKakaoFriendNode::showCounted};
  GameCenterServer::Instance().SendAlways(this, new GCCallbackRequest<GCBaseKakaoInviteHandler>(counted),
                                          GCMine({{"buddy_id", user_.hashed_talk_user_id}}));
}

void GCKakaoFriendNode::showCounted() {
  showInvited();
  showNotice(fillText(gcText(kInvited), {user_.nickname}));
  PageOf<GCKakaoFriendLayer>(this)->ReqRewardStatus();
}

bool GCKakaoFriendNode::showFailure() {
  enum { DayIsFull = -32, FriendIsFull, PlatformIsFull, WantsNoMessages = -17 };
  switch (Kakao::Instance().Status()) {
    case DayIsFull:
      showDayLimit();
      return true;
    case FriendIsFull:
      showInvited();
      showFriendLimit();
      return true;
    case PlatformIsFull:
      showNotice(gcText(kPlatformLimit));
      return true;
    case WantsNoMessages:
      showRefusal();
      showNotice(fillText(gcText(kNoMessages), {user_.nickname}));
      return true;
    default:
      return false;
  }
}

// --- The page

GCKakaoFriendLayer* GCKakaoFriendLayer::Layer() { return gcMake<GCKakaoFriendLayer>(); }

bool GCKakaoFriendLayer::Init() {
  if (!buildWindow(DataManager::gameCenterText(isPublisherEdition() ? kShare : kKakao))) return false;
  addRewards();
  grid_ = decltype(grid_)(
      GCList2Layer<GCKakaoFriendNode, GCMoreNode<GCPlayersPage>, GCKakaoNodeData>::Layer({800, 279}, 140));
  grid_->pageSize = static_cast<int>(kPage);
  grid_->setPosition(FromCentre(-400, kWindowFoot));
  addChild(grid_);
  return true;
}

void GCKakaoFriendLayer::addRewards() {
  const Point bars = FromCentre(0, 119);
  if (isPublisherEdition()) {
    auto* bar = gcMake<GCShareBar>();
    bar->setPosition(bars);
    return addChild(bar);
  }
  AddSprite(this, "gc_subtable_reward_mini2.png", bars);
  rewards_ = GCRewardBar::Bar(GCRewardKind::Sharing, "btn_reward_addfriend", 482,
                              {gcText(kEveryDay), {255, 255, 255}});
  rewards_->setPosition(bars - Point{268, 0});
  addChild(rewards_);
}

void GCKakaoFriendLayer::onEnter() {
  GCPlayersPage::onEnter();
  if (!friends_.empty()) return;
  const Ptr<GCPatience> patience = GCPatience::On(this, showNoAnswer);
  SocialService::Instance().Friends({this, [=, this](int done) {
                                       patience->End();
                                       requestPlayers(done);
                                     }});
}

void GCKakaoFriendLayer::requestPlayers(int done) {
  if (done != 1 || !isRunning()) return;
  Json::Value ids(Json::arrayValue);
  for (const SocialUserInfo& user : SocialService::Instance().AppFriendList()) ids.append(user.user_id);
  GCSend<GCBaseUserRelationHandler, const std::map<std::string, std::string>&, const std::set<std::string>&>(
      this, GCMine({{"user_id_list", ids}}), {this, &GCKakaoFriendLayer::show});
}

void GCKakaoFriendLayer::show(const std::map<std::string, std::string>& players,
                              const std::set<std::string>& excluded) {
  SocialService& platform = SocialService::Instance();
  for (const SocialUserInfo& user : platform.AppFriendList()) {
    const auto player = players.find(user.user_id);
    if (player == players.end()) continue;
    friends_.push_back({user, true, false});
    friends_.back().user.game_user_id = player->second;
  }
  for (const bool blocked : {false, true}) {
    for (const SocialUserInfo& user : platform.FriendList()) {
      const bool isInvitable = !blocked && excluded.count(user.hashed_talk_user_id) == 0;
      if (user.message_blocked == blocked) friends_.push_back({user, false, isInvitable});
    }
  }
  ReqMore();
  if (rewards_ && !SettingsStore::instance().getBool(kHideHint))
    addChild(GCFlagPopup::Popup(gcText(kHint), kHideHint, nullptr), 4);
}

void GCKakaoFriendLayer::ReqMore() {
  const auto first = friends_.begin() + static_cast<std::ptrdiff_t>(shown_);
  shown_ = std::min(shown_ + kPage, friends_.size());
  grid_->Add({first, friends_.begin() + static_cast<std::ptrdiff_t>(shown_)});
}

void GCKakaoFriendLayer::ReqRewardStatus() { rewards_->Refresh(); }

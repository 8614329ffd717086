#include "gamecenter/pages/GCAddFriendsLayer.h"

#include <algorithm>

#include "core/Contract.h"
#include "core/GCTextDb.h"
#include "core/ServerDefine.h"
#include "core/TextFormat.h"
#include "data/DataManager.h"
#include "gamecenter/pages/GCMessages.h"
#include "gamecenter/pages/GCPlatformFriends.h"
#include "gamecenter/pages/GCPlayers.h"
#include "gamecenter/pages/GCRewards.h"
#include "gamecenter/pages/GCSharePage.h"
#include "gamecenter/requests/GCSend.h"
#include "gamecenter/widgets/GCFrame.h"
#include "gamecenter/widgets/GCPhoto.h"
#include "gamecenter/widgets/GCPopup.h"
#include "platform/PlatformCalls.h"
#include "ui/MyView.h"
#include "ui/NodeHelpers.h"

namespace {

constexpr int kTabTexts[] = {154, 156, 158},
              kRelations[] = {Relation::Friend, Relation::Following, Relation::Follower};
struct Sort {
  const char* button;
  int text, choice;
};
constexpr Sort kSorts[] = {{"gc_btn_sort_p_desc", 152, 334},
                           {"gc_btn_sort_p_asce", 151, 335},
                           {"gc_btn_sort_d_desc", 150, 336},
                           {"gc_btn_sort_d_asce", 149, 337}};
constexpr int kForYou = 141, kFind = 129, kToAll = 147, kSortTitle = 6, kLimit = 333, kPlatform = 116,
              kShare = 24;
constexpr int kPage = 20;
std::string text(int no) { return DataManager::gameCenterText(no); }

void showLimit(int limit) { AddGlobalPopup(GCPopup::Popup(fillText(text(kLimit), {limit}))); }

// Sends a message to all friends.
class ToAllRequest : public GCTextRequest {
 public:
  ToAllRequest(int limit, const Callback<void()>& sent)
      : GCTextRequest("ToAllRequest", "newmsg_write_buddy", 1), limit_(limit), sent_(sent) {}
  void OnOk() override {
    sent_();
    removeFromParent();
  }
  using RequestHandlerNode::OnFail;
  void OnFail(int code) override {
    enum { LimitReached = 2 };
    if (code == LimitReached) showLimit(limit_);
    if (code != LimitReached) OnFail();
    removeFromParent();
  }

 private:
  int limit_;
  Callback<void()> sent_;
};

}  // namespace

bool GCUserInfoNode::Init(const GCUserInfo& player) {
  player_ = player;
  const Sprite* ground = AddSprite(this, "gc_subtable_addfriend.png", {});
  if (!ground) return false;
  setContentSize({ground->getContentSize().width, ground->getContentSize().height + 5});
  GCPhoto* photo =
      GCPhoto::Photo(player.buddy_id, player.user_photo, "gc_avatar_nophoto_visitors.png", 6, false);
  photo->setPosition(-72, 0);
  addChild(photo);
  AddText(this, player.nickname, 16, kInk, {-32, 13}, 0, 132, kCaptionFont);
  AddText(this, fillText(gcText(kGCLevel), {player.level}), 15, kGCGrey, {-32, -13}, 0, 132);
  return true;
}

GCAddFriendsLayer* GCAddFriendsLayer::Layer() { return gcMake<GCAddFriendsLayer>(); }

bool GCAddFriendsLayer::Init() {
  if (!Layer::init() || !AddSprite(this, "gc_table_addfriend.png", FromCentre(65, -55))) return false;
  const LabelTypeManager& styles = *LabelTypeManager::Instance();
  for (int tab = 0; tab < kTabs; ++tab) {
    const std::string frame = fillText("gc_left_tabmenu_addfriend_%02d", {tab});
    ToggleItem* toggle = ToggleItemOf(
        (frame + "_pressed.png").c_str(), (frame + ".png").c_str(), text(kTabTexts[tab]), styles.labelType1,
        {this, [this](Node* item) { showTab(item->getTag()); }}, false, {78, 29}, {83, 25});
    toggle->setTag(tab);
    toggles_.emplace_back(toggle);
    AddMenu(this, {toggle}, FromCentre(-234, 76 - 51 * static_cast<float>(tab)));
  }
  MyView::levelCaptions({toggles_.begin(), toggles_.end()});
  addPlatformButton();
  AddMenu(this,
          {SpriteMenuItem("gc_btn_rc_friend", text(kForYou), styles.labelType15,
                          {this, [this](Node*) { openPage(GCFriendRecommendLayer::Layer()); }})},
          FromCentre(-238, -159));
  AddMenu(this,
          {SpriteMenuItem("btn_search_addfriend", text(kFind), styles.labelType15,
                          {this, [this](Node*) { openPage(GCFindNickLayer::Layer()); }})},
          FromCentre(-238, -203));

  AddSprite(this, "gc_reward_subtable.png", FromCentre(0, 137));
  rewards_ = GCRewardBar::Bar(GCRewardKind::Friends, "btn_reward_addfriend", 257);
  rewards_->setPosition(FromCentre(-280, 137));
  addChild(rewards_);
  for (const Sort& sort : kSorts) {
    MenuItem* button = SpriteMenuItem1(sort.button, text(sort.text), styles.labelType3,
                                       {this, &GCAddFriendsLayer::chooseSort}, false, {56, 21}, {39, 17});
    sorts_.emplace_back(button);
    AddMenu(this, {button}, FromCentre(90, 137));
  }
  AddMenu(this,
          {SpriteMenuItem("gc_btn_sendallmsg", text(kToAll), styles.labelType3,
                          {this, &GCAddFriendsLayer::writeToAll}, false, {96, 24}, {58, 17})},
          FromCentre(218, 137));
  // The button has a circle for the number of messages left today.
  messages_ = AddText(this, "", 13, kInk, FromCentre(270, 138), 0.5f, 20, kCaptionFont);

  AddList(this, list_, FromCentre(-161, -209), {452, 310}, 111);
  return true;
}

void GCAddFriendsLayer::addPlatformButton() {
  const bool canInvite = isKakaoEdition(), hasFriends = canInvite || isPublisherEdition();
  if (!canInvite && !ServerDefine::Instance().getIsFacebookShareEnabled()) return;
  const ItemCallback open{this, [this, hasFriends](Node*) {
                            openPage(hasFriends ? static_cast<::Layer*>(GCKakaoFriendLayer::Layer())
                                                : GCFaceBookShareLayer::Layer());
                          }};
  AddMenu(this,
          {SpriteMenuItem("btn_kakao_addfriend", text(canInvite ? kPlatform : kShare),
                          LabelTypeManager::Instance()->labelType15, open)},
          FromCentre(-238, -115));
}

void GCAddFriendsLayer::Active() {
  GCTabLayer::Active();
  toggles_[static_cast<size_t>(tab_)]->setSelectedIndex(1);
  reload(sort_);
}

void GCAddFriendsLayer::showTab(int tab) {
  tab_ = tab;
  for (const auto& toggle : toggles_) toggle->setSelectedIndex(toggle->getTag() == tab);
  reload(0);
}

void GCAddFriendsLayer::reload(int sort) {
  sort_ = sort;
  for (size_t i = 0; i < sorts_.size(); ++i) sorts_[i]->setVisible(static_cast<int>(i) == sort);
  list_->Clear();
  if (isRunning()) rewards_->Refresh();
  requestPlayers(0, kPage);
}

// The list has two columns. If its last line is half empty, asks for one player more than usual.
void GCAddFriendsLayer::ReqMore() {
  requestPlayers(list_->LastIndex(), kPage + static_cast<int>(list_->RowCount() % 2));
}

void GCAddFriendsLayer::requestPlayers(int index, int count) {
  GCSend<GCBaseFriendListHandler, const std::vector<GCUserInfo>&, int, int>(
      this, GCMine({{"index", index}, {"count", count}, {"relation", kRelations[tab_]}, {"sort", sort_ + 1}}),
      {this,
       [=, this, tab = tab_, sort = sort_](const std::vector<GCUserInfo>& players, int left, int limit) {
         setMessages(left, limit);
         if (tab != tab_ || sort != sort_) return;
         if (index == 0) list_->Clear();
         list_->pageSize = count;
         list_->Add(players);
       }});
}

void GCAddFriendsLayer::chooseSort() {
  std::vector<std::pair<int, std::string>> choices;
  for (const Sort& sort : kSorts) choices.emplace_back(static_cast<int>(choices.size()), text(sort.choice));
  ChooseOne(this, text(kSortTitle), choices, {this, &GCAddFriendsLayer::reload});
}

void GCAddFriendsLayer::openPage(::Layer* page) {
  addChild(page, 3);
  page_ = page;
}

void GCAddFriendsLayer::PageClosed(bool friendsChanged) {
  if (friendsChanged) return reload(sort_);
  rewards_->Refresh();
}

void GCAddFriendsLayer::UpdateFriendState(const std::string& userId, int relation) {
  const bool isFriend = relation == 1;
  rewards_->Refresh();
  if (auto* page = dynamic_cast<GCFriendStateDelegate*>(page_.get()); page && page_->getParent())
    return page->UpdateFriendState(userId, relation);
  const bool tabListsFriends = tab_ != kFollowers;
  if (isFriend == tabListsFriends) return;
  for (const auto& node : list_->Rows()) {
    if (static_cast<GCUserInfoNode*>(node.get())->GetID() == userId) return list_->Delete(node);
  }
}

// --- The message to all friends

void GCAddFriendsLayer::setMessages(int left, int limit) {
  messagesLeft_ = std::max(left, 0);
  messageLimit_ = limit;
  messages_->setString(std::to_string(messagesLeft_));
}

void GCAddFriendsLayer::writeToAll() {
  if (messageLimit_ == 0) return reload(sort_);  // the limit is not known yet: it comes with the list
  if (messagesLeft_ == 0) return showLimit(messageLimit_);
  WriteTo(this, kLongestMessage, new ToAllRequest(messageLimit_, {this, &GCAddFriendsLayer::messageSent}),
          GCMine());
}

void GCAddFriendsLayer::messageSent() {
  AddGlobalPopup(GCPopup::Popup(gcText(kGCSent)));
  setMessages(messagesLeft_ - 1, messageLimit_);
}

#include "gamecenter/pages/GCPlayers.h"

#include <algorithm>
#include <utility>

#include "app/GameAdaptor.h"
#include "app/GameCenterAdaptor.h"
#include "core/Contract.h"
#include "core/GCTextDb.h"
#include "data/DataManager.h"
#include "engine/base/Log.h"
#include "gamecenter/core/GCGameCenterInfo.h"
#include "gamecenter/core/GCMake.h"
#include "gamecenter/pages/GCAddFriendsLayer.h"
#include "gamecenter/pages/GCComboBoxLayer.h"
#include "gamecenter/pages/GCProfileEditLayer.h"
#include "gamecenter/requests/GCCommonHandlers.h"
#include "gamecenter/requests/GCSend.h"
#include "gamecenter/widgets/GCAskText.h"
#include "gamecenter/widgets/GCFrame.h"
#include "gamecenter/widgets/GCLoadingCircle.h"
#include "gamecenter/widgets/GCPhoto.h"
#include "gamecenter/widgets/GCPhotoManager.h"
#include "gamecenter/widgets/GCPopup.h"
#include "ui/MyView.h"
#include "ui/NodeHelpers.h"

namespace {

constexpr int kAdd = 135, kFindTitle = 27, kFind = 145, kHint = 15, kRecommendTitle = 25, kEverybody = 26,
              kFilters = 337, kNobody = 267, kTellAboutYou = 344, kEditProfile = 102, kClose = 172;
constexpr int kTooShort = 63, kNotFound = 73;
constexpr int kPage = 20, kAllAtOnce = 1000;

std::string text(int no) { return DataManager::gameCenterText(no); }
std::string filterText(int filter) { return text(filter == 0 ? kEverybody : kFilters + filter); }

// A button with an icon and a text beside each other in its middle.
MenuItem* iconButton(const std::string& name, const char* icon, int words, const Size& room,
                     const ItemCallback& callback) {
  constexpr float kGap = 4;
  MenuItem* button =
      SpriteMenuItem(name, text(words), LabelTypeManager::Instance()->labelType15, callback, false, room);
  for (Node* picture : {button->getNormalImage(), button->getSelectedImage()}) {
    Label* label = static_cast<LabelSprite*>(picture)->getLabel();
    const Point middle = label->getPosition();
    Sprite* sprite = AddSprite(picture, icon, middle - Point{(label->getContentSize().width + kGap) / 2, 0});
    if (sprite) label->setPosition(middle + Point{(sprite->getContentSize().width + kGap) / 2, 0});
  }
  return button;
}

class AddRequest : public GCCommonAddFriendHandler {
 public:
  void OnOk() override {
    UpdateCurrHomeUserState();
    friendsChange();
    static_cast<GCNickSearchNode*>(getParent())->Added();
    removeFromParent();
  }
  void OnError() override {
    friendsChange();
    GCCommonAddFriendHandler::OnError();
  }

 private:
  void friendsChange() {
    if (auto* page = PageOf<GCPlayersPage>(this)) page->FriendsChange();
  }
};

class PlayersRequest : public GCBaseRequest {
 public:
  using Answered = Callback<void(int, const std::vector<GCUserInfo>&)>;
  PlayersRequest(const char* endpoint, const Answered& answered)
      : GCBaseRequest("PlayersRequest", Server::Login, endpoint), answered_(answered) {}
  void OnError() override {
    if (isRepeated_) return onResult(0, {});
    isRepeated_ = true;
    GCLoadingCircle::Show();
    GameCenterServer::Instance().Request(this);
  }

 protected:
  void onResult(int code, const Json::Value& answer) override {
    answered_(code, readList<GCUserInfo>(answer, "buddy"));
    removeFromParent();
  }

 private:
  Answered answered_;
  bool isRepeated_ = false;
};

}  // namespace

void ChooseOne(Node* page, const std::string& title, const std::vector<std::pair<int, std::string>>& choices,
               const Callback<void(int)>& chosen) {
  constexpr size_t kMostInSight = 6;
  auto* list = GCComboBoxLayer::Layer(title, static_cast<int>(std::min(choices.size(), kMostInSight)), 41);
  const ItemCallback take{list, [list, chosen](Node* row) {
                            const int value = row->getTag();
                            list->CloseLayer();
                            chosen(value);
                          }};
  for (const auto& [value, words] : choices) list->AddItem(gcMake<GCComboBoxItem>(value, words, 16, take));
  page->addChild(list, 5);
}

bool GCNickSearchNode::Init(const GCUserInfo& player) {
  player_ = player;
  const Sprite* ground = AddSprite(this, "gc_subtable_search.png", {});
  if (!ground) return false;
  setContentSize({ground->getContentSize().width, ground->getContentSize().height + 5});
  GCPhoto* photo = GCPhoto::Photo(player.buddy_id, player.user_photo, 55, 6, true, player.buddy_id.empty());
  if (player.buddy_id.empty()) photo->Disable();  // somebody who doesn't play has no profile
  photo->setPosition(-100, 0);
  addChild(photo);
  AddText(this, player.nickname, 15, kInk, {-66, 0}, 0, 92, kCaptionFont);
  add_ = AddMenu(this,
                 {iconButton("gc_btn_addfriend", "gc_icon_addfriend.png", kAdd, {60, 38},
                             {this, &GCNickSearchNode::addFriend})},
                 {78, 0});
  done_ = AddSprite(this, "mark_complete_00.png", {78, 0});
  ShowFriend(player.buddy_flag != 0);
  return true;
}

void GCNickSearchNode::ShowFriend(bool isFriend) {
  add_->setVisible(!isFriend);
  if (done_) done_->setVisible(isFriend);
}

void GCNickSearchNode::addFriend() {
  GameCenterServer::Instance().Send(this, new AddRequest, GCMine({{"buddy_id", player_.buddy_id}}));
}

void GCPlayersPage::addList(const Size& view, const Point& place, int pageSize) {
  list_ = decltype(list_)(
      GCList2Layer<GCNickSearchNode, GCMoreNode<GCPlayersPage>, GCUserInfo>::Layer(view, 140));
  list_->pageSize = pageSize;
  list_->setPosition(place);
  addChild(list_);
}

void GCPlayersPage::Close(Node* sender) {
  const Ptr<GCPlayersPage> alive = this;
  auto* tab = PageOf<GCAddFriendsLayer>(this);
  removeFromParent();
  if (tab) tab->PageClosed(friendsChanged_);
}

void GCPlayersPage::UpdateFriendState(const std::string& userId, int relation) {
  FriendsChange();
  if (!cards()) return;
  for (const auto& node : cards()->Rows()) {
    auto* card = static_cast<GCNickSearchNode*>(node.get());
    if (card->GetID() == userId) card->ShowFriend(relation == 1);
  }
}

// --- The search by nickname

GCFindNickLayer* GCFindNickLayer::Layer() { return gcMake<GCFindNickLayer>(); }

bool GCFindNickLayer::Init() {
  if (!buildWindow(text(kFindTitle))) return false;
  const ItemCallback type{
      this, [this](Node*) {
        AskText(this, kLongestNickname, {this, &GCFindNickLayer::typed}, nullptr, nickname_->getString());
      }};
  AddMenu(this, {MenuItem::create(Sprite::createWithFrame("gc_searchbox.png"), nullptr, nullptr, type)},
          FromCentre(-68, 125));
  nickname_ = AddText(this, "", 18, kInk, FromCentre(-257, 125), 0, 378);
  AddMenu(
      this,
      {iconButton("gc_btn_search", "gc_icon_search.png", kFind, {72, 28}, {this, &GCFindNickLayer::search})},
      FromCentre(215, 125));
  hint_ = AddText(this, text(kHint), 18, kGCGrey, FromCentre(0, -35), 0.5f, 460);
  addList({800, 289}, FromCentre(-400, kWindowFoot), kPage);
  return true;
}

void GCFindNickLayer::typed(const std::string& nickname) {
  nickname_->setString(nickname);
  search();
}

void GCFindNickLayer::search() {
  constexpr int kShortest = 2;
  const std::string nickname = nickname_->getString();
  if (nickname.empty() || nickname == found_) return;
  if (cc_utf8_substr(nickname, kShortest - 1) == nickname)
    return AddGlobalPopup(GCPopup::Popup(gcText(kTooShort)));
  requestPlayers(nickname, 0);
}

void GCFindNickLayer::ReqMore() { requestPlayers(found_, list_->LastIndex()); }

void GCFindNickLayer::requestPlayers(const std::string& nickname, int index) {
  GCSend<GCBaseNickNameSearchHandler, std::vector<GCUserInfo>&>(
      this, GCMine({{"nickname", nickname}, {"count", kPage}, {"index", index}}),
      {this, [=, this](std::vector<GCUserInfo>& players) {
         found_ = nickname;
         if (index == 0) list_->Clear();
         hint_->setVisible(index == 0 && players.empty());
         if (hint_->isVisible()) AddGlobalPopup(GCPopup::Popup(gcText(kNotFound)));
         list_->Add(players);
       }});
}

// --- Suggestions

GCFriendRecommendLayer* GCFriendRecommendLayer::Layer() { return gcMake<GCFriendRecommendLayer>(); }

bool GCFriendRecommendLayer::Init() {
  if (!buildWindow(text(kRecommendTitle))) return false;
  filter_ = SpriteMenuItem("btn_recommand_addfriend_filter", filterText(0),
                           LabelTypeManager::Instance()->labelType15,
                           {this, &GCFriendRecommendLayer::chooseFilter}, false, {190, 26}, {112, 16});
  AddMenu(this, {filter_}, FromCentre(0, 131));
  addList({800, 305}, FromCentre(-400, kWindowFoot), kAllAtOnce);
  return true;
}

void GCFriendRecommendLayer::onEnter() {
  GCPlayersPage::onEnter();
  if (list_->RowCount() == 0) requestSuggestions(0);
}

void GCFriendRecommendLayer::chooseFilter() {
  std::vector<std::pair<int, std::string>> filters;
  for (int filter = 0; filter < 6; ++filter) filters.emplace_back(filter, filterText(filter));
  ChooseOne(this, text(kRecommendTitle), filters, {this, &GCFriendRecommendLayer::requestSuggestions});
}

void GCFriendRecommendLayer::requestSuggestions(int filter) {
  enum { SameGender = 4, SameAge };
  enum { Found = 1, ProfileMissing };
  const GCGameCenterInfo& info = GCGameCenterInfo::Instance();
  if ((filter == SameGender && !info.IsSetSex()) || (filter == SameAge && !info.IsSetAge()))
    return askForProfile();
  const PlayersRequest::Answered answered{this, [=, this](int code, const std::vector<GCUserInfo>& players) {
                                            if (code == ProfileMissing) return askForProfile();
                                            if (code != Found)
                                              return GameCenterAdaptor::NetworkErrorPopup(nullptr);
                                            setLabelSpriteName(filter_, filterText(filter));
                                            list_->Clear();
                                            if (players.empty())
                                              AddGlobalPopup(GCPopup::Popup(text(kNobody)));
                                            list_->Add(players);
                                          }};
  GameCenterServer::Instance().Send(this, new PlayersRequest("newbuddy_rc", answered),
                                    GCMine({{"type", filter}}));
}

void GCFriendRecommendLayer::askForProfile() {
  GCPage* question = gcMake<GCPlainPage>();
  const LabelTypeManager& styles = *LabelTypeManager::Instance();
  const ItemCallback edit{this, [this, question](Node*) {
                            question->removeFromParent();
                            GameCenterServer::Instance().Send(this, new GCProfileEditHandler, GCMine());
                          }};
  LoadPVRCCZ("gc_popup");
  LoadPVRCCZ("gc_profile");
  AddMessage(question, text(kTellAboutYou),
             {SpriteMenuItem("gc_profile_btn_edit", text(kEditProfile), styles.labelType4, edit),
              SpriteMenuItem("gc_rec_popup_close", text(kClose), styles.labelType4,
                             [question](Node*) { question->removeFromParent(); })});
  addChild(question, 6);
}

// --- Today's suggestions and new friends

struct GCNewsPlayersPage::Kind {
  int tag;
  const char* endpoint;
  std::string title, caption;
};

GCNewsPlayersPage* GCTodayFriendRecommendLayer::Layer() {
  constexpr int kTag = 5000, kCaption = 346;
  static GCNewsPlayersPage::Kind kind;
  kind = {kTag, "newbuddy_rc_today", text(kEverybody), text(kCaption)};
  return gcMake<GCNewsPlayersPage>(kind);
}

GCNewsPlayersPage* GCAddFriendsListLayer::Layer() {
  constexpr int kTag = 6000, kTitle = 253, kCaption = 254;
  static GCNewsPlayersPage::Kind kind;
  kind = {kTag, "newadd_buddy_list", DataManager::uiText(kTitle), DataManager::uiText(kCaption)};
  return gcMake<GCNewsPlayersPage>(kind);
}

bool GCNewsPlayersPage::Init(const Kind& kind) {
  LoadPVRCCZ("gc_social");
  if (!ColorLayer::init()) return false;
  kind_ = &kind;
  setTag(kind.tag);
  setTouchEnabled(true);
  GCGameCenterInfo::Instance().SetMasterLayer(this);
  return true;
}

void GCNewsPlayersPage::onEnter() {
  GCPlayersPage::onEnter();
  if (list_) return;
  const PlayersRequest::Answered answered{this, [this](int code, const std::vector<GCUserInfo>& players) {
                                            if (code != Result::Ok || players.empty()) return Close(nullptr);
                                            showPlayers(players);
                                          }};
  GameCenterServer::Instance().Send(this, new PlayersRequest(kind_->endpoint, answered), GCMine());
}

void GCNewsPlayersPage::showPlayers(const std::vector<GCUserInfo>& players) {
  if (!buildWindow(kind_->title)) return Close(nullptr);
  AddSprite(this, "gc_subtable_reward_mini.png", FromCentre(0, 125));
  AddText(this, kind_->caption, 15, {255, 255, 255}, FromCentre(0, 125), 0.5f, 500);
  addList({800, 289}, FromCentre(-400, kWindowFoot), kAllAtOnce);
  list_->Add(players);
}

// After a change of friends, the game refreshes its data from the server.
void GCNewsPlayersPage::Close(Node* sender) {
  const bool isSame = !friendsChanged_;
  removeFromParent();
  GameAdaptor::ReturnGame(isSame);
}

void GCNewsPlayersPage::onExit() {
  logLine("friendexit");
  GCGameCenterInfo::Instance().SetMasterLayer(nullptr);
  GCPhotoManager::Instance().Clear();
  GCPlayersPage::onExit();
}

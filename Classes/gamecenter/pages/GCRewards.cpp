#include "gamecenter/pages/GCRewards.h"

#include <algorithm>

#include "core/Contract.h"
#include "core/TextFormat.h"
#include "data/DataManager.h"
#include "engine/base/Log.h"
#include "gamecenter/core/DimHelper.h"
#include "gamecenter/core/GCMake.h"
#include "gamecenter/requests/GCSend.h"
#include "gamecenter/widgets/GCFrame.h"
#include "gamecenter/widgets/GCList.h"
#include "gamecenter/widgets/GCPage.h"
#include "gamecenter/widgets/GCPopup.h"
#include "gamecenter/widgets/TouchCloseLayer.h"
#include "ui/MyView.h"
#include "ui/NodeHelpers.h"

namespace {

constexpr int kTake = 127, kRewards = 124, kAllTaken = 276;
constexpr int kReady[] = {282, 283}, kRemaining[] = {284, 348}, kGoals[] = {277, 278}, kTitles[] = {16, 23};
constexpr int kWorth = 278;
constexpr int kTakeIt = 126, kYourReward = 170, kOk = 80;
constexpr const char* kPictures[] = {"", "gold", "egg", "gift"};  // indexed by GiftType
constexpr float kLine = 9, kLineHeight = 22;
const Color kWhite{255, 255, 255};

class StateRequest : public GCCallbackRequest<GCShareCount, const FriendAddReward&> {
 public:
  using GCCallbackRequest::GCCallbackRequest;
  void OnFail() override {}
  void OnError() override {}
};

std::string text(int no) { return DataManager::gameCenterText(no); }
bool isKnown(const GCRewardInfo& reward) {
  return reward.reward_type >= GiftType::Gold && reward.reward_type <= GiftType::Object;
}
std::string worth(const GCRewardInfo& reward) {
  if (!isKnown(reward)) return "";
  const std::string words = text(kWorth + reward.reward_type);
  return reward.reward_type == GiftType::Object ? fillText(words, {reward.name, reward.reward_value})
                                                : fillText(words, {reward.reward_value});
}

void showTaken(const GCRewardInfo& reward) {
  GCPage* page = gcMake<GCPlainPage>();
  page->setOpacity(kGCDim);
  const std::string table =
      fillText("gc_popup_table_reward%s.png", {reward.reward_type == GiftType::Object ? "" : "_01"});
  AddSprite(page, table, FromCentre(0, 22));
  AddTitle(page, "gc_title_popup.png", text(kYourReward), FromCentre(0, 155));
  if (isKnown(reward))
    AddSprite(page, fillText("gc_popup_%s_reward.png", {kPictures[reward.reward_type]}), FromCentre(0, 64));
  AddText(page, worth(reward), 18, kInk, FromCentre(0, -14), 0.5f, 240, kCaptionFont);
  AddMenu(page,
          {SpriteMenuItem("gc_popup_btn_confrim", text(kOk), LabelTypeManager::Instance()->labelType11,
                          [page](Node*) { page->removeFromParent(); })},
          FromCentre(0, -64));
  ShowPopup(page);
}

}  // namespace

// --- The bar

GCRewardBar* GCRewardBar::Bar(GCRewardKind kind, const char* button, float buttonX, const Note& note) {
  return gcMake<GCRewardBar>(kind, button, buttonX, note);
}

bool GCRewardBar::Init(GCRewardKind kind, const char* button, float buttonX, const Note& note) {
  kind_ = kind;
  const LabelTypeManager& styles = *LabelTypeManager::Instance();
  const ItemCallback open{this, &GCRewardBar::openList};
  take_ = SpriteMenuItem(button + std::string("_01"), text(kTake), styles.labelType4, open);
  look_ = SpriteMenuItem(button, text(kRewards), styles.labelType3, open);
  for (MenuItem* item : {take_.get(), look_.get()}) {
    item->setVisible(false);
    AddMenu(this, {item}, {buttonX, 0});
  }
  setContentSize({buttonX + look_->getContentSize().width / 2, 0});
  text_ = AddText(this, "", 15, kWhite, {}, 0, 300);
  note_ = AddText(this, note.text, 14, note.color, {0, -kLine}, 0,
                  buttonX - look_->getContentSize().width / 2 - 8);
  note_->setVisible(false);
  return true;
}

void GCRewardBar::onEnter() {
  Node::onEnter();
  Refresh();
}

void GCRewardBar::Refresh() {
  if (request_) request_->removeFromParent();
  Ptr<StateRequest> request(new StateRequest({this, &GCRewardBar::show}));
  request_ = request;
  request->SetData(GCMine({{"kind", static_cast<int>(kind_)}}));
  addChild(request);
  GameCenterServer::Instance().RequestQuietly(request);
}

void GCRewardBar::show(const FriendAddReward& reward) {
  const auto kind = static_cast<size_t>(kind_);
  take_->setVisible(reward.available);
  look_->setVisible(!reward.available);
  text_->setTextColor(reward.available ? kTitleColor : kWhite);
  text_->setString(reward.available   ? text(kReady[kind])
                   : reward.count > 0 ? fillText(text(kRemaining[kind]), {reward.count})
                                      : text(kAllTaken));
  const bool hasNote = !reward.available && reward.count > 0 && !note_->getString().empty();
  note_->setVisible(hasNote);
  text_->setPosition(text_->getPosition().x, hasNote ? kLine : 0);
  text_->setFontSize(15);
  fitLabel(text_, {look_->getParent()->getPositionX() - look_->getContentSize().width / 2 - 8,
                   hasNote ? kLineHeight : 36});
}

void GCRewardBar::openList() {
  GCSend<GCBaseRewardViewHandler, const std::vector<GCRewardInfo>&>(
      this, GCMine({{"kind", static_cast<int>(kind_)}}),
      {this, [this](const std::vector<GCRewardInfo>& rewards) {
         ShowPopup(GCRewardListLayer::Layer(kind_, rewards, {this, &GCRewardBar::Refresh}));
       }});
}

// --- The list

GCRewardListLayer* GCRewardListLayer::Layer(GCRewardKind kind, const std::vector<GCRewardInfo>& rewards,
                                            const Callback<void()>& closed) {
  return gcMake<GCRewardListLayer>(kind, rewards, closed);
}

bool GCRewardListLayer::Init(GCRewardKind kind, const std::vector<GCRewardInfo>& rewards,
                             const Callback<void()>& closed) {
  constexpr float kRow = 94;
  const bool isTall = rewards.size() > 3;
  Sprite* table = ColorLayer::init()
                      ? AddSprite(this, isTall ? "gc_table_reward_invitation.png" : "gc_table_reward.png",
                                  FromCentre(0, -12))
                      : nullptr;
  if (!table) return false;
  setOpacity(kGCDim);
  closed_ = closed;
  const float top = table->getContentSize().height / 2 - 12;
  addChild(TouchCloseLayer::Layer({{0, 0}, getContentSize()}, table->getBoundingBox(),
                                  {this, &GCRewardListLayer::Close}));
  AddTitle(this, "gc_title_popup.png", text(kTitles[static_cast<size_t>(kind)]), FromCentre(0, top - 3));
  const float height = kRow * static_cast<float>(std::clamp<size_t>(rewards.size(), 1, isTall ? 4 : 3));
  auto* list = GCListLayer<GCRewardListNode, GCBaseMoreNode, GCRewardInfo>::Layer({360, height});
  list->setPosition(FromCentre(-180, top - 36 - height));
  list->pageSize = static_cast<int>(rewards.size()) + 1;  // a page that is not full gets no "more" button
  addChild(list);
  list->Add(rewards);
  setKeypadEnabled(true);
  setTouchEnabled(true);  // keeps touches from the page below
  return true;
}

bool GCRewardListLayer::onKeyReleased(Key key) {
  return CloseOnBack(this, key, {this, &GCRewardListLayer::Close});
}

void GCRewardListLayer::Close() {
  logLine("rewardexit");
  const Ptr<GCRewardListLayer> alive = this;
  removeFromParent();
  closed_();
}

bool GCRewardListNode::Init(const GCRewardInfo& reward) {
  reward_ = reward;
  const Sprite* ground = AddSprite(this, "gc_subtable_reward.png", {});
  if (!ground) return false;
  setContentSize({ground->getContentSize().width, 94});
  AddText(this, fillText(text(kGoals[reward.kind > 0 ? 1 : 0]), {reward.reward_goal}), 17, kInk, {-165, 0}, 0,
          130);
  if (isKnown(reward))
    AddSprite(this, fillText("gc_%s_reward.png", {kPictures[reward.reward_type]}), {0, 10});
  AddText(this, worth(reward), 14, kInk, {0, -28}, 0.5f, 150);
  state_ = Node::create();
  state_->setPosition(125, 0);
  addChild(state_);
  showState();
  return true;
}

void GCRewardListNode::showState() {
  enum { NotYet, Waits, Taken };
  state_->removeAllChildren();
  if (reward_.state == Waits) {
    AddMenu(state_,
            {SpriteMenuItem("gc_btn_reward", text(kTakeIt), LabelTypeManager::Instance()->labelType4,
                            {this, &GCRewardListNode::take})},
            {0, 0});
  } else {
    AddSprite(state_, reward_.state == Taken ? "gc_checkbox_pressed.png" : "gc_checkbox.png", {});
  }
}

void GCRewardListNode::take() {
  GCSend<GCBaseRewardUpdateHandler>(
      this, GCMine({{"kind", reward_.kind}, {"index", reward_.idx_reward_info}}), {this, [this] {
                                                                                     reward_.state = 2;
                                                                                     showState();
                                                                                     showTaken(reward_);
                                                                                   }});
}

#include "gamecenter/pages/GCMessagePartnerListLayer.h"

#include <algorithm>
#include <cmath>

#include "core/GCTextDb.h"
#include "core/TextFormat.h"
#include "data/DataManager.h"
#include "gamecenter/core/GCGameCenterInfo.h"
#include "gamecenter/core/GCMake.h"
#include "gamecenter/pages/GCBlockListLayer.h"
#include "gamecenter/pages/GCGameCenter.h"
#include "gamecenter/pages/GCMessageDialogLayer.h"
#include "gamecenter/pages/GCMessages.h"
#include "gamecenter/pages/GCMiniProfile.h"
#include "gamecenter/requests/GCSend.h"
#include "gamecenter/widgets/GCFrame.h"
#include "gamecenter/widgets/GCPage.h"
#include "gamecenter/widgets/GCPhoto.h"
#include "gamecenter/widgets/GCPopup.h"
#include "ui/NodeHelpers.h"

namespace {
constexpr int kHeading = 253, kBlockList = 46, kBlock = 48, kUnblock = 50;
constexpr int kSureToDelete = 49;
}  // namespace

// --- One conversation

bool GCMessagePartnerNode::Init(const GCMessageInfo& partner) {
  partner_ = partner;
  const Sprite* ground = AddSprite(this, "gc_subtable_message.png", {});
  setContentSize({ground ? ground->getContentSize().width : 0, 78});
  GCPhoto* photo =
      GCPhoto::Photo(partner.buddy_id, partner.user_photo, "gc_avatar_nophoto_visitors.png", 6, false);
  photo->setPosition(-238, 0);
  addChild(photo);
  AddText(this, partner.nickname, 15, kInk, {-198, 16}, 0, 150, kCaptionFont);
  AddText(this, BeforeTimeString(partner.msg_date), 13, kGCGrey, {138, 16}, 1, 150);
  Label* message = Label::create(partner.msg_content, kTextFont, 15, {336, 22}, HAlign::Left, VAlign::Center);
  message->setTextColor(kInk);
  message->setAnchorPoint(0, 0.5f);
  message->setPosition(-198, -14);
  addChild(message);
  if (!partner.msg_isread) {
    newMark_ = AddSprite(this, "gc_mark_n.png", {-262, 22});
    newMark_->setZOrder(1);
  }

  const LabelTypeManager& styles = *LabelTypeManager::Instance();
  AddMenu(this, {SpriteMenuItem("gc_btn_close_visitors", {this, &GCMessagePartnerNode::Delete})}, {250, 0});
  if (isAdmin(partner.buddy_id)) return true;
  block_ = SpriteMenuItem("gc_btn_message_block", DataManager::gameCenterText(kBlock), styles.labelType3,
                          {this, &GCMessagePartnerNode::Block});
  unblock_ = SpriteMenuItem("gc_btn_message_clear", DataManager::gameCenterText(kUnblock), styles.labelType3,
                            {this, &GCMessagePartnerNode::Unblock});
  AddMenu(this, {block_}, {187, 0})->addChild(unblock_);
  ShowBlocked(partner.flag_reject);
  return true;
}

void GCMessagePartnerNode::ShowBlocked(bool blocked) {
  partner_.flag_reject = blocked;
  if (block_) block_->setVisible(!blocked);
  if (unblock_) unblock_->setVisible(blocked);
}

void GCMessagePartnerNode::Activate() {
  auto* list = PageOf<GCMessagePartnerListLayer>(this);
  const GCMessagePartner partner{partner_.buddy_id, partner_.nickname, partner_.user_photo,
                                 partner_.flag_reject};
  const auto mark = [this](bool unread) {
    if (newMark_) newMark_->setVisible(unread);
  };
  const bool unread = newMark_ && newMark_->isVisible();
  mark(false);
  GCMessageDialogLayer::Open(list, partner, {list, &GCMessagePartnerListLayer::DialogClosed},
                             {this, [=] { mark(unread); }});
}

void GCMessagePartnerNode::askAboutPartner(int text, void (GCMessagePartnerNode::*yes)(Node*)) {
  AddGlobalPopup(GCPopup::Popup(fillText(gcText(text), {partner_.nickname}), {this, yes}, nullptr));
}
void GCMessagePartnerNode::Block(Node* sender) {
  askAboutPartner(kSureToBlockMessages, &GCMessagePartnerNode::ConfirmBlock);
}
void GCMessagePartnerNode::Unblock(Node* sender) {
  askAboutPartner(kSureToUnblockMessages, &GCMessagePartnerNode::ConfirmUnblock);
}
void GCMessagePartnerNode::Delete(Node* sender) {
  askAboutPartner(kSureToDelete, &GCMessagePartnerNode::ConfirmDelete);
}

void GCMessagePartnerNode::ConfirmBlock(Node* sender) {
  GCSend<GCBaseMessageBlockHandler>(this, GCMine({{"target_id", partner_.buddy_id}}),
                                    {this, [this] { ShowBlocked(true); }});
}
void GCMessagePartnerNode::ConfirmUnblock(Node* sender) {
  GCSend<GCBaseMessageUnblockHandler>(this, GCMine({{"target_id", partner_.buddy_id}}),
                                      {this, [this] { ShowBlocked(false); }});
}
void GCMessagePartnerNode::ConfirmDelete(Node* sender) {
  GCSend<GCBaseMessageDeleteHandler>(
      this, GCMine({{"buddy_id", partner_.buddy_id}}),
      {this, [this] { PageOf<GCMessagePartnerListLayer>(this)->Deleted(this); }});
}

bool GCMessagePartnerView::isTap(const Touch& touch, bool, float) const {
  constexpr float kSlip = 20;
  return std::abs(touch.getLocation().y - touch.getStartLocation().y) < kSlip;
}

// --- The list

GCMessagePartnerListLayer* GCMessagePartnerListLayer::Layer() { return gcMake<GCMessagePartnerListLayer>(); }

bool GCMessagePartnerListLayer::Init() {
  if (!Layer::init() || !AddSprite(this, "gc_table_visitors.png", FromCentre(0, -55))) return false;
  AddSprite(this, "gc_reward_subtable.png", FromCentre(0, 137));
  AddText(this, DataManager::gameCenterText(kHeading), 17, kGCHeading, FromCentre(-280, 137), 0, 400);
  AddMenu(this,
          {SpriteMenuItem("gc_btn_message_admin", DataManager::gameCenterText(kBlockList),
                          LabelTypeManager::Instance()->labelType4,
                          {this, &GCMessagePartnerListLayer::ShowRejectList})},
          FromCentre(239, 137));
  AddList(this, list_, FromCentre(-400, -211), {800, 312});
  return true;
}

void GCMessagePartnerListLayer::Active() {
  GCTabLayer::Active();
  Clear();
  ReqRefresh();
  GCGameCenterInfo::Instance().ClearNewMsg();
}

// A refusal by the server looks like an empty list. So an answer without rows removes none from the screen.
void GCMessagePartnerListLayer::requestPartners(int index, int count) {
  GCSend<GCBaseMessageListHandler, std::vector<GCMessageInfo>&>(
      this, GCMine({{"index", index}, {"count", count}}),
      {this, [=, this](std::vector<GCMessageInfo>& rows) {
         if (index == 0 && rows.empty()) return;
         ScrollView* view = list_->GetScrollView();
         const float scrolled = view->getContentOffset().y - view->getMinOffset().y;
         if (index == 0) list_->Clear();
         list_->pageSize = count;
         list_->Add(rows);
         if (index != 0) return;
         const float top = view->getMinOffset().y;
         view->setContentOffset({0, std::clamp(top + scrolled, top, view->getMaxOffset().y)});
       }});
}

void GCMessagePartnerListLayer::ReqRefresh() {
  requestPartners(0, kPage);
  for (const auto& child : getChildren()) {
    if (auto* dialog = dynamic_cast<GCMessageDialogLayer*>(child.get())) dialog->ReqDialog();
  }
}

void GCMessagePartnerListLayer::Deleted(GCMessagePartnerNode* row) {
  list_->Delete(row);
  if (list_->moreNode) requestPartners(list_->LastIndex(), 1);
  UpdateNewState();
}

void GCMessagePartnerListLayer::DialogClosed(bool written) {
  if (written) ReqRefresh();
  UpdateNewState();
}

void GCMessagePartnerListLayer::UpdateNewState() {
  GCSend<GCBaseGetMsgIsReadHandler, bool>(this, GCMine(), {this, [this](bool allRead) {
                                                             PageOf<GCGameCenter>(this)->ShowNews(
                                                                 GCGameCenter::kMessages, !allRead);
                                                             if (!allRead && list_->RowCount() <= kPage)
                                                               ReqRefresh();
                                                           }});
}

void GCMessagePartnerListLayer::MarkBlock(const std::string& id, bool blocked) {
  for (const auto& node : list_->Rows()) {
    auto* row = static_cast<GCMessagePartnerNode*>(node.get());
    if (row->ID() == id) row->ShowBlocked(blocked);
  }
}

void GCMessagePartnerListLayer::ShowRejectList(Node* sender) {
  addChild(GCBlockListLayer::Layer(GCBlockListLayer::Of::Messages,
                                   {this, [this](const std::string& id) { MarkBlock(id, false); }}),
           2);
}

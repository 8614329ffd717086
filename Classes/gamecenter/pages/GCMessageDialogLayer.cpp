#include "gamecenter/pages/GCMessageDialogLayer.h"

#include "core/GCTextDb.h"
#include "core/TextFormat.h"
#include "data/DataManager.h"
#include "gamecenter/pages/GCMessagePartnerListLayer.h"
#include "gamecenter/pages/GCMessages.h"
#include "gamecenter/pages/GCMiniProfile.h"
#include "gamecenter/pages/GCTransLanguage.h"
#include "gamecenter/requests/GCSend.h"
#include "gamecenter/widgets/GCBalloon.h"
#include "gamecenter/widgets/GCFrame.h"
#include "gamecenter/widgets/GCPhoto.h"
#include "gamecenter/widgets/GCPopup.h"
#include "ui/NodeHelpers.h"

namespace {
constexpr int kTitle = 5, kWrite = 52, kBlock = 36, kUnblock = 42;
constexpr int kMost = 500;

using Messages = std::vector<GCMessageListInfo>;

Json::Value dataFor(const std::string& partner) { return GCMine({{"buddy_id", partner}, {"count", kMost}}); }

class FirstRequest : public GCCallbackRequest<GCBaseMsgDialogtHandler, Messages&> {
 public:
  FirstRequest(const Callback<void(Messages&)>& done, const Callback<void()>& failed)
      : GCCallbackRequest(done), failed_(failed) {}
  void OnError() override {
    GCCallbackRequest::OnError();
    failed_();
  }

 private:
  Callback<void()> failed_;
};
}  // namespace

// --- One message

bool GCMessageDialogNode::Init(const GCMessageListInfo& message) {
  message_ = message;
  const bool byPartner = message.from_to;
  const GCBalloon balloon(this, message.msg_content, byPartner, byPartner ? -34 : 34, GCBalloon::kBelow);
  setContentSize({590, balloon.size.height + 4});
  AddText(this, BeforeTimeString(message.msg_date), 13, kGCGrey, {balloon.left, balloon.bottom}, 0, 200);
  MenuItem* translate = TranslateButton({this, &GCMessageDialogNode::Trans});
  if (translate) AddMenu(this, {translate}, {balloon.right - 52, balloon.bottom});
  return true;
}

void GCMessageDialogNode::Trans(Node* sender) { GCTransLanguage::Show(message_.msg_content); }

// --- The conversation

void GCMessageDialogLayer::Open(Node* page, const GCMessagePartner& partner, const Closed& closed,
                                const Callback<void()>& failed) {
  const Callback<void(Messages&)> open{page, [=](Messages& messages) {
                                         auto* dialog = gcMake<GCMessageDialogLayer>(partner, closed);
                                         if (!dialog) return failed();
                                         page->addChild(dialog, 1);
                                         dialog->Show(messages);
                                       }};
  GameCenterServer::Instance().Send(page, new FirstRequest(open, failed), dataFor(partner.id));
}

bool GCMessageDialogLayer::Init(const GCMessagePartner& partner, const Closed& closed) {
  LoadPVRCCZ("gc_gamecenter");
  LoadPVRCCZ("gc_profile");
  if (!buildWindow(DataManager::gameCenterText(kTitle))) return false;
  partner_ = partner;
  closed_ = closed;
  constexpr float kHead = 114;
  AddSprite(this, "gc_pupup_subtable_block.png", FromCentre(-140, kHead));
  GCPhoto* photo = GCPhoto::Photo(partner.id, partner.photo, "gc_avatar_nophoto_visitors.png", 6, false);
  photo->setPosition(FromCentre(-239, kHead));
  addChild(photo);
  AddText(this, partner.nickname, 17, kInk, FromCentre(-199, kHead), 0, 180, kCaptionFont);
  list_ =
      decltype(list_)(GCListLayer<GCMessageDialogNode, GCBaseMoreNode, GCMessageListInfo>::Layer({800, 269}));
  list_->pageSize = kMost + 1;  // more than an answer has, so that no "more" button shows
  list_->setPosition(FromCentre(-400, kWindowFoot));
  addChild(list_);
  if (isAdmin(partner.id)) return true;

  const LabelTypeManager& styles = *LabelTypeManager::Instance();
  AddMenu(this,
          {SpriteMenuItem("gc_btn_send_message", DataManager::gameCenterText(kWrite), styles.labelType15,
                          {this, &GCMessageDialogLayer::Write})},
          FromCentre(222, kHead));
  block_ = SpriteMenuItem("gc_btn_block_message", DataManager::gameCenterText(kBlock), styles.labelType15,
                          {this, &GCMessageDialogLayer::Block});
  unblock_ = SpriteMenuItem("gc_btn_clear_message", DataManager::gameCenterText(kUnblock), styles.labelType15,
                            {this, &GCMessageDialogLayer::Unblock});
  AddMenu(this, {block_}, FromCentre(104, kHead))->addChild(unblock_);
  showBlocked(partner.blocked);
  return true;
}

void GCMessageDialogLayer::Show(const Messages& messages) {
  list_->Clear();
  list_->Add(messages);
  // Scrolls to the bottom.
  ScrollView* view = list_->GetScrollView();
  view->setContentOffset({0, std::min(view->getMaxOffset().y, std::max(view->getMinOffset().y, 0.0f))});
}

void GCMessageDialogLayer::ReqDialog() {
  written_ = true;
  GCSend<GCBaseMsgDialogtHandler, Messages&>(this, dataFor(partner_.id), {this, &GCMessageDialogLayer::Show});
}

void GCMessageDialogLayer::Write(Node* sender) {
  WriteMessage(this, partner_.id, {this, &GCMessageDialogLayer::ReqDialog});
}

void GCMessageDialogLayer::showBlocked(bool blocked) {
  block_->setVisible(!blocked);
  unblock_->setVisible(blocked);
}

void GCMessageDialogLayer::markBlocked(bool blocked) {
  showBlocked(blocked);
  if (auto* partners = PageOf<GCMessagePartnerListLayer>(this)) partners->MarkBlock(partner_.id, blocked);
}

void GCMessageDialogLayer::Block(Node* sender) {
  AddGlobalPopup(GCPopup::Popup(fillText(gcText(kSureToBlockMessages), {partner_.nickname}),
                                {this, &GCMessageDialogLayer::ConfirmBlock}, nullptr));
}
void GCMessageDialogLayer::Unblock(Node* sender) {
  AddGlobalPopup(GCPopup::Popup(fillText(gcText(kSureToUnblockMessages), {partner_.nickname}),
                                {this, &GCMessageDialogLayer::ConfirmUnblock}, nullptr));
}
void GCMessageDialogLayer::ConfirmBlock(Node* sender) {
  GCSend<GCBaseMessageBlockHandler>(this, GCMine({{"target_id", partner_.id}}),
                                    {this, [this] { markBlocked(true); }});
}
void GCMessageDialogLayer::ConfirmUnblock(Node* sender) {
  GCSend<GCBaseMessageUnblockHandler>(this, GCMine({{"target_id", partner_.id}}),
                                      {this, [this] { markBlocked(false); }});
}

void GCMessageDialogLayer::Close(Node* sender) {
  const Ptr<Node> alive = this;
  removeFromParent();
  closed_(written_);
}

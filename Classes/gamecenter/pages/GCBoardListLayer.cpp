#include "gamecenter/pages/GCBoardListLayer.h"

#include "core/Contract.h"
#include "core/TextFormat.h"
#include "data/DataManager.h"
#include "gamecenter/core/GCGameCenterInfo.h"
#include "gamecenter/core/GCMake.h"
#include "gamecenter/pages/GCBlockListLayer.h"
#include "gamecenter/pages/GCMessages.h"
#include "gamecenter/pages/GCTransLanguage.h"
#include "gamecenter/requests/GCSend.h"
#include "gamecenter/widgets/GCBalloon.h"
#include "gamecenter/widgets/GCFrame.h"
#include "gamecenter/widgets/GCPage.h"
#include "gamecenter/widgets/GCPhoto.h"
#include "gamecenter/widgets/GCPopup.h"
#include "ui/NodeHelpers.h"

namespace {
constexpr int kYourVisitors = 257, kLeaveAWord = 230, kBlockList = 40, kWrite = 54, kBlock = 38,
              kUnblock = 44;
constexpr int kSureToDelete = 212, kSureToBlock = 211, kSureToUnblock = 213, kCannotWrite = 214;

class WriteRequest : public GCBaseBoardWriteHandler {
 public:
  void OnOk() override {
    static_cast<GCBoardListLayer*>(getParent())->ReqRefreshList();
    removeFromParent();
  }
  using RequestHandlerNode::OnFail;
  void OnFail(int code) override {
    enum { First = 2, Last = 4 };
    const bool isKnown = code >= First && code <= Last;
    if (!isKnown) return OnFail();
    AddGlobalPopup(GCPopup::Popup(DataManager::gameCenterText(kCannotWrite + code - First)));
    removeFromParent();
  }
};

void askAbout(const std::string& name, int text, const ItemCallback& yes) {
  AddGlobalPopup(GCPopup::Popup(fillText(DataManager::gameCenterText(text), {name}), yes, nullptr));
}
}  // namespace

// --- One post

bool GCBoardCommentNode::Init(const GCBoardComment& post) {
  const GCGameCenterInfo& info = GCGameCenterInfo::Instance();
  post_ = post;
  const bool byOwner = post.user_id == info.Owner(),
             byMe = post.user_id == SocialService::Instance().GameID();
  const bool hasButtons = info.Mine() || byMe;
  const GCBalloon balloon(this, post.text, !byOwner, byOwner ? -34 : 34,
                          hasButtons ? GCBalloon::kBoth : GCBalloon::kAbove);
  setContentSize({590, balloon.size.height + 3.5f});

  GCPhoto* photo = GCPhoto::Photo(post.user_id, post.user_photo, "gc_avatar_nophoto_visitors.png", 6, false);
  photo->setPosition(byOwner ? 246 : -246, balloon.size.height / 2 - 40);
  if (!info.IsNormalAccount()) photo->Disable();
  addChild(photo);
  AddText(this, post.nickname, 15, kInk, {balloon.left, balloon.top}, 0, 180, kCaptionFont);
  AddText(this, BeforeTimeString(post.visitor_date), 13, kGCGrey, {balloon.right, balloon.top}, 1, 150);

  if (!hasButtons) return true;

  Menu* menu = Menu::create();
  addChild(menu);
  float x = balloon.left;
  const auto add = [&](MenuItem* button) {
    menu->addChild(button);
    button->setPosition(x + button->getContentSize().width / 2, balloon.bottom);
    return button;
  };
  if (!post.text.empty())
    x += add(TranslateButton({this, &GCBoardCommentNode::Trans}))->getContentSize().width + 5;
  if (info.Mine() && !byMe) {
    const LabelTypeManager& styles = *LabelTypeManager::Instance();
    unblock_ = add(SpriteMenuItem("gc_btn_clear_visitors", DataManager::gameCenterText(kUnblock),
                                  styles.labelType4, {this, &GCBoardCommentNode::Unblock}));
    block_ = add(SpriteMenuItem("gc_btn_block_visitors", DataManager::gameCenterText(kBlock),
                                styles.labelType3, {this, &GCBoardCommentNode::Block}));
    ShowBlocked(post.flag_reject);
  }
  x = balloon.right - 28;
  add(SpriteMenuItem("gc_btn_close_visitors", {this, &GCBoardCommentNode::Delete}));
  return true;
}

void GCBoardCommentNode::ShowBlocked(bool blocked) {
  if (block_) block_->setVisible(!blocked);
  if (unblock_) unblock_->setVisible(blocked);
}

void GCBoardCommentNode::Trans(Node* sender) { GCTransLanguage::Show(post_.text); }

void GCBoardCommentNode::Delete(Node* sender) {
  AddGlobalPopup(GCPopup::Popup(DataManager::gameCenterText(kSureToDelete),
                                {this, &GCBoardCommentNode::ConfirmDelete}, nullptr));
}
void GCBoardCommentNode::Block(Node* sender) {
  askAbout(post_.nickname, kSureToBlock, {this, &GCBoardCommentNode::ConfirmBlock});
}
void GCBoardCommentNode::Unblock(Node* sender) {
  askAbout(post_.nickname, kSureToUnblock, {this, &GCBoardCommentNode::ConfirmUnblock});
}

void GCBoardCommentNode::ConfirmDelete(Node* sender) {
  GCSend<GCBaseBoardDeleteHandler>(this, GCMine({{"index", post_.idx_visitor}}),
                                   {this, [this] { PageOf<GCBoardListLayer>(this)->Deleted(this); }});
}
void GCBoardCommentNode::ConfirmBlock(Node* sender) {
  GCSend<GCBaseBoardBlockHandler>(
      this, GCBoardBlockData(post_.user_id),
      {this, [this] { PageOf<GCBoardListLayer>(this)->MarkBlock(post_.user_id, true); }});
}
void GCBoardCommentNode::ConfirmUnblock(Node* sender) {
  GCSend<GCBaseBoardUnblockHandler>(
      this, GCBoardBlockData(post_.user_id),
      {this, [this] { PageOf<GCBoardListLayer>(this)->MarkBlock(post_.user_id, false); }});
}

// --- The board

GCBoardListLayer* GCBoardListLayer::Layer() { return gcMake<GCBoardListLayer>(); }

bool GCBoardListLayer::Init() {
  if (!Layer::init() || !AddSprite(this, "gc_table_visitors.png", FromCentre(0, -55))) return false;
  AddSprite(this, "gc_reward_subtable.png", FromCentre(0, 137));
  heading_ = AddText(this, "", 17, kGCHeading, FromCentre(-280, 137), 0, 360);
  const LabelTypeManager& styles = *LabelTypeManager::Instance();
  blockList_ = SpriteMenuItem("gc_btn_blockadmin_visitors", DataManager::gameCenterText(kBlockList),
                              styles.labelType4, {this, &GCBoardListLayer::ShowBlockList});
  write_ = SpriteMenuItem3("gc_btn_write_visitors", DataManager::gameCenterText(kWrite), styles.labelType3,
                           {this, &GCBoardListLayer::Write});
  AddMenu(this, {blockList_, write_}, FromCentre(191, 137), 6);
  AddList(this, list_, FromCentre(-400, -211), {800, 312});
  return true;
}

void GCBoardListLayer::Active() {
  GCTabLayer::Active();
  const bool mine = GCGameCenterInfo::Instance().Mine();
  heading_->setString(DataManager::gameCenterText(mine ? kYourVisitors : kLeaveAWord));
  fitLabel(heading_, {360, 40});
  blockList_->setVisible(mine);
  blockList_->setEnabled(mine);
  if (needsLoad_) ReqRefreshList();
}

void GCBoardListLayer::Clear() {
  list_->Clear();
  needsLoad_ = true;
}

void GCBoardListLayer::requestPosts(int index, int count) {
  const Json::Value data =
      GCMine({{"owner_id", GCGameCenterInfo::Instance().Owner()}, {"index", index}, {"count", count}});
  GCSend<GCBaseBoardListHandler, const std::vector<GCBoardComment>&, bool>(
      this, data, {this, [=, this](const std::vector<GCBoardComment>& posts, bool barred) {
                     needsLoad_ = false;
                     if (index == 0) list_->Clear();
                     write_->setEnabled(!barred);
                     list_->pageSize = count;
                     list_->Add(posts);
                   }});
}

void GCBoardListLayer::Deleted(GCBoardCommentNode* row) {
  list_->Delete(row);
  if (list_->moreNode) requestPosts(list_->LastIndex(), 1);
}

void GCBoardListLayer::MarkBlock(const std::string& writerId, bool blocked) {
  for (const auto& node : list_->Rows()) {
    auto* row = static_cast<GCBoardCommentNode*>(node.get());
    if (row->WriterID() == writerId) row->ShowBlocked(blocked);
  }
}

void GCBoardListLayer::ShowBlockList(Node* sender) {
  addChild(GCBlockListLayer::Layer(GCBlockListLayer::Of::Board,
                                   {this, [this](const std::string& id) { MarkBlock(id, false); }}),
           1);
}

void GCBoardListLayer::Write(Node* sender) {
  WriteTo(this, kLongestPost, new WriteRequest, GCMine({{"owner_id", GCGameCenterInfo::Instance().Owner()}}));
}

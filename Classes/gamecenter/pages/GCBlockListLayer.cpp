#include "gamecenter/pages/GCBlockListLayer.h"

#include "core/GCTextDb.h"
#include "core/TextFormat.h"
#include "data/DataManager.h"
#include "gamecenter/pages/GCMessages.h"
#include "gamecenter/requests/GCSend.h"
#include "gamecenter/widgets/GCFrame.h"
#include "gamecenter/widgets/GCPhoto.h"
#include "gamecenter/widgets/GCPopup.h"
#include "ui/NodeHelpers.h"

namespace {
constexpr int kBoardTitle = 4, kMessagesTitle = 3, kUnblockVisitor = 65, kUnblockSender = 63,
              kSureToUnblock = 213;
constexpr int kPage = 20;
constexpr float kRow = 75, kLooseRow = 95;
}  // namespace

Json::Value GCBoardBlockData(const std::string& writerId) {
  return GCMine({{"owner_id", SocialService::Instance().GameID()}, {"target_id", writerId}});
}

bool GCBlockNode::Init(const GCBlockedPlayer& player) {
  player_ = player;
  const Sprite* ground = AddSprite(this, "gc_pupup_subtable_block.png", {});
  setContentSize({ground ? ground->getContentSize().width : 0, kRow});
  AddText(this, player.nickname, 15, kInk, {-64, 0}, 0, 90, kCaptionFont);
  GCPhoto* photo = GCPhoto::Photo(player.id, player.photo, "gc_avatar_nophoto_visitors.png", 6, false);
  photo->setPosition(-102, 0);
  addChild(photo);
  const char* button = player.isSender ? "gc_popup_btn_clear_meassage" : "gc_pupup_btn_clear";
  const int text = player.isSender ? kUnblockSender : kUnblockVisitor;
  AddMenu(this,
          {SpriteMenuItem(button, DataManager::gameCenterText(text), LabelTypeManager::Instance()->labelType4,
                          {this, &GCBlockNode::Delete})},
          {82, -1});
  return true;
}

void GCBlockNode::Delete(Node* sender) {
  AddGlobalPopup(GCPopup::Popup(fillText(PageOf<GCBlockListLayer>(this)->Question(), {player_->nickname}),
                                {this, &GCBlockNode::ConfirmDelete}, nullptr));
}
void GCBlockNode::ConfirmDelete(Node* sender) {
  PageOf<GCBlockListLayer>(this)->ReqUnblock(this, player_->id);
}

GCBlockListLayer* GCBlockListLayer::Layer(Of of, const Unblocked& unblocked) {
  return gcMake<GCBlockListLayer>(of, unblocked);
}

bool GCBlockListLayer::Init(Of of, const Unblocked& unblocked) {
  of_ = of;
  unblocked_ = unblocked;
  if (!buildWindow(DataManager::gameCenterText(of == Of::Board ? kBoardTitle : kMessagesTitle))) return false;
  AddList(this, list_, FromCentre(-400, kWindowFoot), {800, 349}, 140);
  return true;
}

void GCBlockListLayer::onEnter() {
  GCPage::onEnter();
  if (list_->RowCount() == 0) ReqMore();
}

std::string GCBlockListLayer::Question() const {
  return of_ == Of::Board ? DataManager::gameCenterText(kSureToUnblock) : gcText(kSureToUnblockMessages);
}

template <class Request, class Record>
void GCBlockListLayer::requestPlayers() {
  const int last = list_->LastIndex();
  const Json::Value data =
      GCMine({{"owner_id", SocialService::Instance().GameID()}, {"index", last}, {"count", kPage}});
  GCSend<Request, std::vector<Record>&>(this, data, {this, [this](std::vector<Record>& rows) {
                                                       setRowHeight(kRow);
                                                       list_->Add({rows.begin(), rows.end()});
                                                     }});
}

void GCBlockListLayer::setRowHeight(float height) {
  for (const Ptr<Node>& row : list_->Rows()) row->setContentSize({row->getContentSize().width, height});
}

void GCBlockListLayer::ReqMore() {
  if (of_ == Of::Board) return requestPlayers<GCBaseBlockListHandler, GCBoardBlockInfo>();
  requestPlayers<GCBaseMessageBlockListHandler, GCMessageBlockInfo>();
}

void GCBlockListLayer::ReqUnblock(GCBlockNode* row, const std::string& id) {
  const Callback<void()> done{this, [this, id, row = Ptr<GCBlockNode>(row)] {
                                setRowHeight(kLooseRow);
                                list_->Delete(row);
                                unblocked_(id);
                              }};
  if (of_ == Of::Board) return GCSend<GCBaseBoardUnblockHandler>(this, GCBoardBlockData(id), done);
  GCSend<GCBaseMessageUnblockHandler>(this, GCMine({{"target_id", id}}), done);
}

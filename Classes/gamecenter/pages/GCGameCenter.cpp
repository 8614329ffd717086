#include "gamecenter/pages/GCGameCenter.h"

#include "app/GameAdaptor.h"
#include "data/DataManager.h"
#include "engine/base/Log.h"
#include "engine/scene/Action.h"
#include "gamecenter/core/GCGameCenterInfo.h"
#include "gamecenter/core/GCMake.h"
#include "gamecenter/pages/GCBoardListLayer.h"
#include "gamecenter/pages/GCMessagePartnerListLayer.h"
#include "gamecenter/pages/GCProfileLayer.h"
#include "gamecenter/requests/GCSend.h"
#include "gamecenter/widgets/GCFrame.h"
#include "gamecenter/widgets/GCPhotoManager.h"
#include "ui/NodeHelpers.h"

namespace {
constexpr int kTitle = 2, kProfileTab = 57, kBoardTab = 61, kMessagesTab = 59;
constexpr int kNewMark = 2002;

class NewsRequest : public GCBaseUpdateNewHandler {
 public:
  void OnOk(bool messagesRead, bool boardRead) override {
    auto* page = static_cast<GCGameCenter*>(getParent());
    page->ShowNews(GCGameCenter::kMessages, !messagesRead);
    page->ShowNews(GCGameCenter::kBoard, !boardRead);
  }
  void OnError() override {}
};

GCGameCenterInfo& info() { return GCGameCenterInfo::Instance(); }
}  // namespace

GCGameCenter* GCGameCenter::Layer(const std::string& owner) { return gcMake<GCGameCenter>(owner); }

bool GCGameCenter::Init(const std::string& owner) {
  LoadPVRCCZ("gc_gamecenter");
  LoadPVRCCZ("gc_profile");
  if (!buildScreen(DataManager::gameCenterText(kTitle))) return false;
  info().SetMasterLayer(this);
  info().Owner(owner);
  setTag(kTag);
  addTab(GCProfileLayer::Layer(), "gc_infomenu_frofile", kProfileTab);
  addTab(GCBoardListLayer::Layer(), "gc_infomenu_visitors", kBoardTab);
  addTab(GCMessagePartnerListLayer::Layer(), "gc_infomenu_message", kMessagesTab);
  addTabs({toggles_.begin(), toggles_.end()}, 222, 1);
  Change(owner);
  logLine("OWNER");
  if (info().Mine()) {
    mark(kMessages, info().HasNewMsg());
    mark(kBoard, info().HasNewBoard());
    UpdateNewState();
  }
  return true;
}

void GCGameCenter::addTab(GCTabLayer* tab, const char* frame, int text) {
  const std::string open = std::string(frame) + ".png", closed = std::string(frame) + "_pressed.png";
  ToggleItem* toggle = ToggleItemOf(open.c_str(), closed.c_str(), DataManager::gameCenterText(text),
                                    LabelTypeManager::Instance()->labelType14,
                                    {this, &GCGameCenter::ClickTab}, false, {78, 29});
  toggle->setTag(static_cast<int>(tabs_.size()));
  toggles_.push_back(toggle);
  tabs_.push_back(tab);
  addChild(tab, 1);
  tab->Deactive();
}

void GCGameCenter::Change(const std::string& owner) {
  info().Owner(owner);
  for (const auto& tab : tabs_) tab->Clear();
  const bool mine = info().Mine();
  toggles_[kMessages]->setVisible(mine);
  toggles_[kMessages]->setEnabled(mine);
  // Without the last tab, the others move up to its place.
  const float step = toggles_[kMessages]->getPositionX();
  toggles_[kProfile]->setPositionX(mine ? -step : 0);
  toggles_[kBoard]->setPositionX(mine ? 0 : step);
  if (current_ >= 0) tabs_[static_cast<size_t>(current_)]->Deactive();
  current_ = -1;
  ActiveTab(kProfile);
}

void GCGameCenter::ShowName(const std::string& nickname) {
  if (!info().Mine()) setTitle(nickname);
}

void GCGameCenter::ActiveTab(int tab) {
  for (const auto& toggle : toggles_) toggle->setSelectedIndex(toggle->getTag() == tab);
  if (tab == current_) return;
  if (current_ >= 0) tabs_[static_cast<size_t>(current_)]->Deactive();
  current_ = tab;
  tabs_[static_cast<size_t>(tab)]->Active();
  if (tab == kBoard && info().Mine()) ShowNews(kBoard, false);
}

void GCGameCenter::UpdateNewState() {
  Ptr<NewsRequest> request(new NewsRequest);
  request->SetData(GCMine());
  addChild(request);
  GameCenterServer::Instance().RequestQuietly(request);
}

void GCGameCenter::ShowNews(Tab tab, bool news) {
  if (tab == kMessages && news) info().SetNewMsg();
  if (tab == kMessages && !news) info().ClearNewMsg();
  if (tab == kBoard && news) info().SetNewBoard();
  if (tab == kBoard && !news) info().ClearNewBoard();
  mark(tab, news);
}

void GCGameCenter::mark(Tab tab, bool news) {
  ToggleItem* toggle = toggles_[tab];
  toggle->removeChildByTag(kNewMark);
  Sprite* star = news ? AddSprite(toggle, "gc_mark_n.png", {85, 44}) : nullptr;
  if (!star) return;
  star->setZOrder(15);
  star->setTag(kNewMark);
}

void GCGameCenter::UpdateFriendState(const std::string& userId, int relation) {
  tabs_[kProfile]->Clear();  // it counts the friends
  if (current_ == kMessages) static_cast<GCMessagePartnerListLayer*>(tabs_[kMessages].get())->ReqRefresh();
}

void GCGameCenter::Close(Node* sender) {
  removeFromParent();
  GameAdaptor::ReturnGame(false);
}

void GCGameCenter::onExit() {
  logLine("gamecenterexit");
  info().SetMasterLayer(nullptr);
  GCPhotoManager::Instance().Clear();
  GCPage::onExit();
}

#include "gamecenter/pages/GCSocialCenter.h"

#include "app/GameAdaptor.h"
#include "core/TextFormat.h"
#include "data/DataManager.h"
#include "engine/base/Log.h"
#include "gamecenter/core/GCGameCenterInfo.h"
#include "gamecenter/core/GCMake.h"
#include "gamecenter/pages/GCAddFriendsLayer.h"
#include "gamecenter/pages/GCBBSLayers.h"
#include "gamecenter/pages/GCRankingLayer.h"
#include "gamecenter/widgets/GCFrame.h"
#include "gamecenter/widgets/GCPhotoManager.h"
#include "ui/NodeHelpers.h"

namespace {
constexpr int kTag = 4000;
GCGameCenterInfo& info() { return GCGameCenterInfo::Instance(); }
}  // namespace

GCSocialCenter* GCSocialCenter::Layer() { return gcMake<GCSocialCenter>(); }

bool GCSocialCenter::Init() {
  LoadPVRCCZ("gc_social");
  LoadPVRCCZ("gc_gamecenter");
  if (!buildScreen("")) return false;
  info().SetMasterLayer(this);
  setTag(kTag);
  addTab(GCAddFriendsLayer::Layer(), 175, 7);
  addTab(GCRankingLayer::Layer(), 177, 8);
  addTab(GCBBSMenuLayer::Layer(), 179, 17);
  addTabs({toggles_.begin(), toggles_.end()}, 262);
  ActiveTab(0);
  return true;
}

void GCSocialCenter::addTab(GCTabLayer* tab, int text, int title) {
  const int index = static_cast<int>(tabs_.size());
  const std::string frame = fillText("gc_tabmenu_addfriend_%02d", {index});
  ToggleItem* toggle =
      ToggleItemOf((frame + ".png").c_str(), (frame + "_pressed.png").c_str(),
                   DataManager::gameCenterText(text), LabelTypeManager::Instance()->labelType1,
                   {this, [this](Node* item) { ActiveTab(item->getTag()); }}, false, {98, 28});
  toggle->setTag(index);
  toggles_.emplace_back(toggle);
  tabs_.emplace_back(tab);
  titles_.push_back(title);
  addChild(tab, 1);
  tab->Deactive();
}

void GCSocialCenter::ActiveTab(int tab) {
  for (const auto& toggle : toggles_) toggle->setSelectedIndex(toggle->getTag() == tab);
  if (tab == current_) return;
  if (current_ >= 0) tabs_[static_cast<size_t>(current_)]->Deactive();
  current_ = tab;
  setTitle(DataManager::gameCenterText(titles_[static_cast<size_t>(tab)]));
  tabs_[static_cast<size_t>(tab)]->Active();
}

void GCSocialCenter::UpdateFriendState(const std::string& userId, int relation) {
  if (auto* tab = dynamic_cast<GCFriendStateDelegate*>(tabs_[static_cast<size_t>(current_)].get()))
    tab->UpdateFriendState(userId, relation);
}

void GCSocialCenter::Close(Node* sender) {
  const Ptr<GCSocialCenter> alive = this;
  removeFromParent();
  if (info().IsCurrHomeUserMyFriend()) {
    GameAdaptor::ReturnGame(false);
  } else {
    GameAdaptor::ReturnHome();
  }
  info().ClearCurrHomeUser();
}

void GCSocialCenter::onExit() {
  logLine("socialcenterexit");
  info().SetMasterLayer(nullptr);
  GCPhotoManager::Instance().Clear();
  GCPage::onExit();
}

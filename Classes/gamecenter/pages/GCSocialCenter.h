// The community: friends, rankings and boards, each on a tab.
#pragma once

#include <string>
#include <vector>

#include "gamecenter/pages/GCMiniProfile.h"
#include "gamecenter/pages/GCTabLayer.h"
#include "gamecenter/widgets/GCPage.h"

class GCSocialCenter : public GCPage, public GCFriendStateDelegate {
 public:
  static GCSocialCenter* Layer();
  bool Init();
  void ActiveTab(int tab);
  void UpdateFriendState(const std::string& userId, int relation) override;
  void Close(Node* sender) override;
  void onExit() override;

 private:
  void addTab(GCTabLayer* tab, int text, int title);
  std::vector<Ptr<ToggleItem>> toggles_;
  std::vector<Ptr<GCTabLayer>> tabs_;
  std::vector<int> titles_;
  int current_ = -1;
};

// The page about one player, with a tab for the profile and a tab for the board on which visitors write. The
// player's own page also has a tab for messages.
#pragma once

#include <string>
#include <vector>

#include "gamecenter/pages/GCMiniProfile.h"
#include "gamecenter/pages/GCTabLayer.h"
#include "gamecenter/widgets/GCPage.h"

class GCGameCenter : public GCPage, public GCFriendStateDelegate {
 public:
  enum Tab { kProfile, kBoard, kMessages };
  static constexpr int kTag = 4001;
  static GCGameCenter* Layer(const std::string& owner);
  bool Init(const std::string& owner);

  void Change(const std::string& owner);
  void ShowName(const std::string& nickname);  // sets the title, except on the player's own page
  void ActiveTab(int tab);
  void ClickTab(Node* toggle) { ActiveTab(toggle->getTag()); }
  // Shows or removes the "new" mark on the tab kBoard or kMessages, and stores `news` in the settings.
  void ShowNews(Tab tab, bool news);
  void UpdateFriendState(const std::string& userId, int relation) override;
  void Close(Node* sender) override;
  void onExit() override;

 private:
  void addTab(GCTabLayer* tab, const char* frame, int text);
  void UpdateNewState();
  void mark(Tab tab, bool news);
  std::vector<Ptr<ToggleItem>> toggles_;
  std::vector<Ptr<GCTabLayer>> tabs_;
  int current_ = -1;
};

// The buttons and counters at the edge of the game's screen.
#pragma once

#include <array>

#include "scene/Game.h"

class AvatarMenu;
class BuddyMenu;
class EventMissionMenu;
class GameMenu;
class LoginUserPopularGameUI;
class MiniGameButton;
class ToggleItem;

class Hud : public Layer {
 public:
  static Hud* create(Game* game);
  using Layer::init;
  bool init(Game* game);

  // Shows the buttons and counters for the farm or the restaurant, and for what the player does there:
  // playing, placing or moving objects, or visiting.
  void refresh();
  void clear();  // hides all buttons and counters until the next `refresh`
  void show();
  void hide();
  bool isHidden() const { return hidden_; }
  // Hides the buttons and counters after half a minute, but not while the player places or moves objects.
  void startTimer();
  void stopTimer();
  void closeSubMenus();
  bool isBuddyBarOpen() const;

  void showAreaToggle(bool shown);
  void setAreaToggle(int areaType);
  void setUser(const std::string& userId, const std::string& nickname);
  void showRefreshButton();
  void showNoticeButton(bool shown);
  void showSaleButton(bool shown);
  void hideGifts();
  void setMiniGame(Game::MiniGame game, bool shown, int fromLevel, bool isNew);
  void setMiniGameMenu(bool shown, bool isNew);
  // Where collected experience and gold fly to, in world coordinates.
  Point getLevelPoint() const { return getCounterPoint(level_); }
  Point getGoldPoint() const { return getCounterPoint(gold_); }

 private:
  void makeButtons();
  void makeOwnWidgets();
  void makeBuddyWidgets();
  void makeMiniGames();
  Point getCounterPoint(const Node* counter) const;
  void add(Node* widget);
  void addForMode(int mode);
  void hideStep(float elapsed);
  void used();

  void areaPressed(Node* item);
  void menuPressed(Node* item);
  void avatarPressed(Node* item);
  void salePressed(Node* item);
  void missionPressed(int no);
  void dailyMissionPressed(Node* item);

  Game* game_ = nullptr;
  bool hidden_ = false;
  Ptr<ToggleItem> areaToggle_;
  Ptr<Node> areaMenu_, insertMenu_, cancelMenu_, refreshMenu_, homeMenu_, messageMenu_, giftMenu_, infoMenu_,
      noticeMenu_, saleMenu_, miniMenu_, miniGames_, selectHint_, missions_, dailyMission_;
  Ptr<Sprite> miniNewMark_;
  std::array<Ptr<MiniGameButton>, Game::kMiniGames> miniButtons_;
  Ptr<GameMenu> gameMenu_;
  Ptr<BuddyMenu> buddyMenu_;
  Ptr<EventMissionMenu> eventMission_;
  Ptr<AvatarMenu> avatar_;
  Ptr<Node> gold_, coupon_, level_, pollution_, materials_;
  Ptr<LoginUserPopularGameUI> popular_;
};

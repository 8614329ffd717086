#include "scene/Hud.h"

#include <algorithm>
#include <iterator>

#include "app/GameCenterAdaptor.h"
#include "app/GameCenterManager.h"
#include "core/ObjectKinds.h"
#include "core/SoundManager.h"
#include "data/AwardManager.h"
#include "data/DataManager.h"
#include "data/MissionManager.h"
#include "engine/scene/Director.h"
#include "menu/BuddyMenu.h"
#include "menu/GiftMenu.h"
#include "menu/InfoMenu.h"
#include "menu/SaleMarketMenu.h"
#include "mission/AwardMenu.h"
#include "mission/CollectionMenu.h"
#include "mission/DailyMissionDescWindow.h"
#include "mission/DailyMissionMenu.h"
#include "mission/EventMissionMenu.h"
#include "mission/MissionMenu.h"
#include "platform/PlatformCalls.h"
#include "platform/Zeph.h"
#include "popup/TextPopups.h"
#include "protocol/GameRequests.h"
#include "scene/GameMenu.h"
#include "scene/GameUI.h"
#include "scene/HudButtons.h"
#include "scene/Placing.h"
#include "scene/Windows.h"
#include "ui/MyView.h"
#include "world/AreaFarm.h"

namespace {

constexpr float kHideAfter = 30, kSecondRow = -44;
void play(int sound) { SoundManager::Instance().playSound(sound, false); }

// A negative `place.x` counts from the right edge of the screen, a negative `place.y` from the top.
struct HudButton {
  const char* frame;
  int text;  // the caption's number in DataManager::uiText; 0: no caption
  Point anchor, place;
  Size box = kRoundCaptionBox;
  Point caption = kRoundCaption;
};
const HudButton kShop{"editbtn_market", 88, {1, 0}, {-4, 4}};
const HudButton kCancelBesideShop{"btn_exit", 68, {1, 0}, {-92, 4}};
const HudButton kCancel{"btn_exit", 68, {1, 0}, {-4, 4}};
const HudButton kRefresh{"btn_refresh", 0, {1, 0.5f}, {-92, -194}};
const HudButton kHome{"btn_home", 73, {1, 0}, {-4, 4}};
const HudButton kMessage{"btn_sendmsg", 86, {0, 1}, {112, -4}, {74, 26}, {79, 22}};
const HudButton kGift{"btn_gift", 71, {0, 1}, {244, -4}, {74, 26}, {79, 22}};
const HudButton kInfo{"btn_info", 0, {0, 1}, {234, kSecondRow}};
const HudButton kMiniGames{"btn_mini", 0, {0.5f, 0.5f}, {-44, -118}};
const HudButton kSale{"btn_salemarket", 0, {0.5f, 0.5f}, {-44, -270}};
const HudButton kNotice{"btn_notice", 0, {0.5f, 0.5f}, {-44, -334}};

struct MiniGameLook {
  const char* frame;
  int text;
  Windows::Tag window;
};
constexpr MiniGameLook kMiniGameLooks[] = {
    // in the order of Game::MiniGame
    {"btn_minitreasure", 250, Windows::kTreasure},
    {"btn_minigacha", 61, Windows::kEggMachine},
    {"btn_minibingo", 59, Windows::kBingo},
    {"btn_miniroulette", 255, Windows::kRoulette},
};
static_assert(std::size(kMiniGameLooks) == Game::kMiniGames);

void hidePublisherButton(bool hide) {
  if (isPublisherEdition()) Zeph::Instance().HideButton(hide);
}

Node* placed(Node* node, const Point& anchor, const Point& place) {
  const Size window = Director::instance().getWinSize();
  if (!node) return nullptr;
  node->setAnchorPoint(anchor);
  node->setPosition(place.x < 0 ? window.width + place.x : place.x,
                    place.y < 0 ? window.height + place.y : place.y);
  return node;
}

MenuItem* makeItem(const HudButton& look, const ItemCallback& pressed) {
  const std::string text = look.text == 0 ? "" : DataManager::uiText(look.text);
  MenuItem* item = MyView::createMenuItem(
      {.frame = look.frame, .text = text, .box = look.box, .label = look.caption}, pressed);
  placed(item, look.anchor, look.place);
  return item;
}

Menu* button(const HudButton& look, const ItemCallback& pressed) {
  return Menu::create({makeItem(look, pressed)});
}

void showNode(Node* node, bool visible) {
  if (node) node->setVisible(visible);
}

}  // namespace

Hud* Hud::create(Game* game) { return make<Hud>(game); }

bool Hud::init(Game* game) {
  if (!Layer::init()) return false;
  game_ = game;
  makeButtons();
  if (game_->isVisiting()) {
    makeBuddyWidgets();
  } else {
    makeOwnWidgets();
  }
  return true;
}

// --- Making buttons and counters

void Hud::makeButtons() {
  const auto area = [](const char* frame, int text) {
    return MyView::createMenuItem(
        {.frame = frame, .text = DataManager::uiText(text), .box = kRoundCaptionBox, .label = kRoundCaption});
  };
  areaToggle_ = ToggleItem::create({area("btn_areamove_store", 66), area("btn_areamove_farm", 64)},
                                   {this, &Hud::areaPressed});
  placed(areaToggle_, {1, 0.5f}, {-4, -194});
  areaMenu_ = Menu::create({areaToggle_});

  refreshMenu_ = button(kRefresh, [this](Node*) {
    used();
    game_->reconnect();
  });
  refreshMenu_->setVisible(false);
  buddyMenu_ = BuddyMenu::create(game_);
  avatar_ = AvatarMenu::create({this, &Hud::avatarPressed});
  placed(avatar_, {0, 1}, {4, -4});
}

void Hud::makeBuddyWidgets() {
  level_ = placed(BuddyUserLevelGameUI::create(), {0, 1}, {78, -4});
  homeMenu_ = button(kHome, [this](Node*) {
    used();
    game_->returnHome();
  });
  MenuItem* message = makeItem(kMessage, [this](Node*) {
    used();
    GameCenterManager::Instance().goGCSendMessageDialogPage(game_, BuddyUser::Instance().getID());
  });
  MenuItem* gift = makeItem(kGift, [this](Node*) {
    used();
    game_->windows().openKept(Windows::kGiftShop, [] { return GiftMenu::create(); });
  });
  MyView::levelCaptions({message, gift});
  messageMenu_ = Menu::create({message});
  giftMenu_ = Menu::create({gift});
}

void Hud::makeOwnWidgets() {
  gameMenu_ = GameMenu::create({this, &Hud::menuPressed});
  missions_ = MissionMenu::create([this](int no) { missionPressed(no); });
  dailyMission_ =
      placed(DailyMissionMenu::create({this, &Hud::dailyMissionPressed}), {0.5f, 0.5f}, {44, -127});
  eventMission_ = EventMissionMenu::create([this](Node*) {
    requests::saveSales();  // so that they count in the window
    if (eventMission_->isNew()) return requests::startEventMission();
    game_->startEventMissionWindow();
  });
  placed(eventMission_, {0.5f, 0.5f}, {116, -127});

  const ItemCallback cancel = [this](Node*) { placing::cancel(*game_); };
  cancelMenu_ = button(kCancel, cancel);
  insertMenu_ = Menu::create({makeItem(kShop,
                                       [this](Node*) {
                                         placing::cancel(*game_);
                                         game_->windows().openMarket(game_->getCurrentAreaType());
                                       }),
                              makeItem(kCancelBesideShop, cancel)});
  selectHint_ = placed(
      LabelSprite::createWithSpriteFrameName("game_msg_select_object.png", DataManager::uiText(91),
                                             LabelTypeManager::Instance()->labelType5, false, {370, 30}),
      {0.5f, 0}, {Director::instance().getWinSize().width / 2, 4});

  gold_ = placed(LoginUserGoldGameUI::create(), {1, 1}, {-4, -4});
  coupon_ = placed(LoginUserCouponGameUI::create([this](Node*) {
                     used();
                     game_->startMarketMenuWithCharge();
                   }),
                   {1, 1}, {-4, kSecondRow});
  level_ = placed(LoginUserLevelGameUI::create(), {0, 1}, {78, -4});
  const Point belowLevel{86, kSecondRow};
  pollution_ = placed(LoginUserPollutionGameUI::create([this](Node*) {
                        used();
                        // Opens the shop at the trees and flowers, because they reduce pollution.
                        game_->startMarketMenuWithFixedObjectType(ObjectKind::Landscape);
                      }),
                      {0, 1}, belowLevel);
  popular_ = LoginUserPopularGameUI::create([this](Node*) {
    used();
    popular_->toggle();
  });
  placed(popular_, {0, 1}, belowLevel);
  materials_ = placed(LoginUserMaterialGameUI::create([this](Node*) {
                        used();
                        game_->startMaterialInvenMenu();
                      }),
                      {0.5f, 1}, {Director::instance().getWinSize().width / 2 + 57, -4});

  infoMenu_ = button(kInfo, [this](Node*) {
    used();
    game_->windows().open(Windows::kInfo, InfoMenu::create());
  });
  noticeMenu_ = button(kNotice, [this](Node*) {
    used();
    GameCenterManager::Instance().goGCNoticePage(game_, /*showAll=*/true, nullptr);
  });
  saleMenu_ = button(kSale, {this, &Hud::salePressed});
  makeMiniGames();
  for (Node* later : {noticeMenu_.get(), saleMenu_.get(), miniMenu_.get(), miniGames_.get()}) {
    showNode(later, false);
  }
}

void Hud::makeMiniGames() {
  miniMenu_ = button(kMiniGames, [this](Node*) {
    used();
    const bool opens = !miniGames_->isVisible();
    closeSubMenus();
    miniGames_->setVisible(opens);
    for (MiniGameButton* way : miniButtons_) {
      if (way) way->refresh();
    }
  });
  Node* item = miniMenu_->getChildren().front();
  miniNewMark_ =
      MyView::createSharedSprite(item, "avartar_mark_new.png", {1, 1},
                                 {item->getContentSize().width + 3, item->getContentSize().height + 3});
  showNode(miniNewMark_, false);

  miniGames_ = Node::create();
  std::vector<MenuItem*> row;
  float width = 0, height = 70;
  for (size_t i = 0; i < miniButtons_.size(); ++i) {
    const MiniGameLook& look = kMiniGameLooks[i];
    miniButtons_[i] =
        MiniGameButton::create(look.frame, DataManager::uiText(look.text),
                               [this, tag = look.window](Node*) { game_->windows().openMiniGame(tag); });
    if (!miniButtons_[i]) continue;
    const bool isAlwaysShown = i == Game::kRoulette;
    miniButtons_[i]->setStatus(isAlwaysShown, 0, false);
    row.push_back(miniButtons_[i]->getItem());
    MyView::addChildNode(miniGames_, miniButtons_[i], {0, 1}, {width, height});
    width += miniButtons_[i]->getContentSize().width + 1;
  }
  MyView::levelCaptions(row);
  miniGames_->setContentSize({width, height});
  placed(miniGames_, {1, 0.5f}, {-82, -123});
}

// --- Showing and hiding

void Hud::add(Node* widget) {
  if (widget && !widget->getParent()) addChild(widget);
}

void Hud::clear() {
  removeAllChildren(false);
  showNode(miniGames_, false);
  hidePublisherButton(true);
}

void Hud::addForMode(int mode) {
  switch (mode) {
    case Area::kNormal:
      for (const Ptr<Node>& widget :
           {areaMenu_, Ptr<Node>(gameMenu_), Ptr<Node>(buddyMenu_), missions_, dailyMission_,
            Ptr<Node>(eventMission_), infoMenu_, noticeMenu_, saleMenu_, miniMenu_, miniGames_}) {
        add(widget);
      }
      return;
    case Area::kInsert:
      return add(insertMenu_);
    case Area::kSelect:
      add(selectHint_);
      [[fallthrough]];
    case Area::kEdit:
      return add(cancelMenu_);
  }
}

void Hud::refresh() {
  const Area* area = game_->getCurrentArea();
  removeAllChildren(false);
  if (game_->isVisiting()) {
    for (const Ptr<Node>& widget : {areaMenu_, homeMenu_, Ptr<Node>(buddyMenu_), messageMenu_, giftMenu_}) {
      add(widget);
    }
  } else {
    addForMode(area->getState());
  }
  if (refreshMenu_->isVisible()) add(refreshMenu_);
  for (const Ptr<Node>& widget :
       {Ptr<Node>(avatar_), gold_, coupon_, level_,
        area->getType() == Area::kStore ? Ptr<Node>(popular_) : pollution_, materials_}) {
    add(widget);
  }
  hidePublisherButton(false);
  hidden_ = false;
  area->getBalloonLayer()->setVisible(area->getState() == Area::kNormal);
  startTimer();
}

void Hud::show() {
  if (hidden_) refresh();
}

void Hud::hide() {
  Area* area = game_->getCurrentArea();
  if (area->isMinScale()) return;
  hidden_ = true;
  area->getBalloonLayer()->setVisible(false);
  clear();
}

void Hud::startTimer() {
  stopTimer();
  if (game_->getCurrentArea()->getState() == Area::kNormal) scheduleOnce(&Hud::hideStep, kHideAfter);
}
void Hud::stopTimer() { unschedule(&Hud::hideStep); }
void Hud::hideStep(float) { hide(); }

void Hud::used() {
  Input::instance().noteChange();
  show();
  startTimer();
}

void Hud::closeSubMenus() {
  if (gameMenu_) gameMenu_->closeSubMenu();
  if (buddyMenu_) buddyMenu_->close();
  showNode(miniGames_, false);
}
bool Hud::isBuddyBarOpen() const { return buddyMenu_ && buddyMenu_->isOpen(); }

// --- Called by the game

void Hud::showAreaToggle(bool shown) { areaToggle_->setVisible(shown); }
void Hud::setAreaToggle(int areaType) { areaToggle_->setSelectedIndex(areaType); }
void Hud::setUser(const std::string& userId, const std::string& nickname) {
  if (avatar_) avatar_->setUser(userId, nickname);
}
void Hud::showRefreshButton() {
  refreshMenu_->setVisible(true);
  if (game_->isControlEnabled()) add(refreshMenu_);
}
void Hud::showNoticeButton(bool shown) { showNode(noticeMenu_, shown); }
void Hud::showSaleButton(bool shown) { showNode(saleMenu_, shown); }
void Hud::hideGifts() {
  showNode(messageMenu_, false);
  showNode(giftMenu_, false);
}
void Hud::setMiniGame(Game::MiniGame game, bool shown, int fromLevel, bool isNew) {
  if (miniButtons_[game]) miniButtons_[game]->setStatus(shown, fromLevel, isNew);
}
void Hud::setMiniGameMenu(bool shown, bool isNew) {
  showNode(miniMenu_, shown);
  showNode(miniNewMark_, isNew);
  if (!shown) showNode(miniGames_, false);
}

Point Hud::getCounterPoint(const Node* counter) const {
  const Rect box = counter->getBoundingBox();
  return convertToWorldSpace({box.minX(), (box.minY() + box.maxY()) / 2});
}

// --- What the buttons do

void Hud::areaPressed(Node*) {
  used();
  const int shown = game_->getCurrentAreaType(), other = 1 - shown;
  if (game_->getCurrentArea()->getState() != Area::kNormal) return setAreaToggle(shown);
  play(other == Area::kStore ? SoundManager::kStore : SoundManager::kFarm);
  game_->switchAreaWithAction(other);
}

void Hud::menuPressed(Node* item) {
  used();
  const int kind = item->getTag();
  const bool wasOpen = gameMenu_->isSubMenuOpen();
  if (kind == GameMenu::kMain && !wasOpen) {
    game_->resetSubMenus();
    return gameMenu_->openSubMenu();
  }
  gameMenu_->closeSubMenu();
  play(kind == GameMenu::kMain   ? SoundManager::kMenuClose
       : kind == GameMenu::kMove ? SoundManager::kButton
                                 : SoundManager::kMenuOpen);
  Windows& windows = game_->windows();
  switch (kind) {
    case GameMenu::kShare:
      return GameCenterManager::Instance().goGCSharePage(game_);
    case GameMenu::kOptions:
      return game_->startOptionMenu();
    case GameMenu::kAwards:
      return windows.openKept(Windows::kAwards, [] { return AwardMenu::create(); });
    case GameMenu::kCollections:
      return windows.openKept(Windows::kCollections, [] { return CollectionMenu::create(); });
    case GameMenu::kMove:
      return placing::select(*game_);
    case GameMenu::kMarket:
      return windows.openMarket(game_->getCurrentAreaType());
  }
}

void Hud::avatarPressed(Node*) {
  if (!GameCenterAdaptor::IsGuestUser())
    return GameCenterManager::Instance().goGCProfilePage(game_, game_->getGameUser().getID());
  if (Popup* popup = GuestUserPopup::create(game_, game_)) game_->addChild(popup);
}

void Hud::salePressed(Node*) {
  constexpr int kOver = 110;
  used();
  if (SaleMarketManager::Instance().isOpen())
    return game_->windows().open(Windows::kSaleShop, SaleMarketMenu::create());
  showSaleButton(false);
  if (Popup* popup = Popup::create(game_, game_, kOver)) game_->addChild(popup);
}

void Hud::missionPressed(int no) {
  enum { kNew, kStarted, kCleared };
  const Mission* mission = MissionManager::Instance().getMissionByNo(no);
  if (!mission) return;
  requests::saveSales();
  if (mission->getState() == kNew) requests::startMission(no);
  if (mission->getState() == kStarted) requests::getMissionInfo(no);
  if (mission->getState() == kCleared) requests::getCompleteMission();
}

void Hud::dailyMissionPressed(Node*) {
  const int from = DailyMissionManager::Instance().getEnabledLevel();
  if (LoginUser::Instance().getLevel() < from)
    return game_->addChild(DailyMissionLevelLimitPopup::create(game_, game_, from));
  requests::saveSales();
  game_->windows().open(Windows::kDailyMission, DailyMissionDescWindow::create());
}

#include "scene/Windows.h"

#include <utility>

#include "app/GameCenterAdaptor.h"
#include "app/GameCenterManager.h"
#include "core/SoundManager.h"
#include "data/BuddyManager.h"
#include "data/DataManager.h"
#include "data/User.h"
#include "gamecenter/pages/GCMiniProfile.h"
#include "menu/BuildInstallMenu.h"
#include "menu/CookMenu.h"
#include "menu/MarketMenu.h"
#include "menu/MaterialInvenMenu.h"
#include "menu/MaterialSellMenu.h"
#include "menu/ObjectStateWindow.h"
#include "minigame/BingoGame.h"
#include "minigame/GachaGame.h"
#include "minigame/RouletteGame.h"
#include "minigame/TreaSureIlandGame.h"
#include "mission/EventMissionDescWindow.h"
#include "mission/MissionDescWindow.h"
#include "mission/Story.h"
#include "platform/SocialService.h"
#include "popup/HelpPopups.h"
#include "popup/TextPopups.h"
#include "protocol/GameRequests.h"
#include "protocol/ObjectActions.h"
#include "scene/Game.h"
#include "world/Area.h"
#include "world/FixedObjectCook.h"
#include "world/FixedObjectGrow.h"
#include "world/FixedObjectKeepTable.h"

namespace {

using Next = std::function<void()>;

// What `Windows::end` does after the player has chosen something in a window, or only closed it.
struct Outcome {
  enum { kCloses, kClosesBeforeNext, kStays } how = kCloses;
  Next next = nullptr;
};
const Outcome kStay{Outcome::kStays};
// With `then`, the window closes, the next waiting notice opens, if any, and `next` is called. With
// `thenAtOnce`, the window closes and `next` is called, but no waiting notice opens.
Outcome then(Next next) { return {Outcome::kCloses, std::move(next)}; }
Outcome thenAtOnce(Next next) { return {Outcome::kClosesBeforeNext, std::move(next)}; }

// --- Called when a window reports its end

Outcome endConstruction(Game&, BuildInstallMenu& window) {
  Ptr<FixedObject> object = window.getSelectedFixedObject();
  if (window.getSelectedMenuItemTag() != BuildInstallMenu::kComplete) return {};
  return then([=] { actions::completeInstall(object); });
}

Outcome endCook(Game&, CookMenu& window) {
  if (window.getSelectedMenuItemTag() != CookMenu::kCook) return {};
  if (!window.getMissingMaterials().empty()) {
    window.tellMissing();
    return kStay;
  }
  return then([stove = Ptr(window.getFixedObject())] { actions::startCook(stove); });
}

bool isSomebodyElse(const std::string& userId) {
  return userId != SocialService::Instance().GameID() && !isAdmin(userId);
}

template <class Object>
void spendOn(Game& game, FixedObject* object, int cost, void (*act)(Object*)) {
  Popup::ask(&game, couponQuestion(&game, cost),
             [&game, act, object = WeakPtr(dynamic_cast<Object*>(object))](int button) {
               if (button != Popup::kYes) return game.checkNotify();
               game.endObjectStateWindow();
               if (object) act(object.get());
             });
}

void visit(Game& game, const std::string& userId) {
  if (BuddyManager::Instance().isWithdrawBuddy(userId))
    return game.addChild(WithdrawUserPopup::create(&game, &game, userId));
  game.endObjectStateWindow();
  game.visitBuddy(userId);
}

void befriend(Game& game, const std::string& userId) {
  const int most = GameCenterAdaptor::GetMaxFriendCount();
  if (BuddyManager::Instance().getNormalBuddyCount() >= most)
    return game.addChild(BuddyFullPopup::create(&game, &game, most));
  game.endObjectStateWindow();
  requests::addBuddy(userId);
}

Outcome endObjectState(Game& game, ObjectStateWindow& window) {
  const Ptr<FixedObject> object = window.getSelectedObject();
  if (!object) return {};
  const std::string helper = object->getCareUserId();
  switch (window.getSelectedMenuItemTag()) {
    case ObjectStateWindow::kFinish:
      if (object->getData().getAreaType() == Area::kStore)
        spendOn(game, object, window.getCompleteCost(), actions::cookInstantly);
      else
        spendOn(game, object, window.getCompleteCost(), actions::growInstantly);
      break;
    case ObjectStateWindow::kSellFood:
      spendOn(game, object, window.getSellCost(), actions::sellFood);
      break;
    case ObjectStateWindow::kBefriend:
      befriend(game, helper);
      break;
    case ObjectStateWindow::kVisit:
      visit(game, helper);
      break;
    case ObjectStateWindow::kMessage:
      game.endObjectStateWindow();
      GameCenterManager::Instance().goGCSendMessagePage(&game, helper);
      break;
    case ObjectStateWindow::kProfile:
      if (!isSomebodyElse(helper)) break;
      game.endObjectStateWindow();
      showMiniProfile(helper);
      break;
  }
  return kStay;
}

Outcome endMarket(Game& game, MarketMenu& window) {
  const MarketProduct* product = window.getSelectedListItem();
  if (!product) return {};
  const int no = product->no;
  if (product->type == MarketProduct::kExpand) return then([=] { requests::buyExpand(no); });
  const bool stored = product->type == MarketProduct::kStoredObject;
  return then([=, &game] { game.startInsertMode(game.createFixedObjectWithObjectKey(no, 0, stored)); });
}

Outcome endStorage(Game& game, MaterialInvenMenu& window) {
  const int material = window.getSellMaterialType();
  if (material < 0) return {};
  return then(
      [=, &game] { game.windows().open(Windows::kMaterialSale, MaterialSellMenu::create(material)); });
}

Outcome endMaterialSale(Game& game, MaterialSellMenu&) {
  return then([&game] { game.startMaterialInvenMenu(); });
}

// Leads the player to what a mission needs.
void follow(Game& game, int link, int no) {
  enum { kObjectType = 1, kObjectNo, kExpand, kCharge };
  if (link == kObjectType) game.startMarketMenuWithFixedObjectType(no);
  if (link == kObjectNo) {
    FixedObject* place = game.findPlaceToGoOn(no);
    if (place) return game.leadTo(place);
    if (game.isStoredToGoOn(no))
      return game.startInsertMode(game.createFixedObjectWithObjectKey(no, 0, true));
    game.startMarketMenuWithFixedObjectNo(no);
  }
  if (link == kExpand) game.startMarketMenuWithAreaExpand(no);
  if (link == kCharge) game.startMarketMenuWithCharge();
}

Outcome endMission(Game& game, MissionDescWindow& window) {
  const MissionData* mission = DataManager::Instance().getMissionData(window.getNo());
  if (window.getSelectedMenuItemTag() != MissionDescWindow::kGo || !mission) return {};
  return thenAtOnce([=, &game] { follow(game, mission->getMarketLinkType(), mission->getMarketLinkNo()); });
}

Outcome endEventMission(Game& game, EventMissionDescWindow& window) {
  const int link = window.getMarketLinkType(), no = window.getMarketLinkNo();
  if (window.getSelectedMenuItemTag() == EventMissionDescWindow::kShop)
    return thenAtOnce([=, &game] { follow(game, link, no); });
  return then([] { requests::getNotify(); });
}

// The news bring what the window has told about: presents, wages of cooks, a mini-game that the level opens.
Outcome endWithNews(Game&, BaseLayer&) {
  return then([] { requests::getNotify(); });
}

Outcome endStartStory(Game& game, Story& story) {
  const int no = story.getMissionNo();
  const MissionData* mission = DataManager::Instance().getMissionData(no);
  if (!mission || !mission->getIsStory2()) return thenAtOnce([=] { requests::getMissionInfo(no); });
  return thenAtOnce(
      [=, &game] { game.windows().open(Windows::kTutorialStory, Story::create(no, Story::kTutorial)); });
}

Outcome endTutorialStory(Game&, Story& story) {
  return thenAtOnce([no = story.getMissionNo()] { requests::getMissionInfo(no); });
}

Outcome endRating(Game&, PopupOld& popup) {
  if (popup.getSelectedMenuItemTag() != PopupOld::kRate) return {};
  return thenAtOnce([] { requests::evaluateGame(); });
}

Outcome endBatchHarvest(Game& game, PopupOld& popup) {
  if (popup.getSelectedMenuItemTag() != PopupOld::kHarvest) return {};
  requests::batchHarvest([&game] {
    game.windows().remove(Windows::kBatchHarvest);
    game.refreshUI();
  });
  return kStay;
}

template <class Object>
Outcome helpIf(const HelpPopup& window, int tag, void (*act)(Object*)) {
  if (window.getSelectedMenuItemTag() != tag) return {};
  return then([=, object = WeakPtr(window.getObject())] {
    if (auto* helped = dynamic_cast<Object*>(object.get())) act(helped);
  });
}

Outcome endCareRequest(Game&, PopupCareRequest& window) {
  return helpIf(window, PopupCareRequest::kOk, actions::requestCare);
}
Outcome showHelper(const FixedObject* object) {
  if (object && isSomebodyElse(object->getCareUserId())) showMiniProfile(object->getCareUserId());
  return kStay;
}
Outcome endCareAccept(Game&, PopupCareAccept& window) {
  if (window.getSelectedMenuItemTag() == PopupCareAccept::kAvatar) return kStay;
  return helpIf(window, PopupCareAccept::kOk, actions::acceptCare);
}
Outcome endCrewRequest(Game&, PopupCrewRequest& window) {
  return helpIf(
      window, PopupCrewRequest::kOk, +[](FixedObjectCook* stove) {
        if (stove->isCareRequestTimeout()) return stove->setCareState(FixedObject::kCareTimedOut);
        actions::requestCrew(stove);
      });
}

Outcome endCrewReject(Game& game, PopupCrewReject& window) {
  // PopupCrewReject has no button for a visit, so `visit` is never called here.
  constexpr int kVisit = 1;
  if (window.getSelectedMenuItemTag() != kVisit) return {};
  return then([&game, id = window.getBuddyId()] { visit(game, id); });
}

void askRefuse(Game& game, const WeakPtr<FixedObject>& stove) {
  Popup::ask(&game, CrewRejectCheckPopup::create(&game, nullptr), [&game, stove](int button) {
    if (button != Popup::kYes) return game.checkNotify();
    if (auto* cook = dynamic_cast<FixedObjectCook*>(stove.get())) actions::rejectCrew(cook);
  });
}
Outcome endCrewAccept(Game& game, PopupCrewAccept& window) {
  switch (window.getSelectedMenuItemTag()) {
    case PopupCrewAccept::kRefuse:
      return then([&game, stove = WeakPtr(window.getObject())] { askRefuse(game, stove); });
    case PopupCrewAccept::kAvatar:
      return showHelper(window.getObject());
  }
  return helpIf(window, PopupCrewAccept::kAccept, actions::acceptCrew);
}

// --- One row for each window

enum Covers { kNothing, kObjects, kAreas };
using End = Outcome (*)(Game&, BaseLayer&);

template <class Window, Outcome (*end)(Game&, Window&)>
Outcome ends(Game& game, BaseLayer& window) {
  auto* known = dynamic_cast<Window*>(&window);
  return known ? end(game, *known) : Outcome{};
}

struct Row {
  Windows::Tag tag;
  int z;
  Covers covers = kNothing;
  End end = nullptr;
  int music = -1;
};

constexpr Row kRows[] = {
    {Windows::kConstruction, 4, kNothing, ends<BuildInstallMenu, endConstruction>},
    {Windows::kCook, 4, kNothing, ends<CookMenu, endCook>},
    {Windows::kObjectState, 2, kNothing, ends<ObjectStateWindow, endObjectState>},
    {Windows::kGiftShop, 4},
    {Windows::kMarket, 4, kAreas, ends<MarketMenu, endMarket>},
    {Windows::kBuddyObject, 4},
    {Windows::kStorage, 7, kAreas, ends<MaterialInvenMenu, endStorage>},
    {Windows::kCollections, 8, kAreas},
    {Windows::kAwards, 9, kObjects},
    {Windows::kMaterialSale, 4, kNothing, ends<MaterialSellMenu, endMaterialSale>},
    {Windows::kInfo, 4, kAreas, endWithNews},
    {Windows::kOptions, 4},
    {Windows::kMission, 6, kNothing, ends<MissionDescWindow, endMission>},
    {Windows::kMissionClear, 6},
    {Windows::kUnlocked, 6},
    {Windows::kStartStory, 6, kNothing, ends<Story, endStartStory>},
    {Windows::kTutorialStory, 6, kNothing, ends<Story, endTutorialStory>},
    {Windows::kClearStory, 6},
    {Windows::kAwardClear, 6},
    {Windows::kLevelup, 6, kNothing, endWithNews},
    {Windows::kBingo, 5, kObjects, nullptr, SoundManager::kBingoMusic},
    {Windows::kEggMachine, 5, kObjects, nullptr, SoundManager::kEggMusic},
    {Windows::kTreasure, 5, kObjects, nullptr, SoundManager::kTreasureMusic},
    {Windows::kRoulette, 5, kObjects, nullptr, SoundManager::kTreasureMusic},
    {Windows::kNotice, 6},
    {Windows::kRating, 6, kNothing, ends<PopupOld, endRating>},
    {Windows::kComebackBonus, 10},
    {Windows::kDailyBonus, 10},
    {Windows::kBatchHarvest, 6, kNothing, ends<PopupOld, endBatchHarvest>},
    {Windows::kGift, 10},
    {Windows::kCareRequest, 10, kNothing, ends<PopupCareRequest, endCareRequest>},
    {Windows::kCareAccept, 10, kNothing, ends<PopupCareAccept, endCareAccept>},
    {Windows::kCrewRequest, 10, kNothing, ends<PopupCrewRequest, endCrewRequest>},
    {Windows::kCrewReject, 10, kNothing, ends<PopupCrewReject, endCrewReject>},
    {Windows::kCrewAccept, 10, kNothing, ends<PopupCrewAccept, endCrewAccept>},
    {Windows::kCrewComplete, 10},
    {Windows::kDailyMission, 6},
    {Windows::kEventMission, 6, kNothing, ends<EventMissionDescWindow, endEventMission>},
    {Windows::kSaleShop, 4},
};

const Row* find(int tag) {
  for (const Row& row : kRows) {
    if (row.tag == tag) return &row;
  }
  return nullptr;
}

void cover(Game& game, Covers covers) {
  if (covers == kAreas) game.hideAreas();
  if (covers == kObjects) game.hideAreaObjects();
}
void uncover(Game& game, Covers covers) {
  if (covers == kAreas) game.showAreas();
  if (covers == kObjects) game.showAreaObjects();
}

}  // namespace

// --- Opening and closing

void Windows::open(Tag tag, BaseLayer* window) {
  const Row* row = find(tag);
  if (!window || !row) return game_.checkNotify();
  if (window->getParent()) return;
  cover(game_, row->covers);
  game_.openAbove(window, row->z, tag);
  game_.removeUIAll();
}

void Windows::end(BaseLayer* window) {
  const Row* row = find(window->getTag());
  if (!row) return;
  const Ptr<BaseLayer> alive = window;
  const Outcome outcome = row->end ? row->end(game_, *window) : Outcome{};
  if (outcome.how == Outcome::kStays) return;
  remove(window);
  if (outcome.how == Outcome::kCloses) game_.checkNotify();
  if (outcome.next) outcome.next();
}

BaseLayer* Windows::get(Tag tag) const { return game_.getChild<BaseLayer>(tag); }

void Windows::remove(Tag tag) {
  if (BaseLayer* window = get(tag)) remove(window);
}

void Windows::remove(BaseLayer* window) {
  const Row* row = find(window->getTag());
  game_.removeChild(window);
  uncover(game_, row->covers);
  game_.ctrBtn(true);
}

int Windows::getMusic() const {
  for (const Row& row : kRows) {
    if (row.music >= 0 && get(row.tag)) return row.music;
  }
  return -1;
}

void Windows::openObjectState(FixedObject* object) {
  remove(kObjectState);
  game_.resetSubMenus();
  auto* window = keep(kObjectState, [] { return ObjectStateWindow::create(); });
  if (!window) return;
  window->setSelectedObject(object);
  game_.addChild(window, find(kObjectState)->z, kObjectState);
  game_.addControl(window);
}

void Windows::openMarket(int areaType, const std::function<void(MarketMenu*)>& choose) {
  if (areaType == Area::kStore && !game_.getIsStore()) return openMarket(Area::kFarm);
  if (areaType != game_.getCurrentAreaType()) game_.switchArea(areaType);
  auto* market = keep(
      kMarket, [this] { return game_.isVisiting() ? MarketMenu::createCashOnly() : MarketMenu::create(); });
  if (market) market->setAreaType(areaType);
  open(kMarket, market);
  if (market && choose) choose(market);
}

void Windows::openMiniGame(Tag tag) {
  const Callback<void(Node*)> end = [this](Node* game) { endMiniGame(game); };
  BaseLayer* game = nullptr;
  if (tag == kBingo) game = BingoGame::create(end);
  if (tag == kEggMachine) game = GachaGame::create(end);
  if (tag == kTreasure) game = TreaSureIlandGame::create(end);
  if (tag == kRoulette) game = RouletteGame::create(end);
  open(tag, game);
}

void Windows::endMiniGame(Node* game) {
  remove(static_cast<Tag>(game->getTag()));
  requests::getNotify();
}

void Windows::openNotice(int popupNo) { open(kNotice, PopupOld::create(popupNo)); }

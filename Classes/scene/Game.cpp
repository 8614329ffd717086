#include "scene/Game.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "app/GameCenterAdaptor.h"
#include "app/GameCenterManager.h"
#include "app/InAppManager.h"
#include "app/SceneManager.h"
#include "core/ConfigManager.h"
#include "core/Contract.h"
#include "core/GCTextDb.h"
#include "core/Marrowgate3.h"
#include "core/ObjectKinds.h"
#include "core/ServerDefine.h"
#include "core/SoundManager.h"
#include "data/AwardManager.h"
#include "data/DataManager.h"
#include "data/Inven.h"
#include "data/MissionManager.h"
#include "data/NotifyManager.h"
#include "data/PhotoDB.h"
#include "data/Totals.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Value.h"
#include "engine/scene/Action.h"
#include "engine/scene/Director.h"
#include "engine/services/Http.h"
#include "gamecenter/core/GCGameCenterInfo.h"
#include "gamecenter/core/GCKeyBackManager.h"
#include "gamecenter/widgets/GCPopup.h"
#include "menu/CashShop.h"
#include "menu/ItemAchiveWindow.h"
#include "menu/MarketMenu.h"
#include "menu/MaterialInvenMenu.h"
#include "menu/OptionMenu.h"
#include "menu/SaleMarketMenu.h"
#include "mission/EventMissionDescWindow.h"
#include "mission/MissionDescWindow.h"
#include "mission/Story.h"
#include "platform/PlatformCalls.h"
#include "platform/Zeph.h"
#include "protocol/Exchange.h"
#include "protocol/GameRequests.h"
#include "protocol/Rewards.h"
#include "scene/BuddyOffers.h"
#include "scene/Hud.h"
#include "scene/Loading.h"
#include "scene/Notices.h"
#include "scene/ObjectTouch.h"
#include "scene/Placing.h"
#include "scene/Windows.h"
#include "ui/MyView.h"
#include "ui/SplashPage.h"
#include "world/AreaFarm.h"
#include "world/AreaMultiplex.h"
#include "world/AreaStore.h"
#include "world/DropObject.h"
#include "world/UIEffectLayer.h"

namespace {

constexpr float kLeaveAfter = 0.2f;
constexpr int kExitQuestion = 22, kExitTag = 20151127;
constexpr int kSplashZ = 7, kSplashTag = 40;

Game* running = nullptr;
// Where the player was before a reconnect, to show the same area again.
struct Left {
  std::string buddyId;  // empty without a visit
  int area;
};
std::optional<Left> left;

}  // namespace

Game* Game::create() { return running = make<Game>(); }
Game* Game::getInstance() { return running; }
Game::Game() : windows_(std::make_unique<Windows>(*this)) {}
Game::~Game() {
  if (running == this) running = nullptr;
}

bool Game::init() {
  logLine("GAME INIT");
  if (!BaseLayer::init()) return false;
  GCTextDb::reloadData();
  DataManager::reloadData();
  PhotoDB::Instance().clear();
  LoginUser::Instance().clearObservers();
  BuddyUser::Instance().reset();
  ItemInven::Instance().clear();
  ObjectInven::Instance().clear();
  AwardManager::Instance().clear();
  BuddyManager::Instance().clear();
  MissionManager::Instance().clear();
  DailyMissionManager::Instance().clear();
  EventMissionManager::Instance().clear();
  ScriptMenuManager::Instance().clear();
  NotifyManager::Instance().clear();

  setTouchMode(TouchMode::AllAtOnce);
  addControl(this);
  schedule(
      "requests", [](float) { repeatRequests(); }, 1);
  rest_ = Node::create();
  setState(kLoading);
  return true;
}

std::string Game::visitedBuddy() const { return isVisiting() ? Marrowgate3::getInstance().buddyId : ""; }
bool Game::isVisiting() const { return Marrowgate3::isVisiting(); }
User& Game::getGameUser() const {
  if (isVisiting()) return BuddyUser::Instance();
  return LoginUser::Instance();
}

// --- Entering

void Game::onEnter() {
  BaseLayer::onEnter();
  SpriteFrameCache::instance().removeUnused();
  TextureCache::instance().removeUnused();
  AreaFarm::preparePictures();
  AreaStore::preparePictures();
  startSplashPage();
  // `enter` comes first, so that the server works on the request while the game loads the content.
  runAction(Actions::sequence({Actions::call({this, &Game::enter}), Actions::call({this, &Game::loadContent}),
                               Actions::call({this, &Game::build})}));
}

void Game::startSplashPage() {
  if (SplashPage* splash = createSplashPage(isVisiting())) addChild(splash, kSplashZ, kSplashTag);
  if (isPublisherEdition()) Zeph::Instance().HideButton(true);
}

void Game::loadContent() {
  logLine("GAME INIT_RES");
  loadGameContent([this](int percent) { setLoadingProgress(percent); });
}

void Game::build() {
  logLine("GAME INIT_MENU");
  areas_ = AreaMultiplex::create(AreaFarm::create(this), AreaStore::create(this));
  hideAreas();
  ObjectInven::Instance().attach(getStore());
  hud_ = Hud::create(this);
  effects_ = UIEffectLayer::create();
  addChild(areas_);
  addChild(hud_);
  addChild(effects_);
  if (isVisiting()) offers_ = std::make_unique<BuddyOffers>(*this);
}

void Game::enter() {
  logLine("GAME ENTER");
  setState(kEntering);
  if (isVisiting()) return requests::visit(Marrowgate3::getInstance().buddyId);
  requests::login();
}

void Game::setLoadingProgress(int percent) {
  if (auto* splash = getChild<SplashPage>(kSplashTag)) splash->setProgressBarValue(percent);
}
void Game::removeLoadingBar() {
  if (auto* splash = getChild<SplashPage>(kSplashTag)) splash->removeProgressBar();
}
void Game::endSplashPage() { removeChildByTag(kSplashTag); }
void Game::showUser(const std::string& userId, const std::string& nickname) {
  hud_->setUser(userId, nickname);
}

void Game::arrive() {
  if (state_ == kLeaving) return;
  if (offers_) offers_->follow(BuddyUser::Instance().getID());
  const auto before = std::exchange(left, std::nullopt);
  const bool returns = before && before->buddyId == visitedBuddy();
  areas_->switchTo(returns ? before->area : hasStore_ ? Area::kStore : Area::kFarm);
  getFarm()->showThings();
  getStore()->showThings();
  showAreas();
  getStore()->seatGuests();
  setState(kRunning);
  showArea();
  endSplashPage();
  InAppManager::Instance().resumeUnfinished();
}

void Game::setState(State state) {
  state_ = state;
  if (state != kRunning) {
    if (!rest_->getParent()) addChild(rest_);
    return cover(rest_);
  }
  rest_->removeFromParent();
  uncover(rest_);
  ctrBtn(true);
  lastUse_ = Clock::epochSeconds();
  schedule(&Game::mainStep, 1);
  const int interval = ServerDefine::Instance().getSellSaveTimeSec();
  if (!isVisiting()) schedule(&Game::saveSales, static_cast<float>(interval < 1 ? 30 : interval));
  if (!SoundManager::Instance().isMusicPlaying()) SoundManager::Instance().playMusicGame();
}

void Game::willEnterForeground() {
  if (state_ == kRunning) requests::resynchronise();
}

// --- Time

void Game::mainStep(float elapsed) {
  // Catches up when the player comes back. Until then the buttons are hidden, or the computer sleeps.
  constexpr int64_t kPause = 5 * 60;
  const int64_t now = Clock::epochSeconds();
  const bool isInUse = state_ == kRunning && hud_->getChildCount() > 0;
  if (isInUse && now < lastUse_ - kPause) return reconnect();  // the computer's clock was ahead
  if (isInUse && std::exchange(lastUse_, now) < now - kPause) requests::catchUp();
  getFarm()->step(elapsed);
  if (hasStore_) getStore()->step(elapsed);  // else guests would eat in a restaurant that isn't built yet
  placing::refreshOffer(*this);
  keepMusicPlaying(elapsed);
  InAppManager::Instance().deliverWaiting(this);
  if (state_ == kRunning && !isVisiting()) requests::greetNewDay();
}

// Starts the game's music again some seconds after its end, since it does not loop.
void Game::keepMusicPlaying(float elapsed) {
  constexpr float kPause = 3;
  if (!ConfigManager::Instance().isBGM() || SoundManager::Instance().isMusicPlaying()) return;
  if (musicWait_ >= 0) {
    musicWait_ -= elapsed;
    return;
  }
  musicWait_ = kPause;
  scheduleOnce(&Game::playMusic, kPause);
}

void Game::playMusic(float) {
  if (SoundManager::Instance().isMusicPlaying()) return;
  const int music = windows_->getMusic();
  if (music < 0) return SoundManager::Instance().playMusicGame();
  SoundManager::Instance().playMusic(music, true);
}

void Game::saveSales(float) { requests::saveSales(); }

// --- Areas

AreaFarm* Game::getFarm() const { return static_cast<AreaFarm*>(getArea(Area::kFarm)); }
AreaStore* Game::getStore() const { return static_cast<AreaStore*>(getArea(Area::kStore)); }
Area* Game::getArea(int type) const { return areas_ ? areas_->areaAt(type) : nullptr; }
Area* Game::getCurrentArea() const { return areas_ ? areas_->getCurrentArea() : nullptr; }
int Game::getCurrentAreaType() const { return areas_ ? getCurrentArea()->getType() : Area::kFarm; }

void Game::switchArea(int type) {
  placing::end(*this);
  resetSubMenus();
  areas_->switchTo(type);
  showArea();
}

void Game::switchAreaWithAction(int type) {
  if (areas_->getIsSwitching() || type == getCurrentAreaType()) return;
  placing::end(*this);
  resetSubMenus();
  hud_->clear();
  areas_->switchToWithAction(type, {this, &Game::showArea});
}

void Game::showArea() {
  hud_->setAreaToggle(getCurrentAreaType());
  refreshUI();
  requests::getRequestInfo(getGameUser().getID());
}

void Game::setIsStore(bool open) {
  hasStore_ = open;
  hud_->showAreaToggle(open);
}

FixedObject* Game::createFixedObjectWithObjectKey(int no, int objectKey, bool fromStorage) {
  const FixedObjData* record = DataManager::Instance().getFixedObjData(no);
  if (!record) return nullptr;
  return FixedObject::create(this, getArea(record->getAreaType()), no, objectKey, fromStorage);
}

void Game::startInsertMode(FixedObject* object) { placing::insert(*this, object); }
bool Game::isUniqueFixedObjectHave(int no) const {
  return getFarm()->calcFixedObjectCountByNo(no) + getStore()->calcFixedObjectCountByNo(no) > 0 ||
         ObjectInven::Instance().is(no);
}

namespace {
// Missions ask the player to use these objects, and not only to have them.
bool isUsedForMissions(int objectNo) {
  return isCookTable(kindOfObject(objectNo)) || objectNo == ObjectNo::HarvestHouse;
}
}  // namespace

FixedObject* Game::findPlaceToGoOn(int objectNo) const {
  FixedObject* found = nullptr;
  for (const Area* area : {getArea(Area::kFarm), getArea(Area::kStore)}) {
    for (FixedObject* object : area->findFixedObjectsByNo(objectNo)) {
      if (!object->getIsInstalled()) return object;
      if (!isUsedForMissions(objectNo)) continue;
      if (!found || object->getState() == FixedObject::kIdle) found = object;
    }
  }
  return found;
}

bool Game::isStoredToGoOn(int objectNo) const {
  return isUsedForMissions(objectNo) && ObjectInven::Instance().is(objectNo);
}

void Game::leadTo(FixedObject* object) {
  Area* area = object->getArea();
  if (area->getType() != getCurrentAreaType()) switchArea(area->getType());
  area->bringIntoView(*object);
  if (object->isCtrEnabled()) touchObject(*this, object);
}

bool Game::isStoreMissionOpened() const {
  constexpr int kStarted = 1;
  const Mission* mission = MissionManager::Instance().getMissionByNo(MissionNo::Restaurant);
  return mission && mission->getState() == kStarted;
}

void Game::hideAreas() { areas_->setVisible(false); }
void Game::showAreas() { areas_->setVisible(true); }
void Game::hideAreaObjects() {
  getFarm()->hideObjects();
  getStore()->hideObjects();
}
void Game::showAreaObjects() {
  getFarm()->showObjects();
  getStore()->showObjects();
}

// --- HUD

void Game::refreshUI() {
  if (hud_ && isControlEnabled()) hud_->refresh();
}
void Game::removeUIAll() { hud_->clear(); }
void Game::showUI() { hud_->show(); }
void Game::startHideUIStep() { hud_->startTimer(); }
void Game::stopHideUIStep(bool show) {
  hud_->stopTimer();
  if (show) hud_->show();
}
void Game::resetSubMenus() {
  endObjectStateWindow();
  hud_->closeSubMenus();
}
void Game::showRefreshButton() { hud_->showRefreshButton(); }
void Game::showSaleMarketButton(bool shown) { hud_->showSaleButton(shown); }
void Game::showNoticeButton(bool shown) { hud_->showNoticeButton(shown); }
void Game::hideGifts() { hud_->hideGifts(); }
void Game::setMiniGame(MiniGame game, bool shown, int fromLevel, bool isNew) {
  hud_->setMiniGame(game, shown, fromLevel, isNew);
}
void Game::setMiniGameMenu(bool shown, bool isNew) { hud_->setMiniGameMenu(shown, isNew); }

void Game::switchControls(bool enabled) {
  BaseLayer::switchControls(enabled);
  if (!areas_ || (!enabled && getChildByTag(kWheelTag))) return;
  for (Area* area : {getArea(Area::kFarm), getArea(Area::kStore)}) {
    area->getMenuLayer()->setVisible(enabled);
    if (enabled) {
      area->showDecoObjects();
    } else {
      area->hideDecoObjects();
    }
  }
  if (enabled) return hud_->refresh();
  hud_->clear();
}

// Hides the HUD if a window is open. `switchControls` leaves the HUD visible while a wheel turns.
void Game::wheelEnded() {
  if (isRunning() && !isControlEnabled()) switchControls(false);
}

// --- Touches and keys

bool Game::hearsTouches() const { return state_ == kRunning && !hud_->isBuddyBarOpen(); }

void Game::onTouchesBegan(const std::vector<Touch*>& touches) {
  touchBegan_ = false;
  if (!hearsTouches()) return;
  hud_->closeSubMenus();
  if (hud_->isHidden() && !getCurrentArea()->isMinScale()) return hud_->show();
  touchBegan_ = true;
  hud_->startTimer();
  getCurrentArea()->onTouchesBegan(touches);
}

void Game::onTouchesMoved(const std::vector<Touch*>& touches) {
  if (hearsTouches()) getCurrentArea()->onTouchesMoved(touches);
}

void Game::onTouchesEnded(const std::vector<Touch*>& touches) {
  if (!hearsTouches()) return;
  for (Touch* touch : touches) {
    // The touch before this one may have opened a window.
    if (touchBegan_ && isTouchEnabled()) getCurrentArea()->onTouchesEnded({touch});
  }
  hud_->startTimer();
}

bool Game::onKeyReleased(Key key) {
  if (key != Key::Back || state_ != kRunning) return false;
  if (getCurrentArea()->getState() == Area::kNormal) {
    createExitPopUp(0);
  } else {
    placing::cancel(*this);
  }
  return true;
}

void Game::touch_result(Node* object) {
  if (auto* touched = dynamic_cast<FixedObject*>(object)) touchObject(*this, touched);
}

void Game::touch_result_empty() {
  if (getCurrentArea()->getState() != Area::kEdit) return;
  getCurrentArea()->uneditFixedObject();
  placing::select(*this);
}

void Game::fixedObjectMenuCallback(FixedObject* object, int tag) { placing::pressed(*this, object, tag); }

// --- Drops

void Game::dropObjectCallback(DropObject* drop) {
  const Ptr<DropObject> alive = drop;
  const bool isDummy = drop->isDummy();
  const Json::Value& answer = drop->getRecvData();
  if (!isDummy && drop->getType() == DropObject::kXp) creditLevel(answer);
  if (!isDummy && drop->getType() == DropObject::kItem) ItemInven::Instance().add(drop->getValue(), 1);

  const Point start = drop->getParent()->convertToWorldSpace(drop->getPosition());
  Point end = drop->getType() == DropObject::kGold ? hud_->getGoldPoint() : hud_->getLevelPoint();
  if (drop->getType() == DropObject::kItem) end = showCollectedItem(drop);
  drop->getParentArea()->removeDropObject(drop);
  effects_->insertDropObject(drop, start, end);

  if (isDummy) return;
  openMissions(answer);
  storeCounts(answer);
}

Point Game::showCollectedItem(DropObject* drop) {
  constexpr float kMargin = 4, kBottom = 98;
  Point place{getContentSize().width - kMargin, kBottom};
  if (Node* window = ItemAchiveWindow::create(drop->getValue())) {
    place.x -= window->getContentSize().width;
    MyView::addChildNode(this, window, {0, 0}, place);
  }
  return convertToWorldSpace(place);
}

// --- Notifications

void Game::checkNotify() {
  NotifyManager& news = NotifyManager::Instance();
  if (state_ != kRunning || !isControlEnabled() || HeldPrize::isGivingAll()) return;
  if (GCGameCenterInfo::Instance().IsLivsOps() && news.isEmpty()) {
    GCGameCenterInfo::Instance().setLivsOps(false);
    return showLivsOpsPopUp();
  }
  if (isVisiting()) {
    while (!news.isEmpty()) {
      const Notify notice = news.take();
      if (std::holds_alternative<FriendAddNotify>(notice)) return showNotice(*this, notice);
    }
    return;
  }
  if (!news.isEmpty()) showNotice(*this, news.take());
  if (news.missions > 0) {
    --news.missions;
    requests::getCompleteMission();
  } else if (news.awards > 0) {
    --news.awards;
    requests::getCompleteAward();
  } else if (news.eventMissions > 0) {
    --news.eventMissions;
    requests::getCompleteEventMission();
  }
  if (news.dailySubMissions > 0) DailyMissionManager::Instance().notifyForced(1, true);
}

void Game::setNotifyRequest(int missions, int awards, int dailySubMissions, int eventMissions) {
  NotifyManager& news = NotifyManager::Instance();
  // An older answer that arrives late must not hide a reward.
  news.missions = std::max(news.missions, missions);
  news.awards = std::max(news.awards, awards);
  news.dailySubMissions = dailySubMissions;
  news.eventMissions = std::max(news.eventMissions, eventMissions);
}

void Game::popupCallback(Popup* popup, int) {
  popup->removeFromParent();
  checkNotify();
}

// --- Windows

void Game::restore(BaseLayer* child) { windows_->end(child); }
void Game::startObjectStateWindow(FixedObject* object) { windows_->openObjectState(object); }
void Game::endObjectStateWindow() { windows_->remove(Windows::kObjectState); }

void Game::startMarketMenuWithFixedObjectType(int type) {
  windows_->openMarket(FixedObject::GetAreaTypeByType(type),
                       [=](MarketMenu* market) { market->switchToFixedObjectType(type); });
}
void Game::startMarketMenuWithFixedObjectNo(int no) {
  const FixedObjData* record = DataManager::Instance().getFixedObjData(no);
  if (!record) return;
  windows_->openMarket(record->getAreaType(), [=](MarketMenu* market) { market->switchToFixedObjectNo(no); });
}
void Game::startMarketMenuWithAreaExpand(int no) {
  constexpr int kLastOfFarm = 126;
  windows_->openMarket(no > kLastOfFarm ? Area::kStore : Area::kFarm,
                       [=](MarketMenu* market) { market->switchToAreaExpand(no); });
}
void Game::startMarketMenuWithCharge() {
  windows_->openMarket(getCurrentAreaType(), [](MarketMenu* market) { market->switchToCharge(); });
}
void Game::startMaterialInvenMenu() {
  if (isVisiting()) return;
  windows_->openKept(Windows::kStorage, [] { return MaterialInvenMenu::create(); });
}
void Game::startOptionMenu() {
  windows_->openKept(Windows::kOptions, [] { return OptionMenu::create(); });
}
void Game::startStory(int missionNo) {
  windows_->open(Windows::kStartStory, Story::create(missionNo, Story::kStart));
}
void Game::startMissionDescWindow(const MissionProgress& mission) {
  windows_->open(Windows::kMission, MissionDescWindow::create(mission));
}
void Game::startEventMissionWindow() {
  windows_->open(Windows::kEventMission, EventMissionDescWindow::create());
}

// --- Photos, purchases, links

void Game::updatePhoto() { scheduleOnce(&Game::requestPhotos, 0); }
void Game::requestPhotos(float) {
  std::vector<std::string> userIds;
  PhotoDB::Instance().getUnconfirmedList(userIds);
  requests::getPhotos(userIds);
}

void Game::tryInappPurchase(int chargeNo) {
  const ChargeData* charge = state_ == kRunning ? DataManager::Instance().getChargeData(chargeNo) : nullptr;
  if (!charge) return;
  const int price = static_cast<int>(priceOf(*charge).amount);
  InAppManager::Instance().requestPurchase(this, this, chargeNo, price, false);
}

void Game::onCompletePurchase(const PurchaseInfo& purchase) {
  purchase_ = purchase;
  requests::buyCharge(purchase_, this);
}

void Game::retryCompletePurchaseWithDelay(float seconds) {
  ctrBtn(false);
  scheduleOnce(&Game::retryPurchase, seconds);
}
void Game::retryPurchase(float) {
  logLine("Retry CompletePurchase");
  ctrBtn(true);
  requests::buyCharge(purchase_, this);
}

void Game::parseLiveOpsDeepLink(const std::string& json) {
  enum { kPurchase = 1, kSaleShop };
  logLine("parseLiveOpsDeepLink %s", json.c_str());
  Json::Value link;
  Value::parse(json, link);
  const int type = Value::integer(link, "type");
  if (type == kPurchase) tryInappPurchase(Value::integer(link, "no"));
  if (type == kSaleShop) scheduleOnce(&Game::openSaleShop, 0);
}
void Game::openSaleShop(float) {
  if (state_ == kRunning && !windows_->get(Windows::kSaleShop))
    windows_->open(Windows::kSaleShop, SaleMarketMenu::create());
}

// --- Leaving

void Game::leave(std::function<void()> go) {
  if (state_ == kLeaving) return;
  setState(kLeaving);
  scheduleOnce(
      "leave", [go = std::move(go)](float) { go(); }, kLeaveAfter);
}

void Game::relogin() {
  leave([] {
    Marrowgate3::getInstance().setGameType(Marrowgate3::kOwn);
    Marrowgate3::getInstance().buddyId.clear();
    SceneManager::changeScene(SceneState::Relogin);
  });
}
void Game::returnHome() { leave(SceneManager::changeSceneUserGame); }
void Game::visitBuddy(const std::string& userId) {
  leave([userId] { SceneManager::changeSceneBuddyGame(userId); });
}
void Game::reconnect() {
  const std::string buddy = visitedBuddy();
  const bool hasArrived = !getChildByTag(kSplashTag);
  if (hasArrived) left = {buddy, getCurrentAreaType()};
  if (buddy.empty()) return returnHome();
  visitBuddy(buddy);
}

void Game::onExit() {
  state_ = kLeaving;  // keeps `checkNotify` from opening windows
  HeldPrize::giveAll();
  HttpClient::destroy();
  dropRequests();
  PhotoDB::Instance().saveDBByThread();
  if (areas_) {
    ObjectInven::Instance().detach(getStore());
    getFarm()->clear();
    getStore()->clear();
  }
  NotifyManager::Instance().clear();
  GCKeyBackManager::Instance().clearKeyBackLayers();
  BaseLayer::onExit();
}

void Game::startCreateExitPoupUp() { scheduleOnce(&Game::createExitPopUp, 0.1f); }

void Game::createExitPopUp(float) {
  Scene* scene = Director::instance().getRunningScene();
  if (!scene) return;
  const auto stay = [game = WeakPtr(this)](Node* question) {
    if (!game) return;
    game->uncover(question);
    game->checkNotify();
  };
  if (Node* question = scene->getChildByTag(kExitTag)) {
    stay(question);
    return question->removeFromParent();
  }
  GCPopup* question = GCPopup::Popup(gcText(kExitQuestion), [](Node*) { QuitGame(); });
  question->SetBackCallback([stay, question](Node*) { stay(question); });
  scene->addChild(question, 9999999, kExitTag);
  cover(question);
}

#include "scene/Game.h"

#include "core/DownFileUtils.h"
#include "core/Marrowgate3.h"
#include "core/SceneManager.h"
#include "core/SplashImageManager.h"
#include "data/DataManager.h"
#include "data/User.h"
#include "engine/scene/Director.h"
#include "gamecenter/core/GCTextDb.h"
#include "gamecenter/widgets/GCPopup.h"
#include "ui/MyView.h"
#include "ui/SplashPage.h"

namespace {
constexpr float kLeaveAfter = 0.2f;
constexpr int kExitQuestion = 22, kExitTag = 20151127;
Game* running = nullptr;
}  // namespace

Game* Game::create() { return running = make<Game>(); }
Game* Game::getInstance() { return running; }
Game::~Game() {
  if (running == this) running = nullptr;
}

bool Game::init() {
  if (!BaseLayer::init()) return false;
  DataManager::reloadData();
  GCTextDb::reloadData();
  MyView::AddSpriteFramesWithFile(DownFileUtils::Instance().getFixedFullPath("images/gametip.plist"));
  bool visiting = Marrowgate3::getInstance().getGameType() == Marrowgate3::kBuddy;
  const std::string& picture = SplashImageManager::Instance().getFilePathWithNext(visiting);
  SplashPage* splash = SplashPage::create(std::string(DownFileUtils::Instance().getFullPath(picture)));
  if (splash) addChild(splash);
  return true;
}

void Game::leave(std::function<void()> go) {
  if (state_ == kLeaving) return;
  state_ = kLeaving;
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

// So far the scene shows its loading page; what follows is still empty.
void Game::setState(int state) { state_ = state; }
bool Game::isVisiting() const { return Marrowgate3::getInstance().getGameType() == Marrowgate3::kBuddy; }
User& Game::getGameUser() const {
  if (isVisiting()) return BuddyUser::Instance();
  return LoginUser::Instance();
}
void Game::willEnterForeground() {}
void Game::setLoadingProgress(int) {}
void Game::endSplashPage() {}
void Game::showUser(const std::string&, const std::string&) {}
void Game::arrive() {}
AreaFarm* Game::getFarm() const { return nullptr; }
AreaStore* Game::getStore() const { return nullptr; }
Area* Game::getArea(int) const { return nullptr; }
Area* Game::getCurrentArea() const { return nullptr; }
int Game::getCurrentAreaType() const { return 0; }
void Game::switchArea(int) {}
bool Game::getIsStore() const { return false; }
void Game::setIsStore(bool) {}
FixedObject* Game::createFixedObjectWithObjectKey(int, int, bool) { return nullptr; }
FixedObject* Game::findFixedObjectContainsTimeKey(int) const { return nullptr; }
FixedObject* Game::findFixedObjectContainsObjectKey(int) const { return nullptr; }
FixedObject* Game::findFixedObjectContainsObjectKeyWithNo(int, int) const { return nullptr; }
void Game::startInsertMode(FixedObject*) {}
bool Game::isUniqueFixedObjectHave(int) const { return false; }
bool Game::isStoreMissionOpened() const { return false; }
void Game::hideAreas() {}
void Game::showAreas() {}
void Game::hideAreaObjects() {}
void Game::showAreaObjects() {}
void Game::refreshUI() {}
void Game::removeUIAll() {}
void Game::showUI() {}
void Game::hideUI() {}
void Game::startHideUIStep() {}
void Game::stopHideUIStep(bool) {}
void Game::resetSubMenus() {}
void Game::showRefreshButton() {}
bool Game::checkSaleMarket() { return false; }
void Game::showSaleMarketButton(bool) {}
void Game::showNoticeButton(bool) {}
void Game::hideGifts() {}
void Game::setMiniGame(MiniGame, bool, int, bool) {}
void Game::setMiniGameMenu(bool, bool) {}
void Game::checkNotify() {}
void Game::setNotifyRequest(int, int, int, int) {}
void Game::startObjectStateWindow(FixedObject*) {}
void Game::endObjectStateWindow() {}
void Game::startMarketMenuWithFixedObjectType(int) {}
void Game::startMarketMenuWithFixedObjectNo(int) {}
void Game::startMarketMenuWithAreaExpand(int) {}
void Game::startMarketMenuWithCharge() {}
void Game::startMaterialInvenMenu() {}
void Game::startOptionMenu() {}
void Game::startPopupComebackBonus(int, int) {}
void Game::startMissionClearUnlockObjectWindow(int) {}
void Game::createOptionMenu() {}
void Game::startStory(int) {}
void Game::startMissionDescWindow(const MissionProgress&) {}
void Game::startEventMissionWindow() {}
void Game::msgboxNetResultError(const std::string&, const std::string&) {}
void Game::startProgressWheelImage() {}
void Game::endProgressWheelImage() {}
void Game::endFacebookShare() {}
void Game::sendDataBuyCharge(int, const std::string&, const std::string&, const std::string&,
                             const std::string&, const std::string&) {}
void Game::sendDataBuyItemFromCollectionMenu(int, int) {}
void Game::sendDataTradeCollection(int) {}
void Game::sendDataSellMaterial() {}
void Game::sendDataGetNotify() {}
void Game::sendDataGetPhotoInfoSingle(const std::string&) {}
void Game::updatePhoto() {}
void Game::tryInappPurchase(int) {}
void Game::parseLiveOpsDeepLink(const std::string&) {}
void Game::reconnect() {}
void Game::restore(BaseLayer*) {}
void Game::touch_result(Node*) {}
void Game::touch_result_empty() {}
void Game::popupCallback(Popup*, int) {}
void Game::fixedObjectMenuCallback(FixedObject*, int) {}
void Game::dropObjectCallback(DropObject*) {}
void Game::onCompletePurchase(const std::string&, const std::string&, const std::string&, const std::string&,
                              const std::string&, const std::string&) {}
void Game::retryCompletePurchaseWithDelay(float) {}

void Game::returnHome() { leave(SceneManager::changeSceneUserGame); }
void Game::visitBuddy(const std::string& userId) {
  leave([userId] { SceneManager::changeSceneBuddyGame(userId); });
}

void Game::startCreateExitPoupUp() { scheduleOnce(&Game::createExitPopUp, 0.1f); }

// Asked a second time, the question goes.
void Game::createExitPopUp(float) {
  Scene* scene = Director::instance().getRunningScene();
  if (!scene) return;
  if (scene->getChildByTag(kExitTag)) return scene->removeChildByTag(kExitTag);
  scene->addChild(GCPopup::Popup(gcText(kExitQuestion), [](Node*) { QuitGame(); }), 9999999, kExitTag);
}

#include "app/GameCenterManager.h"

#include "app/GameCenterAdaptor.h"
#include "app/SceneManager.h"
#include "core/ConfigManager.h"
#include "data/DataManager.h"
#include "data/PhotoDB.h"
#include "engine/scene/Director.h"
#include "gamecenter/pages/GCUserDataHandler.h"
#include "menu/OptionMenu.h"
#include "scene/Game.h"

namespace {
constexpr const char* kWatch = "game-center page";
}

GameCenterManager& GameCenterManager::Instance() {
  static GameCenterManager manager;
  return manager;
}

void GameCenterManager::open(BaseDelegate* caller, const std::function<Node*()>& build) {
  caller_ = caller;
  if (caller) caller->ctrBtn(false);
  gameCenterRunning_ = true;
  gameRunning_ = false;
  page_ = nullptr;
  Node* page = build();
  Scene* scene = Director::instance().getRunningScene();
  if (!page || !scene) return returnGame(/*checkNotifications=*/true);
  page_ = page;
  scene->unschedule(kWatch);
  // A node that is not a layer is a request, which opens its page later and calls `returnGame` itself.
  if (dynamic_cast<Layer*>(page)) scene->schedule(kWatch, [this](float) { watchPage(); });
  scene->addChild(page);  // a page that has nothing to show removes itself here
  if (caller && page->getParent()) caller->cover(page);
}

// Called in every frame, since some pages close without calling `returnGame`.
void GameCenterManager::watchPage() {
  if (page_ && page_->getParent()) return;
  if (Scene* scene = Director::instance().getRunningScene()) scene->unschedule(kWatch);
  if (gameCenterRunning_ && !gameRunning_) returnGame(/*checkNotifications=*/false);
}

void GameCenterManager::goGCNoticePage(BaseDelegate* caller, bool showAll, const Callback<void()>& returned) {
  returned_ = returned;
  open(caller, [=] { return GameCenterAdaptor::CreateNoticePage(showAll); });
}
void GameCenterManager::goGCTargetNoticePage(BaseDelegate* caller, const Callback<void()>& callback) {
  open(caller, [=] { return GameCenterAdaptor::CreateTargetNoticePage(callback); });
}
void GameCenterManager::goGCProfilePage(BaseDelegate* caller, const std::string& userId) {
  open(caller, [=] { return GameCenterAdaptor::CreateProfilePage(userId); });
}
void GameCenterManager::goGCServiceCenterPage(BaseDelegate* caller) {
  open(caller, [] { return GameCenterAdaptor::CreateServiceCenterPage(); });
}
void GameCenterManager::goGCSocialPage(BaseDelegate* caller, const std::string& homeUserId) {
  open(caller, [=] { return GameCenterAdaptor::CreateSocialPage(homeUserId); });
}
void GameCenterManager::goGCSharePage(BaseDelegate* caller) {
  open(caller, [] { return GameCenterAdaptor::CreateSharePage(); });
}
void GameCenterManager::goGCSendMessagePage(BaseDelegate* caller, const std::string& userId) {
  open(caller, [=] { return GameCenterAdaptor::CreateSendMessagePage(userId); });
}
void GameCenterManager::goGCSendMessageDialogPage(BaseDelegate* caller, const std::string& buddyId) {
  GCUserDataHandler* request = nullptr;
  open(caller, [&] { return request = GameCenterAdaptor::CreateSendMessageDialogPage(buddyId); });
  if (request) GameCenterServer::Instance().Request(request);
}
void GameCenterManager::goGCWithdrawPage(BaseDelegate* caller) {
  open(caller, [] { return GameCenterAdaptor::CreateWithdrawPage(); });
}
void GameCenterManager::goGCLogoutPage(BaseDelegate* caller, bool invisible) {
  open(caller, [=] { return GameCenterAdaptor::CreateLogoutPage(invisible); });
}
void GameCenterManager::goGCTodayFriendPage(BaseDelegate* caller) {
  open(caller, [] { return GameCenterAdaptor::CreateTodayFriendRecommendationPage(); });
}
void GameCenterManager::goGCAddFriendsListPage(BaseDelegate* caller) {
  open(caller, [] { return GameCenterAdaptor::CreateAddFriendsListPage(); });
}
void GameCenterManager::goConnectFaceBook(BaseDelegate* caller, bool unlink) {
  open(caller, [=] { return GameCenterAdaptor::CreateFaceBookLogin(unlink); });
}
void GameCenterManager::goConnectGameCenter(BaseDelegate* caller, bool unlink) {
  open(caller, [=] { return GameCenterAdaptor::CreateGameCenterLogin(unlink); });
}
void GameCenterManager::goServerList(BaseDelegate* caller) {
  open(caller, [] { return GameCenterAdaptor::CreateServerList(); });
}
void GameCenterManager::changeLanguage(BaseDelegate* caller) {
  open(caller, [] { return GameCenterAdaptor::CreateChangeLanguage(); });
}

void GameCenterManager::forgetCaller() {
  caller_ = {};
  returned_ = nullptr;
}

void GameCenterManager::leavePages(bool gameRunning) {
  forgetCaller();
  gameCenterRunning_ = false;
  gameRunning_ = gameRunning;
}

void GameCenterManager::returnGame(bool checkNotifications) {
  Callback<void()> returned = returned_;
  WeakInterface<BaseDelegate> caller = caller_;
  if (caller && page_) caller->uncover(page_.get());
  leavePages(true);  // before `returned`, which may open another page
  returned();
  if (caller && caller.get() != caller_.get()) caller->ctrBtn(true);
  if (gameCenterRunning_) return;
  Game* game = Game::getInstance();
  if (!game) return;
  if (checkNotifications) return game->checkNotify();
  game->willEnterForeground();
}

void GameCenterManager::startGame() {
  leavePages(true);
  if (!DataManager::Instance().isLoaded()) return GameCenterAdaptor::NoDataPopup();
  if (ConfigManager::Instance().isIntroPlayed()) return SceneManager::changeScene(SceneState::Title);
  ConfigManager::Instance().setIntroPlayed(true);
  SceneManager::changeScene(SceneState::Intro);
}

void GameCenterManager::reLogin() {
  leavePages(false);
  if (Game* game = Game::getInstance()) game->relogin();
}

void GameCenterManager::visitBuddy(const std::string& userId) {
  leavePages(true);
  if (Game* game = Game::getInstance()) game->visitBuddy(userId);
}

void GameCenterManager::returnHome() {
  leavePages(true);
  if (Game* game = Game::getInstance()) game->returnHome();
}

void GameCenterManager::updatePhoto(const std::string& userId) {
  PhotoDB::Instance().addUnconfirmed(userId);
  if (Game* game = Game::getInstance()) game->updatePhoto();
}

void GameCenterManager::refreshOptionMenuData() {
  if (auto* menu = dynamic_cast<OptionMenu*>(caller_.get())) menu->refresh();
}

#include "scene/Game.h"

#include "core/DownFileUtils.h"
#include "core/Marrowgate3.h"
#include "core/SceneManager.h"
#include "core/SplashImageManager.h"
#include "data/DataManager.h"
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
  if (state_ == State::Leaving) return;
  state_ = State::Leaving;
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

void Game::startCreateExitPoupUp() { scheduleOnce(&Game::createExitPopUp, 0.1f); }

// Asked a second time, the question goes.
void Game::createExitPopUp(float) {
  Scene* scene = Director::instance().getRunningScene();
  if (!scene) return;
  if (scene->getChildByTag(kExitTag)) return scene->removeChildByTag(kExitTag);
  scene->addChild(GCPopup::Popup(gcText(kExitQuestion), [](Node*) { QuitGame(); }), 9999999, kExitTag);
}

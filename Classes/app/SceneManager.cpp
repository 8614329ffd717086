#include "app/SceneManager.h"

#include <memory>

#include "app/GameCenterAdaptor.h"
#include "app/GameCenterManager.h"
#include "core/Marrowgate3.h"
#include "engine/graphics/Texture.h"
#include "engine/scene/Director.h"
#include "engine/scene/Layer.h"
#include "platform/PlatformCalls.h"
#include "scene/Game.h"
#include "scene/Intro.h"
#include "scene/Logo.h"
#include "scene/Title.h"

namespace {

std::unique_ptr<Marrowgate3>& holder() {
  static std::unique_ptr<Marrowgate3> state;
  return state;
}

void replaceWith(const std::function<Layer*()>& build) {
  GameCenterManager::Instance().forgetCaller();  // the caller is a screen of the old scene
  Scene* scene = Scene::create();
  Director::instance().replaceScene(scene);
  if (Layer* layer = build()) scene->addChild(layer);
}

void switchRestaurant(int gameType, const std::string& buddyId) {
  Marrowgate3::getInstance().setGameType(gameType);
  Marrowgate3::getInstance().buddyId = buddyId;
  replaceWith([] { return Title::create(); });
}

}  // namespace

Marrowgate3& Marrowgate3::getInstance() {
  if (!holder()) holder().reset(new Marrowgate3);
  return *holder();
}
void Marrowgate3::destroyInstance() { holder().reset(); }
Marrowgate3::Marrowgate3() { Image::setPackedPremultiplied(true); }

Scene* SceneManager::createScene(SceneState state) {
  Scene* scene = Scene::create();
  if (Layer* layer = createLayer(state)) scene->addChild(layer);
  return scene;
}

Layer* SceneManager::createLayer(SceneState state) {
  switch (state) {
    case SceneState::Logo:
      return Logo::create();
    case SceneState::Login:
    case SceneState::Relogin:
      return GameCenterAdaptor::CreateLoginPage(getAppVersionNamePLT(), getDataVersionPLT(),
                                                /*skipNotice=*/state == SceneState::Relogin,
                                                /*allowServerChoice=*/false);
    case SceneState::Intro:
      return Intro::create();
    case SceneState::Title:
      return Title::create();
    case SceneState::Game:
      return Game::create();
  }
  return nullptr;
}

void SceneManager::changeScene(SceneState state) {
  replaceWith([state] { return createLayer(state); });
  if (state != SceneState::Login && state != SceneState::Relogin) return;
  GameCenterManager::Instance().setIsGameCenterRunning(true);
  GameCenterManager::Instance().setIsGameRunning(false);
}

void SceneManager::changeSceneUserGame() { switchRestaurant(Marrowgate3::kOwn, ""); }
void SceneManager::changeSceneBuddyGame(const std::string& buddyId) {
  switchRestaurant(Marrowgate3::kBuddy, buddyId);
}

#include "scene/Title.h"

#include "app/SceneManager.h"
#include "app/SplashImageManager.h"
#include "core/DownFileUtils.h"
#include "core/Marrowgate3.h"
#include "engine/scene/Action.h"
#include "ui/MyView.h"

Title* Title::create() { return make<Title>(); }

bool Title::init() {
  if (!BaseLayer::init()) return false;
  bool visiting = Marrowgate3::isVisiting();
  const std::string& name = SplashImageManager::Instance().getFilePath(visiting);
  Sprite* picture = Sprite::create(DownFileUtils::Instance().getFullPath(name));
  const Size& size = getContentSize();
  MyView::addChildNode(this, picture, {size.width / 2, size.height / 2});
  return true;
}

void Title::onEnter() {
  BaseLayer::onEnter();
  runAction(Actions::sequence({Actions::delay(1), Actions::call({this, &Title::goGame})}));
}

void Title::goGame() { SceneManager::changeScene(SceneState::Game); }

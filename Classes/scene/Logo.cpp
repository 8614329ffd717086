#include "scene/Logo.h"

#include "app/SceneManager.h"
#include "engine/scene/Action.h"
#include "ui/MyView.h"

Logo* Logo::create() { return make<Logo>(); }

void Logo::onEnter() {
  BaseLayer::onEnter();
  Sprite* logo = Sprite::createWithFrame("tarvane.png");
  if (!logo) return finish();
  const Size& size = getContentSize();
  MyView::addChildNode(this, logo, {size.width / 2, size.height / 2});
  logo->setOpacity(0);
  logo->runAction(Actions::sequence({Actions::fadeIn(0.3f), Actions::delay(2.2f), Actions::fadeOut(0.5f),
                                     Actions::call({this, &Logo::finish})}));
}

void Logo::finish() { SceneManager::changeScene(SceneState::Login); }

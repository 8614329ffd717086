#include "world/UIEffectLayer.h"

#include "core/SoundManager.h"
#include "engine/scene/Action.h"
#include "ui/IconFactory.h"
#include "world/DropObject.h"

namespace {
constexpr float kFlightTime = 0.2f;
}  // namespace

UIEffectLayer* UIEffectLayer::create() { return make<UIEffectLayer>(); }

void UIEffectLayer::insertDropObject(DropObject* drop, const Point& worldStart, const Point& worldEnd) {
  drop->setPosition(convertToNodeSpace(worldStart));
  addChild(drop);
  drop->runAction(Actions::sequence({Actions::moveTo(kFlightTime, convertToNodeSpace(worldEnd)),
                                     Actions::call({this, &UIEffectLayer::removeDropObject})}));
}

void UIEffectLayer::removeDropObject(DropObject* drop) {
  if (drop->getType() != DropObject::kItem) {
    const int burst = drop->getType() == DropObject::kXp ? ParticleFactory::kXp : ParticleFactory::kGold;
    if (ParticleSystem* particles = ParticleFactory::create(burst)) {
      particles->setPosition(drop->getPosition());
      addChild(particles);
    }
  }
  removeChild(drop);
  SoundManager::Instance().playSound(SoundManager::kDropHarvest, false);
}

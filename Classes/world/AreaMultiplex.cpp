#include "world/AreaMultiplex.h"

#include "engine/graphics/RenderTarget.h"
#include "engine/scene/Action.h"
#include "engine/scene/Director.h"

namespace {
constexpr float kSlideTime = 0.1f;
}

AreaMultiplex* AreaMultiplex::create(Area* farm, Area* store) { return make<AreaMultiplex>(farm, store); }

bool AreaMultiplex::init(Area* farm, Area* store) {
  if (!Layer::init()) return false;
  setKeepsSides(true);
  areas_ = {farm, store};
  for (Area* area : areas_) {
    addChild(area);
    area->setVisible(false);
  }
  switchTo(Area::kFarm);
  return true;
}

void AreaMultiplex::switchTo(int type) {
  getCurrentArea()->setVisible(false);
  selected_ = type == Area::kStore ? Area::kStore : Area::kFarm;
  getCurrentArea()->setVisible(true);
}

void AreaMultiplex::switchToWithAction(int type, const Callback<void()>& end) {
  if (std::exchange(switching_, true)) return;
  const Size window = Director::instance().getWinSize();
  const float way = selected_ < type ? window.width : -window.width;
  RenderTarget* picture =
      RenderTarget::create(static_cast<int>(window.width), static_cast<int>(window.height));
  if (picture) {
    picture->begin();
    picture->draw(this);
    picture->end();
    addChild(picture, 1);
    picture->runAction(Actions::sequence({Actions::moveBy(kSlideTime, {-way, 0}), Actions::removeSelf()}));
  }
  switchTo(type);
  Area* area = getCurrentArea();
  const Point place = area->getPosition();
  area->setPosition(place + Point{way, 0});
  area->runAction(Actions::sequence({Actions::moveTo(kSlideTime, place), Actions::call([this, end](Node*) {
                                       switching_ = false;
                                       end();
                                     })}));
}

#include "world/CloudLayer.h"

#include "core/MyUtil.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/graphics/Sprite.h"
#include "engine/scene/Action.h"

namespace {

constexpr int kMostChildren = 8;
constexpr int kLeastWait = 1, kLongestWait = 5;
constexpr uint8_t kShadowOpacity = 18, kCloudOpacity = 77;
constexpr float kShadowHeight = 0.5f;

// Each cloud picture has its own row in kKinds.
struct Kind {
  int slowest, fastest;  // points a second
  float height;          // above its shadow
};
constexpr Kind kKinds[] = {{45, 50, 150}, {40, 45, 140}, {35, 40, 130},
                           {30, 35, 120}, {25, 30, 110}, {20, 25, 100}};

ParticleSystem* createWeather(int type) {
  if (type == CloudLayer::kRain) return ParticleSystem::createRain();
  if (type == CloudLayer::kSnow) return ParticleSystem::createSnow();
  return nullptr;
}

Sprite* createCloudSprite(int type, int picture) {
  const char* format = type == CloudLayer::kRain   ? "cloud_rain_%02d.png"
                       : type == CloudLayer::kSnow ? "cloud_snow_%02d.png"
                                                   : "cloud_%02d.png";
  Sprite* cloud = Sprite::createWithFrame(fmtStr(format, picture));
  ParticleSystem* weather = cloud ? createWeather(type) : nullptr;
  if (!weather) return cloud;
  const Size& size = cloud->getContentSize();
  weather->setPositionType(ParticlePosition::Grouped);
  weather->getSettings().positionVariance = {0.6f * size.width, 0};
  weather->setPosition(size.width / 2, size.height / 2);
  cloud->addChild(weather);
  return cloud;
}

}  // namespace

CloudLayer* CloudLayer::create() { return make<CloudLayer>(); }

void CloudLayer::start() {
  scheduleOnce(&CloudLayer::step, static_cast<float>(MyUtil::random_int(kLeastWait, kLongestWait)));
}

void CloudLayer::reset() {
  unschedule(&CloudLayer::step);
  removeAllChildren();
}

void CloudLayer::step(float) {
  if (getChildCount() < kMostChildren) createCloud(type_);
  start();
}

void CloudLayer::createCloud(int type) {
  if (type < kPlain || type > kSnow) return;
  const int picture = MyUtil::get_rand() % static_cast<int>(std::size(kKinds));
  const Kind& kind = kKinds[picture];
  Sprite* cloud = createCloudSprite(type, picture);
  Sprite* shadow = createCloudSprite(kPlain, picture);
  if (!cloud || !shadow) return;
  shadow->setColor({0, 0, 0});
  shadow->setOpacity(kShadowOpacity);
  shadow->setScaleY(kShadowHeight);
  cloud->setOpacity(kCloudOpacity);
  const float half = cloud->getContentSize().height / 2;
  const auto height = static_cast<float>(
      MyUtil::random_int(static_cast<int>(-half), static_cast<int>(half + getContentSize().height)));
  const float seconds =
      getContentSize().width / static_cast<float>(MyUtil::random_int(kind.slowest, kind.fastest));
  drift(cloud, height, seconds);
  drift(shadow, height - kind.height, seconds);
}

void CloudLayer::drift(Node* node, float height, float seconds) {
  const float half = node->getContentSize().width / 2;
  node->setPosition(-half, height);
  addChild(node);
  node->runAction(Actions::sequence(
      {Actions::moveTo(seconds, {half + getContentSize().width, height}), Actions::removeSelf()}));
}

#include "engine/graphics/ParticleSystem.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <random>

#include "engine/base/Log.h"
#include "engine/base/Value.h"
#include "engine/graphics/Texture.h"
#include "engine/services/Files.h"

namespace {

constexpr int kMaxCount = 10000;
constexpr float kDegree = 3.14159265f / 180;

// Particles have a random generator of their own, so that they do not change the game's random numbers.
float spread() {
  static std::minstd_rand random(7);
  return static_cast<float>(random() - 1) / static_cast<float>(std::minstd_rand::max() - 1) * 2 - 1;
}

float pick(const ParticleRange& range) { return range.value + range.variance * spread(); }

ParticleColor pick(const ParticleColor& color, const ParticleColor& variance) {
  auto part = [](float value, float by) { return std::clamp(value + by * spread(), 0.f, 1.f); };
  return {part(color.r, variance.r), part(color.g, variance.g), part(color.b, variance.b),
          part(color.a, variance.a)};
}

float mix(float from, float to, float t) { return from + (to - from) * t; }

uint8_t mixByte(float from, float to, float t, float tint) {
  return static_cast<uint8_t>(mix(from, to, t) * tint + 0.5f);
}

// Makes a white picture. `alpha` returns the opacity at x and y, which run from -1 to 1 across the picture.
template <class Alpha>
Texture* softTexture(const char* key, int width, int height, Alpha alpha) {
  if (Texture* known = TextureCache::instance().get(key)) return known;
  std::vector<uint8_t> pixels(static_cast<size_t>(width) * height * 4);
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) {
      float value = alpha((x + 0.5f) / width * 2 - 1, (y + 0.5f) / height * 2 - 1);
      auto byte = static_cast<uint8_t>(std::clamp(value, 0.f, 1.f) * 255);
      std::fill_n(pixels.begin() + (static_cast<size_t>(y) * width + x) * 4, 4, byte);
    }
  }
  Image* image = Image::createFromPixels(width, height, std::move(pixels));
  return image ? TextureCache::instance().add(key, *image) : nullptr;
}

Texture* softDot() {
  return softTexture("particle dot", 32, 32,
                     [](float x, float y) { return 1.6f * (1 - std::sqrt(x * x + y * y)); });
}

Texture* rainDrop() {
  return softTexture("particle drop", 8, 40,
                     [](float x, float y) { return (1 - std::abs(x)) * (y + 1) / 2 * (1 - y * y * y * y); });
}

ParticleRange readRange(const Json::Value& list, const std::string& name, float fallback = 0) {
  return {static_cast<float>(Value::real(list, name.c_str(), fallback)),
          static_cast<float>(Value::real(list, (name + "Variance").c_str()))};
}

Point readPoint(const Json::Value& list, const char* name) {
  Point point;
  std::sscanf(Value::text(list, name).c_str(), "%f %f", &point.x, &point.y);
  return point;
}

ParticleColor readColor(const Json::Value& list, const char* name, ParticleColor color) {
  std::sscanf(Value::text(list, name).c_str(), "%f %f %f %f", &color.r, &color.g, &color.b, &color.a);
  return color;
}

ParticleSettings readSettings(const Json::Value& list) {
  ParticleSettings s;
  s.count = Value::integer(list, "count", s.count);
  s.duration = static_cast<float>(Value::real(list, "duration", s.duration));
  s.rate = static_cast<float>(Value::real(list, "rate"));
  s.life = readRange(list, "life", 1);
  s.angle = readRange(list, "angle");
  s.speed = readRange(list, "speed");
  s.gravity = readPoint(list, "gravity");
  s.radial = readRange(list, "radial");
  s.tangential = readRange(list, "tangential");
  s.startSize = readRange(list, "startSize", 8);
  s.endSize = readRange(list, "endSize", -1);
  s.startSpin = readRange(list, "startSpin");
  s.endSpin = readRange(list, "endSpin");
  s.startColor = readColor(list, "startColor", s.startColor);
  s.startColorVariance = readColor(list, "startColorVariance", s.startColorVariance);
  s.endColor = readColor(list, "endColor", s.endColor);
  s.endColorVariance = readColor(list, "endColorVariance", s.endColorVariance);
  s.positionVariance = readPoint(list, "positionVariance");
  s.blend = Value::text(list, "blend") == "additive" ? Blend::Additive : Blend::Normal;
  return s;
}

ParticleSettings weather(float rate, ParticleRange life, ParticleRange speed, ParticleRange size) {
  ParticleSettings s;
  s.rate = rate;
  s.life = life;
  s.speed = speed;
  s.angle = {-90, 5};
  s.radial = s.tangential = {0, 1};
  s.startSize = size;
  s.endSize = {-1, 0};
  s.positionVariance = {100, 0};
  return s;
}

}  // namespace

ParticleSystem* ParticleSystem::create(const std::string& plist) {
  Json::Value list = Value::plist(plist);
  if (!list.isObject()) {
    logLine("PARTICLE - cannot read %s", plist.c_str());
    return nullptr;
  }
  Ptr<Texture> texture;
  std::string picture = Value::text(list, "texture");
  if (staysInside(picture)) texture = TextureCache::instance().add(directoryOf(plist) + picture);
  return create(readSettings(list), texture);
}

ParticleSystem* ParticleSystem::create(const ParticleSettings& settings, Texture* texture) {
  return make<ParticleSystem>(settings, texture);
}

ParticleSystem* ParticleSystem::createRain() {
  ParticleSettings rain = weather(50, {0.4f, 0.2f}, {260, 6}, {4, 2});
  rain.gravity = {10, -10};
  rain.startColor = {0.7f, 0.8f, 1, 1};
  return create(rain, rainDrop());
}

ParticleSystem* ParticleSystem::createSnow() {
  ParticleSettings snow = weather(10, {5, 1}, {40, 8}, {10, 5});
  snow.gravity = {0, -1};
  snow.endColor = {1, 1, 1, 0};
  return create(snow);
}

bool ParticleSystem::init(const ParticleSettings& settings, Texture* texture) {
  if (!Node::init()) return false;
  settings_ = settings;
  texture_ = texture ? texture : softDot();
  return true;
}

void ParticleSystem::stopEmitting() { emitting_ = false; }

void ParticleSystem::onEnter() {
  Node::onEnter();
  schedule(&ParticleSystem::step);
}

void ParticleSystem::emit(const Point& origin) {
  const ParticleSettings& s = settings_;
  Particle p;
  p.life = std::max(pick(s.life), 0.01f);
  p.position = {s.positionVariance.x * spread(), s.positionVariance.y * spread()};
  p.origin = origin;
  float angle = pick(s.angle) * kDegree, speed = pick(s.speed);
  p.velocity = {std::cos(angle) * speed, std::sin(angle) * speed};
  p.radial = pick(s.radial);
  p.tangential = pick(s.tangential);
  p.startSize = std::max(pick(s.startSize), 0.f);
  p.endSize = s.endSize.value < 0 ? p.startSize : std::max(pick(s.endSize), 0.f);
  p.startSpin = pick(s.startSpin);
  p.endSpin = pick(s.endSpin);
  p.startColor = pick(s.startColor, s.startColorVariance);
  p.endColor = pick(s.endColor, s.endColorVariance);
  particles_.push_back(p);
}

void ParticleSystem::emitFor(float elapsed) {
  time_ += elapsed;
  bool finite = settings_.duration >= 0;
  if (finite && time_ >= settings_.duration) {
    elapsed = std::max(elapsed - (time_ - settings_.duration), 0.f);
    emitting_ = false;
  }
  auto most = static_cast<size_t>(std::clamp(settings_.count, 0, kMaxCount));
  float life = std::max(settings_.life.value, 0.01f);
  float rate = settings_.rate > 0 ? settings_.rate : static_cast<float>(most) / life;
  emitted_ = std::min(emitted_ + rate * elapsed, static_cast<float>(most));
  if (finite && settings_.duration == 0) emitted_ = static_cast<float>(most);
  Point origin = positionType_ == ParticlePosition::Free ? convertToWorldSpace({}) : Point{};
  for (; emitted_ >= 1 && particles_.size() < most; --emitted_) emit(origin);
}

void ParticleSystem::step(float elapsed) {
  for (size_t i = 0; i < particles_.size();) {
    Particle& p = particles_[i];
    p.age += elapsed;
    if (p.age >= p.life) {
      p = particles_.back();
      particles_.pop_back();
      continue;
    }
    float distance = std::sqrt(p.position.x * p.position.x + p.position.y * p.position.y);
    Point away = distance > 0 ? p.position * (1 / distance) : Point{};
    Point pull = away * p.radial + Point{-away.y, away.x} * p.tangential + settings_.gravity;
    p.velocity = p.velocity + pull * elapsed;
    p.position = p.position + p.velocity * elapsed;
    ++i;
  }
  if (emitting_) emitFor(elapsed);
  if (!emitting_ && particles_.empty()) removeFromParent();
}

void ParticleSystem::draw(Renderer& renderer, const Transform& world) {
  if (particles_.empty() || !texture_ || getOpacity() == 0) return;
  Rect source(0, 0, static_cast<float>(texture_->getPixelWidth()),
              static_cast<float>(texture_->getPixelHeight()));
  float tall = source.size.height / source.size.width;
  bool free = positionType_ == ParticlePosition::Free;
  Transform toNode = free ? getWorldTransform().inverse() : Transform{};
  const Color& color = getColor();
  float alpha = getOpacity() / 255.f;
  for (const Particle& p : particles_) {
    float t = p.age / p.life;
    float size = mix(p.startSize, p.endSize, t);
    if (size <= 0) continue;
    Transform place{size, 0, 0, size * tall, p.position.x, p.position.y};
    if (free) {
      Point left = toNode.apply(p.origin);  // where the emitter was when the particle started
      place.tx += left.x;
      place.ty += left.y;
    }
    if (float spin = mix(p.startSpin, p.endSpin, t); spin != 0) {
      float sine = std::sin(spin * kDegree), cosine = std::cos(spin * kDegree);
      place.a = cosine * size;
      place.b = -sine * size;
      place.c = sine * size * tall;
      place.d = cosine * size * tall;
    }
    ColorA tint(mixByte(p.startColor.r, p.endColor.r, t, color.r),
                mixByte(p.startColor.g, p.endColor.g, t, color.g),
                mixByte(p.startColor.b, p.endColor.b, t, color.b),
                mixByte(p.startColor.a, p.endColor.a, t, 255 * alpha));
    renderer.picture(texture_, source, {-0.5f, -0.5f, 1, 1}, world * place, tint, settings_.blend);
  }
}

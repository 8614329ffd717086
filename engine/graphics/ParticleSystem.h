// Particles: many small pictures with a short life. A system that has stopped emitting removes itself from
// the scene when its last particle is gone.
//
// A property list for a system has the fields of ParticleSettings as keys, and a variance as a key of its
// own, such as "speedVariance". Colours are written as "r g b a" from 0 to 1, points as "x y", and `blend` as
// "normal" or "additive". The key "texture" names a picture file beside the list.
#pragma once

#include <string>
#include <vector>

#include "engine/graphics/Renderer.h"
#include "engine/scene/Node.h"

class Texture;

struct ParticleRange {
  float value = 0;
  float variance = 0;
};

struct ParticleColor {
  float r = 1, g = 1, b = 1, a = 1;
};

struct ParticleSettings {
  int count = 100;       // the largest number of particles at one time
  float duration = -1;   // seconds of emitting; below 0: without end
  float rate = 0;        // particles a second; 0: count / life
  ParticleRange life;    // seconds
  ParticleRange angle;   // degrees, counter-clockwise from the right
  ParticleRange speed;   // points a second
  Point gravity;         // points a second squared
  ParticleRange radial;  // acceleration away from the emitter
  ParticleRange tangential;
  ParticleRange startSize, endSize;  // width in points; endSize below 0: the width stays the same
  ParticleRange startSpin, endSpin;  // degrees, clockwise
  ParticleColor startColor, startColorVariance{0, 0, 0, 0};
  ParticleColor endColor, endColorVariance{0, 0, 0, 0};
  Point positionVariance;  // particles start up to this far from the emitter, in points
  Blend blend = Blend::Normal;
};

// Free: particles stay behind in the world when the emitter moves. Grouped: they move with it.
enum class ParticlePosition { Free, Grouped };

class ParticleSystem : public Node {
 public:
  static ParticleSystem* create(const std::string& plist);  // null when the file cannot be read
  static ParticleSystem* create(const ParticleSettings& settings,
                                Texture* texture = nullptr);  // null: a soft dot
  // Rain and snow fall from a line 200 points wide.
  static ParticleSystem* createRain();
  static ParticleSystem* createSnow();
  bool init(const ParticleSettings& settings, Texture* texture);

  void setPositionType(ParticlePosition type) { positionType_ = type; }
  // A change of `gravity` or `blend` affects all particles, any other change only those that start later.
  ParticleSettings& getSettings() { return settings_; }
  void stopEmitting();
  int getParticleCount() const { return static_cast<int>(particles_.size()); }

  void onEnter() override;
  void draw(Renderer& renderer, const Transform& world) override;

 private:
  struct Particle {
    Point position, origin, velocity;
    float age = 0, life = 0, radial = 0, tangential = 0;
    float startSize = 0, endSize = 0, startSpin = 0, endSpin = 0;
    ParticleColor startColor, endColor;
  };
  void emit(const Point& origin);
  void emitFor(float elapsed);
  void step(float elapsed);
  ParticleSettings settings_;
  Ptr<Texture> texture_;
  ParticlePosition positionType_ = ParticlePosition::Free;
  std::vector<Particle> particles_;
  float emitted_ = 0, time_ = 0;
  bool emitting_ = true;
};

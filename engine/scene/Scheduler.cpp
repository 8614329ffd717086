#include "engine/scene/Scheduler.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {
unsigned frames = 0;
bool inFrame = false;
constexpr float kRounding = 1e-4f;  // tolerated rounding error, so that ten frames of 0.1 s make a second
}  // namespace

unsigned TimerList::currentFrame() { return inFrame ? frames : 0; }

void TimerList::beginFrame() {
  ++frames;
  inFrame = true;
}

void TimerList::endFrame() { inFrame = false; }

void TimerList::add(TimerKey key, std::function<void(float)> step, float interval, bool once) {
  remove(key);
  auto timer = std::make_shared<Timer>();
  timer->key = std::move(key);
  timer->step = std::move(step);
  timer->interval = interval;
  timer->once = once;
  timer->frame = currentFrame();
  timers_.push_back(std::move(timer));
}

void TimerList::remove(const TimerKey& key) {
  const auto found =
      std::find_if(timers_.begin(), timers_.end(), [&](const auto& timer) { return timer->key == key; });
  if (found == timers_.end()) return;
  (*found)->ended = true;
  const auto timer = *found;  // destroying the timer may destroy objects that use this list
  timers_.erase(found);
}

void TimerList::clear() {
  const auto timers = std::exchange(timers_, {});
  for (const auto& timer : timers) timer->ended = true;
}

bool TimerList::has(const TimerKey& key) const {
  return std::any_of(timers_.begin(), timers_.end(), [&](const auto& timer) { return timer->key == key; });
}

void TimerList::update(float elapsed) {
  // The first due timer is kept apart from the others, so that one timer alone needs no memory for a vector.
  std::shared_ptr<Timer> first;
  std::vector<std::shared_ptr<Timer>> others;
  for (const auto& timer : timers_) {
    // A timer that starts within a frame counts its time from the next frame on.
    if (timer->frame != 0 && timer->frame == currentFrame()) continue;
    timer->waited += elapsed;
    timer->elapsed += elapsed;
    if (timer->waited + kRounding < timer->interval) continue;
    if (first) {
      others.push_back(timer);
    } else {
      first = timer;
    }
  }
  if (first) run(*first);
  for (const auto& timer : others) run(*timer);
}

void TimerList::run(Timer& timer) {
  // `ended` is read first: when the timer has ended, this TimerList may have been destroyed.
  if (timer.ended || asleep_) return;
  const float sinceLast = std::exchange(timer.elapsed, 0.f);
  timer.waited = timer.interval > 0 ? std::fmod(timer.waited + kRounding, timer.interval) - kRounding : 0;
  if (timer.once) remove(timer.key);
  timer.step(sinceLast);
}

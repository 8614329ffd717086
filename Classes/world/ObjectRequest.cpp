#include "world/ObjectRequest.h"

#include <algorithm>
#include <utility>

#include "core/Contract.h"
#include "engine/base/Value.h"
#include "world/FixedObject.h"

namespace {
constexpr float kFill = 3, kDrain = 3;  // seconds in which the bar fills, and empties after a failure
}

void ObjectRequest::start(int key, Step undo) {
  key_ = key;
  undo_ = std::move(undo);
  failed_ = false;
  enter(Phase::Filling);
  object_.startProgressBar();
  object_.schedule("request", [this](float elapsed) { step(elapsed); });
}

void ObjectRequest::answer(const Json::Value& answer, const Apply& apply) {
  if (phase_ != Phase::Filling && phase_ != Phase::Waiting) return;
  answer_.hold([=, this] {
    const Step undo = finish();
    if (undo && Value::integer(answer, "result") != Result::Ok) undo(object_);
    apply(object_, answer);
  });
}

void ObjectRequest::fail() { failed_ = true; }

void ObjectRequest::enter(Phase phase) {
  phase_ = phase;
  elapsed_ = 0;
}

void ObjectRequest::step(float elapsed) {
  elapsed_ += elapsed;
  switch (phase_) {
    case Phase::None:
      return;
    case Phase::Filling:
      object_.setProgress(std::min(elapsed_, kFill), kFill);
      if (elapsed_ < kFill) return;
      if (answer_.isHeld()) return answer_.give();
      return enter(Phase::Waiting);
    case Phase::Waiting:
      object_.setProgress(1, 1);
      if (answer_.isHeld()) return answer_.give();
      if (failed_) enter(Phase::Draining);
      return;
    case Phase::Draining:
      object_.setProgress(std::max(kDrain - elapsed_, 0.f), kDrain);
      if (elapsed_ < kDrain) return;
      if (Step undo = finish()) undo(object_);
  }
}

ObjectRequest::Step ObjectRequest::finish() {
  key_ = 0;
  phase_ = Phase::None;
  object_.unschedule("request");
  object_.endProgressBar();
  return std::exchange(undo_, nullptr);
}

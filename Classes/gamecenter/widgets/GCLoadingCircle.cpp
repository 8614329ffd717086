#include "gamecenter/widgets/GCLoadingCircle.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "core/MyUtil.h"
#include "engine/base/Clock.h"
#include "engine/graphics/Sprite.h"
#include "engine/input/Input.h"
#include "engine/scene/Action.h"
#include "gamecenter/core/GCMake.h"
#include "platform/PlatformCalls.h"

int GCLoadingCircle::count_ = 0;

namespace {

constexpr double kSilence = 5;  // seconds before the back key can end the busy state

std::vector<Callback<void()>> givenUp;  // the functions given to OnBack, for the back key to call
double shownSince = 0;

void giveUp() {
  if (Clock::seconds() < shownSince + kSilence) return;
  for (const auto& end : std::exchange(givenUp, {})) end();
}

}  // namespace

void GCLoadingCircle::Show() {
  if (count_++ > 0) return;
  shownSince = Clock::seconds();
  Input::instance().setEnabled(false, giveUp);
  startProgressWheelPLT();
}

void GCLoadingCircle::Hide() {
  if (count_ == 0 || --count_ > 0) return;
  endProgressWheelPLT();
  Input::instance().setEnabled(true);
  givenUp.clear();
}

void GCLoadingCircle::OnBack(const Callback<void()>& end) { givenUp.push_back(end); }

void GCLoadingCircle::Reset() {
  count_ = std::min(count_, 1);
  Hide();
}

GCLoadingCircle* GCLoadingCircle::Node() { return gcMake<GCLoadingCircle>(); }

bool GCLoadingCircle::Init() {
  Sprite* sprite = Sprite::createWithFrame("gc_loading_circle_000.png");
  if (!sprite) return true;
  addChild(sprite);
  std::vector<Ptr<SpriteFrame>> frames;
  for (int i = 1; i <= 12; ++i) {
    SpriteFrame* frame =
        SpriteFrameCache::instance().get(MyUtil::createName("gc_loading_circle_%03d.png", i));
    if (frame) frames.push_back(frame);
  }
  if (!frames.empty()) sprite->runAction(Actions::repeatForever(Actions::animate(frames, 0.06f)));
  return true;
}

GCPatience* GCPatience::On(::Node* page, const Callback<void()>& over) {
  constexpr float kPatience = 10;
  const Ptr<GCPatience> patience(new GCPatience);
  patience->over_ = over;
  patience->scheduleOnce(&GCPatience::giveUp, kPatience);
  page->addChild(patience);
  return patience.get();
}

bool GCPatience::End() {
  const bool isAwaited = isRunning();
  removeFromParent();
  return isAwaited;
}

void GCPatience::onEnter() {
  Node::onEnter();
  GCLoadingCircle::Show();
  GCLoadingCircle::OnBack({this, [this] { giveUp(0); }});
}

void GCPatience::onExit() {
  GCLoadingCircle::Hide();
  Node::onExit();
}

void GCPatience::giveUp(float) {
  if (End()) over_();
}

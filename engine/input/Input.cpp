#include "engine/input/Input.h"

#include <SDL.h>

#include <algorithm>
#include <limits>
#include <set>
#include <utility>

#include "engine/base/Clock.h"
#include "engine/scene/Director.h"

namespace {
// The path from the root to a node: z and order of adding at each level. Nodes are drawn in the order of
// their paths.
using Way = std::vector<std::pair<int, unsigned>>;
}  // namespace

Point Touch::getLocationInView() const {
  return {location_.x, Director::instance().getWinSize().height - location_.y};
}

TouchListener* TouchListener::create(Node* node) {
  const Ptr<TouchListener> listener = new TouchListener;
  listener->node_ = node;
  keepForFrame(listener);
  return listener;
}

KeyListener* KeyListener::create(Node* node) {
  const Ptr<KeyListener> listener = new KeyListener;
  listener->node_ = node;
  keepForFrame(listener);
  return listener;
}

Input& Input::instance() {
  // Never destroyed: layers that are destroyed at process exit still remove their listeners.
  static auto* input = new Input;
  return *input;
}

// --- Listeners ---

void Input::add(TouchListener* listener) {
  if (!listener || listener->added_) return;
  listener->added_ = ++added_;
  touchListeners_.push_back(listener);
}

void Input::add(KeyListener* listener) {
  if (!listener || listener->added_) return;
  listener->added_ = ++added_;
  keyListeners_.push_back(listener);
  noteChange();
}

void Input::remove(TouchListener* listener) {
  if (!listener || !listener->added_) return;
  const Ptr<TouchListener> held = listener;
  std::erase(touchListeners_, held);
  std::vector<Ptr<Touch>> taken;
  for (auto& [id, finger] : fingers_) {
    if (std::erase(finger.takers, held)) taken.push_back(finger.touch);
  }
  if (!taken.empty()) tell(listener, Kind::Cancelled, {taken.begin(), taken.end()});
  listener->added_ = 0;
}

void Input::remove(KeyListener* listener) {
  if (!listener || !listener->added_) return;
  listener->added_ = 0;
  std::erase(keyListeners_, Ptr<KeyListener>(listener));
  noteChange();
}

bool Input::isAwake(const Node* node) { return node && node->isShown(); }

template <class Listener>
std::vector<Ptr<Listener>> Input::frontToBack(std::vector<Ptr<Listener>>& listeners) {
  std::erase_if(listeners, [](const auto& listener) { return !listener->getNode(); });
  std::vector<std::pair<Way, Ptr<Listener>>> found;
  for (const auto& listener : listeners) {
    if (!isAwake(listener->getNode())) continue;
    Way way{{0, 0}};  // puts the node in front of any children with a z below 0
    for (const Node* node = listener->getNode(); node; node = node->parent_) {
      way.emplace_back(node->z_, node->arrival_);
    }
    std::reverse(way.begin(), way.end());
    found.emplace_back(std::move(way), listener);
  }
  std::stable_sort(found.begin(), found.end(), [](auto& a, auto& b) { return a.first > b.first; });
  std::vector<Ptr<Listener>> sorted;
  for (auto& [way, listener] : found) sorted.push_back(std::move(listener));
  return sorted;
}

// --- Events coming in ---

void Input::queue(Event event) {
  if (!enabled_) return;
  // Waiting moves of a finger become one event, as long as no other kind of event comes between them.
  if (event.kind == Kind::Moved) {
    for (auto old = events_.rbegin(); old != events_.rend() && old->kind == Kind::Moved; ++old) {
      if (old->id != event.id) continue;
      old->location = event.location;
      return;
    }
  }
  events_.push_back(std::move(event));
}

void Input::touchBegan(int id, const Point& location) { queue({Kind::Began, id, location}); }
void Input::touchMoved(int id, const Point& location) { queue({Kind::Moved, id, location}); }
void Input::touchEnded(int id, const Point& location) { queue({Kind::Ended, id, location}); }
void Input::touchCancelled(int id) { queue({Kind::Cancelled, id}); }
void Input::keyReleased(Key key) {
  if (enabled_) return queue({.kind = Kind::Key, .key = key});
  if (key == Key::Back && onBack_) Director::instance().post(onBack_);
}
void Input::insertText(const std::string& text) { queue({.kind = Kind::Text, .text = text}); }
void Input::composeText(const std::string& text) { queue({.kind = Kind::Draft, .text = text}); }

void Input::pinch(const Point& center, float scale) {
  constexpr int kLeft = 1001, kRight = 1002;
  constexpr float kReach = 1;  // both fingers must touch the same thing
  const Point from{kReach, 0}, to{kReach * scale, 0};
  touchBegan(kLeft, center - from);
  touchBegan(kRight, center + from);
  touchMoved(kLeft, center - to);
  touchMoved(kRight, center + to);
  touchCancelled(kLeft);  // so that it presses no button
  touchCancelled(kRight);
}

void Input::setEnabled(bool enabled, const std::function<void()>& onBack) {
  enabled_ = enabled;
  onBack_ = onBack;
  if (enabled) return;
  reset();
  noteChange();
}

void Input::reset() {
  changedAt_ = 0;
  events_.clear();
  while (!fingers_.empty()) cancel(fingers_.extract(fingers_.begin()).mapped());
}

// --- Events going out ---

void Input::noteChange() { changedAt_ = std::numeric_limits<double>::infinity(); }

// Whether the press repeats the last one before the player can have seen that something has changed.
bool Input::isHasty(const Event& press) {
  constexpr float kSamePlace = 30;    // points
  constexpr double kTimeToSee = 0.3;  // seconds; a slow double click is over by then
  const bool isSame =
      press.kind == lastPress_.kind && press.location.distance(lastPress_.location) < kSamePlace;
  if (isSame && Clock::seconds() - changedAt_ < kTimeToSee) return true;
  lastPress_ = press;
  changedAt_ = 0;
  return false;
}

void Input::dispatch() {
  // A change is seen from the next frame on. The frame that opens a large window can outlast a double tap.
  changedAt_ = std::min(changedAt_, Clock::seconds());
  const auto events = std::exchange(events_, {});
  for (size_t i = 0; i < events.size() && enabled_;) {
    const Kind kind = events[i].kind;
    // Touch events of the same kind that follow each other are handed out together.
    std::vector<Event> group;
    do {
      group.push_back(events[i++]);
    } while (kind <= Kind::Cancelled && i < events.size() && events[i].kind == kind);
    switch (kind) {
      case Kind::Began:
        begin(group);
        break;
      case Kind::Moved:
      case Kind::Ended:
      case Kind::Cancelled:
        follow(group);
        break;
      case Kind::Key:
        if (group[0].key == Key::Back && isHasty(group[0])) break;
        if (text_ && group[0].key != Key::Back) {
          typeKey(group[0].key);
        } else {
          release(group[0].key);
        }
        break;
      case Kind::Text:
        if (text_) text_->onTextInserted(group[0].text);
        break;
      case Kind::Draft:
        if (text_) text_->onTextComposed(group[0].text);
        break;
    }
  }
}

void Input::begin(const std::vector<Event>& events) {
  const unsigned now = added_;  // a listener that is added during an event does not get that event
  const auto listeners = frontToBack(touchListeners_);
  const auto hears = [now](const TouchListener& listener, const Point& place) {
    if (!listener.added_ || listener.added_ > now || !isAwake(listener.getNode())) return false;
    for (const Node* node = listener.getNode()->getParent(); node; node = node->getParent()) {
      if (node->clipsChildren() && !node->containsWorldPoint(place)) return false;
    }
    return true;
  };

  std::vector<Ptr<Touch>> open;
  for (const Event& event : events) {
    if (isHasty(event)) continue;
    if (fingers_.count(event.id)) cancel(fingers_.extract(event.id).mapped());
    const Ptr<Touch> touch = new Touch(event.id, event.location);
    fingers_[event.id].touch = touch;
    bool swallowed = false;
    for (const auto& listener : listeners) {
      if (!listener->began || !hears(*listener, event.location)) continue;
      const Ptr<Node> alive = listener->getNode();
      const auto began = listener->began;
      const bool taken = began(touch);
      const auto finger = fingers_.find(event.id);
      const bool follows = listener->added_ && finger != fingers_.end();
      if (taken && follows) finger->second.takers.push_back(listener);
      // `began` may have removed the listener or ended the touch.
      if (taken && !follows) tell(listener, Kind::Cancelled, {touch});
      if (!enabled_) return;
      if (!taken) continue;
      swallowed = listener->swallows;
      if (swallowed) break;
    }
    if (!swallowed) open.push_back(touch);
  }

  for (const auto& listener : listeners) {
    if (listener->began) continue;
    std::vector<Touch*> touches;
    for (const auto& touch : open) {
      const auto finger = fingers_.find(touch->getId());
      if (finger == fingers_.end() || !hears(*listener, touch->getLocation())) continue;
      touches.push_back(touch);
      finger->second.takers.push_back(listener);
    }
    if (!touches.empty()) tell(listener, Kind::Began, touches);
    if (!enabled_) return;
  }
}

bool Input::isTaker(int id, const TouchListener* listener) const {
  const auto finger = fingers_.find(id);
  if (finger == fingers_.end()) return false;
  const auto& takers = finger->second.takers;
  return std::find(takers.begin(), takers.end(), listener) != takers.end();
}

void Input::follow(const std::vector<Event>& events) {
  const Kind kind = events[0].kind;
  std::vector<Ptr<Touch>> alive;
  std::vector<std::pair<Ptr<TouchListener>, std::vector<Touch*>>> together;
  for (const Event& event : events) {
    const auto found = fingers_.find(event.id);
    if (found == fingers_.end()) continue;
    const Ptr<Touch> touch = found->second.touch;
    const auto takers = found->second.takers;
    alive.push_back(touch);
    if (kind != Kind::Cancelled) touch->moveTo(event.location);
    if (kind != Kind::Moved) fingers_.erase(found);
    for (const auto& taker : takers) {
      if (kind == Kind::Moved && !isTaker(event.id, taker)) continue;
      if (!taker->added_ || !enabled_ || !isAwake(taker->getNode())) {
        if (kind == Kind::Moved) std::erase(fingers_.find(event.id)->second.takers, taker);
        tell(taker, Kind::Cancelled, {touch});
      } else if (taker->began) {
        tell(taker, kind, {touch});
      } else {
        auto entry =
            std::find_if(together.begin(), together.end(), [&](auto& e) { return e.first == taker; });
        if (entry == together.end()) entry = together.insert(entry, {taker, {}});
        entry->second.push_back(touch);
      }
    }
  }
  // `allMoved` also gets the touches of resting fingers.
  for (const auto& [id, finger] : fingers_) {
    const bool rests = std::find(alive.begin(), alive.end(), finger.touch) == alive.end();
    if (kind != Kind::Moved || !rests) continue;
    finger.touch->moveTo(finger.touch->getLocation());
    alive.push_back(finger.touch);
    for (auto& [listener, touches] : together) {
      if (isTaker(id, listener)) touches.push_back(finger.touch);
    }
  }
  for (const auto& [listener, touches] : together) {
    const bool listens = listener->added_ && enabled_;
    if (listens || kind != Kind::Moved) tell(listener, listens ? kind : Kind::Cancelled, touches);
  }
}

void Input::cancel(Finger finger) {
  for (const auto& taker : finger.takers) {
    if (taker->added_) tell(taker, Kind::Cancelled, {finger.touch});
  }
}

void Input::tell(TouchListener* listener, Kind kind, const std::vector<Touch*>& touches) {
  const Ptr<Node> alive = listener->getNode();
  if (!alive) return;
  const Ptr<TouchListener> held = listener;
  if (listener->began) {
    const auto call = kind == Kind::Moved   ? listener->moved
                      : kind == Kind::Ended ? listener->ended
                                            : listener->cancelled;
    for (Touch* touch : touches) {
      if (call) call(touch);
    }
    return;
  }
  const auto call = kind == Kind::Began   ? listener->allBegan
                    : kind == Kind::Moved ? listener->allMoved
                    : kind == Kind::Ended ? listener->allEnded
                                          : listener->allCancelled;
  if (call) call(touches);
}

bool Input::handOver(Touch* touch, Node* to) {
  const auto finger = touch ? fingers_.find(touch->getId()) : fingers_.end();
  if (finger == fingers_.end() || finger->second.touch != touch || !isAwake(to)) return false;
  const auto heir = std::find_if(touchListeners_.begin(), touchListeners_.end(), [to](const auto& listener) {
    return listener->began && listener->getNode() == to;
  });
  if (heir == touchListeners_.end()) return false;
  const Ptr<TouchListener> listener = *heir;
  const Ptr<Touch> alive = touch;
  const auto began = listener->began;
  if (!began(touch) || !fingers_.count(touch->getId())) return false;
  const auto before = std::exchange(fingers_[touch->getId()].takers, {listener});
  for (const auto& taker : before) {
    if (taker != listener && taker->added_) tell(taker, Kind::Cancelled, {touch});
  }
  return true;
}

void Input::release(Key key) {
  const unsigned now = added_;
  std::set<const Node*> heard;
  for (const auto& listener : frontToBack(keyListeners_)) {
    const Ptr<Node> node = listener->getNode();
    if (!listener->added_ || listener->added_ > now || !isAwake(node) || !heard.insert(node).second) continue;
    const auto released = listener->released;
    if (released && released(key)) return;
    if (!enabled_) return;
  }
}

// --- Text ---

void Input::typeKey(Key key) {
  if (key == Key::Backspace) return text_->onTextDeleted();
  text_->onTextKey(key);
}

void Input::openTextInput(TextInputTarget* target, const Rect& place) {
  if (!target || (text_ == target && SDL_IsTextInputActive())) return;
  if (text_ != target) {
    closeTextInput(text_);
    text_ = target;
  }
  const View* view = Director::instance().getView();
  if (!view) return;
  const Point corner = view->toView({place.minX(), place.maxY()});
  const float scale = view->getPixelsPerPoint();
  const SDL_Rect box{static_cast<int>(corner.x), static_cast<int>(corner.y),
                     static_cast<int>(place.size.width * scale), static_cast<int>(place.size.height * scale)};
  SDL_SetTextInputRect(&box);
  SDL_StartTextInput();
  // Drops typed text that still waits, such as text for a field that has just closed.
  SDL_PumpEvents();
  SDL_FlushEvents(SDL_TEXTEDITING, SDL_TEXTEDITING_EXT);
}

void Input::closeTextInput(TextInputTarget* target) {
  if (!target || text_ != target) return;
  text_ = nullptr;
  if (Director::instance().getView()) SDL_StopTextInput();
  target->onTextClosed();
}

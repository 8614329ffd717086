/*
 * Keeps a tree of nodes, and places, steps and draws it. Setters store values and mark them as
 * changed; the matrix and the order of children are worked out when next read. Entering the
 * running scene wakes a node's timers and actions and puts the node, if it has any, into a list
 * shared by all nodes. Once per call, stepAll walks that list, first for timers, then for actions,
 * and then closes the gaps. Callbacks may change the tree in the middle of a walk, so most walks
 * here use copies, held pointers and repeated checks of parent and state.
 */
#include "engine/scene/Node.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Log.h"
#include "engine/graphics/Renderer.h"
#include "engine/scene/Action.h"

namespace {
// Never destroyed: nodes that are destroyed at process exit still remove themselves from the list.
std::vector<Node*>& busyNodes() {
  static auto* nodes = new std::vector<Node*>;
  return *nodes;
}
// Shared by all parents. Adding a child again gives it a new number, which moves it behind its
// siblings of equal z.
unsigned arrivals = 0;
// Counts the calls of Node::stepAll. When an action calls runAction, the new action begins in the next
// stepAll.
unsigned actionPass = 0;
bool inActionPass = false;
}  // namespace

bool Node::mirrored_ = false;
bool Node::drawsMirrored_ = false;

Node* Node::create() { return make<Node>(); }

Node::Node() = default;

Node::~Node() {
  leaveBusy();
  // A child that is also held elsewhere outlives this node and must not keep a dangling parent.
  for (const auto& child : children_) child->parent_ = nullptr;
}

bool Node::init() { return true; }

// --- Place and size ---

void Node::setPosition(const Point& position) {
  position_ = position;
  moved_ = true;
}

void Node::setAnchorPoint(const Point& fraction) {
  anchor_ = fraction;
  moved_ = true;
}

void Node::setPlacedByCorner(bool byCorner) {
  placedByCorner_ = byCorner;
  moved_ = true;
}

void Node::setContentSize(const Size& size) {
  size_ = size;
  moved_ = true;
}

Rect Node::getBoundingBox() const { return getParentTransform().apply(Rect({}, size_)); }

void Node::setScale(float scale) { setScale(scale, scale); }

void Node::setScale(float x, float y) {
  scaleX_ = x;
  scaleY_ = y;
  moved_ = true;
}

void Node::setScaleX(float x) { setScale(x, scaleY_); }

void Node::setScaleY(float y) { setScale(scaleX_, y); }

void Node::setRotation(float degrees) {
  rotation_ = degrees;
  moved_ = true;
}

// --- Look ---

void Node::setVisible(bool visible) { visible_ = visible; }

bool Node::isShown() const {
  for (const Node* node = this; node; node = node->parent_) {
    if (!node->visible_) return false;
  }
  return running_;
}

void Node::setOpacity(uint8_t opacity) { opacity_ = opacity; }

void Node::setColor(const Color& color) { color_ = color; }

// --- Tree ---

void Node::addChild(Node* child, int z) {
  if (child) addChild(child, z, child->tag_);
}

void Node::addChild(Node* child, int z, int tag) {
  if (!child) return;
  // Looks for the child among this node and its parents. A cycle would make every walk up the tree
  // endless.
  for (const Node* node = this; node; node = node->parent_) {
    if (node != child) continue;
    assertLine("a node cannot be added to itself or to what it holds");
    return;
  }
  // Keeps the child alive between leaving the old parent and joining this one.
  const Ptr<Node> held = child;
  if (child->parent_ != this) {
    // No cleanup, so timers and actions survive the move to another parent.
    child->removeFromParent(false);
    if (child->parent_) return;  // the child's onExit has added the child elsewhere
    child->parent_ = this;
    children_.push_back(child);
  }
  child->z_ = z;
  child->tag_ = tag;
  child->arrival_ = ++arrivals;
  // The list stays sorted only if the child is last and the one before it has no higher z. After z
  // values 0 and 5, adding 5 keeps the order, while adding 3 calls for a sort. Re-adding a child
  // from the middle does too, because its arrival number has changed.
  sorted_ = sorted_ && children_.back() == child && (children_.size() < 2 || children_.end()[-2]->z_ <= z);
  if (running_) child->enterTree();
}

void Node::removeChild(Node* child, bool cleanup) {
  if (!child || child->parent_ != this) return;
  // The caller may be a method of the child or of a node inside it, so the child must not be destroyed yet.
  keepForFrame(child);
  if (child->running_) {
    child->leaveTree();
    // onExit may have moved the child, or added it again.
    if (child->parent_ != this || child->running_) return;
  }
  // Done after leaveTree, so that onExit still finds the parent in place.
  dropChild(child);
  if (cleanup) child->cleanupTree();
}

void Node::dropChild(Node* child) {
  // Searches from the end, since removeAllChildren removes the last child first.
  const auto place = std::find(children_.rbegin(), children_.rend(), child);
  // A reverse iterator's base() is one element further on, hence the step: for the last child,
  // `place` is rbegin() and next(place).base() is end() - 1.
  if (place != children_.rend()) children_.erase(std::next(place).base());
  child->parent_ = nullptr;
}

void Node::removeChildByTag(int tag, bool cleanup) { removeChild(getChildByTag(tag), cleanup); }

void Node::removeAllChildren(bool cleanup) {
  // A copy, since each removal changes the list and may run onExit. Children already removed by
  // then fail the parent check in removeChild, and children added meanwhile stay.
  const auto children = getChildren();
  for (auto child = children.rbegin(); child != children.rend(); ++child) removeChild(*child, cleanup);
}

void Node::removeFromParent(bool cleanup) {
  if (parent_) parent_->removeChild(this, cleanup);
}

const std::vector<Ptr<Node>>& Node::getChildren() const {
  if (sorted_) return children_;
  // A restaurant full of people is sorted in every frame, so the sort uses keys that lie side by side in
  // memory.
  struct Place {
    int64_t depth;
    Ptr<Node>* child;
  };
  static std::vector<Place> places;
  places.clear();
  // z fills the upper 32 bits and the arrival number the lower, so one comparison orders by both.
  // With arrival 7, z 1 gives 4294967303 and z -1 gives -4294967289, still below all keys of z 0.
  // Different arrival numbers make the keys unique, so the sort need not be stable.
  for (Ptr<Node>& child : children_) places.push_back({int64_t{child->z_} << 32 | child->arrival_, &child});
  std::sort(places.begin(), places.end(), [](const Place& a, const Place& b) { return a.depth < b.depth; });
  std::vector<Ptr<Node>> sorted;
  sorted.reserve(children_.capacity());
  for (const Place& place : places) sorted.push_back(std::move(*place.child));
  children_ = std::move(sorted);
  sorted_ = true;
  return children_;
}

Node* Node::getChildByTag(int tag) const {
  for (const auto& child : getChildren()) {
    if (child->tag_ == tag) return child;
  }
  return nullptr;
}

void Node::setZOrder(int z) {
  if (z_ == z) return;
  z_ = z;
  // The arrival number is kept, so a node that returns to its former z also returns to its former
  // place among equals.
  if (parent_) parent_->sorted_ = false;
}

// --- Entering and leaving the running scene ---
// onEnter and onExit may add and remove nodes anywhere. `running_` changes before the call, and nodes whose
// `running_` has already changed are skipped. So each node gets one call.

void Node::enterTree() {
  if (running_) return;
  // onEnter may remove this node, and with it the last other reference.
  const Ptr<Node> alive = this;
  running_ = true;
  setAwake(true);
  joinBusy();
  onEnter();
  enterChildren();  // in case an override of onEnter has not called Node::onEnter
}

void Node::setAwake(bool awake) {
  timers_.setAsleep(!awake);
  for (const auto& action : actions_) {
    // Actions stopped during stepActions leave null entries behind.
    if (action) action->setAwake(awake);
  }
}

void Node::onEnter() { enterChildren(); }

void Node::enterChildren() {
  if (!running_ || children_.empty()) return;
  const auto children = getChildren();
  for (const auto& child : children) {
    // An earlier child's onEnter may have taken this node out of the scene or moved a later child
    // of the copied list elsewhere.
    if (running_ && child->parent_ == this) child->enterTree();
  }
}

void Node::leaveTree() {
  if (!running_) return;
  const Ptr<Node> alive = this;
  running_ = false;
  setAwake(false);
  // As `running_` is already false, timers or actions started in onExit do not bring the node back
  // into the list.
  leaveBusy();
  onExit();
  leaveChildren();
}

void Node::onExit() { leaveChildren(); }

void Node::leaveChildren() {
  if (running_ || children_.empty()) return;
  const auto children = getChildren();
  for (const auto& child : children) {
    if (!running_ && child->parent_ == this) child->leaveTree();
  }
}

void Node::cleanupTree() {
  const Ptr<Node> alive = this;
  timers_.clear();
  endActions(true);
  // Goes by index and reads the size in each round, so that a change of the list does not leave a
  // stale iterator.
  for (size_t i = 0; i < children_.size(); ++i) children_[i]->cleanupTree();
}

// --- Coordinates ---

Transform Node::getParentTransform() const {
  if (isTurned()) {
    const float width = (parent_ ? parent_ : this)->size_.width;
    // Flips x after the node's own placement: in a parent 480 wide, x = 100 lands at 380. A node
    // without a parent flips within its own width. The flip is not cached, because the parent's
    // size or the mirroring can change without marking this node as moved.
    return Transform{-1, 0, 0, 1, width, 0} * placeInParent();
  }
  return placeInParent();
}

const Transform& Node::placeInParent() const {
  // Whatever feeds this matrix must set `moved_`, or the old matrix stays in use.
  if (!moved_) return transform_;
  const Point pivot{anchor_.x * size_.width, anchor_.y * size_.height};
  Transform t{scaleX_, 0, 0, scaleY_, position_.x, position_.y};
  if (rotation_ != 0) {
    // Whole turns are dropped first, as a large angle would lose precision in radians.
    const float angle = std::fmod(rotation_, 360.f) * (3.14159265358979f / 180);
    const float sine = std::sin(angle), cosine = std::cos(angle);
    t.a = cosine * scaleX_;
    t.b = -sine * scaleX_;
    t.c = sine * scaleY_;
    t.d = cosine * scaleY_;
  }
  // Shifts the node so that its pivot, not its corner, lands on the position.
  t.tx -= t.a * pivot.x + t.c * pivot.y;
  t.ty -= t.b * pivot.x + t.d * pivot.y;
  // Size 100, anchor 0.5, scale 2 and position 10 give tx = 10 - 2 * 50 = -90. Adding the pivot of
  // 50 makes it -40, so the box spans -40 to 160 around 60, the middle of the unscaled box at 10
  // to 110.
  if (placedByCorner_) {
    t.tx += pivot.x;
    t.ty += pivot.y;
  }
  transform_ = t;
  moved_ = false;
  return transform_;
}

Transform Node::getWorldTransform() const {
  Transform world = getParentTransform();
  for (const Node* node = parent_; node; node = node->parent_) world = node->getParentTransform() * world;
  return world;
}

Point Node::convertToWorldSpace(const Point& point) const { return getWorldTransform().apply(point); }

Point Node::convertToNodeSpace(const Point& world) const {
  return getWorldTransform().inverse().apply(world);
}

bool Node::containsWorldPoint(const Point& world) const {
  const Transform back = getWorldTransform().inverse();
  // A true inverse cannot have both a and b at 0, since its determinant would be 0. Such a node
  // has no area, so the point counts as outside.
  return (back.a != 0 || back.b != 0) && Rect({}, size_).contains(back.apply(world));
}

// --- Languages that read from the right ---

void Node::setMirrored(bool mirrored) { mirrored_ = mirrored; }

bool Node::isInMirror() const {
  bool inMirror = false;
  // Two flips cancel out, so only an odd number of turned nodes on the way up leaves this one
  // mirrored.
  for (const Node* node = this; node; node = node->parent_) inMirror ^= node->isTurned();
  return inMirror;
}

Transform Node::upright(const Transform& world) const {
  // A second flip, within the node's own width, undoes the reversal but leaves the box where it
  // is.
  return drawsMirrored_ ? world * Transform{-1, 0, 0, 1, size_.width, 0} : world;
}

void Node::drawAlone(Renderer& renderer) {
  drawsMirrored_ = isInMirror();
  draw(renderer, getWorldTransform());
  drawsMirrored_ = false;
}

// --- Time ---

void Node::addTimer(TimerKey key, std::function<void(float)> step, float interval, bool once) {
  timers_.add(std::move(key), std::move(step), interval, once);
  // Must follow the add, because joinBusy ignores a node that has neither timers nor actions.
  joinBusy();
}

void Node::schedule(const std::string& name, std::function<void(float)> step, float interval) {
  addTimer({.name = name}, std::move(step), interval, false);
}

void Node::scheduleOnce(const std::string& name, std::function<void(float)> step, float delay) {
  addTimer({.name = name}, std::move(step), delay, true);
}

void Node::unschedule(const std::string& name) { timers_.remove({.name = name}); }

void Node::unscheduleAll() { timers_.clear(); }

Action* Node::runAction(Action* action) {
  if (!action) return nullptr;
  const Ptr<Action> held = action;
  // An action has one runner at a time. Running it again, even on the same node, stops the earlier
  // run first.
  if (Node* runner = action->runner_.get()) runner->stopAction(action);
  action->runner_ = this;
  action->started_ = false;
  action->frame_ = TimerList::currentFrame();
  // 0 means that no pass is skipped: stepAll raises the counter before it steps actions, so the
  // first pass is 1.
  action->skippedPass_ = inActionPass ? actionPass : 0;
  ++action->run_;
  actions_.push_back(held);
  if (running_) action->setAwake(true);
  joinBusy();
  return action;
}

void Node::stopAction(Action* action) {
  const auto found = std::find(actions_.begin(), actions_.end(), action);
  // Emptied slots are null too, so a null argument could be found in the list.
  if (!action || found == actions_.end()) return;
  const Ptr<Action> held = *found;
  if (stepping_) {
    *found = nullptr;  // stepActions is walking over the list
  } else {
    actions_.erase(found);
  }
  held->setEnd(Action::End::Stopped);
  held->leaveRunner();
}

void Node::stopAllActions() { endActions(false); }

void Node::endActions(bool removed) {
  // The actions leave the list before any of them is told of its end, so code that runs then can
  // start new ones without having them ended as well. During a step the emptied slots remain,
  // which keeps the indexes of stepActions valid.
  std::vector<Ptr<Action>> ended;
  if (stepping_) {
    for (auto& action : actions_) ended.push_back(std::move(action));
  } else {
    ended.swap(actions_);
  }
  for (const auto& action : ended) {
    if (!action) continue;
    action->setEnd(removed ? Action::End::Removed : Action::End::Stopped);
    action->leaveRunner();
  }
}

size_t Node::getActionCount() const {
  return static_cast<size_t>(
      std::count_if(actions_.begin(), actions_.end(), [](auto& a) { return a.get(); }));
}

void Node::stepActions(float elapsed) {
  stepping_ = true;
  // Actions appended during the loop lie beyond this count and wait for a later pass.
  const size_t count = actions_.size();
  for (size_t i = 0; i < count && running_; ++i) {
    const Ptr<Action> action = actions_[i];
    if (!action || action->skippedPass_ == actionPass) continue;
    const unsigned run = action->run_;
    // An action that was started in this frame gets none of the frame's time.
    const bool fresh = action->frame_ != 0 && action->frame_ == TimerList::currentFrame();
    if (!action->started_) {
      action->started_ = true;
      action->start(this);
    }
    // A negative result keeps the action in the list. A changed `run_` means that it was started
    // again during its own step, and a changed slot that it was stopped; either way this run is no
    // longer the loop's to finish.
    if (action->step(fresh ? 0 : elapsed) < 0 || action->run_ != run || actions_[i] != action) continue;
    actions_[i] = nullptr;
    action->leaveRunner();
  }
  stepping_ = false;
  actions_.erase(std::remove(actions_.begin(), actions_.end(), Ptr<Action>()), actions_.end());
}

// The running nodes with timers or actions are in a list, so that a frame need not visit all nodes.
void Node::joinBusy() {
  if (busySlot_ >= 0 || !running_ || (timers_.empty() && actions_.empty())) return;
  busySlot_ = static_cast<int>(busyNodes().size());
  busyNodes().push_back(this);
}

void Node::leaveBusy() {
  // Emptied, not erased: stepAll may be walking the list, and other nodes remember their slots by
  // index.
  if (busySlot_ >= 0) busyNodes()[static_cast<size_t>(busySlot_)] = nullptr;
  busySlot_ = -1;
}

void Node::stepAll(float elapsed) {
  auto& nodes = busyNodes();  // may grow during the loops
  // A node that leaves and rejoins during this loop gets a slot beyond `count`, so its timers are
  // not updated twice.
  for (size_t i = 0, count = nodes.size(); i < count; ++i) {
    if (const Ptr<Node> node = nodes[i]) node->timers_.update(elapsed);
  }
  ++actionPass;
  inActionPass = true;
  // The size is read again, so actions that timers have just started on newly busy nodes are
  // stepped in this call.
  for (size_t i = 0, count = nodes.size(); i < count; ++i) {
    const Ptr<Node> node = nodes[i];
    if (node && !node->actions_.empty()) node->stepActions(elapsed);
  }
  inActionPass = false;

  // Moves the remaining nodes forward and renumbers them: A, null, B becomes A, B, and B's slot
  // changes from 2 to 1. `kept` cannot overtake the reading position, so no unread entry is
  // overwritten.
  size_t kept = 0;
  for (Node* node : nodes) {
    if (!node) continue;
    const bool idle = node->timers_.empty() && node->actions_.empty();
    node->busySlot_ = idle ? -1 : static_cast<int>(kept);
    if (!idle) nodes[kept++] = node;
  }
  nodes.resize(kept);
}

// --- Drawing ---

void Node::visit(Renderer& renderer, const Transform& parent) {
  if (!visible_ || scaleX_ == 0 || scaleY_ == 0) return;
  const Transform world = parent * getParentTransform();
  if (children_.empty()) return draw(renderer, world);
  drawsMirrored_ ^= isTurned();
  const bool clips = clipsChildren();
  if (clips) renderer.pushClip({{}, size_}, world);
  // This is the list itself, not a copy, so drawing must not add, remove or reorder children.
  const auto& children = getChildren();
  size_t i = 0;
  // Stops at the first z of 0 or more, and the second loop goes on from there: with z values -1, 0
  // and 2, the node's own picture comes after the first child.
  for (; i < children.size() && children[i]->z_ < 0; ++i) children[i]->visit(renderer, world);
  draw(renderer, world);
  for (; i < children.size(); ++i) children[i]->visit(renderer, world);
  if (clips) renderer.popClip();
  drawsMirrored_ ^= isTurned();
}

void Node::draw(Renderer&, const Transform&) {}

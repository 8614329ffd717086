// The scene graph: a tree of nodes, each placed, scaled and turned within its parent.
#pragma once

#include <cstring>
#include <string>
#include <vector>

#include "engine/base/Callback.h"
#include "engine/base/Geometry.h"
#include "engine/base/Ref.h"
#include "engine/scene/Scheduler.h"

class Action;
class Renderer;

// What holds for nodes, unless a derived class says otherwise:
// - The position is the place of the node's anchor point, counted from the parent's lower left corner. The
//   anchor is a fraction of the node's own size: (0, 0) for plain nodes, (0.5, 0.5) for sprites, labels, menu
//   items and layers.
// - Opacity and colour are the node's own; children keep theirs. Hiding a node hides its subtree.
// - While a node is outside the running scene, its timers, actions and listeners rest and keep their state.
// - A function that a timer, an action or a listener calls may remove the node, its parents or the scene.
class Node : public Ref {
 public:
  static constexpr int kNoTag = -1;

  static Node* create();
  Node();
  ~Node() override;
  virtual bool init();

  // --- Place and size ---
  virtual void setPosition(const Point& position);
  void setPosition(float x, float y) { setPosition(Point{x, y}); }
  void setPositionX(float x) { setPosition(Point{x, position_.y}); }
  void setPositionY(float y) { setPosition(Point{position_.x, y}); }
  const Point& getPosition() const { return position_; }
  float getPositionX() const { return position_.x; }
  float getPositionY() const { return position_.y; }

  void setAnchorPoint(const Point& fraction);
  void setAnchorPoint(float x, float y) { setAnchorPoint(Point{x, y}); }
  const Point& getAnchorPoint() const { return anchor_; }
  // With `true`, the position is that of the node's lower left corner before scaling and rotation.
  void setPlacedByCorner(bool byCorner);
  bool isPlacedByCorner() const { return placedByCorner_; }

  // The size of the node's own box. Pictures and children are not resized.
  virtual void setContentSize(const Size& size);
  const Size& getContentSize() const { return size_; }
  // The upright box around the scaled and rotated node, in its parent's coordinates.
  Rect getBoundingBox() const;

  virtual void setScale(float scale);
  void setScale(float x, float y);
  void setScaleX(float x);
  void setScaleY(float y);
  float getScale() const { return scaleX_; }
  float getScaleX() const { return scaleX_; }
  float getScaleY() const { return scaleY_; }

  void setRotation(float degrees);  // clockwise
  float getRotation() const { return rotation_; }

  // --- Look ---
  virtual void setVisible(bool visible);
  bool isVisible() const { return visible_; }  // can be true inside a hidden parent
  bool isShown() const;                        // visible with all its parents, and in the running scene
  virtual void setOpacity(uint8_t opacity);
  virtual uint8_t getOpacity() const { return opacity_; }
  virtual void setColor(const Color& color);  // tints the picture
  virtual const Color& getColor() const { return color_; }

  // --- Tree ---
  // Children are drawn from the lowest z to the highest, and with equal z in the order of adding. Those with
  // a z below 0 are behind the node's own picture.
  void addChild(Node* child) { addChild(child, 0); }
  void addChild(Node* child, int z);
  virtual void addChild(Node* child, int z, int tag);
  // `cleanup` ends the actions and timers of the child's whole subtree.
  void removeChild(Node* child, bool cleanup = true);
  void removeChildByTag(int tag, bool cleanup = true);
  virtual void removeAllChildren(bool cleanup = true);
  void removeFromParent(bool cleanup = true);

  Node* getParent() const { return parent_; }
  // In draw order. Copy the list before a walk that adds, removes or reorders children.
  const std::vector<Ptr<Node>>& getChildren() const;
  size_t getChildCount() const { return children_.size(); }
  Node* getChildByTag(int tag) const;  // null if there is none
  template <class T>
  T* getChild(int tag) const {  // null for a child of another type
    return dynamic_cast<T*>(getChildByTag(tag));
  }

  void setZOrder(int z);
  int getZOrder() const { return z_; }
  void setTag(int tag) { tag_ = tag; }
  int getTag() const { return tag_; }

  void setUserObject(Ref* object) { userObject_ = object; }
  void setUserNumber(int number) { userNumber_ = number; }
  int getUserNumber() const { return userNumber_; }
  void setName(const std::string& name) { name_ = name; }
  virtual const std::string& getName() const { return name_; }

  bool isRunning() const { return running_; }  // in the running scene

  // Called when the node comes into the running scene, and when it leaves that scene.
  virtual void onEnter();
  virtual void onExit();

  // --- Languages that read from the right ---
  // In these languages the scene is mirrored: x counts from the right for places, touches and motions.
  // Pictures and texts themselves are not mirrored.
  static void setMirrored(bool mirrored);
  static bool mirrored() { return mirrored_; }
  // With `true`, this node and its children are not mirrored. For maps and boards.
  void setKeepsSides(bool keeps) { turns_ = keeps; }

  // --- Coordinates ---
  Transform getParentTransform() const;  // from the node's own coordinates to its parent's
  Transform getWorldTransform() const;   // from the node's own coordinates to world coordinates
  Point convertToWorldSpace(const Point& point) const;
  Point convertToNodeSpace(const Point& world) const;
  bool containsWorldPoint(const Point& world) const;

  // Return true to let the children be seen and touched only within the node's box.
  virtual bool clipsChildren() const { return false; }

  // --- Time ---
  // Calls the method every `interval` seconds; with 0, in every frame. The method gets the seconds since its
  // last call. Scheduling a method again replaces its timer.
  template <class C>
  void schedule(void (C::*step)(float), float interval = 0) {
    addTimer(keyOf(step), bind(step), interval, false);
  }
  template <class C>
  void scheduleOnce(void (C::*step)(float), float delay) {  // in seconds
    addTimer(keyOf(step), bind(step), delay, true);
  }
  template <class C>
  void unschedule(void (C::*step)(float)) {
    timers_.remove(keyOf(step));
  }
  template <class C>
  bool isScheduled(void (C::*step)(float)) const {
    return timers_.has(keyOf(step));
  }
  // Timers with a function object. `name` identifies the timer on this node.
  void schedule(const std::string& name, std::function<void(float)> step, float interval = 0);
  void scheduleOnce(const std::string& name, std::function<void(float)> step, float delay);
  void unschedule(const std::string& name);
  void unscheduleAll();  // ends all timers of this node, named or not

  Action* runAction(Action* action);
  void stopAction(Action* action);
  void stopAllActions();
  size_t getActionCount() const;

  // --- Drawing ---
  // Draws the node and its children. `parent` transforms the parent's coordinates to the render target's.
  virtual void visit(Renderer& renderer, const Transform& parent);
  void drawAlone(Renderer& renderer);  // draws the node without its children
  // Draws the node's own picture.
  virtual void draw(Renderer& renderer, const Transform& world);

 protected:
  // For overrides of `draw`: returns `world` without the mirroring, so that pictures and texts are not
  // reversed.
  Transform upright(const Transform& world) const;

 private:
  friend class Director;
  friend class Input;
  friend class RenderTarget;
  friend class Scene;

  template <class C>
  static TimerKey keyOf(void (C::*step)(float)) {
    TimerKey key;
    static_assert(sizeof(step) <= sizeof(key.method));
    std::memcpy(key.method, &step, sizeof(step));
    return key;
  }
  template <class C>
  std::function<void(float)> bind(void (C::*step)(float)) {
    return [self = static_cast<C*>(this), step](float elapsed) { (self->*step)(elapsed); };
  }
  // Whether x grows in opposite directions in this node and in its parent.
  bool isTurned() const { return turns_ && mirrored_; }
  bool isInMirror() const;
  const Transform& placeInParent() const;
  void addTimer(TimerKey key, std::function<void(float)> step, float interval, bool once);
  void enterTree();
  void enterChildren();
  void leaveTree();
  void leaveChildren();
  void cleanupTree();
  void dropChild(Node* child);
  void setAwake(bool awake);
  void endActions(bool removed);
  void stepActions(float elapsed);
  void joinBusy();
  void leaveBusy();
  static void stepAll(float elapsed);

  Point position_;
  Point anchor_;
  Size size_;
  float scaleX_ = 1, scaleY_ = 1, rotation_ = 0;
  static bool mirrored_, drawsMirrored_;
  bool turns_ = false;
  bool placedByCorner_ = false;
  bool visible_ = true;
  bool running_ = false;
  bool stepping_ = false;
  mutable bool moved_ = true;
  mutable bool sorted_ = true;
  uint8_t opacity_ = 255;
  Color color_;
  int z_ = 0;
  int tag_ = kNoTag;
  int userNumber_ = 0;
  int busySlot_ = -1;
  unsigned arrival_ = 0;  // order of adding, for children with equal z
  mutable Transform transform_;
  Node* parent_ = nullptr;
  mutable std::vector<Ptr<Node>> children_;
  Ptr<Ref> userObject_;
  std::string name_;
  TimerList timers_;
  std::vector<Ptr<Action>> actions_;
};

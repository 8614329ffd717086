// Views that show a part of something larger and scroll by dragging.
#pragma once

#include <vector>

#include "engine/base/WeakInterface.h"
#include "engine/scene/Layer.h"

enum class ScrollDirection { None, Horizontal, Vertical, Both };

class ScrollView;

class ScrollViewDelegate {
 public:
  virtual ~ScrollViewDelegate() = default;
  virtual void scrollViewDidScroll(ScrollView* view) {}
  virtual void scrollViewDidZoom(ScrollView* view) {}
};

// Children added to the view land in its container, the only node between view and rows. The offset is the
// container's position: (0, 0) at the start; view height - content height shows the top. A drag that starts
// on a button inside becomes the view's once it moves. What the view clips away takes no touches.
class ScrollView : public Layer {
 public:
  static ScrollView* create(const Size& view, Node* container = nullptr);
  ScrollView();
  bool init(const Size& view, Node* container = nullptr);

  void addChild(Node* child, int z, int tag) override;
  using Node::addChild;
  void removeAllChildren(bool cleanup = true) override;  // empties the container
  Node* getContainer() const { return container_; }
  void setContainer(Node* container);

  // The node's own box is the view; the container's box is what is scrolled. Setting it leaves the offset
  // alone.
  const Size& getViewSize() const { return getContentSize(); }
  void setScrolledSize(const Size& size);
  const Size& getScrolledSize() const { return container_->getContentSize(); }

  void setContentOffset(const Point& offset);  // taken as it is, also out of range
  Point getContentOffset() const;
  // The range in which dragging ends. Content shorter than the view has one place: top, or left.
  Point getMinOffset() const;
  Point getMaxOffset() const;

  virtual void setDirection(ScrollDirection direction) { direction_ = direction; }
  ScrollDirection getDirection() const { return direction_; }
  void setBounceable(bool bounceable) { bounceable_ = bounceable; }
  void setDelegate(ScrollViewDelegate* delegate) { delegate_ = delegate; }

  bool wasDragged() const { return dragged_; }  // the touch under way is a drag, no tap
  // The touches the view follows; a subclass may take one out.
  std::vector<Ptr<Touch>>& getActiveTouches() { return touches_; }

  // For controls that take touches inside a view: passes a touch that has become a drag on to the view around
  // `from` that can scroll furthest along it. False when there is none.
  static bool claimDrag(Node* from, Touch* touch);
  // Whether a view around the node still glides after a flick; a touch then only stops it.
  static bool isGlidingAround(const Node* node);

  void onExit() override;
  bool clipsChildren() const override { return true; }
  bool onTouchBegan(Touch* touch) override;
  void onTouchMoved(Touch* touch) override;
  void onTouchEnded(Touch* touch) override;
  void onTouchCancelled(Touch* touch) override;

 protected:
  virtual void scrolled();  // the offset has changed

 private:
  static ScrollView* followerOf(Node* from, const Point& way);
  bool follows(bool horizontal) const;  // there is something to scroll along that axis
  bool isGliding() const;
  void moveTo(const Point& offset);
  void drag(const Point& way);
  void glide(float elapsed);

  Ptr<Node> container_;
  ScrollDirection direction_ = ScrollDirection::Both;
  WeakInterface<ScrollViewDelegate> delegate_;
  std::vector<Ptr<Touch>> touches_;
  Point finger_;     // where the drag has got to, in the world
  Point travelled_;  // dragged since the last frame
  Point speed_;      // points a second
  Point left_;       // the offset that the view set last; once it is changed from outside, a glide ends
  bool bounceable_ = true, dragged_ = false;
};

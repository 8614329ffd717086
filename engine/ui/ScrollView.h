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

// Children added to the view become children of its container. The offset is the container's position. At
// first it is (0, 0), which shows the lower left corner of the content; y = view height - content height
// shows the top. A drag may also start on a button inside the view. Content outside the view's box takes no
// touches.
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

  // The node's own box is the view; the container's box is what is scrolled. setScrolledSize does not change
  // the offset.
  const Size& getViewSize() const { return getContentSize(); }
  void setScrolledSize(const Size& size);
  const Size& getScrolledSize() const { return container_->getContentSize(); }

  void setContentOffset(const Point& offset);  // the offset may lie beyond getMinOffset or getMaxOffset
  Point getContentOffset() const;
  // The range to which the offset returns after a drag. Content smaller than the view returns to the view's
  // top left.
  Point getMinOffset() const;
  Point getMaxOffset() const;

  virtual void setDirection(ScrollDirection direction) { direction_ = direction; }
  ScrollDirection getDirection() const { return direction_; }
  void setBounceable(bool bounceable) { bounceable_ = bounceable; }
  void setDelegate(ScrollViewDelegate* delegate) { delegate_ = delegate; }

  bool wasDragged() const { return dragged_; }  // the touch under way is a drag, no tap
  // The touches on the view; the first one drags the content.
  std::vector<Ptr<Touch>>& getActiveTouches() { return touches_; }

  // For controls inside a scroll view. When the touch has become a drag, passes it on to the view around
  // `from` that scrolls in the direction of the drag. Returns false when the touch stays with `from`.
  static bool claimDrag(Node* from, Touch* touch);
  // Whether a view around the node still glides so fast that a touch only stops the view.
  static bool isGlidingAround(const Node* node);

  void onExit() override;
  bool clipsChildren() const override { return true; }
  bool onTouchBegan(Touch* touch) override;
  void onTouchMoved(Touch* touch) override;
  void onTouchEnded(Touch* touch) override;
  void onTouchCancelled(Touch* touch) override;

 protected:
  virtual void scrolled();  // called after scrolling, and by setContentOffset

 private:
  static ScrollView* followerOf(Node* from, const Point& way);
  bool follows(bool horizontal) const;  // whether a drag along this axis scrolls the view
  bool isGliding() const;
  void moveTo(const Point& offset);
  void drag(const Point& way);
  void glide(float elapsed);

  Ptr<Node> container_;
  ScrollDirection direction_ = ScrollDirection::Both;
  WeakInterface<ScrollViewDelegate> delegate_;
  std::vector<Ptr<Touch>> touches_;
  Point finger_;     // the last place of the finger that drags, in world points
  Point travelled_;  // how far the content was dragged since the last frame
  Point speed_;      // points a second
  Point left_;       // the offset after the last drag or glide; a change from outside ends the glide
  bool bounceable_ = true, dragged_ = false;
};

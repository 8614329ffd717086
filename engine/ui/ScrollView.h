// A view that shows a part of its content; dragging scrolls the content.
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

// Children added to the view become children of its container. The offset is the container's position:
// (0, 0) shows the lower left corner of the content, getMinOffset().y the top.
class ScrollView : public Layer {
 public:
  static ScrollView* create(const Size& view, Node* container = nullptr);
  ScrollView();
  bool init(const Size& view, Node* container = nullptr);

  void addChild(Node* child, int z, int tag) override;
  using Node::addChild;
  void removeAllChildren(bool cleanup = true) override;
  Node* getContainer() const { return container_; }
  void setContainer(Node* container);

  const Size& getViewSize() const { return getContentSize(); }
  void setScrolledSize(const Size& size);  // the size of the whole content; does not change the offset
  const Size& getScrolledSize() const { return container_->getContentSize(); }

  void setContentOffset(const Point& offset);
  Point getContentOffset() const;
  // The range to which the offset returns after a drag.
  Point getMinOffset() const;
  Point getMaxOffset() const;

  virtual void setDirection(ScrollDirection direction) { direction_ = direction; }
  ScrollDirection getDirection() const { return direction_; }
  void setBounceable(bool bounceable) { bounceable_ = bounceable; }
  void setDelegate(ScrollViewDelegate* delegate) { delegate_ = delegate; }

  bool wasDragged() const { return dragged_; }  // the touch under way is a drag, no tap
  std::vector<Ptr<Touch>>& getActiveTouches() { return touches_; }

  // For controls inside a scroll view: call this when a touch moves. Returns true when the touch has become a
  // drag and now belongs to the view.
  static bool claimDrag(Node* from, Touch* touch);
  // Whether a scroll view around the node glides so fast that a touch should only stop the view.
  static bool isGlidingAround(const Node* node);

  void onExit() override;
  bool clipsChildren() const override { return true; }
  bool onTouchBegan(Touch* touch) override;
  void onTouchMoved(Touch* touch) override;
  void onTouchEnded(Touch* touch) override;
  void onTouchCancelled(Touch* touch) override;

 protected:
  virtual void scrolled();  // called when the offset has changed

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
  Point left_;       // the offset after the last drag or glide
  bool bounceable_ = true, dragged_ = false;
};

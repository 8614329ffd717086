// A grid of items that scrolls along one axis and reports tapped items, and a table view that also reports
// touches to its delegate.
#pragma once

#include <algorithm>

#include "engine/ui/Menu.h"
#include "engine/ui/TableView.h"
#include "ui/BaseLayer.h"

class ListLayer : public BaseLayer {
 public:
  // Reports tapped items to the owner's touch_result, and is one of the owner's controls. `row` items lie
  // side by side, `col` one above another. `menuItems`: the items are menu items, shown pressed under the
  // finger. `swipeOnlyMenu`: a touch that does not start on an item is left to others.
  static ListLayer* layer(BaseLayer* owner, int row, int col, const Size& itemSize, const Size& padding,
                          bool vertical, bool menuItems, bool swipeOnlyMenu);
  using BaseLayer::init;
  bool init(BaseLayer* owner, int row, int col, const Size& itemSize, const Size& padding, bool vertical,
            bool menuItems, bool swipeOnlyMenu);

  void addListItem(Node* item, const Point& anchor, int tag, bool refreshNow);  // anchor (0, 1)
  void refresh();                                                               // lays all items out again
  void setListText(Node* text, const Point& anchor, int tag);                   // one node in place of a grid
  void reveal(const Node* item);  // scrolls a vertical list until it is seen
  void removeListItemByTag(int tag);
  void removeAllListItem();
  const std::vector<Ptr<Node>>& getItemArray() const { return container_->getChildren(); }
  int getItemCount() const { return static_cast<int>(container_->getChildCount()); }

  void onExit() override;
  bool onTouchBegan(Touch* touch) override;
  void onTouchMoved(Touch* touch) override;
  void onTouchEnded(Touch* touch) override;
  void onTouchCancelled(Touch* touch) override;
  bool clipsChildren() const override { return true; }

 protected:
  void switchControls(bool enabled) override { setTouchEnabled(enabled); }

 private:
  struct Range {
    int first = 0, last = 0;  // one past the end
  };
  // Holds the items and draws only those that can be seen: a long list costs no more than a short one.
  struct Container : Node {
    Range seen;
    int end() const { return std::min(seen.last, static_cast<int>(getChildCount())); }
    void visit(Renderer& renderer, const Transform& parent) override;
  };
  int perLine() const { return std::max(1, vertical_ ? row_ : col_); }
  Range linesInWindow() const;  // as item numbers, with a line to spare on both sides
  void hideUnseenItems();
  Node* itemAt(const Point& world) const;
  MenuItem* pressable(Node* item) const;  // the enabled menu item to show pressed, or null
  void forgetItem();
  Point start() const;
  void scrollTo(const Point& place);

  WeakPtr<BaseLayer> owner_;
  int row_ = 0, col_ = 0;
  Size itemSize_, padding_;
  bool vertical_ = true, menuItems_ = false, swipeOnlyMenu_ = false;
  Ptr<Container> container_;
  Ptr<Touch> touch_;  // the finger that scrolls; others are taken without effect
  Ptr<Node> touched_;
  int laidOut_ = 0;  // number of items that have their places in the grid
  Point touchStart_, containerStart_;
};

class TableViewExDelegate : public TableViewDelegate {
 public:
  virtual void tableViewExTouchBegan(TableView* table) = 0;  // the view took a touch
  virtual void tableViewExTouchEnded(TableView* table) = 0;  // or it was cancelled
};

class TableViewEx : public TableView {
 public:
  static TableViewEx* create(TableViewDataSource* source, const Size& view, Node* container = nullptr);
  bool onTouchBegan(Touch* touch) override;
  void onTouchEnded(Touch* touch) override;
  void onTouchCancelled(Touch* touch) override;

 private:
  TableViewExDelegate* exDelegate() const { return dynamic_cast<TableViewExDelegate*>(getTableDelegate()); }
};

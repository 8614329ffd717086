// A scrolling grid of items that reports taps, and a table view that reports touches to its delegate.
#pragma once

#include <algorithm>

#include "engine/ui/Menu.h"
#include "engine/ui/TableView.h"
#include "ui/BaseLayer.h"

class ListLayer : public BaseLayer {
 public:
  // A tap on an item calls the owner's touch_result. The visible part of the list has room for `row` items
  // side by side and `col` items one above another.
  // `menuItems`: the items are menu items, which look pressed while they are touched.
  // `swipeOnlyMenu`: ignores touches that do not start on an item.
  static ListLayer* layer(BaseLayer* owner, int row, int col, const Size& itemSize, const Size& padding,
                          bool vertical, bool menuItems, bool swipeOnlyMenu);
  using BaseLayer::init;
  bool init(BaseLayer* owner, int row, int col, const Size& itemSize, const Size& padding, bool vertical,
            bool menuItems, bool swipeOnlyMenu);

  void addListItem(Node* item, const Point& anchor, int tag, bool refreshNow);
  void refresh();                                              // puts all items into their places
  void setListText(Node* text, const Point& anchor, int tag);  // for a list that holds only one text
  void reveal(const Node* item);  // scrolls a vertical list until the item is visible
  void removeListItemByTag(int tag);
  void removeAllListItem();
  const std::vector<Ptr<Node>>& getItemArray() const { return container_->getChildren(); }
  int getItemCount() const { return static_cast<int>(container_->getChildCount()); }

  void onExit() override;
  bool onTouchBegan(Touch* touch) override;
  void onTouchMoved(Touch* touch) override;
  void onTouchEnded(Touch* touch) override;
  void onTouchCancelled(Touch* touch) override;
  // A menu over the map leaves the mouse wheel to the map as long as all its items are visible.
  bool clipsChildren() const override { return !swipeOnlyMenu_ || getItemCount() > row_ * col_; }

 protected:
  void switchControls(bool enabled) override { setTouchEnabled(enabled); }

 private:
  struct Range {
    int first = 0, last = 0;  // `last` is not included
  };
  struct Container : Node {
    Range seen;
    int end() const { return std::min(seen.last, static_cast<int>(getChildCount())); }
    void visit(Renderer& renderer, const Transform& parent) override;
  };
  int perLine() const { return std::max(1, vertical_ ? row_ : col_); }
  Range linesInWindow() const;  // the items in the visible lines, and in one more line at each end
  void hideUnseenItems();
  Node* itemAt(const Point& world) const;
  MenuItem* pressable(Node* item) const;
  void forgetItem();
  Point start() const;
  void scrollTo(const Point& place);

  WeakPtr<BaseLayer> owner_;
  int row_ = 0, col_ = 0;
  Size itemSize_, padding_;
  bool vertical_ = true, menuItems_ = false, swipeOnlyMenu_ = false;
  Ptr<Container> container_;
  Ptr<Touch> touch_;
  Ptr<Node> touched_;
  int laidOut_ = 0;  // how many items the last `refresh` has put into the grid
  Point touchStart_, containerStart_;
};

class TableViewExDelegate : public TableViewDelegate {
 public:
  virtual void tableViewExTouchBegan(TableView* table) = 0;
  virtual void tableViewExTouchEnded(TableView* table) = 0;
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

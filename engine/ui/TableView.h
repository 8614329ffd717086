// A scroll view of rows that a data source supplies; only the rows in sight have cells.
//
//   TableView* table = TableView::create(this, {300, 200});   // `this` is a TableViewDataSource
//   table->setVerticalFillOrder(TableOrder::TopDown);
//   table->setDelegate(this);                                 // `this` is a TableViewDelegate
//   addChild(table);
//   table->reloadData();                                      // after each change of the data
//
// In cellAtIndex take `table->dequeueCell()` first, and make a new cell when there is none.
#pragma once

#include <vector>

#include "engine/ui/ScrollView.h"

class TableView;

class TableViewCell : public Node {
 public:
  static TableViewCell* create();
  int getIndex() const { return index_; }
  void setIndex(int index) { index_ = index; }
  virtual void reset() { index_ = -1; }

 private:
  int index_ = -1;
};

class TableViewDataSource {
 public:
  virtual ~TableViewDataSource() = default;
  virtual int numberOfCells(TableView* table) = 0;
  virtual Size cellSize(TableView* table, int index) = 0;
  virtual TableViewCell* cellAtIndex(TableView* table, int index) = 0;
};

class TableViewDelegate : public ScrollViewDelegate {
 public:
  virtual void tableCellTouched(TableView* table, TableViewCell* cell) = 0;  // a tap, not a drag
  virtual void tableCellHighlight(TableView* table, TableViewCell* cell) {}
  virtual void tableCellUnhighlight(TableView* table, TableViewCell* cell) {}
  virtual void tableCellWillRecycle(TableView* table, TableViewCell* cell) {}
};

enum class TableOrder { TopDown, BottomUp };

class TableView : public ScrollView {
 public:
  static TableView* create(TableViewDataSource* source, const Size& view, Node* container = nullptr);
  bool init(TableViewDataSource* source, const Size& view, Node* container = nullptr);

  void setDelegate(TableViewDelegate* delegate);
  TableViewDelegate* getTableDelegate() const { return tableDelegate_.get(); }
  void setVerticalFillOrder(TableOrder order);
  void setDirection(ScrollDirection direction) override;

  // Asks the data source anew for everything. A vertical table returns to its first row.
  void reloadData();
  void refreshVisibleCells();                      // asks the data source anew for the rows in sight only
  TableViewCell* dequeueCell();                    // a free cell for reuse, or null
  TableViewCell* getCellAtIndex(int index) const;  // null when the cell is out of sight
  int getIndexAt(const Point& inContainer) const;  // the row at this point of the container, or -1

  bool onTouchBegan(Touch* touch) override;
  void onTouchMoved(Touch* touch) override;
  void onTouchEnded(Touch* touch) override;
  void onTouchCancelled(Touch* touch) override;
  void visit(Renderer& renderer, const Transform& parent) override;

 protected:
  void scrolled() override;

 private:
  void measure();
  void fill();
  void recycleAll();
  void recycle(Ptr<TableViewCell> cell);
  void ask(int index);
  Rect boxOf(int index) const;
  bool isHorizontal() const { return getDirection() == ScrollDirection::Horizontal; }
  bool isBackwards() const { return !isHorizontal() && order_ == TableOrder::TopDown; }
  float scrolledLength() const { return isHorizontal() ? getScrolledSize().width : getScrolledSize().height; }
  void letGo();
  TableViewCell* findTouchedCell() const;

  WeakInterface<TableViewDataSource> source_;
  WeakInterface<TableViewDelegate> tableDelegate_;
  TableOrder order_ = TableOrder::BottomUp;
  std::vector<float> starts_{0};  // where each cell begins along the scrolling axis, and where the last ends
  std::vector<Ptr<TableViewCell>> shown_, free_;
  int first_ = 0, last_ = 0;  // the cells in sight: from first_ to last_ - 1
  Ptr<TableViewCell> touched_;
  WeakPtr<Node> touchedRow_;  // the first child of the touched cell
  bool dirty_ = true, filling_ = false;
};

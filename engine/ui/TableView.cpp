#include "engine/ui/TableView.h"

#include <algorithm>

namespace {
constexpr size_t kFreeCells = 32;
}

TableViewCell* TableViewCell::create() { return make<TableViewCell>(); }

TableView* TableView::create(TableViewDataSource* source, const Size& view, Node* container) {
  return make<TableView>(source, view, container);
}

bool TableView::init(TableViewDataSource* source, const Size& view, Node* container) {
  if (!ScrollView::init(view, container)) return false;
  source_ = source;
  setDirection(ScrollDirection::Vertical);
  return true;
}

void TableView::setDelegate(TableViewDelegate* delegate) {
  tableDelegate_ = delegate;
  ScrollView::setDelegate(delegate);
}

void TableView::setVerticalFillOrder(TableOrder order) {
  order_ = order;
  measure();
}

void TableView::setDirection(ScrollDirection direction) {
  ScrollView::setDirection(direction);
  measure();
}

void TableView::measure() {
  recycleAll();
  int count = source_ ? std::max(0, source_->numberOfCells(this)) : 0;
  starts_.assign(1, 0);
  starts_.reserve(count + 1);
  for (int i = 0; i < count; ++i) {
    Size size = source_->cellSize(this, i);
    starts_.push_back(starts_.back() + std::max(0.0f, isHorizontal() ? size.width : size.height));
  }
  const Size& view = getViewSize();
  const float length = starts_.back();
  setScrolledSize(isHorizontal() ? Size{length, view.height} : Size{view.width, length});
  Point low = getMinOffset(), high = getMaxOffset();
  if (isHorizontal()) {
    getContainer()->setPosition(std::clamp(getContentOffset().x, low.x, high.x), 0);
  } else {
    getContainer()->setPosition(0, order_ == TableOrder::TopDown ? low.y : high.y);
  }
}

void TableView::reloadData() {
  measure();
  scrolled();
}

void TableView::refreshVisibleCells() {
  recycleAll();
  fill();
}

void TableView::scrolled() {
  fill();
  ScrollView::scrolled();
}

Rect TableView::boxOf(int index) const {
  float start = starts_[index], length = starts_[index + 1] - start;
  const Size& content = getScrolledSize();
  if (isBackwards()) start = scrolledLength() - start - length;
  if (isHorizontal()) return {start, 0, length, content.height};
  return {0, start, content.width, length};
}

// Adds the cells that have come into sight and frees those out of sight.
void TableView::fill() {
  if (filling_ || !source_) return;
  const Size& view = getViewSize();
  Point offset = getContentOffset();
  float from = isHorizontal() ? -offset.x : -offset.y;
  float length = isHorizontal() ? view.width : view.height;
  if (isBackwards()) from = scrolledLength() - from - length;
  int count = static_cast<int>(starts_.size()) - 1;
  auto begin = starts_.begin(), end = starts_.end();
  int first = static_cast<int>(std::upper_bound(begin, end, from) - begin) - 1;
  int last = static_cast<int>(std::lower_bound(begin, end, from + length) - begin);
  first = std::clamp(first, 0, count);
  last = std::clamp(last, first, count);
  if (!dirty_ && first == first_ && last == last_) return;

  filling_ = true;
  dirty_ = false;
  first_ = first;
  last_ = last;
  auto shown = shown_;
  for (const auto& cell : shown) {
    if (cell->getIndex() < first || cell->getIndex() >= last) recycle(cell);
  }
  for (int i = first; i < last && !dirty_; ++i) {
    if (!getCellAtIndex(i)) ask(i);
  }
  filling_ = false;
}

void TableView::ask(int index) {
  Ptr<TableViewCell> cell = source_ ? source_->cellAtIndex(this, index) : nullptr;
  if (!cell || dirty_) return;  // the data source may have reloaded the table meanwhile
  std::erase(shown_, cell);
  std::erase(free_, cell);
  Rect box = boxOf(index);
  cell->setIndex(index);
  cell->setAnchorPoint(0, 0);
  cell->setPosition(box.origin);
  cell->setContentSize(box.size);
  if (cell->getParent() != getContainer()) getContainer()->addChild(cell);
  shown_.push_back(cell);
}

void TableView::recycle(Ptr<TableViewCell> cell) {
  if (tableDelegate_) tableDelegate_->tableCellWillRecycle(this, cell);
  std::erase(shown_, cell);
  if (cell != touched_) cell->reset();
  cell->removeFromParent();
  free_.push_back(cell);
  if (free_.size() > kFreeCells) free_.erase(free_.begin());
}

void TableView::recycleAll() {
  dirty_ = true;
  auto shown = shown_;
  for (const auto& cell : shown) recycle(cell);
}

TableViewCell* TableView::dequeueCell() {
  auto cell = std::find_if(free_.begin(), free_.end(), [this](const auto& c) { return c != touched_; });
  if (cell == free_.end()) return nullptr;
  Ptr<TableViewCell> found = *cell;
  free_.erase(cell);
  if (found->getIndex() != -1) found->reset();  // `recycle` does not reset a touched cell
  keepForFrame(found);
  return found.get();
}

TableViewCell* TableView::getCellAtIndex(int index) const {
  auto cell =
      std::find_if(shown_.begin(), shown_.end(), [index](const auto& c) { return c->getIndex() == index; });
  return cell == shown_.end() ? nullptr : cell->get();
}

int TableView::getIndexAt(const Point& point) const {
  float at = isHorizontal() ? point.x : point.y;
  if (isBackwards()) at = scrolledLength() - at;
  if (at < 0 || at >= starts_.back()) return -1;
  return static_cast<int>(std::upper_bound(starts_.begin(), starts_.end(), at) - starts_.begin()) - 1;
}

bool TableView::onTouchBegan(Touch* touch) {
  if (!ScrollView::onTouchBegan(touch)) return false;
  letGo();
  if (wasDragged() || getActiveTouches().size() != 1) return true;
  fill();
  touched_ = getCellAtIndex(getIndexAt(getContainer()->convertToNodeSpace(touch->getStartLocation())));
  if (!touched_) return true;
  touchedRow_ = touched_->getChildCount() ? touched_->getChildren().front().get() : nullptr;
  if (tableDelegate_) tableDelegate_->tableCellHighlight(this, touched_);
  return true;
}

void TableView::onTouchMoved(Touch* touch) {
  ScrollView::onTouchMoved(touch);
  if (wasDragged()) letGo();
}

void TableView::onTouchEnded(Touch* touch) {
  Ptr<Node> alive = this;
  bool inside = containsWorldPoint(touch->getLocation());
  Ptr<TableViewCell> cell = inside && !wasDragged() ? findTouchedCell() : nullptr;
  letGo();
  ScrollView::onTouchEnded(touch);
  if (!cell || !tableDelegate_) return;
  Input::instance().noteChange();
  tableDelegate_->tableCellTouched(this, cell);
}

void TableView::onTouchCancelled(Touch* touch) {
  letGo();
  ScrollView::onTouchCancelled(touch);
}

TableViewCell* TableView::findTouchedCell() const {
  if (!touched_ || std::find(shown_.begin(), shown_.end(), touched_) != shown_.end()) return touched_;
  // A reload can put the touched row into another cell.
  const Node* cell = touchedRow_ ? touchedRow_->getParent() : nullptr;
  const auto shown = std::find(shown_.begin(), shown_.end(), cell);
  if (shown != shown_.end()) return *shown;
  const bool exists = touched_->getIndex() + 1 < static_cast<int>(starts_.size());
  return exists && cell == touched_ ? touched_.get() : nullptr;
}

void TableView::letGo() {
  Ptr<TableViewCell> cell = touched_;
  touched_ = nullptr;
  touchedRow_ = nullptr;
  if (cell && tableDelegate_) tableDelegate_->tableCellUnhighlight(this, cell);
}

void TableView::visit(Renderer& renderer, const Transform& parent) {
  if (isVisible()) fill();
  ScrollView::visit(renderer, parent);
}

#include "ui/ListLayer.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Log.h"
#include "engine/graphics/Renderer.h"

namespace {
constexpr float kTapLimit = 12;
}

ListLayer* ListLayer::layer(BaseLayer* owner, int row, int col, const Size& itemSize, const Size& padding,
                            bool vertical, bool menuItems, bool swipeOnlyMenu) {
  return make<ListLayer>(owner, row, col, itemSize, padding, vertical, menuItems, swipeOnlyMenu);
}

bool ListLayer::init(BaseLayer* owner, int row, int col, const Size& itemSize, const Size& padding,
                     bool vertical, bool menuItems, bool swipeOnlyMenu) {
  if (!BaseLayer::init()) return false;
  owner_ = owner;
  row_ = row;
  col_ = col;
  itemSize_ = itemSize;
  padding_ = padding;
  vertical_ = vertical;
  menuItems_ = menuItems;
  swipeOnlyMenu_ = swipeOnlyMenu;
  setContentSize({(itemSize.width + padding.width) * static_cast<float>(row) - padding.width,
                  (itemSize.height + padding.height) * static_cast<float>(col) - padding.height});
  container_ = new Container;
  container_->setPosition(start());
  addChild(container_);
  ctrBtn(true);
  if (owner) owner->addControl(this);
  return true;
}

// --- Items

void ListLayer::addListItem(Node* item, const Point& anchor, int tag, bool refreshNow) {
  item->setAnchorPoint(anchor);
  item->setPosition(0, 0);
  container_->addChild(item, 0, tag);
  container_->seen.last = getItemCount();
  if (refreshNow) refresh();
}

void ListLayer::refresh() {
  const Size step{itemSize_.width + padding_.width, itemSize_.height + padding_.height};
  Size extent;
  int n = 0;
  for (const Ptr<Node>& item : getItemArray()) {
    auto across = static_cast<float>(n % perLine()), along = static_cast<float>(n / perLine());
    Point corner = vertical_ ? Point{across * step.width, along * step.height}
                             : Point{along * step.width, across * step.height};
    item->setAnchorPoint(0, 1);
    item->setPosition(corner.x, -corner.y);
    extent.width = std::max(extent.width, corner.x + itemSize_.width);
    extent.height = std::max(extent.height, corner.y + itemSize_.height);
    ++n;
  }
  const Size& view = getContentSize();
  container_->setContentSize({std::max(extent.width, view.width), std::max(extent.height, view.height)});
  const bool isFirst = laidOut_ == 0;
  laidOut_ = n;
  container_->seen = {0, n};
  scrollTo(isFirst ? start() : container_->getPosition());
}

void ListLayer::setListText(Node* text, const Point& anchor, int tag) {
  addListItem(text, anchor, tag, false);
  container_->setContentSize(text->getContentSize());
  scrollTo(start());
}

void ListLayer::reveal(const Node* item) {
  const float top = item->getPositionY(), y = container_->getPositionY();
  scrollTo({0, std::clamp(y, itemSize_.height - top, getContentSize().height - top)});
}

void ListLayer::removeListItemByTag(int tag) {
  container_->removeChildByTag(tag);
  refresh();
}

void ListLayer::removeAllListItem() {
  container_->removeAllChildren();
  container_->seen = {};
  laidOut_ = 0;
}

// --- Touches

void ListLayer::onExit() {
  logLine("listlayerexit");
  BaseLayer::onExit();
}

Node* ListLayer::itemAt(const Point& world) const {
  const auto& items = getItemArray();
  for (int i = container_->seen.first; i < container_->end(); ++i) {
    if (items[i]->containsWorldPoint(world)) return items[i];
  }
  return nullptr;
}

MenuItem* ListLayer::pressable(Node* item) const {
  auto* menuItem = menuItems_ ? dynamic_cast<MenuItem*>(item) : nullptr;
  return menuItem && menuItem->isEnabled() ? menuItem : nullptr;
}

void ListLayer::forgetItem() {
  if (MenuItem* item = pressable(touched_)) item->unselect();
  touched_ = nullptr;
}

bool ListLayer::onTouchBegan(Touch* touch) {
  if (!isVisible() || !containsWorldPoint(touch->getLocation())) return false;
  if (touch_) return true;
  touchStart_ = touch->getLocation();
  containerStart_ = container_->getPosition();
  touched_ = itemAt(touchStart_);
  if (!touched_ && swipeOnlyMenu_) return false;
  touch_ = touch;
  if (MenuItem* item = pressable(touched_)) item->select();
  return true;
}

void ListLayer::onTouchMoved(Touch* touch) {
  if (touch != touch_) return;
  Point way = touch->getLocation() - touchStart_;
  if (std::abs(vertical_ ? way.y : way.x) > kTapLimit) forgetItem();
  scrollTo(containerStart_ + convertToNodeSpace(touch->getLocation()) - convertToNodeSpace(touchStart_));
}

void ListLayer::scrollTo(const Point& wanted) {
  const Size& view = getContentSize();
  const Size& content = container_->getContentSize();
  Point place = start();
  if (vertical_) {
    place.y = std::clamp(wanted.y, view.height, std::max(view.height, content.height));
  } else {
    place.x = std::clamp(wanted.x, std::min(0.0f, view.width - content.width), 0.0f);
  }
  container_->setPosition(place);
  hideUnseenItems();
}

void ListLayer::onTouchEnded(Touch* touch) {
  if (touch != touch_) return;
  touch_ = nullptr;
  Ptr<Node> item = touched_;
  const bool counts = item && item->getParent() == container_ && (!menuItems_ || pressable(item)) &&
                      item->containsWorldPoint(touch->getLocation());
  forgetItem();
  if (counts && owner_) owner_->touch_result(item);
}

void ListLayer::onTouchCancelled(Touch* touch) {
  if (touch != touch_) return;
  touch_ = nullptr;
  forgetItem();
}

// --- Drawing

// The container's place before any scrolling.
Point ListLayer::start() const { return {0, getContentSize().height}; }

ListLayer::Range ListLayer::linesInWindow() const {
  const int count = getItemCount();
  if (laidOut_ != count) return {0, count};
  const Point& place = container_->getPosition();
  const float scrolled = vertical_ ? place.y - getContentSize().height : std::abs(place.x - start().x);
  const float window = vertical_ ? getContentSize().height : getContentSize().width;
  const float line = vertical_ ? itemSize_.height + padding_.height : itemSize_.width + padding_.width;
  if (line <= 0) return {0, count};
  auto numberAt = [&](float way, int spare) {
    return std::clamp((static_cast<int>(way / line) + spare) * perLine(), 0, count);
  };
  return {numberAt(scrolled, -1), numberAt(scrolled + window, 2)};
}

void ListLayer::hideUnseenItems() {
  auto worldBox = [](Node* node) {
    return node->getWorldTransform().apply(Rect{{}, node->getContentSize()});
  };
  const auto& items = getItemArray();
  const Range now = linesInWindow();
  for (int i = container_->seen.first; i < container_->end(); ++i) {
    if (i < now.first || i >= now.last) items[i]->setVisible(false);
  }
  const Rect window = worldBox(this);
  for (int i = now.first; i < now.last; ++i) items[i]->setVisible(window.intersects(worldBox(items[i])));
  container_->seen = now;
}

void ListLayer::Container::visit(Renderer& renderer, const Transform& parent) {
  const Transform world = parent * getParentTransform();
  const auto& items = getChildren();
  for (int i = seen.first; i < end(); ++i) items[i]->visit(renderer, world);
}

// --- TableViewEx

TableViewEx* TableViewEx::create(TableViewDataSource* source, const Size& view, Node* container) {
  return make<TableViewEx>(source, view, container);
}

bool TableViewEx::onTouchBegan(Touch* touch) {
  if (!TableView::onTouchBegan(touch)) return false;
  if (exDelegate()) exDelegate()->tableViewExTouchBegan(this);
  return true;
}

void TableViewEx::onTouchEnded(Touch* touch) {
  if (exDelegate()) exDelegate()->tableViewExTouchEnded(this);
  TableView::onTouchEnded(touch);
}

void TableViewEx::onTouchCancelled(Touch* touch) {
  if (exDelegate()) exDelegate()->tableViewExTouchEnded(this);
  TableView::onTouchCancelled(touch);
}

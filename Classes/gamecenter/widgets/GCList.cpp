#include "gamecenter/widgets/GCList.h"

#include <algorithm>

#include "data/DataManager.h"
#include "ui/NodeHelpers.h"

namespace {
constexpr int kMore = 33;  // text number
constexpr int kScrollView = 1;
constexpr float kLongTap = 0.5f;  // seconds
}  // namespace

bool GCBaseMoreNode::Init() {
  MenuItem* button =
      SpriteMenuItem("gc_btn_more_visitors", DataManager::gameCenterText(kMore),
                     LabelTypeManager::Instance()->labelType3, {this, &GCBaseMoreNode::OnMore});
  if (!button) return false;
  setContentSize(button->getContentSize());
  addChild(Menu::create({button}));
  return true;
}

// --- Taps

bool TapScrollView::onTouchBegan(Touch* touch) {
  tapTimer_.Reset();
  if (!ScrollView::onTouchBegan(touch)) return false;
  stopped_ = wasDragged();
  return true;
}

void TapScrollView::onTouchEnded(Touch* touch) {
  const bool alone = getActiveTouches().size() == 1 && getActiveTouches().front() == touch;
  const bool dragged = wasDragged();
  ScrollView::onTouchEnded(touch);
  tapTimer_.Update();
  if (!alone || stopped_ || !isTap(*touch, dragged, tapTimer_.TotalTime())) return;
  const Point place = getContainer()->convertToNodeSpace(touch->getLocation());
  const std::vector<Ptr<Node>> rows = getContainer()->getChildren();
  for (const auto& row : rows) {
    const Size& size = row->getContentSize();
    const Rect box{row->getPosition() - Point{size.width / 2, size.height / 2}, size};
    if (box.contains(place) && tap(row)) return MenuItem::click();
  }
}

bool TapScrollView::isTap(const Touch&, bool dragged, float seconds) const {
  return !dragged && seconds <= kLongTap;
}

// --- The list

bool GCPagedLayer::build(const Ptr<ScrollView>& view, const Size& size, float columnOffset) {
  if (!Layer::init() || !view->init(size)) return false;
  setContentSize(size);
  columnOffset_ = columnOffset;
  view_ = view;
  view->setDirection(ScrollDirection::Vertical);
  view->setDelegate(this);
  addChild(view, 0, kScrollView);
  Clear();
  return true;
}

void GCPagedLayer::Clear() {
  view_->removeAllChildren();
  moreNode = nullptr;
  view_->setScrolledSize({view_->getViewSize().width, 0});
  view_->setContentOffset({0, view_->getViewSize().height});
  rowsChanged();
}

std::vector<Ptr<Node>> GCPagedLayer::Rows() const {
  std::vector<Ptr<Node>> rows = view_->getContainer()->getChildren();
  std::erase(rows, moreNode);
  return rows;
}

size_t GCPagedLayer::RowCount() const { return view_->getContainer()->getChildCount() - (moreNode ? 1 : 0); }

void GCPagedLayer::grow(const std::vector<Ptr<Node>>& rows, const Ptr<GCBaseMoreNode>& more) {
  if (moreNode) moreNode->removeFromParent(moreNode != more);
  moreNode = more;
  for (const auto& row : rows) view_->addChild(row);
  if (moreNode) view_->addChild(moreNode);
  arrange();
}

void GCPagedLayer::Delete(Node* row) {
  if (!row || row->getParent() != view_->getContainer()) return;
  row->removeFromParent();
  arrange();
}

void GCPagedLayer::arrange() {
  const std::vector<Ptr<Node>> rows = Rows();
  const size_t columns = columnOffset_ != 0 ? 2 : 1;
  float height = kFoot + (moreNode ? moreNode->getContentSize().height : 0);
  for (size_t i = 0; i < rows.size(); i += columns) height += rows[i]->getContentSize().height;

  const float middle = view_->getViewSize().width / 2;
  float y = height;
  for (size_t i = 0; i < rows.size(); ++i) {
    const size_t column = i % columns;
    const float rowHeight = rows[i - column]->getContentSize().height;
    const float x = columns == 1 ? middle : column == 0 ? middle - columnOffset_ : middle + columnOffset_;
    rows[i]->setPosition(x, y - rowHeight / 2);
    if (column + 1 == columns || i + 1 == rows.size()) y -= rowHeight;
  }
  if (moreNode) moreNode->setPosition(middle, y - moreNode->getContentSize().height / 2);

  const float grown = height - view_->getScrolledSize().height;
  view_->setScrolledSize({view_->getViewSize().width, height});
  rowsChanged();
  Point offset = view_->getContentOffset() - Point{0, grown};
  offset.y = std::clamp(offset.y, view_->getMinOffset().y, view_->getMaxOffset().y);
  view_->setContentOffset(offset);
}

void GCPagedLayer::scrollViewDidScroll(ScrollView* view) {
  const float bottom = -view->getContentOffset().y, top = bottom + view->getViewSize().height;
  for (const auto& row : view->getContainer()->getChildren()) {
    const float y = row->getPositionY(), half = row->getContentSize().height / 2;
    row->setVisible(y + half > bottom && y - half < top);
  }
}

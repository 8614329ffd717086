#include "gamecenter/widgets/GCListPage.h"

#include "engine/scene/Director.h"
#include "gamecenter/widgets/GCErrorPopups.h"
#include "gamecenter/widgets/GCFrame.h"
#include "gamecenter/widgets/GCLoadingCircle.h"
#include "ui/NodeHelpers.h"

namespace {
constexpr int kRow = 123;
constexpr float kListHeight = 352, kQuestionHeight = 69;
constexpr float kFoot = 10;  // free below the last row
}  // namespace

bool GCListPage::build(const std::string& sheet, const std::string& title, const std::string& question,
                       float rowHeight) {
  if (!BaseLayer::init()) return false;
  rowHeight_ = rowHeight;
  setOpacity(128);
  setTouchEnabled(true);
  setKeypadEnabled(true);
  SpriteFrameCache::instance().add(sheet);
  panel_ = NineSlice::createWithFrame("option_table.png");
  MenuItem* close = SpriteMenuItem("share_btn_close", {this, &GCListPage::menuCallback});
  if (!panel_ || !close) return false;

  // As large as the options, which may be open behind it.
  const Size window = Director::instance().getWinSize(), size{420, 400};
  panel_->setContentSize(size);
  panel_->setPosition(window.width / 2, window.height / 2 - 12);
  addChild(panel_);
  AddTitle(panel_, "menu_titletable_l.png", title, {size.width / 2, size.height}, 225);
  close->setAnchorPoint(1, 1);
  close->setPosition(size.width + 29, size.height + 24);
  close->setTag(0);
  Menu* closeMenu = Menu::create({close});
  panel_->addChild(closeMenu);

  Label* first =
      Label::create(question, kCaptionFont, 17, {kWidth, kQuestionHeight}, HAlign::Center, VAlign::Center);
  first->setTextColor(kInk);
  addRetainItem(first);
  table_ = TableView::create(this, {kWidth, kListHeight});
  table_->setDirection(ScrollDirection::Vertical);
  table_->setVerticalFillOrder(TableOrder::TopDown);
  table_->setDelegate(this);
  constexpr float kInnerEdge = 15;  // of the panel
  table_->setPosition(window.width / 2 - kWidth / 2, panel_->getPositionY() - size.height / 2 + kInnerEdge);
  addChild(table_);
  addControl(closeMenu);
  addControl(table_);
  addControl(this);
  return true;
}

float GCListPage::footBelow(int index) const {
  return index + 1 == static_cast<int>(rows_.size()) ? kFoot : 0;
}

Size GCListPage::cellSize(TableView* table, int index) {
  return {kWidth, (index == 0 ? kQuestionHeight : rowHeight_) + footBelow(index)};
}

TableViewCell* GCListPage::cellAtIndex(TableView* table, int index) {
  TableViewCell* cell = table->dequeueCell();
  if (cell) {
    cell->removeChildByTag(kRow);
  } else {
    cell = TableViewCell::create();
  }
  Node* row = rows_[static_cast<size_t>(index)];
  row->removeFromParent(false);
  row->setAnchorPoint(0, 0);
  row->setPosition(0, footBelow(index));
  cell->addChild(row, 0, kRow);
  return cell;
}

void GCListPage::tableCellTouched(TableView* table, TableViewCell* cell) {
  auto* button = cell->getChild<MenuItem>(kRow);
  if (!button) return;
  for (const auto& row : rows_) {
    auto* other = dynamic_cast<MenuItem*>(row.get());
    if (other) other->unselect();
  }
  button->select();
  selected_ = button;
  ask(button);
}

void GCListPage::askFirst(const std::string& question, std::function<void()> yes) {
  yes_ = std::move(yes);
  ctrBtn(false);
  ShowPopup(GCPopup::Popup(question, {this, &GCListPage::agree}, {this, &GCListPage::cancel}));
}

void GCListPage::agree(Node* sender) {
  ctrBtn(true);
  if (yes_) std::exchange(yes_, nullptr)();
}

void GCListPage::cancel(Node* sender) {
  ctrBtn(true);
  deselect();
}

void GCListPage::deselect() {
  if (selected_) selected_->unselect();
}

void GCListPage::showNotice(const std::string& text) { ShowPopup(GCPopup::Popup(text)); }
void GCListPage::OnError() {
  ctrBtn(false);
  ShowPopup(NoServerPopup());
}

void GCListPage::setBusy(bool busy) {
  if (busy == std::exchange(busy_, busy)) return;
  if (busy) return GCLoadingCircle::Show();
  GCLoadingCircle::Hide();
}

void GCListPage::onExit() {
  setBusy(false);
  BaseLayer::onExit();
}

bool GCListPage::onTouchBegan(Touch* touch) {
  touchedOutside_ = !panel_->containsWorldPoint(touch->getLocation());
  return true;
}

void GCListPage::onTouchEnded(Touch* touch) {
  if (touchedOutside_ && !panel_->containsWorldPoint(touch->getLocation())) menuCallback(this);
}

bool GCListPage::onKeyReleased(Key key) { return CloseOnBack(this, key, {this, &GCListPage::menuCallback}); }

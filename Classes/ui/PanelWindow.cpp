#include "ui/PanelWindow.h"

#include "data/DataManager.h"
#include "ui/MyView.h"
#include "ui/NodeHelpers.h"

bool PanelWindow::init(const char* awning) {
  if (!BaseLayer::init()) return false;
  const float width = getContentSize().width;
  Menu* closeMenu = nullptr;
  Sprite* shelf = Sprite::createWithFrame(awning);
  if (shelf) readPictureFromRight(shelf);  // its goods stand beside the title or the tabs
  addChild(MyView::createMenuBg({45, 28, 12}, shelf, &closeMenu, [this](Node*) { close(); }));
  addControl(closeMenu);
  NineSlice* panel = NineSlice::createWithFrame("menu_table9.png");
  panel->setContentSize({width, kPanelHeight});
  MyView::addChildNode(this, panel, {0.5f, 0}, {width / 2, 8});
  panel_ = panel;
  return true;
}

void PanelWindow::addTitle(const char* picture, int uiText) {
  LabelSprite* sign = LabelSprite::createWithSpriteFrameName(
      picture, DataManager::uiText(uiText), LabelTypeManager::Instance()->labelType1, false, {160, 40});
  sign->setLabelRotation(-15);
  sign->setLabelPosition({120, 119});
  MyView::addChildNode(panel_, sign, {0, 0.5f}, {0, kPanelHeight + 10});
  sign->setZOrder(1);  // rows that are scrolled pass below it
}

Size PanelWindow::rowSize() const {
  constexpr float kEdge = 18;
  return {getContentSize().width - 2 * kEdge, 136};
}

Size PanelWindow::rowCell(int index) const {
  constexpr float kBelowSign = 24;
  const auto [w, h] = rowSize();
  return {w, h + kRowGap + (index == 0 ? kBelowSign : 0)};
}

TableView* PanelWindow::addList(TableViewDataSource* source, TableViewDelegate* delegate, const Size& size,
                                float bottom) {
  TableView* list = TableView::create(source, size);
  list->setDirection(ScrollDirection::Vertical);
  list->setVerticalFillOrder(TableOrder::TopDown);
  list->setDelegate(delegate);
  list->setPosition((panel_->getContentSize().width - size.width) / 2, bottom);
  panel_->addChild(list);
  addControl(list);
  list->reloadData();
  return list;
}

void PanelWindow::onEnter() {
  BaseLayer::onEnter();
  ctrBtn(true);
}

bool PanelWindow::onKeyReleased(Key key) {
  if (key != Key::Back) return false;
  close();
  return true;
}

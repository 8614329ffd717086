#include "ui/PanelWindow.h"

#include <algorithm>

#include "data/DataManager.h"
#include "ui/MyView.h"

bool PanelWindow::init(const char* awning) {
  if (!BaseLayer::init()) return false;
  const float width = getContentSize().width;
  Menu* closeMenu = nullptr;
  addChild(MyView::createMenuBg({45, 28, 12}, Sprite::createWithFrame(awning), &closeMenu,
                                [this](Node*) { close(); }));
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
  MyView::addChildNode(panel_, sign, {0, 0.5f}, {0, kPanelHeight + 4});
}

TableView* PanelWindow::addList(TableViewDataSource* source, TableViewDelegate* delegate, const Size& size,
                                float bottom) {
  TableView* list = TableView::create(source, size);
  list->setDirection(ScrollDirection::Vertical);
  list->setVerticalFillOrder(TableOrder::TopDown);
  list->setDelegate(delegate);
  constexpr float kEdge = 10;
  const float width = panel_->getContentSize().width;
  list->setPosition((width - size.width) / 2, bottom);
  list->setScale(std::min(1.0f, (width - 2 * kEdge) / size.width));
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

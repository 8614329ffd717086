#include "menu/SellWindow.h"

#include <algorithm>

#include "data/DataManager.h"
#include "ui/MyView.h"

bool SellWindow::init(Node* picture, int price, int held) {
  constexpr Size kBody{400, 362};
  constexpr float kBarWidth = 280, kMiddle = kBody.width / 2;
  constexpr int kSellText = 191;
  NineSlice* table = NineSlice::createWithFrame("popup_table9.png");
  if (!table) return false;
  table->setContentSize(kBody);
  if (!ButtonWindow::init(table, kHalfDim)) return false;
  price_ = price;
  held_ = held;
  if (picture) MyView::addChildNode(body(), picture, {kMiddle, 275});
  countLabel_ = MyView::createNumberFraction(0, held_, "fonts/numb_13x20.fnt", true);
  MyView::addChildNode(body(), countLabel_, {kMiddle, 197});
  bar_ = ControlBar::create(this, kBarWidth, held_);
  MyView::addChildNode(body(), bar_, {0.5f, 0}, {(kBody.width - kBarWidth) / 2, 153});
  addControl(bar_);
  priceLabel_ = MyView::createNumberWithIconGold(0, "fonts/numy_18x26.fnt");
  MyView::addChildNode(body(), priceLabel_, {kMiddle, 110});
  addCloseButton();
  sellButton_ = addButton(MyView::createMenuItem({.normal = "popup_btn_sell.png",
                                                  .selected = "popup_btn_sell_pressed.png",
                                                  .disabled = "popup_btn_sell_disabled.png",
                                                  .text = DataManager::uiText(kSellText),
                                                  .style = LabelTypeManager::Instance()->labelType11}),
                          {kMiddle, 54}, kSell);
  sellButton_->setEnabled(false);
  return true;
}

void SellWindow::ControlBarMoved(int count) {
  count_ = count;
  MyView::updateNumberFraction(countLabel_, count, held_, true);
  MyView::updateNumberWithIconGold(priceLabel_, int64_t{price_} * count);
  sellButton_->setEnabled(count > 0);
}

void SellWindow::setHeld(int held) {
  if (held == held_) return;
  held_ = held;
  bar_->setMaxIndex(held);
  bar_->setIndex(std::min(bar_->getIndex(), held));
  ControlBarMoved(bar_->getIndex());
}

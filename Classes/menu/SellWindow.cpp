#include "menu/SellWindow.h"

#include <algorithm>

#include "data/DataManager.h"
#include "ui/MyView.h"

void SellWindow::addControls(int price, int held) {
  constexpr float kBarWidth = 336, kAside = 77;
  constexpr int kSellText = 191;
  price_ = price;
  held_ = held;
  const float w = body()->getContentSize().width;
  countLabel_ = MyView::createNumberFraction(0, held_, "fonts/numb_13x20.fnt", true);
  MyView::addChildNode(body(), countLabel_, {w / 2, 158});
  priceLabel_ = MyView::createNumberWithIconGold(0, "fonts/numy_18x26.fnt");
  MyView::addChildNode(body(), priceLabel_, {w / 2 - kAside, 51});
  bar_ = ControlBar::create(this, kBarWidth, held_);
  MyView::addChildNode(body(), bar_, {0.5f, 0}, {(w - kBarWidth) / 2, 109});
  addControl(bar_);
  addCloseButton();
  sellButton_ = addButton(MyView::createMenuItem({.normal = "popup_btn_sell.png",
                                                  .selected = "popup_btn_sell_pressed.png",
                                                  .disabled = "popup_btn_sell_disabled.png",
                                                  .text = DataManager::uiText(kSellText),
                                                  .style = LabelTypeManager::Instance()->labelType11}),
                          {w / 2 + kAside, 51}, kSell);
  sellButton_->setEnabled(false);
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

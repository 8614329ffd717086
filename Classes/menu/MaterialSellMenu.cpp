#include "menu/MaterialSellMenu.h"

#include <algorithm>

#include "core/SoundManager.h"
#include "data/DataManager.h"
#include "data/User.h"
#include "engine/base/Log.h"
#include "protocol/GameRequests.h"
#include "ui/IconFactory.h"
#include "ui/MyView.h"

namespace {
constexpr float kBarWidth = 336, kAside = 77;
constexpr int kSellText = 191;
}  // namespace

MaterialSellMenu* MaterialSellMenu::create(int material) { return make<MaterialSellMenu>(material); }

bool MaterialSellMenu::init(int material) {
  const GrowObjData* data = DataManager::Instance().getMaterialData(material);
  if (!data || !ButtonWindow::init("menutable_white.png", kHalfDim)) return false;
  material_ = material;
  price_ = data->getSellCostByMenu();
  held_ = LoginUser::Instance().getMaterialNum(material);
  const auto [w, h] = body()->getContentSize();
  MyView::createSharedSprite(body(), "sellmenu_label.png", {w / 2, h});
  MyView::addChildNode(body(), IconFactory::createMaterialIconByType(material, 0.9f), {w / 2, 217});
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
  return true;
}

void MaterialSellMenu::ControlBarMoved(int count) {
  count_ = count;
  MyView::updateNumberFraction(countLabel_, count, held_, true);
  MyView::updateNumberWithIconGold(priceLabel_, int64_t{price_} * count);
  sellButton_->setEnabled(count > 0);
}

void MaterialSellMenu::menuCallback(MenuItem* item) {
  if (item->getTag() != kSell) return end(item->getTag());
  SoundManager::Instance().playSound(SoundManager::kDropHarvest, false);
  requests::sellMaterial(DataManager::Instance().getMaterialData(material_)->getNo(), count_);
}

void MaterialSellMenu::onEnter() {
  ButtonWindow::onEnter();
  LoginUser::Instance().attachMaterial(this);
}

void MaterialSellMenu::onMaterialUpdate(int, int, int, int, int) {
  const int held = LoginUser::Instance().getMaterialNum(material_);
  if (held == held_) return;
  held_ = held;
  bar_->setMaxIndex(held);
  bar_->setIndex(std::min(bar_->getIndex(), held));
  ControlBarMoved(bar_->getIndex());
}

void MaterialSellMenu::onExit() {
  logLine("materialsellexit");
  LoginUser::Instance().detachMaterial(this);
  ButtonWindow::onExit();
}

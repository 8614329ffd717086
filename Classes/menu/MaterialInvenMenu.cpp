#include "menu/MaterialInvenMenu.h"

#include <algorithm>

#include "data/DataManager.h"
#include "data/Totals.h"
#include "data/User.h"
#include "scene/Game.h"
#include "ui/Gauge.h"
#include "ui/IconFactory.h"
#include "ui/MyView.h"
#include "world/AreaFarm.h"

namespace {
constexpr Size kRow{155, 245};
constexpr int kTitleText = 149, kSellText = 191, kFirstName = 300;
}  // namespace

MaterialInvenMenu* MaterialInvenMenu::create() { return make<MaterialInvenMenu>(); }

bool MaterialInvenMenu::init() {
  if (!PanelWindow::init("materialinven_topbg.png")) return false;
  const float w = getContentSize().width;
  NineSlice* shelf = NineSlice::createWithFrame("menu_itemtable9.png");
  const float shelfWidth = w - 48;
  shelf->setContentSize({shelfWidth, 258});
  MyView::addChildNode(panel(), shelf, {0.5f, 0}, {w / 2, 16});

  addTitle("materialinven_title.png", kTitleText);
  MyView::addChildNode(panel(), createGauge(), {0.5f, 1}, {w / 2, kPanelHeight - 26});
  const float scale = std::min(1.0f, shelfWidth / (kMaterials * (kRow.width + 8)));
  const float column = (shelfWidth + kRow.width * scale) / (kMaterials + 1);  // the same gap beside each row
  for (int i = 0; i < kMaterials; ++i) {
    Node* row = createRow(i);
    row->setScale(scale);
    MyView::addChildNode(panel(), row,
                         {w / 2 + (static_cast<float>(i) - 1.5f) * column, 22 + kRow.height / 2});
  }
  return true;
}

Node* MaterialInvenMenu::createGauge() {
  Sprite* gauge = Sprite::createWithFrame("materialinven_gaugetable.png");
  const auto [w, h] = gauge->getContentSize();
  fill_ = ClipSprite::create("materialinven_gauge.png");
  MyView::addChildNode(gauge, fill_, {w / 2, h / 2 + 1});
  volume_ = MyView::createNumberFraction(0, 0, "fonts/numw_14x18.fnt", true);
  MyView::addChildNode(gauge, volume_, {w / 2, h / 2});
  return gauge;
}

Node* MaterialInvenMenu::createRow(int material) {
  Sprite* row = Sprite::createWithFrame("materialinven_itemtable.png");
  const auto [w, h] = row->getContentSize();
  MyView::createSLabel(row, DataManager::text(kFirstName + material), kTextFont, 18, kCentre, {w / 2, h - 21},
                       {w - 12, 24});
  MyView::addChildNode(row, IconFactory::createMaterialIconByType(material, 0.9f), {w / 2, h - 88});
  rows_[material].count = MyView::createNumberWithIconMulti(0, "fonts/numw_16x20.fnt");
  MyView::addChildNode(row, rows_[material].count, {w / 2, h - 158});
  MenuItem* sell = MyView::createMenuItem({.normal = "popup_btn_sell.png",
                                           .selected = "popup_btn_sell_pressed.png",
                                           .disabled = "popup_btn_sell_disabled.png",
                                           .text = DataManager::uiText(kSellText),
                                           .style = LabelTypeManager::Instance()->labelType11},
                                          [=, this](Node*) { end(material); });
  sell->setAnchorPoint(0.5f, 0);
  sell->setPosition(w / 2, 13);
  Menu* menu = Menu::create({sell});
  row->addChild(menu);
  addControl(menu);
  rows_[material].sell = sell;
  return row;
}

void MaterialInvenMenu::refresh() {
  const LoginUser& player = LoginUser::Instance();
  for (int i = 0; i < kMaterials; ++i) {
    const int count = player.getMaterialNum(i);
    MyView::updateNumberWithMulti(rows_[i].count, count);
    rows_[i].sell->setEnabled(count > 0);
  }
  const Game* game = Game::getInstance();
  const int used = player.getMaterialNumAll(), volume = game ? game->getFarm()->getStorageVolume() : 0;
  fill_->setValue(used, volume);
  MyView::updateNumberFraction(volume_, used, volume, true);
}

void MaterialInvenMenu::onEnter() {
  PanelWindow::onEnter();
  selling_ = -1;
  HeldPrize::giveAll();  // what the player has just harvested is here, too
  refresh();
}

void MaterialInvenMenu::end(int selling) {
  selling_ = selling;
  returnBack(this);
}

#include "menu/MaterialSellMenu.h"

#include "core/SoundManager.h"
#include "data/DataManager.h"
#include "data/User.h"
#include "engine/base/Log.h"
#include "protocol/GameRequests.h"
#include "ui/IconFactory.h"
#include "ui/MyView.h"

MaterialSellMenu* MaterialSellMenu::create(int material) { return make<MaterialSellMenu>(material); }

bool MaterialSellMenu::init(int material) {
  const GrowObjData* data = DataManager::Instance().getMaterialData(material);
  if (!data || !SellWindow::init(IconFactory::createMaterialIconByType(material, 1),
                                 data->getSellCostByMenu(), LoginUser::Instance().getMaterialNum(material)))
    return false;
  material_ = material;
  const auto [w, h] = body()->getContentSize();
  MyView::createSharedSprite(body(), "sellmenu_label.png", {w / 2, h});
  return true;
}

void MaterialSellMenu::menuCallback(MenuItem* item) {
  if (item->getTag() != kSell) return end(item->getTag());
  SoundManager::Instance().playSound(SoundManager::kDropHarvest, false);
  requests::sellMaterial(DataManager::Instance().getMaterialData(material_)->getNo(), getCount());
}

void MaterialSellMenu::onEnter() {
  ButtonWindow::onEnter();
  LoginUser::Instance().attachMaterial(this);
}

void MaterialSellMenu::onMaterialUpdate(int, int, int, int, int) {
  setHeld(LoginUser::Instance().getMaterialNum(material_));
}

void MaterialSellMenu::onExit() {
  logLine("materialsellexit");
  LoginUser::Instance().detachMaterial(this);
  ButtonWindow::onExit();
}

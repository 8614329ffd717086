#include "menu/CookMenu.h"

#include "core/ObjectKinds.h"
#include "core/SoundManager.h"
#include "core/TextFormat.h"
#include "data/DataManager.h"
#include "data/Totals.h"
#include "data/User.h"
#include "engine/base/Log.h"
#include "popup/PopupPieces.h"
#include "ui/IconFactory.h"
#include "ui/MyView.h"
#include "ui/NodeHelpers.h"
#include "ui/Popup.h"
#include "world/FixedObjectCook.h"

namespace {

constexpr int kMaterials = 4;
constexpr int kCookText = 55, kPerPortionText = 10002;
constexpr const char* kNumbers = "fonts/numb_13x20.fnt";
constexpr float kDish = 168;

std::string titleOf(const FixedObjData& stove) {
  const DataManager& data = DataManager::Instance();
  const auto textOf = [](const auto* row) { return row ? row->getText() : std::string(); };
  switch (stove.getType()) {
    case ObjectKind::MainCookTable:
      return textOf(data.getMainMenuData(stove.getImageKind()));
    case ObjectKind::SideCookTable:
      return textOf(data.getSideMenuData(stove.getImageKind()));
    case ObjectKind::DrinkCookTable:
      return textOf(data.getDrinkMenuData(stove.getImageKind()));
  }
  return {};
}

}  // namespace

CookMenu* CookMenu::create(FixedObjectCook* stove) { return make<CookMenu>(stove); }

bool CookMenu::init(FixedObjectCook* stove) {
  const GrowObjData* food = DataManager::Instance().getGrowObjData(stove->getFoodNo());
  if (!food || !ButtonWindow::init("cookmenu_table.png", kHalfDim, {0, -12})) return false;
  stove_ = stove;
  // What the player has just harvested counts, too, though the field's bar still fills.
  if (!getMissingMaterials().empty()) HeldPrize::giveAll();
  const auto [w, h] = body()->getContentSize();

  if (Sprite* picture = IconFactory::createFoodIcon(stove->getFoodNo(), 1))
    MyView::addChildNode(body(), picture, {0.5f, 0}, {kDish, h - 152});
  addAmounts(body(),
             {MyView::createNumberWithIconMulti(stove->getTotalOutputCount(), kNumbers),
              MyView::createTimeWithIcon(stove->getData().getFoodProduceTime(), kNumbers)},
             {w / 2, h - 182});
  MyView::addChildNode(body(), createBalloon(), {0, 0.5f}, {kDish + 66, h - 102});
  for (int i = 0; i < kMaterials; ++i)
    MyView::addChildNode(body(), createSlot(i), {0.5f, 0}, {w / 2 + 90 * (i - 1.5f), 92});

  addTitle("cookmenu_labeltable.png", titleOf(stove->getData()));
  addCloseButton();
  addButton(MyView::createMenuItem({.normal = "popup_btn_cook.png",
                                    .selected = "popup_btn_cook_pressed.png",
                                    .text = DataManager::uiText(kCookText),
                                    .style = LabelTypeManager::Instance()->labelType11}),
            {w / 2, 54}, kCook);
  return true;
}

std::string CookMenu::getMissingMaterials() const {
  constexpr int kFirstName = 300;
  std::string missing;
  for (int i = 0; stove_ && i < kMaterials; ++i) {
    const int held = LoginUser::Instance().getMaterialNum(i), need = stove_->getMaterialNeed(i);
    if (held >= need) continue;
    missing += fillText(missing.empty() ? "%s %d/%d" : ", %s %d/%d",
                        {DataManager::text(kFirstName + i), held, need});
  }
  return missing;
}

Sprite* CookMenu::createBalloon() const {
  Sprite* balloon = Sprite::createWithFrame("cookmenu_balloon.png");
  const auto [w, h] = balloon->getContentSize();
  const float x = 16 + (w - 16) / 2;
  MyView::addChildNode(balloon, MyView::createNumberWithIconXp(stove_->getData().getFoodRewardXp(), kNumbers),
                       {x, h / 2 + 29});
  MyView::createSLabel(balloon, DataManager::text(kPerPortionText), kTextFont, 16, kCentre, {x, h / 2},
                       {w - 28, 22});
  MyView::addChildNode(balloon,
                       MyView::createNumberWithIconGold(
                           DataManager::Instance().getGrowObjData(stove_->getFoodNo())->getCost(), kNumbers),
                       {x, h / 2 - 27});
  readPictureFromRight(balloon);
  return balloon;
}

Sprite* CookMenu::createSlot(int material) const {
  const int need = stove_->getMaterialNeed(material);
  const bool lacks = LoginUser::Instance().getMaterialNum(material) < need;
  const char* look = need <= 0 ? "d" : lacks ? "l" : "n";
  Sprite* slot = Sprite::createWithFrame(fillText("cookmenu_materialicon_%d_%s.png", {material, look}));
  if (need > 0)
    MyView::createNumber(slot, need, "fonts/numw_14x18.fnt", {0.5f, 0}, {slot->getContentSize().width / 2, 7},
                         false);
  return slot;
}

void CookMenu::tellMissing() {
  constexpr int kPopup = 400;
  const PopupData* row = DataManager::Instance().getPopupData(kPopup);
  openAbove(PopupOld::create(kPopup, fillText(row ? row->getText() : "%s", {getMissingMaterials()})), 0, 0);
}

void CookMenu::restore(BaseLayer* child) {
  removeChild(child);
  ctrBtn(true);
}

void CookMenu::onEnter() {
  ButtonWindow::onEnter();
  SoundManager::Instance().playSound(SoundManager::kMenuOpen, false);
}

void CookMenu::onExit() {
  logLine("cookexit");
  SoundManager::Instance().playSound(SoundManager::kMenuClose, false);
  ButtonWindow::onExit();
}

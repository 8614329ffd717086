#include "menu/GiftMenu.h"

#include <algorithm>

#include "core/ServerDefine.h"
#include "core/TextFormat.h"
#include "data/DataManager.h"
#include "engine/base/Log.h"
#include "ui/IconFactory.h"
#include "ui/ListLayer.h"
#include "ui/MyView.h"
#include "ui/NodeHelpers.h"
#include "ui/ValueTable.h"

namespace {
constexpr Size kCell{149, 296};
constexpr int kTitleText = 105, kTabText = 106;
}  // namespace

GiftMenu* GiftMenu::create() { return make<GiftMenu>(); }
GiftMenu::GiftMenu() : CashShop(*this, true) {}

bool GiftMenu::init() {
  if (!ButtonWindow::init("menutable_yellow.png", kHalfDim, {0, -37})) return false;
  const auto [w, h] = body()->getContentSize();
  LabelTypeManager& styles = *LabelTypeManager::Instance();
  LabelSprite* title = LabelSprite::createWithSpriteFrameName(
      "giftmenu_label.png", DataManager::uiText(kTitleText), styles.labelType5, false, {170, 30});
  title->setFontFillColor(kTitleColor);
  title->enableStroke(kInk, 2);
  MyView::addChildNode(body(), title, {w / 2, h});
  MyView::addChildNode(
      body(),
      LabelSprite::createWithSpriteFrameName("giftmenu_tab_all.png", DataManager::uiText(kTabText),
                                             styles.labelType1, false, {80, 20}),
      {0, 0.5f}, {w / 2 - 2 * kCell.width + 2, h - 28});
  addButton(MyView::createMenuItem(kCloseLook), {w - 14, h - 4}, kClose);

  ListLayer* list = ListLayer::layer(this, 4, 1, kCell, {0, 0}, false, true, false);
  MyView::addChildNode(body(), list, {0, 0}, {w / 2 - 2 * kCell.width, 20});
  constexpr float kWidth = 660;  // with the close button
  body()->setScale(std::min(1.0f, getContentSize().width / kWidth));
  if (!ServerDefine::Instance().getIsBuyCouponEnabled()) return true;
  std::vector<int> numbers;
  const DataManager& data = DataManager::Instance();
  data.runQuery("SELECT no FROM chargeT WHERE isDelete=0 AND isBonus=0 ORDER BY no", numbers);
  dropUnsold(numbers);
  for (int no : numbers) {
    if (const ChargeData* charge = data.getChargeData(no))
      list->addListItem(createItem(*charge), {0, 1}, no, false);
  }
  list->refresh();
  return true;
}

MenuItem* GiftMenu::createItem(const ChargeData& charge) {
  MenuItem* item = MyView::createMenuItem({.normal = "menuitemtable_149x329.png",
                                           .selected = "menuitemtable_149x329_pressed.png",
                                           .disabled = "menuitemtable_149x329_disabled.png"});
  readButtonFromRight(item);  // from the player to the friend
  const float middle = kCell.width / 2;
  MyView::createSLabel(item, DataManager::chargeName(charge), kTextFont, 16, kCentre, {middle, 276},
                       {kCell.width - 16, 24});
  if (Sprite* icon = IconFactory::createChargeIcon(charge.getNo(), 0.9f))
    MyView::addChildNode(item, icon, {middle, 201});
  static const char* const kMarks[] = {"menuitem_mark_new.png", "menuitem_mark_hot.png",
                                       "menuitem_mark_event.png"};
  const int mark = charge.getMarkType();
  if (mark >= 1 && mark <= 3) MyView::createSharedSprite(item, kMarks[mark - 1], {122, 244});
  const CashPrice price = priceOf(charge);
  MyView::addChildNode(item,
                       price.inDollars ? CashMenuItemValueTable::createUSD(price.amount)
                                       : CashMenuItemValueTable::create(price.amount),
                       {middle + 8, 120});
  if (charge.getBonusPct() < 1) return item;
  Sprite* badge = MyView::createSharedSprite(item, "menuitem_bonustable.png", {middle - 40, 162});
  const Size size = badge->getContentSize();
  MyView::createSLabel(badge, fillText("+%d%%", {charge.getBonusPct()}), kTextFont, 12, kCentre,
                       {size.width / 2, size.height / 2})
      ->setTextColor({255, 255, 255});
  return item;
}

void GiftMenu::onExit() {
  logLine("giftmenuexit");
  ButtonWindow::onExit();
}

#include "menu/MarketInfoMenu.h"

#include "core/Contract.h"
#include "data/DataManager.h"
#include "data/User.h"
#include "popup/TextPopups.h"
#include "ui/IconFactory.h"
#include "ui/MyView.h"
#include "ui/ValueTable.h"

namespace {
constexpr int kCancelText = 170, kBuyText = 165;
constexpr int kByMission = 1;
constexpr float kEdge = 23, kFoot = 25, kButtons = 136;
}  // namespace

struct MarketInfoMenu::Facts {
  Sprite* icon;
  std::string name, description, first, second;
  int costType, cost, level, xp = 0;
  std::string obstacle;
};

MarketInfoMenu* MarketInfoMenu::create(const MarketProduct& product) { return make<MarketInfoMenu>(product); }

MarketInfoMenu* MarketInfoMenu::createForPrize(int objectNo) {
  return make<MarketInfoMenu>(MarketProduct{MarketProduct::kObject, objectNo}, true);
}

bool MarketInfoMenu::init(const MarketProduct& product, bool isPrize) {
  const DataManager& data = DataManager::Instance();
  const auto factsOf = [](const auto& record, Sprite* icon) {
    return Facts{icon,
                 record.getName(),
                 record.getInfoDesc(),
                 record.getInfoNum1(),
                 record.getInfoNum2(),
                 record.getCostType(),
                 record.getCost(),
                 record.getEnabledLevel()};
  };
  const FixedObjData* object =
      product.type == MarketProduct::kObject ? data.getFixedObjData(product.no) : nullptr;
  const AreaExpandData* expand =
      product.type == MarketProduct::kExpand ? data.getAreaExpandData(product.no) : nullptr;
  if ((!object && !expand) || !ButtonWindow::init("objectinfo_table.png", kHalfDim)) return false;
  Facts facts = object ? factsOf(*object, IconFactory::createFixedObjectIcon(product.no, 1))
                       : factsOf(*expand, IconFactory::createAreaExpandIcon(product.no, 1));
  if (object) facts.xp = object->getRewardXp();
  if (object && object->getReqItemCount() > 0) facts.description += "\n" + object->getReqItemHint();
  if (isPrize)
    facts.cost = facts.level = facts.xp = 0;
  else
    facts.obstacle = product.getObstacle();
  if (object && object->getLimitedType() == kByMission) facts.level = 0;
  if (facts.costType == CostType::Coupons) coupons_ = facts.cost;

  const auto [w, h] = body()->getContentSize();
  MyView::addChildNode(body(), createLeft(facts), {0, 1}, {kEdge, h - kEdge});
  MyView::addChildNode(body(), createRight(facts), {1, 1}, {w - kEdge, h - kEdge});
  const bool hasCrew = object && object->getCrewEnable();
  if (hasCrew) addCrew(object->getCrewRewardGold(), object->getCrewRewardXp());

  const float middle = hasCrew ? 342 : w / 2;
  cFontDefinition* style = LabelTypeManager::Instance()->labelType11;
  if (isPrize) {
    addButton(MyView::createMenuItem({.normal = "popup_btn_ok.png", .selected = "popup_btn_ok_pressed.png"}),
              {middle, kFoot}, kCancel, {0.5f, 0});
    return true;
  }
  addButton(MyView::createMenuItem({.normal = "popup_btn_cancel.png",
                                    .selected = "popup_btn_cancel_pressed.png",
                                    .text = DataManager::uiText(kCancelText),
                                    .style = style}),
            {middle + kButtons, kFoot}, kCancel, {1, 0});
  MenuItem* buy = addButton(MyView::createMenuItem({.normal = "popup_btn_buy.png",
                                                    .selected = "popup_btn_buy_pressed.png",
                                                    .disabled = "popup_btn_buy_disabled.png",
                                                    .text = DataManager::uiText(kBuyText),
                                                    .style = style,
                                                    .tag = kBuy}),
                            {middle - kButtons, kFoot}, kBuy, {0, 0});
  buy->setEnabled(product.getState().buyable);
  return true;
}

Node* MarketInfoMenu::createLeft(const Facts& facts) const {
  Sprite* half = Sprite::createWithFrame("objectinfo_subtable_l.png");
  const auto [w, h] = half->getContentSize();
  if (facts.icon) MyView::addChildNode(half, facts.icon, {w / 2, h - 98});
  MyView::createSLabel(half, facts.name, kTextFont, 16, kCentre, {w / 2, h - 20}, {w - 20, 24});
  const float aside = facts.level > 0 && facts.xp > 0 ? 34 : 0;
  constexpr const char* kFont = "fonts/numb_10x14.fnt";
  if (facts.level > 0) {
    BitmapLabel* level = MyView::createNumberWithIconLevel(facts.level, kFont);
    MyView::fitNumber(level, 64);
    MyView::addChildNode(half, level, {w / 2 - aside, 61});
  }
  if (facts.xp > 0)
    MyView::addChildNode(half, MyView::createNumberWithIconXp(facts.xp, kFont), {w / 2 + aside, 61});
  if (facts.cost == 0) return half;
  Node* price = facts.costType == CostType::Coupons
                    ? static_cast<Node*>(CouponMenuItemValueTable::create(facts.cost))
                    : GoldMenuItemValueTable::create(facts.cost);
  MyView::addChildNode(half, price, {w / 2 + 8, 27});
  return half;
}

Node* MarketInfoMenu::createRight(const Facts& facts) const {
  Sprite* half = Sprite::createWithFrame("objectinfo_subtable_r.png");
  const auto [w, h] = half->getContentSize();
  const bool isOpen = facts.obstacle.empty(), hasValues = !facts.first.empty();
  if (hasValues) MyView::createSharedSprite(half, "objectinfo_values.png", {w / 2, h - 194});
  const float width = w - 44, middle = hasValues ? h - 82 : h / 2;
  Label* words = MyView::createMLabel(half, facts.description, {width, 0}, HAlign::Center, kTextFont, 18,
                                      {0.5f, 1}, {}, {width, isOpen ? 130.0f : 80.0f});
  Label* reason = MyView::createMLabel(half, facts.obstacle, {width, 0}, HAlign::Center, kTextFont, 16,
                                       {0.5f, 0}, {}, {width, 48});
  reason->setTextColor(kRust);
  balanceLines(words);
  balanceLines(reason);
  const float gap = isOpen ? 0 : reason->getContentSize().height + 12;
  const float height = words->getContentSize().height + gap;
  words->setPosition(w / 2, middle + height / 2);
  reason->setPosition(w / 2, middle - height / 2);
  constexpr const char* kFont = "fonts/numb_object.fnt";
  const float apart = facts.second.empty() ? 0 : 16;
  MyView::createBMSLabel(half, facts.first, kFont, kCentre, {w / 2, h - 194 + apart});
  MyView::createBMSLabel(half, facts.second, kFont, kCentre, {w / 2, h - 194 - apart});
  return half;
}

void MarketInfoMenu::addCrew(int gold, int xp) {
  constexpr const char* kFont = "fonts/numb_10x14.fnt";
  constexpr float kMiddle = kEdge + 78;
  MyView::createSharedSprite(body(), "menuitem_mark_alba.png", {kMiddle, 65});
  MyView::addChildNode(body(), MyView::createNumberWithIconGold(gold, kFont), {kMiddle - 34, 36});
  MyView::addChildNode(body(), MyView::createNumberWithIconXp(xp, kFont), {kMiddle + 34, 36});
}

void MarketInfoMenu::menuCallback(MenuItem* item) {
  if (item->getTag() != kBuy || coupons_ == 0 || LoginUser::Instance().getCoupon() < coupons_)
    return end(item->getTag());
  Popup::ask(this, CouponUseCheckPopup::create(this, nullptr, coupons_), [this](int button) {
    if (button == Popup::kYes) end(kBuy);
  });
}

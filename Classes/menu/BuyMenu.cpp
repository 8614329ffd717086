#include "menu/BuyMenu.h"

#include "core/Contract.h"
#include "core/SoundManager.h"
#include "data/DataManager.h"
#include "data/Inven.h"
#include "data/User.h"
#include "engine/base/Value.h"
#include "popup/TextPopups.h"
#include "protocol/GameRequest.h"
#include "ui/IconFactory.h"
#include "ui/MyView.h"
#include "ui/ValueTable.h"

namespace {
constexpr int kBuy = 1;
constexpr int kTitleText = 10000, kBuyText = 165;
constexpr Size kBody{280, 378}, kPicture{156, 245};
}  // namespace

FixedObjectBuyMenu* FixedObjectBuyMenu::create(int objectNo) { return make<FixedObjectBuyMenu>(objectNo); }

bool FixedObjectBuyMenu::init(int objectNo) {
  object_ = DataManager::Instance().getFixedObjData(objectNo);
  NineSlice* table = NineSlice::createWithFrame("popup_table9.png");
  if (!object_ || !table) return false;
  table->setContentSize(kBody);
  if (!ButtonWindow::init(table, kHalfDim, {0, -12})) return false;

  addTitle("menu_titletable_s.png", DataManager::text(kTitleText));
  MyView::addChildNode(body(), createPicture(), {0.5f, 1}, {kBody.width / 2, kBody.height - 41});
  addCloseButton();
  const Point foot{kBody.width / 2, 54};
  const Refusal refusal = checkBuyEnable(*object_);
  if (refusal != kMayBuy)
    showRefusal(refusal, foot);
  else
    addButton(MyView::createMenuItem({.normal = "popup_btn_buy.png",
                                      .selected = "popup_btn_buy_pressed.png",
                                      .text = DataManager::uiText(kBuyText),
                                      .style = LabelTypeManager::Instance()->labelType11}),
              foot, kBuy);
  return true;
}

FixedObjectBuyMenu::Refusal FixedObjectBuyMenu::checkBuyEnable(const FixedObjData& object) {
  if (LoginUser::Instance().getLevel() < object.getEnabledLevel()) return kLevelTooLow;
  if (object.getIsUnique() || object.getIsInstallMenu()) return kOwnShopOnly;
  if (object.getLimitedType() == 1) return kMissionReward;
  return object.getIsDelete() ? kDiscontinued : kMayBuy;
}

Node* FixedObjectBuyMenu::createPicture() const {
  NineSlice* table = NineSlice::createWithFrame("popup_subtable9.png");
  table->setContentSize(kPicture);
  const float middle = kPicture.width / 2;
  MyView::addChildNode(table, IconFactory::createFixedObjectIcon(object_->getNo(), 1),
                       {middle, kPicture.height / 2 + 12});
  MyView::createSLabel(table, object_->getName(), kTextFont, 16, kCentre, {middle, kPicture.height - 24},
                       {kPicture.width - 16, 24});
  Node* price = object_->getCostType() == CostType::Coupons
                    ? static_cast<Node*>(CouponMenuItemValueTable::create(object_->getCost()))
                    : GoldMenuItemValueTable::create(object_->getCost());
  MyView::addChildNode(table, price, {middle + 7, 28});
  return table;
}

void FixedObjectBuyMenu::showRefusal(Refusal refusal, const Point& position) {
  struct Notice {
    const char* picture;
    int text;
  };
  static const Notice kNotices[] = {{"menu_buylimittext_usergame.png", 41},
                                    {"menu_buylimittext_mission.png", 40},
                                    {"menu_buylimittext_discontinued.png", 39}};
  constexpr Size kRoom{153, 52};
  if (refusal == kLevelTooLow)
    return MyView::addChildNode(
        body(), MyView::createNumberWithIconLevel(object_->getEnabledLevel(), "fonts/numb_13x20.fnt"),
        position);
  const Notice& notice = kNotices[refusal - kOwnShopOnly];
  MyView::addChildNode(
      body(),
      LabelSprite::createWithSpriteFrameName(notice.picture, DataManager::uiText(notice.text),
                                             LabelTypeManager::Instance()->labelType0, false, kRoom),
      position);
}

void FixedObjectBuyMenu::menuCallback(MenuItem* item) {
  if (item->getTag() != kBuy) return end(item->getTag());
  const int cost = object_->getCost(), costType = object_->getCostType();
  if (LoginUser::Instance().getCost(costType) < cost) return addChild(lackPopup(this, costType));
  if (costType != CostType::Coupons) return buy();
  Popup::ask(this, CouponUseCheckPopup::create(this, nullptr, cost), [this](int button) {
    if (button == Popup::kYes) buy();
  });
}

void FixedObjectBuyMenu::buy() {
  SoundManager::Instance().playSound(SoundManager::kButton, false);
  GameRequest::send({.endpoint = "visit_object_install.php",
                     .fields = {{"object_no", object_->getNo()}},
                     .busy = Busy::PlatformWheel},
                    Callback<void(int, const Json::Value&)>(this, &FixedObjectBuyMenu::bought));
}

void FixedObjectBuyMenu::bought(int result, const Json::Value& answer) {
  if (result != Result::Ok) return addChild(NetResultFailPopup::create(this, nullptr, result));
  const Json::Value& results = Value::member(answer, "results");
  ObjectInven::Instance().add(Value::integer(results, "object_no"), 1);
  const int64_t gold = Value::number(results, "gold"), coupons = Value::number(results, "coupon");
  LoginUser::Instance().addCost(gold > 0 ? CostType::Gold : CostType::Coupons, gold > 0 ? -gold : -coupons);
  addChild(BuddyObjectBuySuccessPopup::create(this, nullptr, object_->getName()));
}

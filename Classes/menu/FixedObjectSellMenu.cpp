#include "menu/FixedObjectSellMenu.h"

#include <algorithm>

#include "core/Contract.h"
#include "core/SoundManager.h"
#include "data/DataManager.h"
#include "data/Inven.h"
#include "data/User.h"
#include "engine/base/Value.h"
#include "popup/TextPopups.h"
#include "protocol/GameRequest.h"
#include "protocol/Rewards.h"
#include "ui/IconFactory.h"
#include "ui/MyView.h"

namespace {
constexpr Size kBody{430, 322};
constexpr float kBarWidth = 336, kAside = 77;
constexpr int kSellText = 191;
}  // namespace

FixedObjectSellMenu* FixedObjectSellMenu::create(int objectNo) { return make<FixedObjectSellMenu>(objectNo); }

bool FixedObjectSellMenu::init(int objectNo) {
  const FixedObjData* object = DataManager::Instance().getFixedObjData(objectNo);
  NineSlice* table = NineSlice::createWithFrame("popup_table9.png");
  if (!object || !table) return false;
  table->setContentSize(kBody);
  if (!ButtonWindow::init(table, kHalfDim)) return false;
  no_ = objectNo;
  price_ = object->getSellCostGold();
  held_ = ObjectInven::Instance().getNum(objectNo);

  const auto [w, h] = kBody;
  if (Sprite* icon = IconFactory::createFixedObjectIcon(objectNo, 1))
    MyView::addChildNode(body(), icon, {w / 2, 238});
  addTitle("popup_labeltable.png", object->getName());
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

void FixedObjectSellMenu::ControlBarMoved(int count) {
  count_ = count;
  MyView::updateNumberFraction(countLabel_, count, held_, true);
  MyView::updateNumberWithIconGold(priceLabel_, int64_t{price_} * count);
  sellButton_->setEnabled(count > 0);
}

void FixedObjectSellMenu::onEnter() {
  ButtonWindow::onEnter();
  ObjectInven::Instance().attach(this);
}

void FixedObjectSellMenu::onExit() {
  ObjectInven::Instance().detach(this);
  ButtonWindow::onExit();
}

void FixedObjectSellMenu::onObjectInvenUpdate(int no, int count) {
  if (no != no_ || count == held_) return;
  held_ = count;
  bar_->setMaxIndex(count);
  bar_->setIndex(std::min(bar_->getIndex(), count));
  ControlBarMoved(bar_->getIndex());
}

void FixedObjectSellMenu::menuCallback(MenuItem* item) {
  if (item->getTag() != kSell) return end(item->getTag());
  SoundManager::Instance().playSound(SoundManager::kButton, false);
  sell();
}

void FixedObjectSellMenu::sell() {
  const GameRequest request{.endpoint = "sell_object_inven.php",
                            .fields = {{"object_no", no_}, {"count", count_}},
                            .busy = Busy::PlatformWheel};
  GameRequest::send(request, [self = Ptr(this), count = count_](int result, const Json::Value& answer) {
    if (result != Result::Ok) return self->addChild(NetResultFailPopup::create(self, nullptr, result));
    ObjectInven::Instance().add(Value::integer(answer, "object_no"), -count);
    LoginUser::Instance().addCost(CostType::Gold, Value::number(answer, "sell_gold"));
    self->end(kSell);
    storeCounts(answer);
  });
}

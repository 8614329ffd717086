#include "menu/FixedObjectSellMenu.h"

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

FixedObjectSellMenu* FixedObjectSellMenu::create(int objectNo) { return make<FixedObjectSellMenu>(objectNo); }

bool FixedObjectSellMenu::init(int objectNo) {
  const FixedObjData* object = DataManager::Instance().getFixedObjData(objectNo);
  if (!object || !SellWindow::init(IconFactory::createFixedObjectIcon(objectNo, 1), object->getSellCostGold(),
                                   ObjectInven::Instance().getNum(objectNo)))
    return false;
  no_ = objectNo;
  addTitle("popup_labeltable.png", object->getName());
  return true;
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
  if (no == no_) setHeld(count);
}

void FixedObjectSellMenu::menuCallback(MenuItem* item) {
  if (item->getTag() != kSell) return end(item->getTag());
  SoundManager::Instance().playSound(SoundManager::kButton, false);
  sell();
}

void FixedObjectSellMenu::sell() {
  const GameRequest request{.endpoint = "sell_object_inven.php",
                            .fields = {{"object_no", no_}, {"count", getCount()}},
                            .busy = Busy::PlatformWheel};
  GameRequest::send(request, [self = Ptr(this), count = getCount()](int result, const Json::Value& answer) {
    if (result != Result::Ok) return self->addChild(NetResultFailPopup::create(self, nullptr, result));
    ObjectInven::Instance().add(Value::integer(answer, "object_no"), -count);
    LoginUser::Instance().addCost(CostType::Gold, Value::number(answer, "sell_gold"));
    self->end(kSell);
    storeCounts(answer);
  });
}

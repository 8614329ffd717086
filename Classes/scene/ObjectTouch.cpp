#include "scene/ObjectTouch.h"

#include "core/Contract.h"
#include "core/ServerDefine.h"
#include "data/Inven.h"
#include "data/Totals.h"
#include "data/User.h"
#include "menu/BuildInstallMenu.h"
#include "menu/BuyMenu.h"
#include "menu/CookMenu.h"
#include "menu/MessageBoardMenu.h"
#include "popup/BatchHarvestPopups.h"
#include "popup/HelpPopups.h"
#include "popup/PicturePopups.h"
#include "popup/TextPopups.h"
#include "protocol/GameRequests.h"
#include "protocol/ObjectActions.h"
#include "scene/Game.h"
#include "scene/Placing.h"
#include "scene/Windows.h"
#include "world/AreaStore.h"
#include "world/Balloon.h"
#include "world/FixedObjectCook.h"
#include "world/FixedObjectGrow.h"
#include "world/FixedObjectKeepTable.h"
#include "world/FixedObjectNormal.h"

namespace {

constexpr int kHarvestPopup = 500, kNoKeepTablePopup = 602;

void openMessageBoard(Game& game, FixedObject* board) {
  game.endObjectStateWindow();
  const bool mayWrite = !game.isVisiting();
  if (BaseLayer* window = MessageBoardMenu::create(&game, board, mayWrite)) game.addChild(window);
}

// --- The player's own objects

void harvest(Game& game, FixedObjectGrow* plot) {
  if (plot->getOutputCount() > 0) actions::harvest(plot);
  game.endObjectStateWindow();
}

void touchPlot(Game& game, FixedObjectGrow* plot) {
  if (plot->getCareState() == FixedObject::kCareRequested)
    return game.windows().open(Windows::kCareAccept, PopupCareAccept::create(plot));
  if (plot->getState() == FixedObject::kDone || plot->getStateBalloon()) return harvest(game, plot);
  // The window must open before the balloon, because opening the window can remove the plot's balloon.
  game.startObjectStateWindow(plot);
  plot->startBalloon(FixedObject::kState);
}

void harvest(Game& game, FixedObjectCook* stove) {
  const auto hasRoom = [&, store = game.getStore()] {
    return store->findKeepTableHaveFoodRand(stove->getFoodNo()) || store->findKeepTableEmptyRand();
  };
  // Buffets whose income the player has just collected have room, too, though their bars still fill.
  if (!hasRoom()) HeldPrize::giveAll();
  if (!hasRoom()) return game.windows().openNotice(kNoKeepTablePopup);
  actions::harvest(stove);
  game.endObjectStateWindow();
}

void touchStove(Game& game, FixedObjectCook* stove) {
  switch (stove->getState()) {
    case FixedObject::kIdle:
      game.endObjectStateWindow();
      return game.windows().open(Windows::kCook, CookMenu::create(stove));
    case FixedObject::kRunning:
      if (stove->getCareState() == FixedObject::kCareRequested)
        return game.windows().open(Windows::kCrewAccept, PopupCrewAccept::create(stove));
      return game.startObjectStateWindow(stove);
    case FixedObject::kDone:
      return harvest(game, stove);
  }
}

void touchReward(Game& game, FixedObjectNormal* object) {
  if (object->getState() != FixedObject::kRunning) return game.startObjectStateWindow(object);
  game.endObjectStateWindow();
  actions::harvestTouchReward(object);
}

void refillForCoupons(Game& game) {
  if (LoginUser::Instance().getCoupon() >= ServerDefine::Instance().getBatchHarvestFillCost())
    return requests::batchCharge();
  game.addChild(CouponLackPopup::create(&game, &game));
}

void refillForCharms(Game& game) {
  const int sets = ItemInven::Instance().getMinNumByCollection(kCharmCollection);
  if (sets >= ServerDefine::Instance().getBatchHarvestHelpFillCost()) return requests::batchChargeHelp();
  game.addChild(ItemLackPopup::create(&game, &game));
}

void touchHarvestBuilding(Game& game) {
  game.endObjectStateWindow();
  if (LoginUser::Instance().getBatchHarvestCount() > 0)
    return game.windows().open(Windows::kBatchHarvest, PopupOld::create(kHarvestPopup));
  Popup::ask(&game, BatchHarvestLackPopup::create(&game, nullptr), [&game](int button) {
    if (button == Popup::kForCoupons) return refillForCoupons(game);
    if (button == Popup::kForCharms) return refillForCharms(game);
    game.checkNotify();
  });
}

void touchKeepTable(Game& game, FixedObjectKeepTable* table) {
  const Balloon* income = table->getBalloon(FixedObject::kIncome);
  const bool showsIncome = income && income->isVisible();
  if (table->getState() == FixedObject::kDone ||
      (table->getState() == FixedObject::kRunning && showsIncome)) {
    game.endObjectStateWindow();
    return actions::settleSales(table);
  }
  game.startObjectStateWindow(table);
  if (table->getState() == FixedObject::kRunning && table->getSellFoodNum() > 0) table->showIncome();
}

void touchOwn(Game& game, FixedObject* object) {
  if (!object->getIsInstalled()) {
    game.endObjectStateWindow();
    return game.windows().open(Windows::kConstruction, BuildInstallMenu::create(object));
  }
  switch (object->getProcessType()) {
    case FixedObject::kTouchReward:
      return touchReward(game, static_cast<FixedObjectNormal*>(object));
    case FixedObject::kGrow:
      return touchPlot(game, static_cast<FixedObjectGrow*>(object));
    case FixedObject::kCook:
      return touchStove(game, static_cast<FixedObjectCook*>(object));
    case FixedObject::kHarvestBuilding:
      return touchHarvestBuilding(game);
    case FixedObject::kStoreBuilding:
      game.setIsStore(true);
      return game.switchAreaWithAction(Area::kStore);
    case FixedObject::kStorage:
      return game.startMaterialInvenMenu();
    case FixedObject::kKeepTable:
      return touchKeepTable(game, static_cast<FixedObjectKeepTable*>(object));
    case FixedObject::kMessageBoard:
      return openMessageBoard(game, object);
    case FixedObject::kPlain:
      return game.startObjectStateWindow(object);
  }
}

// --- A buddy's objects

void touchBuddysStove(Game& game, FixedObjectCook* stove) {
  const bool mayHelp = LoginUser::Instance().isCrewEnable() && stove->getState() == FixedObject::kRunning;
  if (!mayHelp) return game.startObjectStateWindow(stove);
  if (stove->getCareState() == FixedObject::kCarePossible && stove->isCareRequestTimeout())
    stove->setCareState(FixedObject::kCareTimedOut);
  if (stove->getCareState() == FixedObject::kCarePossible)
    return game.windows().open(Windows::kCrewRequest, PopupCrewRequest::create(stove));
  if (stove->getCareState() != FixedObject::kCareTimedOut) return game.startObjectStateWindow(stove);
  game.addChild(CrewTimeoutPopup::create(&game, &game, stove));
}

void touchBuddys(Game& game, FixedObject* object) {
  if (!object->getIsInstalled()) return;
  const FixedObject::ProcessType kind = object->getProcessType();
  if (kind == FixedObject::kStoreBuilding) return game.switchAreaWithAction(Area::kStore);
  if (kind == FixedObject::kMessageBoard) return openMessageBoard(game, object);
  if (BuddyUser::Instance().getUserType() == UserType::Promotion)
    return game.windows().open(Windows::kBuddyObject, FixedObjectBuyMenu::create(object->getNo()));
  if (kind == FixedObject::kCook) return touchBuddysStove(game, static_cast<FixedObjectCook*>(object));
  if (kind == FixedObject::kGrow && object->getCareState() == FixedObject::kCarePossible)
    return game.windows().open(Windows::kCareRequest, PopupCareRequest::create(object));
  game.startObjectStateWindow(object);
}

// --- While the player moves objects

void touchWhileEditing(Game& game) {
  FixedObject* edited = game.getCurrentArea()->getEditedFixedObject();
  if (edited && edited->isModified()) return placing::confirmMove(game, edited);
  game.getCurrentArea()->uneditFixedObject();
  placing::select(game);
}

}  // namespace

void touchObject(Game& game, FixedObject* object) {
  const Ptr<FixedObject> alive = object;
  if (object->getIsInstalled()) {
    if (object->hasEventAnim()) object->playEventAnim();
    object->playSound();
  }
  switch (object->getArea()->getState()) {
    case Area::kNormal:
      return game.isVisiting() ? touchBuddys(game, object) : touchOwn(game, object);
    case Area::kSelect:
      return placing::edit(game, object);
    case Area::kEdit:
      return touchWhileEditing(game);
  }
}

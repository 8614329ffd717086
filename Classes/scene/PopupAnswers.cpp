// What the player's answers to the numbered popups over the game lead to. Whatever is not listed here only
// lets the next notification follow.
#include "app/GameCenterManager.h"
#include "core/ServerDefine.h"
#include "data/DataManager.h"
#include "data/Inven.h"
#include "popup/TextPopups.h"
#include "protocol/GameRequests.h"
#include "scene/Game.h"
#include "scene/Placing.h"
#include "world/Area.h"

namespace {

constexpr int kAny = -2;

FixedObject* edited(Game& game) { return game.getCurrentArea()->getEditedFixedObject(); }

void logout(Game& game) { GameCenterManager::Instance().goGCLogoutPage(&game, /*invisible=*/true); }

void askSell(Game& game) {
  if (!edited(game)) return;
  if (Popup* popup = ObjectSellCheckPopup::create(&game, &game, edited(game)->getNo())) game.addChild(popup);
}
void sell(Game& game) {
  if (edited(game)) placing::sell(game, edited(game));
}
void store(Game& game) {
  if (edited(game)) placing::store(game, edited(game));
}
void fillArea(Game& game) {
  if (FixedObject* object = game.getCurrentArea()->getInsertedFixedObject()) placing::fillArea(game, object);
}

void refillForCoupons(Game& game) {
  if (LoginUser::Instance().getCoupon() >= ServerDefine::Instance().getBatchHarvestFillCost())
    return requests::batchCharge();
  if (Popup* popup = CouponLackPopup::create(&game, &game)) game.addChild(popup);
}

// The first collection's items pay for it.
void refillForCharms(Game& game) {
  const CollectionData* charms = DataManager::Instance().getCollectionData(0);
  const int cost = ServerDefine::Instance().getBatchHarvestHelpFillCost();
  for (int i = 0; charms && i < 4 && charms->getRequiredItemKind(i) >= 0; ++i) {
    if (ItemInven::Instance().getNum(charms->getRequiredItemKind(i)) >= cost) continue;
    if (Popup* popup = ItemLackPopup::create(&game, &game)) game.addChild(popup);
    return;
  }
  requests::batchChargeHelp();
}

struct Answer {
  int popup, button;
  void (*act)(Game&);
};
constexpr Answer kAnswers[] = {
    {106, kAny, [](Game& game) { game.relogin(); }},
    {204, kAny, logout},
    {403, Popup::kYes, fillArea},
    {404, Popup::kYes, fillArea},
    {405, Popup::kOk, askSell},
    {406, Popup::kOk, askSell},
    {407, Popup::kOk, askSell},
    {408, Popup::kOk, store},
    {409, Popup::kOk, store},
    {410, Popup::kOk, store},
    {413, Popup::kYes, sell},
    {417, Popup::kYes, sell},
    {501, Popup::kForCoupons, refillForCoupons},
    {501, Popup::kForCharms, refillForCharms},
};

}  // namespace

void Game::popupCallback(Popup* popup, int tag) {
  constexpr int kFillForGold = 403, kFillForCoupons = 404;
  const int no = popup->getNo();
  popup->removeFromParent();
  if (no == kFillForGold || no == kFillForCoupons) {  // it rested while the question was open
    if (FixedObject* object = getCurrentArea()->getInsertedFixedObject()) object->setCtrEnabled(true);
  }
  for (const Answer& answer : kAnswers) {
    if (answer.popup == no && (answer.button == kAny || answer.button == tag)) return answer.act(*this);
  }
  checkNotify();
}

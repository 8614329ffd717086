#include "popup/BonusPopups.h"

#include <algorithm>

#include "core/SoundManager.h"
#include "core/TextFormat.h"
#include "data/DataManager.h"
#include "engine/base/Log.h"
#include "engine/scene/Director.h"
#include "popup/PopupPieces.h"
#include "ui/IconFactory.h"
#include "ui/MyView.h"
#include "ui/NodeHelpers.h"

bool BonusPopup::initWithBoard(const Board& board) {
  constexpr int kOkText = 58;
  const Size screen = Director::instance().getWinSize();
  const Point middle{screen.width / 2, screen.height / 2};
  if (!ButtonWindow::init("dailybonus_table.png", kHalfDim, board.place - middle)) return false;
  if (Sprite* cook = MyView::createSharedSprite(this, "dailybonus_char.png", {0, 0}, {0, -8})) {
    const float room = std::max(0.0f, screen.width - cook->getContentSize().width);
    cook->setPositionX(std::clamp(middle.x + board.cookX, 0.0f, room));
    cook->setFlippedX(board.cookLooksLeft != Node::mirrored());
  }
  body()->setZOrder(1);  // in front of the cook

  const Size& size = body()->getContentSize();
  const float x = size.width / 2;
  addTitle("popup_labeltable.png", DataManager::uiText(board.titleNo));
  MyView::createSharedSprite(body(), board.titleIcon, {38, size.height - 4});
  addBonusIcons(body(), board.gold, board.coupons, {x, size.height - 117});
  addLine(body(), {.text = DataManager::text(board.textNo),
                   .position = {x, 127},
                   .room = {size.width - 76, 60},
                   .wraps = true});
  addButton(MyView::createMenuItem({.frame = "dailybonus_btn_ok", .text = DataManager::uiText(kOkText)}),
            {x, 56}, 1);
  return true;
}

bool ComebackBonusPopup::init(const ComebackBonusNotify& bonus) {
  return initWithBoard({.place = {248, Director::instance().getWinSize().height / 2 - 16},
                        .cookX = 107,
                        .cookLooksLeft = true,
                        .titleIcon = "comebackbonus_titleicon.png",
                        .titleNo = 1,
                        .textNo = 602,
                        .gold = bonus.gold,
                        .coupons = bonus.coupon});
}

void ComebackBonusPopup::onExit() {
  logLine("combackbonusexit");
  BonusPopup::onExit();
}

bool PopupDailyBonus::init(const DailyBonusNotify& bonus) {
  constexpr int kDayText = 600;
  const Size screen = Director::instance().getWinSize();
  if (!initWithBoard({.place = {screen.width - 234, screen.height / 2 - 16},
                      .cookX = -444,
                      .titleIcon = "dailybonus_titleicon.png",
                      .titleNo = 2,
                      .textNo = 601,
                      .gold = bonus.gold,
                      .coupons = bonus.coupon})) {
    return false;
  }
  const Size& size = body()->getContentSize();
  Sprite* balloon = MyView::createSharedSprite(body(), "dailybonus_balloon.png", {1, 1},
                                               {size.width + 20, size.height + 36});
  if (!balloon) return true;
  readPictureFromRight(balloon);
  const Size& room = balloon->getContentSize();
  addLine(balloon, {.text = fillText(DataManager::text(kDayText), {bonus.day}),
                    .position = {room.width / 2, room.height / 2 + 11},
                    .room = {room.width - 20, 40}});
  return true;
}

void PopupDailyBonus::onEnter() {
  BonusPopup::onEnter();
  SoundManager::Instance().playSound(SoundManager::kPopupOpen, false);
}

void PopupDailyBonus::onExit() {
  SoundManager::Instance().playSound(SoundManager::kMenuClose, false);
  BonusPopup::onExit();
}

bool UnlockPopup::init(int type, int objectNo) {
  constexpr int kNewInShop = 100, kNew = 10005;
  if (!initWithTitle(DataManager::text(kNew), Sprite::createWithFrame("popup_table.png"))) return false;
  type_ = type;
  objectNo_ = objectNo;
  const float width = body()->getContentSize().width - 60;
  addLine(body(), {.text = DataManager::text(kNewInShop),
                   .position = fromTop(0, 70),
                   .room = {width, 48},
                   .wraps = true});
  if (Sprite* icon = IconFactory::createFixedObjectIcon(objectNo, 1)) {
    MyView::addChildNode(body(), icon, fromTop(0, 156));
  }
  const FixedObjData* object = DataManager::Instance().getFixedObjData(objectNo);
  if (object) {
    addLine(body(), {.text = object->getName(),
                     .size = 24,
                     .anchor = {0.5f, 1},
                     .position = fromTop(0, 228),
                     .room = {width, 40}});
  }
  return true;
}

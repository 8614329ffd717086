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

bool BonusPopup::initWithBoard(const Board& board) {
  constexpr int kOkText = 58;
  const Size screen = Director::instance().getWinSize();
  const Point middle{screen.width / 2, screen.height / 2};
  if (!ButtonWindow::init("dailybonus_table.png", kHalfDim, board.place - middle)) return false;
  if (Sprite* cook = MyView::createSharedSprite(this, "dailybonus_char.png", {0, 0}, {0, -8})) {
    constexpr float kBesideFace = 50, kFace = 134;  // on a narrow screen only the counter is cut off
    const auto [w, h] = cook->getContentSize();
    cook->setPositionX(std::clamp(middle.x + board.cookX, -kBesideFace, screen.width - w + kBesideFace));
    cook->setFlippedX(board.cookLooksLeft != Node::mirrored());
    if (!board.words.empty()) {
      Sprite* balloon = MyView::createSharedSprite(cook, "dailybonus_balloon.png", {0.5f, 0}, {kFace, h});
      const Size& room = balloon->getContentSize();
      addLine(balloon, {.text = board.words,
                        .position = {room.width / 2, room.height / 2 + 7},
                        .room = {room.width - 20, 40}});
    }
  }
  body()->setZOrder(1);  // in front of the cook

  const Size& size = body()->getContentSize();
  const float x = size.width / 2;
  addTitle("popup_labeltable.png", DataManager::uiText(board.titleNo));
  MyView::createSharedSprite(body(), board.titleIcon, {10, size.height - 4});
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
                        .cookX = 96,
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
  return initWithBoard({.place = {screen.width - 234, screen.height / 2 - 16},
                        .cookX = -426,
                        .words = fillText(DataManager::text(kDayText), {bonus.day}),
                        .titleIcon = "dailybonus_titleicon.png",
                        .titleNo = 2,
                        .textNo = 601,
                        .gold = bonus.gold,
                        .coupons = bonus.coupon});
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

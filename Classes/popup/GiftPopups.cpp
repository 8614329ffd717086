#include "popup/GiftPopups.h"

#include "core/Contract.h"
#include "core/TextFormat.h"
#include "data/DataManager.h"
#include "popup/PopupPieces.h"
#include "ui/IconFactory.h"
#include "ui/MyView.h"
#include "ui/NodeHelpers.h"
#include "ui/UserPhoto.h"

namespace {

constexpr float kPicture = 118, kAside = 54, kCard = 170;

Sprite* iconOf(const GiftNotify& gift) {
  if (gift.kind == GiftType::Object) return IconFactory::createFixedObjectIcon(gift.objectNo, 1);
  return IconFactory::createChargeIcon(
      gift.kind == GiftType::Gold ? IconFactory::kGold : IconFactory::kCoupons, 1);
}

std::string messageOf(const GiftNotify& gift, const std::string& text) {
  if (gift.kind != GiftType::Object) return fillText(text, {gift.nickname, gift.count});
  const FixedObjData* object = DataManager::Instance().getFixedObjData(gift.objectNo);
  return fillText(text, {gift.nickname, object ? object->getName() : "", gift.count});
}

}  // namespace

bool PopupGiftAccept::init(const GiftNotify& gift) {
  constexpr int kGoldRow = 808;
  const PopupData* row = DataManager::Instance().getPopupData(kGoldRow + gift.kind - GiftType::Gold);
  if (!row || !initWithText(gift.title.empty() ? row->getTitle() : gift.title,
                            gift.message.empty() ? messageOf(gift, row->getText()) : gift.message, kCard))
    return false;
  readPictureFromRight(
      MyView::createSharedSprite(body(), "giftaccept_tabledeco.png", {0.5f, 1}, fromTop(0, 32)));
  addSender(gift.userId, gift.nickname);
  if (Sprite* icon = iconOf(gift)) MyView::addChildNode(body(), icon, fromTop(kAside, kPicture));
  addOk();
  return true;
}

void PopupGiftAccept::addSender(const std::string& userId, const std::string& nickname) {
  Sprite* plate = MyView::createSharedSprite(body(), "giftaccept_usertable.png", {1, 0.5f},
                                             fromTop(kAside - 62, kPicture), 1);
  if (!plate) return;
  const Size& size = plate->getContentSize();
  MyView::addChildNode(plate, UserPhoto::create(userId, {size.width - 27, size.height - 34}), {0, 0},
                       {9, 25});
  MyView::createNickname(plate, nickname, 14, {0.5f, 0.5f}, {size.width / 2 - 4.5f, 18}, size.width - 27);
  readPictureFromRight(plate);
  fetchPhoto(userId);
}

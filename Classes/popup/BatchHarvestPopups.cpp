#include "popup/BatchHarvestPopups.h"

#include "core/Contract.h"
#include "core/DownFileUtils.h"
#include "core/ServerDefine.h"
#include "data/DataManager.h"
#include "data/Inven.h"
#include "data/User.h"
#include "popup/PopupPieces.h"
#include "ui/IconFactory.h"
#include "ui/MyView.h"

namespace {

constexpr int kCouponCharge = 5, kHelpCharge = 6;
constexpr Size kBox{274, 124};
constexpr float kMargin = 22;

Node* createBox(int textNo, int cost, int count) {
  NineSlice* box =
      NineSlice::create(DownFileUtils::Instance().getFixedFullPath("images/9path/msdesc_targettable9.png"));
  if (!box) return nullptr;
  box->setContentSize(kBox);
  addLine(box, {.text = fillText(DataManager::text(textNo), {cost, count}),
                .size = 16,
                .position = {kBox.width / 2, kBox.height - 21},
                .room = {kBox.width - 16, 30}});
  return box;
}

Node* createDescItem(Sprite* icon, int64_t held) {
  Node* item = Node::create();
  if (icon) MyView::addChildNode(item, icon, {0, 5});
  MyView::createNumber(item, held, "fonts/numw_16x20.fnt", {0.5f, 1}, {0, -23}, false);
  return item;
}

Node* charmBox(int charms, int harvests) {
  Node* box = createBox(1301, charms, harvests);
  const CollectionData* collection = DataManager::Instance().getCollectionData(kCharmCollection);
  if (!box || !collection) return box;
  float x = 37;
  for (int no : collection->getRequiredItemList()) {
    Node* item = createDescItem(IconFactory::createItemIcon(no, 0.9f), ItemInven::Instance().getNum(no));
    MyView::addChildNode(box, item, {x, kBox.height / 2 - 9});
    x += 67;
  }
  return box;
}

Node* couponBox(int coupons, int harvests) {
  Node* box = createBox(1300, coupons, harvests);
  Node* item = createDescItem(IconFactory::createChargeIcon(IconFactory::kCoupons, 0.55f),
                              LoginUser::Instance().getCoupon());
  if (box) MyView::addChildNode(box, item, {kBox.width / 2, kBox.height / 2 - 9});
  return box;
}

}  // namespace

bool BatchHarvestLackPopup::init(BaseDelegate* screen, PopupDelegate* listener) {
  const ServerDefine& prices = ServerDefine::Instance();
  const int coupons = prices.getBatchHarvestFillCost(), harvests = prices.getBatchHarvestFillCount();
  constexpr int kNo = 501;
  const PopupData* row = DataManager::Instance().getPopupData(kNo);
  if (!row || !Popup::init(screen, listener, kNo, row->getTitle(), "", row->getType(), row->getIsExitBtn()))
    return false;
  const Size& size = panel()->getContentSize();
  addLine(panel(), {.text = fillText(row->getText(), {coupons, harvests}),
                    .size = 16,
                    .position = {size.width / 2, size.height - 58},
                    .room = {size.width - 2 * kMargin, 48},
                    .wraps = true,
                    .color = kWarning});
  auto offer = [&](int tag, Node* box, float below) {
    const float y = size.height - below;
    if (auto* button = buttons()->getChild<MenuItem>(tag)) {
      button->setAnchorPoint(1, 0.5f);
      button->setPosition(size.width - kMargin, y);
    }
    if (box) MyView::addChildNode(panel(), box, {0, 0.5f}, {kMargin, y});
  };
  offer(kHelpCharge, charmBox(prices.getBatchHarvestHelpFillCost(), prices.getBatchHarvestHelpFillCount()),
        152);
  offer(kCouponCharge, couponBox(coupons, harvests), 288);
  return true;
}

bool PopupBatchHarvestLack::init(int popupNo, int first, int second) {
  const PopupData* row = DataManager::Instance().getPopupData(popupNo);
  if (!row || !PopupOld::init(popupNo, row->getType(), row->getTitle(),
                              fillText(row->getText(), {first, second}), row->getIsExitBtn())) {
    return false;
  }
  auto* charge = buttons()->getChild<MenuItem>(kCouponCharge);
  if (!charge) return true;
  const Size& size = charge->getContentSize();
  MyView::createNumber(charge, first, "fonts/numw_22x30.fnt", {0, 0.5f},
                       {size.width / 2 - 48, size.height / 2 + 16}, false);
  return true;
}

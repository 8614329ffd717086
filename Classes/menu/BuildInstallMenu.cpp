#include "menu/BuildInstallMenu.h"

#include "core/SoundManager.h"
#include "data/DataManager.h"
#include "data/Inven.h"
#include "engine/base/Log.h"
#include "popup/TextPopups.h"
#include "protocol/GameRequests.h"
#include "ui/IconFactory.h"
#include "ui/MyView.h"
#include "world/FixedObject.h"

namespace {
constexpr int kCompleteText = 150;
}  // namespace

BuildInstallMenu* BuildInstallMenu::create(FixedObject* object) { return make<BuildInstallMenu>(object); }

bool BuildInstallMenu::init(FixedObject* object) {
  if (!ButtonWindow::init(NineSlice::createWithFrame("buildinstallmenu_table.png"), kHalfDim)) return false;
  object_ = object;
  const FixedObjData& data = object->getData();
  const int count = data.getReqItemCount();
  if (count < 3) body()->setContentSize({450, body()->getContentSize().height});
  const auto [w, h] = body()->getContentSize();

  addTitle("menu_titletable_l.png", data.getName());
  hint_ = createHint();
  MyView::addChildNode(body(), hint_, {0.5f, 0}, {w / 2, 24});

  addCloseButton();
  for (int i = 0; i < count; ++i) {
    Slot& slot = slots_[i];
    slot.itemNo = data.reqItemNo[i];
    slot.need = data.reqItemNum[i];
    const float x = w / 2 + 85 * static_cast<float>(2 * i + 1 - count);
    MyView::addChildNode(body(), createSlot(slot), {0.5f, 1}, {x, h - 43});
    slot.buy =
        addButton(MyView::createCostButton79(1, data.getRequredItemCost(i), nullptr), {x, h - 262}, i + 1);
  }
  complete_ = addButton(MyView::createMenuItem({.normal = "btn_complete.png",
                                                .selected = "btn_complete_pressed.png",
                                                .text = DataManager::uiText(kCompleteText),
                                                .style = LabelTypeManager::Instance()->labelType11}),
                        {w / 2, 72}, kComplete);
  return true;
}

Node* BuildInstallMenu::createHint() const {
  Node* hint = Node::create();
  Label* text = MyView::createMLabel(hint, object_->getData().getReqItemHint(), {350, 0}, HAlign::Left,
                                     kTextFont, 16, {0, 0.5f}, {46, 25}, {350, 50});
  text->setTextColor(kRust);
  balanceLines(text);
  hint->setContentSize({46 + text->getContentSize().width, 50});
  MyView::createSharedSprite(hint, "icon_hint.png", {21, 25});
  return hint;
}

Sprite* BuildInstallMenu::createSlot(Slot& slot) const {
  Sprite* table = Sprite::createWithFrame("buildinstallmenu_itemtable.png");
  const auto [w, h] = table->getContentSize();
  const ItemData* item = DataManager::Instance().getItemData(slot.itemNo);
  MyView::createSLabel(table, item ? item->getName() : "", kTextFont, 16, kCentre, {w / 2, h - 19},
                       {w - 16, 24});
  MyView::addChildNode(table, IconFactory::createItemIcon(slot.itemNo, 1.4f), {w / 2, h - 88});
  slot.count = MyView::createNumberFraction(0, 0, "fonts/numw_22x30.fnt", false);
  MyView::addChildNode(table, slot.count, {0.5f, 0}, {w / 2, 11});
  return table;
}

void BuildInstallMenu::refresh() {
  bool lacks = false;
  for (Slot& slot : slots_) {
    if (!slot.buy) continue;
    const int held = ItemInven::Instance().getNum(slot.itemNo);
    MyView::updateNumberFraction(slot.count, held, slot.need, false);
    slot.buy->setVisible(held < slot.need);
    lacks |= held < slot.need;
  }
  hint_->setVisible(lacks);
  complete_->setVisible(!lacks);
}

void BuildInstallMenu::menuCallback(MenuItem* item) {
  const int tag = item->getTag();
  if (tag == kClose || tag == kComplete) return end(tag);
  if (!object_) return;
  Popup::ask(this, couponQuestion(this, object_->getData().getRequredItemCost(tag - 1)),
             [no = slots_[tag - 1].itemNo](int button) {
               if (button != Popup::kYes) return;
               SoundManager::Instance().playSound(SoundManager::kDropHarvest, false);
               requests::buyItem(no);
             });
}

void BuildInstallMenu::onEnter() {
  ButtonWindow::onEnter();
  ItemInven::Instance().attach(this);
  refresh();
}

void BuildInstallMenu::onExit() {
  logLine("buildinstallexit");
  ItemInven::Instance().detach(this);
  ButtonWindow::onExit();
}

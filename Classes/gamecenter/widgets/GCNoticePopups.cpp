#include "gamecenter/widgets/GCNoticePopups.h"

#include <algorithm>

#include "core/GCTextDb.h"
#include "core/GCTextUtil.h"
#include "data/DataManager.h"
#include "engine/scene/Action.h"
#include "engine/services/SettingsStore.h"
#include "engine/ui/ScrollView.h"
#include "gamecenter/core/DimHelper.h"
#include "gamecenter/core/GCMake.h"
#include "gamecenter/widgets/GCFrame.h"
#include "gamecenter/widgets/GCPage.h"
#include "gamecenter/widgets/GCPopup.h"
#include "ui/NodeHelpers.h"

namespace {

// Text numbers
constexpr int kNotToday = 79, kNotAgain = 9, kUnderstood = 80, kClose = 172;
constexpr float kNoticeWidth = 470, kNoticeHeight = 310, kHintWidth = 256;
constexpr float kTextSize = 18;
constexpr Point kToWords{27, 0};  // from the box to tick to its words

Label* textLabel(const std::string& text, float width, HAlign alignment) {
  Label* label = Label::create(text, kTextFont, kTextSize, {width, 0}, alignment, VAlign::Top);
  if (label) label->setTextColor(kInk);
  return label;
}

// Adds a frame with the text, which scrolls when it is long. Returns the place for the buttons.
Point addNotice(Node* popup, const std::string& text) {
  EndQuestion();
  LoadPVRCCZ("gc_popup");
  const Point centre = DimHelper::Instance().Center();
  Label* label = textLabel(text, kNoticeWidth, HAlign::Left);
  if (!label) return centre;
  label->setAnchorPoint(0, 0);
  float whole = label->getContentSize().height, seen = std::min(whole, kNoticeHeight);
  Point buttons = AddFrame(popup, "gc_popup_table_notice", centre + Point{0, 20}, seen).value_or(centre);

  ScrollView* view = ScrollView::create({kNoticeWidth, seen});
  view->setPosition(centre.x - kNoticeWidth / 2, centre.y + 18 - seen / 2);
  view->setDirection(ScrollDirection::Vertical);
  view->setScrolledSize({kNoticeWidth, whole});
  view->setContentOffset({0, seen - whole});
  view->setTouchEnabled(whole > seen);
  view->addChild(label);
  popup->addChild(view);
  return buttons;
}

void remember(const std::string& key, bool hide) {
  SettingsStore::instance().setBool(key, hide);
  SettingsStore::instance().flush();
}

const std::string& designText(int no) { return DataManager::gameCenterText(no); }

}  // namespace

void GCConfirmPopup::Ok(Node* sender) {
  Ptr<Node> alive = this;
  ok_(sender);
  removeFromParent();
}

MenuItem* GCConfirmPopup::confirmButton(const std::string& text) {
  return SpriteMenuItem("gc_popup_btn_confirm", text, LabelTypeManager::Instance()->labelType11,
                        {this, &GCConfirmPopup::Ok});
}

// --- A notice

GCTextNoticePopup* GCTextNoticePopup::Popup(const std::string& text, const ItemCallback& ok) {
  return gcMake<GCTextNoticePopup>(text, ok);
}

bool GCTextNoticePopup::Init(const std::string& text, const ItemCallback& ok) {
  if (!ColorLayer::init()) return false;
  ok_ = ok;
  setOpacity(kGCDim);
  Point buttons = addNotice(this, text);
  AddMenu(this, {confirmButton(gcText(kGCOk))}, buttons);
  return true;
}

// --- A notice with "don't show again today"

GCCheckBoxNoticePopup* GCCheckBoxNoticePopup::Popup(const std::string& text, const std::string& settingKey,
                                                    const ItemCallback& ok) {
  return gcMake<GCCheckBoxNoticePopup>(text, settingKey, ok);
}

bool GCCheckBoxNoticePopup::Init(const std::string& text, const std::string& settingKey,
                                 const ItemCallback& ok) {
  if (!ColorLayer::init()) return false;
  key_ = settingKey;
  ok_ = ok;
  if (TakeNewDay(key_ + "_TIME")) remember(key_, false);
  if (SettingsStore::instance().getBool(key_)) {
    ok_(nullptr);
    runAction(Actions::removeSelf());
    return true;
  }
  setOpacity(kGCDim);
  Point buttons = addNotice(this, text);
  AddMenu(this, {confirmButton(DataManager::uiText(kClose))}, buttons + Point{181, 0});
  const Point box = buttons - Point{218, 0};
  AddTickBox(this, false, {this, &GCCheckBoxNoticePopup::ClickCheckBox}, box);
  AddText(this, designText(kNotToday), kTextSize, kInk, box + kToWords, 0, 300);
  return true;
}

void GCCheckBoxNoticePopup::ClickCheckBox(Node* sender) { remember(key_, IsTicked(sender)); }

// --- A hint

GCFlagPopup* GCFlagPopup::Popup(const std::string& text, const std::string& settingKey,
                                const ItemCallback& ok) {
  return gcMake<GCFlagPopup>(text, settingKey, ok);
}

bool GCFlagPopup::Init(const std::string& text, const std::string& settingKey, const ItemCallback& ok) {
  LoadPVRCCZ("gc_popup");
  LoadPVRCCZ("gc_common_1");
  if (!ColorLayer::init()) return false;
  key_ = settingKey;
  ok_ = ok;
  hide_ = SettingsStore::instance().getBool(key_);
  setOpacity(kGCDim);

  const Point centre = DimHelper::Instance().Center();
  Label* label = textLabel(text, kHintWidth, HAlign::Center);
  if (!label) return false;
  label->setPosition(centre + Point{0, 40});
  const auto buttons =
      AddFrame(this, "gc_popup_table_confirm", centre + Point{0, 25}, label->getContentSize().height + 50);
  if (!buttons) return false;
  addChild(label);
  AddMenu(this, {confirmButton(designText(kUnderstood))}, *buttons);

  const Point box = *buttons + Point{-105, 49};
  AddTickBox(this, hide_, {this, &GCFlagPopup::Click}, box);
  AddText(this, designText(kNotAgain), kTextSize, kInk, box + kToWords, 0, 200);
  setKeypadEnabled(true);
  return true;
}

bool GCFlagPopup::onKeyReleased(Key key) { return CloseOnBack(this, key, {this, &GCFlagPopup::Ok}); }

void GCFlagPopup::Click(Node* sender) { hide_ = IsTicked(sender); }

void GCFlagPopup::Ok(Node* sender) {
  remember(key_, hide_);
  GCConfirmPopup::Ok(sender);
}

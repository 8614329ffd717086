#include "ui/ValueTable.h"

#include "ui/MyView.h"

namespace {
constexpr const char* kNumberFont = "fonts/numw_14x18.fnt";
Sprite* icon(const char* frame) { return Sprite::createWithFrame(frame); }
}  // namespace

bool ValueTable::init(const char* frame, const std::string& font) {
  if (!initWithFrame(frame)) return false;
  const Size& size = getContentSize();
  number_ = MyView::createBMSLabel(this, "0", font, kCentre, {size.width / 2 + 7, size.height / 2});
  return number_;
}

void ValueTable::setIcon(Sprite* icon) {
  if (icon_) icon_->removeFromParent();
  icon_ = icon;
  if (icon) MyView::addChildNode(this, icon, {0, getContentSize().height / 2});
  fitNumber();
}

void ValueTable::fitNumber() {
  const float icon = icon_ ? icon_->getContentSize().width / 2 : 4;
  MyView::fitNumber(number_, getContentSize().width - icon - 8);
}

bool NumValueTable::init(const char* frame, const std::string& font, int64_t value, bool separators) {
  if (!init(frame, font)) return false;
  separators_ = separators;
  setValue(value);
  return true;
}

bool NumValueTable::initWithUSD(const char* frame, const std::string& font, float dollars, bool separators) {
  if (!init(frame, font)) return false;
  separators_ = separators;
  setValueUSD(dollars);
  return true;
}

void NumValueTable::setValue(int64_t value) {
  value_ = static_cast<double>(value);
  MyView::updateNumber(number_, value, separators_);
  fitNumber();
}

void NumValueTable::setValueUSD(float dollars) {
  value_ = dollars;
  MyView::updateNumber(number_, "%.02f$", dollars);
  fitNumber();
}

GoldMenuItemValueTable* GoldMenuItemValueTable::create(int64_t value) {
  return make<GoldMenuItemValueTable>(value);
}
bool GoldMenuItemValueTable::init(int64_t value) {
  if (!init("menuitem_valuetable.png", kNumberFont, value, true)) return false;
  setIcon(icon("menuitem_valuetableicon_gold.png"));
  return true;
}

CouponMenuItemValueTable* CouponMenuItemValueTable::create(int64_t value) {
  return make<CouponMenuItemValueTable>(value);
}
bool CouponMenuItemValueTable::init(int64_t value) {
  if (!init("menuitem_valuetable_2.png", kNumberFont, value, true)) return false;
  setIcon(icon("menuitem_valuetableicon_coupon.png"));
  return true;
}

CashMenuItemValueTable* CashMenuItemValueTable::create(float price) {
  return make<CashMenuItemValueTable>(price);
}
bool CashMenuItemValueTable::init(float price) {
  if (!init("menuitem_valuetable.png", kNumberFont, static_cast<int64_t>(price), true)) return false;
  setIcon(icon("menuitem_valuetableicon_cash.png"));
  return true;
}

CashMenuItemValueTable* CashMenuItemValueTable::createUSD(float dollars) {
  Ptr<CashMenuItemValueTable> tag(new CashMenuItemValueTable);
  if (!tag->initUSD(dollars)) return nullptr;
  keepForFrame(tag);
  return tag;
}
bool CashMenuItemValueTable::initUSD(float dollars) {
  if (!initWithUSD("menuitem_valuetable.png", kNumberFont, dollars, true)) return false;
  setIcon(icon("menuitem_valuetableicon_cash.png"));
  return true;
}

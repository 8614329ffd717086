#include "scene/GameUI.h"

#include <algorithm>

#include "app/GameCenterAdaptor.h"
#include "core/MyUtil.h"
#include "core/SoundManager.h"
#include "data/DataManager.h"
#include "engine/scene/Director.h"
#include "ui/IconFactory.h"
#include "ui/MyView.h"
#include "ui/NodeHelpers.h"

namespace {

constexpr const char* kNumbers = "fonts/numw_14x18.fnt";
constexpr Point kTopRight{1, 1};
constexpr float kBesideCaption = 54;

ClipSprite* addGauge(Node* parent, const char* frame, const Point& anchor, const Point& position) {
  ClipSprite* gauge = ClipSprite::create(frame);
  MyView::addChildNode(parent, gauge, anchor, position);
  return gauge;
}

LabelSprite* addCaptionedIcon(Node* parent, const char* frame, int textNo) {
  LabelSprite* icon = LabelSprite::createWithSpriteFrameName(
      frame, DataManager::uiText(textNo), LabelTypeManager::Instance()->labelType5, false, {45, 19});
  if (!icon) return nullptr;
  icon->setLabelPosition({8, 10});
  MyView::addChildNode(parent, icon, {0, 0.5f}, {25, parent->getContentSize().height / 2});
  return icon;
}

void showAmount(BitmapLabel* number, int64_t amount) {
  constexpr float kIcon = 22;
  MyView::updateNumber(number, amount, true);
  MyView::fitNumber(number, number->getPositionX() - kIcon);
}

}  // namespace

bool GameUI::initWithTable(const char* frame, const ItemCallback& tapped) {
  if (!Node::init()) return false;
  MenuItem* table = MyView::createMenuItem({.normal = frame}, tapped);
  if (!table) return false;
  readButtonFromRight(table);
  table->setAnchorPoint(0, 0);
  table->setPosition(0, 0);
  menu_ = Menu::create({table});
  addChild(menu_);
  setContentSize(table->getContentSize());
  return true;
}

void GameUI::setEnabled(bool enabled) {
  if (menu_) menu_->setEnabled(enabled);
}

void GameUI::celebrate(Node* icon, int particles) {
  if (!icon) return;
  const Size& size = icon->getContentSize();
  MyView::addChildNode(icon, ParticleFactory::create(particles), {0.5f, 0.5f},
                       {size.width / 2, size.height / 2});
  SoundManager::Instance().playSound(SoundManager::kAchieve, false);
}

// --- Gold and coupons

LoginUserGoldGameUI* LoginUserGoldGameUI::create() { return make<LoginUserGoldGameUI>(); }

bool LoginUserGoldGameUI::init() {
  if (!initWithTable("gameui_gold_table.png", nullptr)) return false;
  const Size size = getContentSize();
  icon_ = MyView::createSharedSprite(this, "gameui_gold_icon.png", {0, size.height / 2});
  number_ = MyView::createNumber(this, 0, kNumbers, kTopRight, {size.width - 12, size.height - 9}, true);
  set(LoginUser::Instance().getGold());
  return true;
}

void LoginUserGoldGameUI::set(int64_t gold) { showAmount(number_, gold); }
void LoginUserGoldGameUI::effect() { celebrate(icon_, ParticleFactory::kGold); }

LoginUserCouponGameUI* LoginUserCouponGameUI::create(const ItemCallback& tapped) {
  return make<LoginUserCouponGameUI>(tapped);
}

BuddyUserCouponGameUI* BuddyUserCouponGameUI::create() { return make<BuddyUserCouponGameUI>(nullptr); }

bool CouponGameUI::init(const ItemCallback& tapped) {
  const bool sells = static_cast<bool>(tapped);
  if (!initWithTable(sells ? "gameui_coupon_table_1.png" : "gameui_coupon_table_0.png", tapped)) return false;
  const Size size = getContentSize();
  icon_ = MyView::createSharedSprite(this, "gameui_coupon_icon.png", {0, size.height / 2});
  number_ = MyView::createNumber(this, 0, kNumbers, kTopRight,
                                 {size.width - (sells ? 31 : 12), size.height - 9}, true);
  set(user_.getCoupon());
  return true;
}

void CouponGameUI::set(int64_t coupons) { showAmount(number_, coupons); }
void CouponGameUI::effect() { celebrate(icon_, ParticleFactory::kCoupon); }

// --- Level

LoginUserLevelGameUI* LoginUserLevelGameUI::create() { return make<LoginUserLevelGameUI>(); }
BuddyUserLevelGameUI* BuddyUserLevelGameUI::create() { return make<BuddyUserLevelGameUI>(); }

bool LevelGameUI::init(bool showsXp) {
  if (!initWithTable("gameui_xp_table.png", nullptr)) return false;
  const Size size = getContentSize();
  menu_->setVisible(showsXp);
  if (showsXp) {
    gauge_ = addGauge(this, "gameui_xp_gauge.png", {0.5f, 0.5f}, {size.width / 2, size.height / 2});
    missingXp_ =
        MyView::createNumber(this, 0, kNumbers, kTopRight, {size.width - 12, size.height - 9}, false);
  }
  icon_ = MyView::createSharedSprite(this, "gameui_level_icon.png", {8, size.height / 2 - 3});
  if (!icon_) return false;
  readPictureFromRight(icon_);
  const Size icon = icon_->getContentSize();
  level_ =
      MyView::createNumber(icon_, 0, kNumbers, {0.5f, 0.5f}, {icon.width / 2, icon.height / 2 - 1}, false);
  if (user_.getLevel() > 0) set(user_.getLevel(), user_.getXP());
  return true;
}

void LevelGameUI::set(int level, int64_t xp) {
  MyView::updateNumber(level_, level, false);
  if (!gauge_) return;
  const LevelData* record = DataManager::Instance().getLevelData(level);
  const int64_t required = record ? record->getRequiredXp() : 0;
  const bool isLast = DataManager::Instance().isLastLevel(level);
  gauge_->setValue(isLast ? required : xp, required);
  missingXp_->setVisible(!isLast);
  MyView::updateNumber(missingXp_, std::max<int64_t>(required - xp, 0), true);
}

void LevelGameUI::effect() { celebrate(icon_, ParticleFactory::kXp); }

// --- Materials

LoginUserMaterialGameUI* LoginUserMaterialGameUI::create(const ItemCallback& tapped) {
  return make<LoginUserMaterialGameUI>(tapped);
}

bool LoginUserMaterialGameUI::init(const ItemCallback& tapped) {
  constexpr float kRoomyScreen = 820;
  const bool isNarrow = Director::instance().getWinSize().width < kRoomyScreen;
  const int columns = isNarrow ? 2 : 4;
  if (!initWithTable(isNarrow ? "gameui_material_table_2.png" : "gameui_material_table.png", tapped))
    return false;
  const Size size = getContentSize();
  storage_ = addGauge(this, isNarrow ? "gameui_material_bar_2.png" : "gameui_material_bar.png", {0.5f, 0.5f},
                      {size.width / 2, size.height / 2});
  for (int i = 0; i < 4; ++i) {
    const Point place{28 + 92 * static_cast<float>(i % columns),
                      size.height - 18 - 40 * static_cast<float>(i / columns)};
    Sprite* icon =
        MyView::createSharedSprite(this, MyUtil::createName("gameui_material_icon_%d.png", i).c_str(), place);
    if (icon) icon->setScale(0.8f);
    numbers_[i] = MyView::createNumber(this, 0, kNumbers, {0, 0.5f}, place + Point{14, 0}, true);
  }
  return true;
}

void LoginUserMaterialGameUI::onMaterialUpdate(int first, int second, int third, int fourth, int volume) {
  constexpr int kMost = 99999;
  constexpr float kRoom = 54;
  const int counts[] = {first, second, third, fourth};
  storage_->setValue(int64_t{first} + second + third + fourth, volume);
  float scale = 1;
  for (int i = 0; i < 4; ++i) {
    MyView::updateNumber(numbers_[i], std::min(counts[i], kMost), true);
    MyView::fitNumber(numbers_[i], kRoom);
    scale = std::min(scale, numbers_[i]->getScaleX());
  }
  for (BitmapLabel* number : numbers_) number->setScale(scale);
}

// --- Pollution and popularity

void HundredsAchievement::update(int value) {
  const int hundred = value / 100;
  if (hundred == hundred_) return;
  hundred_ = hundred;
  if (value >= 100 && value <= 1000) GameCenterAdaptor::UnlockAchievement(firstNo_ + hundred - 1);
}

LoginUserPollutionGameUI* LoginUserPollutionGameUI::create(const ItemCallback& tapped) {
  return make<LoginUserPollutionGameUI>(tapped);
}

bool LoginUserPollutionGameUI::init(const ItemCallback& tapped) {
  if (!initWithTable("gameui_pollution_table.png", tapped)) return false;
  const Size size = getContentSize();
  gauge_ = addGauge(this, "gameui_pollution__gauge.png", {0.5f, 0.5f}, {size.width / 2, size.height / 2});
  addCaptionedIcon(this, "gameui_pollution_icon.png", 92);
  number_ = MyView::createNumber(this, 0, kNumbers, {1, 0.5f}, {size.width - 12, size.height / 2 - 1}, true);
  return true;
}

void LoginUserPollutionGameUI::onPollutionUpdate(int pollution, int disinfection) {
  const int margin = disinfection - pollution;
  gauge_->setValue(pollution, disinfection);
  achievement_.update(margin);
  MyView::updateNumber(number_, margin, true);
  MyView::fitNumber(number_, kBesideCaption);
}

LoginUserPopularGameUI* LoginUserPopularGameUI::create(const ItemCallback& tapped) {
  return make<LoginUserPopularGameUI>(tapped);
}

bool LoginUserPopularGameUI::init(const ItemCallback& tapped) {
  if (!initWithTable("gameui_popular_table.png", tapped)) return false;
  const Size size = getContentSize();
  for (int i = 0; i < 2; ++i) {
    icons_[i] = addCaptionedIcon(this, MyUtil::createName("gameui_popular_icon_%d.png", i).c_str(), 93 + i);
    numbers_[i] =
        MyView::createNumber(this, 0, kNumbers, {1, 0.5f}, {size.width - 12, size.height / 2 - 1}, false);
  }
  showMode(0);
  return true;
}

void LoginUserPopularGameUI::onPopularUpdate(int maxPopular, int customerTime) {
  achievement_.update(maxPopular);
  MyView::updateNumber(numbers_[0], maxPopular, true);
  MyView::updateNumber(numbers_[1], customerTime < 1 ? 0 : 3600 / customerTime, true);
  for (BitmapLabel* number : numbers_) MyView::fitNumber(number, kBesideCaption);
}

void LoginUserPopularGameUI::showMode(int mode) {
  mode_ = mode;
  for (int i = 0; i < 2; ++i) {
    if (icons_[i]) icons_[i]->setVisible(i == mode);
    numbers_[i]->setVisible(i == mode);
  }
}

// --- Followers

BuddyUserFollowerGameUI* BuddyUserFollowerGameUI::create() { return make<BuddyUserFollowerGameUI>(); }

bool BuddyUserFollowerGameUI::init() {
  if (!Node::init()) return false;
  MyView::createSharedSprite(this, "gameui_follower_icon.png", {-29, 0});
  number_ = MyView::createNumber(this, 0, "fonts/numw_22x30.fnt", {0, 0.5f}, {0, 0}, false);
  return true;
}

void BuddyUserFollowerGameUI::onFollowerUpdate(int count) { MyView::updateNumber(number_, count, false); }

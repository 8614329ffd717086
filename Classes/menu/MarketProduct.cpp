#include "menu/MarketProduct.h"

#include "core/DownFileUtils.h"
#include "core/ObjectKinds.h"
#include "core/TextFormat.h"
#include "data/AwardManager.h"
#include "data/DataManager.h"
#include "data/User.h"
#include "menu/CashShop.h"
#include "scene/Game.h"
#include "ui/IconFactory.h"
#include "ui/MyView.h"
#include "ui/ValueTable.h"

namespace {

constexpr Point kTitle{90, 224}, kPicture{90, 148}, kStamp{90, 101}, kLock{90, 107}, kMark{33, 192},
    kBonus{136, 100}, kEffects{90, 64}, kCount{90, 46}, kPrice{98, 46}, kLowPrice{98, 28};
constexpr Color kWhite{255, 255, 255};
constexpr int kCompletedText = 196, kBonusText = 232;
constexpr int kLevelText = 900, kSizeBeforeText = 901, kOwnedText = 902;
enum { kByLevel, kByUnlock };  // values of `getLimitedType`: a level or a mission unlocks the product

using State = MarketProduct::State;

State stateOf(const FixedObjData& object) {
  const int opener = object.getLimitedType();
  const bool waitsForLevel =
      opener == kByLevel && LoginUser::Instance().getLevel() < object.getEnabledLevel();
  const bool open = opener == kByLevel    ? !waitsForLevel
                    : opener == kByUnlock ? ScriptMenuManager::Instance().has(object.getNo())
                                          : false;
  State state;
  const Game* game = Game::getInstance();
  if (open && object.getIsUnique() && game) {
    state.soldOut = game->isUniqueFixedObjectHave(object.getNo());
    state.buyable =
        !state.soldOut && (object.getNo() != ObjectNo::Restaurant || game->isStoreMissionOpened());
  } else {
    state.buyable = open;
  }
  if (!state.soldOut && !state.buyable && opener <= kByUnlock)
    state.lock = waitsForLevel ? object.getEnabledLevel() : 0;
  return state;
}

State stateOf(const AreaExpandData& expand) {
  const LoginUser& player = LoginUser::Instance();
  const int reached = player.getAreaExpandLevel(expand.getType());
  State state;
  state.completed = expand.getLevel() <= reached;
  state.buyable = expand.getLevel() == reached + 1 && player.getLevel() >= expand.getEnabledLevel();
  if (!state.completed && !state.buyable && expand.getLimitedType() <= kByUnlock) {
    const bool waitsForLevel =
        expand.getLimitedType() == kByLevel && player.getLevel() < expand.getEnabledLevel();
    state.lock = waitsForLevel ? expand.getEnabledLevel() : 0;
  }
  return state;
}

void addLock(Sprite* card, int level) {
  Sprite* cover = MyView::createSharedSprite(card, "marketmenu_itemtable_d.png", {0, 0}, {0, 0});
  cover->setOpacity(128);
  Sprite* lock = MyView::createSharedSprite(cover, "menuitem_lock.png", kLock);
  if (level < 1) return;
  BitmapLabel* number = MyView::createNumber(cover, "fonts/numw_16x20.fnt", {0, 0.5f}, kLock, "N^%d", level);
  MyView::fitNumber(number, 84);
  lock->setPositionX(kLock.x - (4 + number->getBoundingBox().size.width) / 2);
  number->setPositionX(lock->getPosition().x + lock->getContentSize().width / 2 + 4);
}

void addState(Sprite* card, const State& state) {
  if (state.lock >= 0) addLock(card, state.lock);
  if (state.soldOut) MyView::createSharedSprite(card, "menuitem_soldout.png", kStamp);
  if (!state.completed) return;
  LabelSprite* stamp =
      LabelSprite::createWithSpriteFrameName("menuitem_completed.png", DataManager::uiText(kCompletedText),
                                             LabelTypeManager::Instance()->labelType5, false, {80, 22});
  stamp->setLabelRotation(-15);
  MyView::addChildNode(card, stamp, kStamp);
}

void addEffects(Sprite* card, const FixedObjData& object) {
  constexpr const char* kFont = "fonts/numb_10x14.fnt";
  float aside = 0;
  const std::pair<const char*, int> properties[] = {
      {"G^%d", object.getPollution()}, {"H^%d", object.getPurify()}, {"I^%d", object.getPopularity()}};
  for (const auto& [format, value] : properties) {
    if (value < 1) continue;
    aside = 33;
    MyView::fitNumber(
        MyView::createNumber(card, kFont, format, value, kCentre, kEffects - Point{aside, 0}, false), 62);
    break;
  }
  MyView::createNumber(card, kFont, "F^%d", object.getRewardXp(), kCentre, kEffects + Point{aside, 0}, false);
}

Sprite* createObjectCard(int no) {
  const FixedObjData* object = DataManager::Instance().getFixedObjData(no);
  if (!object) return nullptr;
  Sprite* result = card::create(object->getName(), IconFactory::createFixedObjectIcon(no, 0.9f));
  addEffects(result, *object);
  card::addPrice(result, object->getCostType(), object->getCost(), kLowPrice);
  addState(result, stateOf(*object));
  card::addMark(result, object->getMarkType());
  return result;
}

Sprite* createExpandCard(int no) {
  const AreaExpandData* expand = DataManager::Instance().getAreaExpandData(no);
  if (!expand) return nullptr;
  Sprite* result = card::create(expand->getName(), IconFactory::createAreaExpandIcon(no, 1));
  card::addPrice(result, expand->getCostType(), expand->getCost(), kPrice);
  addState(result, stateOf(*expand));
  return result;
}

Sprite* createStoredCard(int no, int count) {
  const FixedObjData* object = DataManager::Instance().getFixedObjData(no);
  if (!object) return nullptr;
  Sprite* result = card::create(object->getName(), IconFactory::createFixedObjectIcon(no, 1));
  MyView::createNumber(result, "fonts/numw_22x30.fnt", "*%d", count, kCentre, kCount, false);
  return result;
}

}  // namespace

MarketProduct::State MarketProduct::getState() const {
  const DataManager& data = DataManager::Instance();
  if (type == kObject) {
    if (const FixedObjData* object = data.getFixedObjData(no)) return stateOf(*object);
  } else if (type == kExpand) {
    if (const AreaExpandData* expand = data.getAreaExpandData(no)) return stateOf(*expand);
  }
  return {};
}

std::string MarketProduct::getObstacle() const {
  const State state = getState();
  if (state.buyable) return "";
  if (state.soldOut || state.completed) return DataManager::text(kOwnedText);
  if (state.lock > 0) return fillText(DataManager::text(kLevelText), {state.lock});
  if (type == kExpand) return DataManager::text(kSizeBeforeText);
  const FixedObjData* object = DataManager::Instance().getFixedObjData(no);
  return object ? object->getReqItemHint() : "";
}

Sprite* MarketProduct::createCard() const {
  switch (type) {
    case kObject:
      return createObjectCard(no);
    case kExpand:
      return createExpandCard(no);
    case kCharge:
      return card::createCharge(no, "menuitem_bonustable.png");
    case kStoredObject:
      return createStoredCard(no, count);
    case kOfferWall:
      return card::create(
          "", Sprite::create(DownFileUtils::Instance().getFixedFullPath("images/event/event_tnk.png")));
  }
  return nullptr;
}

Sprite* card::create(const std::string& title, Sprite* picture) {
  Sprite* card = Sprite::createWithFrame("marketmenu_itemtable.png");
  MyView::createSLabel(card, title, kTextFont, 15, kCentre, kTitle,
                       {MarketProduct::kCardSize.width - 34, 24});
  if (picture) MyView::addChildNode(card, picture, kPicture);
  return card;
}

Sprite* card::createCharge(int no, const char* bonusPicture) {
  const ChargeData* charge = DataManager::Instance().getChargeData(no);
  if (!charge) return nullptr;
  Sprite* result = create(DataManager::chargeName(*charge), IconFactory::createChargeIcon(no, 1));
  const CashPrice price = priceOf(*charge);
  addPrice(result, price.inDollars ? 3 : 2, price.amount, kPrice);
  if (charge->getBonusPct() < 1) return result;
  Sprite* badge = MyView::createSharedSprite(result, bonusPicture, kBonus);
  const Size size = badge->getContentSize();
  MyView::createSLabel(badge, DataManager::uiText(kBonusText), kTextFont, 12, kCentre,
                       {size.width / 2, size.height / 2 + 8}, {size.width - 22, 18})
      ->setTextColor(kWhite);
  MyView::createSLabel(badge, fillText("+%d%%", {charge->getBonusPct()}), kCaptionFont, 15, kCentre,
                       {size.width / 2, size.height / 2 - 7})
      ->setTextColor(kWhite);
  return result;
}

void card::addMark(Sprite* card, int mark) {
  static const char* const kMarks[] = {"menuitem_mark_new.png", "menuitem_mark_hot.png",
                                       "menuitem_mark_event.png", "menuitem_mark_sale.png"};
  if (mark >= 1 && mark <= 4) MyView::createSharedSprite(card, kMarks[mark - 1], kMark);
}

void card::addPrice(Sprite* card, int kind, double price, const Point& position) {
  Node* tag = nullptr;
  if (kind == 0) tag = GoldMenuItemValueTable::create(static_cast<int64_t>(price));
  if (kind == 1) tag = CouponMenuItemValueTable::create(static_cast<int64_t>(price));
  if (kind == 2) tag = CashMenuItemValueTable::create(static_cast<float>(price));
  if (kind == 3) tag = CashMenuItemValueTable::createUSD(static_cast<float>(price));
  if (tag) MyView::addChildNode(card, tag, position);
}

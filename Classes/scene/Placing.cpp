#include "scene/Placing.h"

#include <algorithm>
#include <limits>

#include "core/Contract.h"
#include "core/ObjectKinds.h"
#include "core/SoundManager.h"
#include "core/TextFormat.h"
#include "data/DataManager.h"
#include "data/Inven.h"
#include "popup/RemovalWarnings.h"
#include "popup/TextPopups.h"
#include "protocol/ObjectActions.h"
#include "scene/Game.h"
#include "scene/Windows.h"
#include "world/AreaFarm.h"
#include "world/AreaStore.h"
#include "world/FixedObjectChair.h"
#include "world/FixedObjectCook.h"
#include "world/FixedObjectCounter.h"
#include "world/FixedObjectKeepTable.h"

namespace {

constexpr int kNoJettyHere = 415, kNoRoom = 416;  // numbers of popups

void play(int sound) { SoundManager::Instance().playSound(sound, false); }

void setMode(Game& game, int mode) {
  game.getCurrentArea()->setState(mode);
  game.refreshUI();
  Input::instance().noteChange();
}

// --- Can the player get the object, and place it here?

enum class Check {
  Ok,
  Blocked,
  NoRoom,
  NoGold,
  NoCoupons,
  NoneStored,
  TooDirty,
  CookTablesFull,
  KeepTablesFull
};

Check checkPurchase(const Game& game, const FixedObject& object) {
  const FixedObjData& data = object.getData();
  const User& player = LoginUser::Instance();
  if (object.getIsFromStorage()) {
    if (!ObjectInven::Instance().is(object.getNo())) return Check::NoneStored;
  } else if (data.getCostType() == CostType::Coupons && player.getCoupon() < data.getCost()) {
    return Check::NoCoupons;
  } else if (data.getCostType() == CostType::Gold && player.getGold() < data.getCost()) {
    return Check::NoGold;
  }
  if (data.getAreaType() == Area::kFarm) {
    const AreaFarm* farm = game.getFarm();
    const bool dirty =
        data.getPollution() > 0 && farm->getPollution() + data.getPollution() > farm->getPurify();
    return dirty ? Check::TooDirty : Check::Ok;
  }
  if (isCookTable(data.getType()) && game.getStore()->isFullCookTable()) return Check::CookTablesFull;
  if (isKeepTable(data.getType()) && game.getStore()->isFullKeepTable()) return Check::KeepTablesFull;
  return Check::Ok;
}

Check check(const Game& game, const FixedObject& object) {
  return object.getIsPlaceEnabled() ? checkPurchase(game, object) : Check::Blocked;
}

void explainFullKeepTables(Game& game) {
  const DataManager& data = DataManager::Instance();
  const int popularity = LoginUser::Instance().getMaxPopular();
  const int next = data.getPopularDataNextKeepTableLimitPopular(popularity);
  const int extra =
      data.getPopularDataKeepTableLimitNum(next) - data.getPopularDataKeepTableLimitNum(popularity);
  game.addChild(
      KeepTableFullPopup::create(&game, &game, next, extra, popularity >= data.getPopularDataMaxPopular()));
}

void explain(Game& game, Check refusal, const FixedObject& object) {
  Windows& windows = game.windows();
  switch (refusal) {
    case Check::Ok:
      return;
    case Check::Blocked:
    case Check::NoRoom:
      if (object.getData().getType() == ObjectKind::FishingPlace) return windows.openNotice(kNoJettyHere);
      if (refusal == Check::NoRoom) return windows.openNotice(kNoRoom);
      return play(SoundManager::kWarning);
    case Check::NoGold:
      return windows.openNotice(300);
    case Check::NoCoupons:
      return game.addChild(CouponLackPopup::create(&game, &game));
    case Check::NoneStored: {
      const PopupData* row = DataManager::Instance().getPopupData(304);
      const std::string& name = object.getData().getName();
      return windows.open(Windows::kNotice,
                          row ? PopupOld::create(304, name, fillText(row->getText(), {name})) : nullptr);
    }
    case Check::TooDirty:
      return windows.openNotice(402);
    case Check::CookTablesFull:
      return windows.openNotice(600);
    case Check::KeepTablesFull:
      return explainFullKeepTables(game);
  }
}

// --- New objects

bool isInTheWay(const AreaStore& store, const FixedObject& object) {
  auto covers = [&](const Point& tile) {
    const Point way = object.getTileCoordinate() - tile;
    return way.x >= 0 && way.x < static_cast<float>(object.getData().getWidth()) && way.y >= 0 &&
           way.y < static_cast<float>(object.getData().getHeight());
  };
  for (const AreaStore::Door* door : {store.getWayIn(), store.getWayOut()}) {
    if (door && covers(door->inside)) return true;
  }
  for (const FixedObject* other : store.getFixedObjects(FixedObject::kField)) {
    const auto* stove = dynamic_cast<const FixedObjectCook*>(other);
    if (stove && stove != &object && std::ranges::any_of(stove->getFront(), covers)) return true;
  }
  return std::ranges::any_of(store.getEnableCounterArray(), [&](const WeakPtr<FixedObjectCounter>& counter) {
    return counter &&
           (covers(counter->getEmployeeTileCoordinate()) || covers(counter->getGuestTileCoordinate()));
  });
}

// How many tiles behind an object of this kind are hidden, because the object is tall.
int shadeOf(int kind) {
  if (isHouse(kind) || kind == ObjectKind::FruitTree) return 3;
  return isCookTable(kind) || isKeepTable(kind) || isStaff(kind) || kind == ObjectKind::BottomDecoration ? 2
                                                                                                         : 0;
}

// Whether `front` hides more than a quarter of the tiles that `back` stands on.
bool hides(const FixedObject& front, const FixedObject& back) {
  const Point way = front.getTileCoordinate() - back.getTileCoordinate();
  const int shade = shadeOf(front.getData().getType());
  const int width = back.getData().getWidth(), height = back.getData().getHeight();
  const auto covers = [&](int x, int y, int step) {
    const int right = static_cast<int>(way.x) + x - step, bottom = static_cast<int>(way.y) + y - step;
    return right >= 0 && right < front.getData().getWidth() && bottom >= 0 &&
           bottom < front.getData().getHeight();
  };
  int hidden = 0;
  for (int x = 0; x < width; ++x) {
    for (int y = 0; y < height; ++y) {
      int step = 1;
      while (step <= shade && !covers(x, y, step)) ++step;
      if (step <= shade) ++hidden;
    }
  }
  return hidden * 4 > width * height;
}

bool isBehindOrBefore(const Area& area, const FixedObject& object) {
  return std::ranges::any_of(area.getFixedObjects(FixedObject::kField), [&](const FixedObject* other) {
    const int kind = other->getData().getType();
    const bool isTapped = isField(kind) || isCookTable(kind) || isKeepTable(kind);
    return other != &object && (hides(*other, object) || (isTapped && hides(object, *other)));
  });
}

bool isInACrowd(const Area& area, const FixedObject& thing) {
  constexpr float kMoreRoom = 5;
  const float room = thing.getData().getIsStaff() ? 3 : 4;
  return std::ranges::any_of(area.getFixedObjects(FixedObject::kField), [&](const FixedObject* other) {
    const bool gathers = other->getData().getType() == ObjectKind::SellTable || other->getData().getIsStaff();
    return other != &thing &&
           other->getTileCoordinate().distance(thing.getTileCoordinate()) < (gathers ? kMoreRoom : room);
  });
}

bool isCovered(const Area& area, const FixedObject& tile) {
  const Point place = tile.getTileCoordinate();
  return std::ranges::any_of(area.getFixedObjects(FixedObject::kField), [&](const FixedObject* thing) {
    const Point way = thing->getTileCoordinate() - place;
    return way.x >= 0 && way.y >= 0 && way.x < static_cast<float>(thing->getData().getWidth()) &&
           way.y < static_cast<float>(thing->getData().getHeight());
  });
}

bool lacksRoom(const Area& area, const FixedObject& object) {
  if (const auto* stove = dynamic_cast<const FixedObjectCook*>(&object)) return !stove->isFrontFree();
  const auto* counter = dynamic_cast<const FixedObjectCounter*>(&object);
  return counter && !(area.isBlankedTile(counter, counter->getEmployeeTileCoordinate()) &&
                      area.isBlankedTile(counter, counter->getGuestTileCoordinate()));
}

bool isGoodPlace(const Area& area, const FixedObject& object) {
  const FixedObjData& data = object.getData();
  if (object.getFixedType() == FixedObject::kBottomTile) return !isCovered(area, object);
  if (object.getFixedType() != FixedObject::kField) return true;
  const auto* store = dynamic_cast<const AreaStore*>(&area);
  if (store && (isInTheWay(*store, object) || lacksRoom(area, object))) return false;
  if (const auto* chair = dynamic_cast<const FixedObjectChair*>(&object))
    return chair->directionToTable() >= 0;
  if (isBehindOrBefore(area, object)) return false;
  const bool wantsRoom = isStaff(data.getType()) || data.getType() == ObjectKind::Table;
  return !wantsRoom || !isInACrowd(area, object);
}

// The best places for stoves and buffets are along the walls, so that guests have the middle.
enum Quality { kPossible, kGood, kBest };
Quality judge(const Area& area, const FixedObject& object) {
  if (!isGoodPlace(area, object)) return kPossible;
  const int kind = object.getData().getType();
  return (isCookTable(kind) || isKeepTable(kind)) && !object.isAtItsWall() ? kGood : kBest;
}

// Moves a new object to the nearest of the best free places. Returns false when there is no room.
bool findPlace(Area& area, FixedObject& object) {
  if (object.getIsPlaceEnabled() && judge(area, object) == kBest) return true;
  const Point middle = object.getTileCoordinate();
  Point nearest = middle;
  float shortest = std::numeric_limits<float>::max();
  Quality best = kPossible;
  for (int x = object.getData().getWidth() - 1; x < area.getMapWidth(); ++x) {
    for (int y = object.getData().getHeight() - 1; y < area.getMapHeight(); ++y) {
      const Point tile{static_cast<float>(x), static_cast<float>(y)};
      const float way = tile.distance(middle);
      if (best == kBest && way >= shortest) continue;
      object.setPositionWithTileCoordinate(object.getPosition(), tile);
      if (!area.isEnableSpace(&object) && !object.findUnderObject()) continue;
      const Quality quality = judge(area, object);
      if (quality < best || (quality == best && way >= shortest)) continue;
      best = quality;
      nearest = tile;
      shortest = way;
    }
  }
  area.setFixedObjectPositionWithCheck(&object, area.calcPositionFromTile(nearest), nearest);
  return object.getIsPlaceEnabled();
}

bool findRoom(Area& area, FixedObject& object) {
  bool found = findPlace(area, object);
  // Tries the other wall, too, and turns the object back when that wall is also full.
  for (int turns = 0; turns < 2 && !found && object.isHanging(); ++turns) {
    object.setDirection(1 - object.getDirection());
    found = findPlace(area, object);
  }
  if (const auto* chair = dynamic_cast<const FixedObjectChair*>(&object))
    object.setDirection(chair->directionToTable());
  return found;
}

void goToItsKind(Area& area, FixedObject& object) {
  const int kind = object.getData().getType();
  const auto& things = area.getFixedObjects(FixedObject::kField);
  const auto last = std::find_if(things.rbegin(), things.rend(), [&](const FixedObject* other) {
    const int its = other->getData().getType();
    return other != &object &&
           ((isCookTable(kind) && isCookTable(its)) || (isKeepTable(kind) && isKeepTable(its)));
  });
  if (last == things.rend()) return;
  const Point tile = (*last)->getTileCoordinate();
  area.setFixedObjectPositionWithCheck(&object, area.calcPositionFromTile(tile), tile);
}

void offerCopy(Game& game, const FixedObject& placed) {
  Area* area = game.getCurrentArea();
  FixedObject* copy = game.createFixedObjectWithObjectKey(placed.getNo(), 0, placed.getIsFromStorage());
  if (!copy || checkPurchase(game, *copy) != Check::Ok) return placing::end(game);
  copy->setDirection(placed.getDirection());
  Input::instance().noteChange();
  area->insertFixedObject(copy, placed.getTileCoordinate());
  if (!findRoom(*area, *copy)) return placing::end(game);
  area->bringIntoView(*copy);
  placing::refreshOffer(game);
}

void confirmPlace(Game& game, FixedObject* object) {
  const Check refusal = check(game, *object);
  if (refusal != Check::Ok) return explain(game, refusal, *object);
  play(SoundManager::kButton);
  object->setIsBuyEnabled(true);  // the object may still be red from the last `refreshOffer`
  const Ptr<FixedObject> placed = object;
  actions::install(object, object->findUnderObject());
  if (placed->getData().getIsUnique()) return placing::end(game);
  offerCopy(game, *placed);
}

void fillArea(Game& game, FixedObject* object) {
  const int64_t cost = object->getCostForAllInstall();
  const int type = object->getData().getCostType();
  if (cost <= LoginUser::Instance().getCost(type) || cost < 1) return actions::installAll(object);
  if (type == CostType::Gold) return game.addChild(GoldLackPopup::create(&game, &game));
  game.addChild(CouponLackPopup::create(&game, &game));
}

void askFillArea(Game& game, FixedObject* object) {
  const int64_t cost = object->getCostForAllInstall();
  if (cost < 1) return actions::installAll(object);
  Popup* question = nullptr;
  if (object->getData().getCostType() == CostType::Coupons)
    question = ObjectAllInstallCheckCouponPopup::create(&game, nullptr, cost);
  else
    question = ObjectAllInstallCheckGoldPopup::create(&game, nullptr, cost);
  object->setCtrEnabled(question == nullptr);
  Popup::ask(&game, question, [&game, object = WeakPtr(object)](int button) {
    if (object) object->setCtrEnabled(true);
    if (button != Popup::kYes) return game.checkNotify();
    if (object) fillArea(game, object.get());
  });
}

// --- Selling and putting away

// Sells or stores the object that the player is moving. If the area has another copy of the object, the
// player can then move that copy.
void remove(Game& game, void (*act)(FixedObject*)) {
  Area* area = game.getCurrentArea();
  const Ptr<FixedObject> object = area->getEditedFixedObject();
  if (!object) return;
  area->placeEditedFixedObject(object);
  act(object);
  FixedObject* next = area->findFixedObjectNear(object);
  if (next) return placing::edit(game, next);
  placing::select(game);
}

void store(Game& game) { remove(game, actions::putAway); }

void askSell(Game& game) {
  const FixedObject* object = game.getCurrentArea()->getEditedFixedObject();
  if (!object) return;
  Popup::ask(&game, ObjectSellCheckPopup::create(&game, nullptr, object->getNo()), [&game](int button) {
    if (button == Popup::kYes) return remove(game, actions::sell);
    game.checkNotify();
  });
}

struct Removal {
  void (*start)(Game&);
  int firstWarning;    // number of the popup for a field; the next two numbers are for a stove and a buffet
  int unsettledSales;  // number of the popup for a buffet whose income has not been collected
};
constexpr Removal kSelling{askSell, 405, 604}, kStoring{store, 408, 605};

void startRemoval(Game& game, const FixedObject& object, const Removal& removal) {
  const FixedObjData& data = object.getData();
  int warning = -1;
  if (isField(data.getType())) warning = 0;
  if (isCookTable(data.getType())) warning = 1;
  if (const auto* table = dynamic_cast<const FixedObjectKeepTable*>(&object)) {
    warning = 2;
    if (table->getSellFoodNum() > 0)
      return game.addChild(Popup::create(&game, &game, removal.unsettledSales));
  }
  if (warning < 0 || ObjectRemoveWarningPopup::IsNotSeeAgain(warning)) return removal.start(game);
  Popup::ask(&game, ObjectRemoveWarningPopup::create(&game, nullptr, removal.firstWarning + warning),
             [&game, start = removal.start](int button) {
               if (button == Popup::kOk) return start(game);
               game.checkNotify();
             });
}

}  // namespace

void placing::insert(Game& game, FixedObject* object) {
  game.endObjectStateWindow();
  if (!object) return;
  end(game);
  const int type = object->getData().getAreaType();
  if (type == Area::kStore && !game.getIsStore())
    return game.startMarketMenuWithFixedObjectNo(ObjectNo::Restaurant);
  if (type != game.getCurrentAreaType()) game.switchArea(type);
  Area* area = game.getCurrentArea();
  area->insertFixedObject(object);
  goToItsKind(*area, *object);
  const Check refusal = findRoom(*area, *object) ? checkPurchase(game, *object) : Check::NoRoom;
  if (refusal == Check::NoRoom || refusal == Check::CookTablesFull || refusal == Check::KeepTablesFull) {
    const Ptr<FixedObject> refused = object;
    area->uninsertFixedObject();
    select(game);  // so that the player can make room, as the notice says
    return explain(game, refusal, *refused);
  }
  area->bringIntoView(*object);
  setMode(game, Area::kInsert);
  explain(game, refusal, *object);
}

void placing::refreshOffer(const Game& game) {
  if (FixedObject* offered = game.getCurrentArea()->getInsertedFixedObject())
    offered->setIsBuyEnabled(checkPurchase(game, *offered) == Check::Ok);
}

void placing::select(Game& game) { setMode(game, Area::kSelect); }

void placing::edit(Game& game, FixedObject* object) {
  Area* area = game.getCurrentArea();
  area->editFixedObject(object);
  area->bringIntoView(*object);
  setMode(game, Area::kEdit);
}

void placing::end(Game& game) {
  Area* area = game.getCurrentArea();
  if (area->getState() == Area::kNormal) return;
  if (area->getInsertedFixedObject()) area->uninsertFixedObject();
  area->uneditFixedObject();
  area->moveBack();
  setMode(game, Area::kNormal);
}

void placing::cancel(Game& game) {
  play(game.getCurrentArea()->getState() == Area::kInsert ? SoundManager::kButton : SoundManager::kMenuClose);
  end(game);
}

void placing::confirmMove(Game&, FixedObject* object) {
  if (!object->getIsPlaceEnabled()) return play(SoundManager::kWarning);
  if (FixedObject* under = object->findUnderObject()) return actions::change(object, under);
  actions::edit(object);
}

void placing::pressed(Game& game, FixedObject* object, int tag) {
  Area* area = game.getCurrentArea();
  switch (tag) {
    case ObjectMenu::kPlace:
      return confirmPlace(game, object);
    case ObjectMenu::kCancel:
      play(SoundManager::kMenuClose);
      end(game);
      return game.windows().openMarket(area->getType());
    case ObjectMenu::kTurn:
    case ObjectMenu::kTurnMoved:
      play(SoundManager::kButton);
      return object->rotate();
    case ObjectMenu::kFillArea:
      return askFillArea(game, object);
    case ObjectMenu::kMove:
      return confirmMove(game, object);
    case ObjectMenu::kCancelMove:
      play(SoundManager::kMenuClose);
      area->uneditFixedObject();
      return select(game);
    case ObjectMenu::kSell:
      return startRemoval(game, *object, kSelling);
    case ObjectMenu::kPutAway:
      return startRemoval(game, *object, kStoring);
  }
}

// Moves, turns, sells and puts away placed objects.
#include "app/LocalPushManager.h"
#include "core/Contract.h"
#include "data/User.h"
#include "engine/base/Log.h"
#include "engine/base/Value.h"
#include "protocol/GameRequest.h"
#include "protocol/ObjectAction.h"
#include "protocol/ObjectActions.h"
#include "protocol/PlacedObjects.h"
#include "protocol/Rewards.h"
#include "scene/Game.h"
#include "world/Area.h"

namespace {

constexpr int kSoldOutFirst = 604, kStoreEmptyFirst = 605;  // numbers of popups

void putDown(FixedObject* object, const Point& tile, int direction) {
  Area* area = object->getArea();
  object->setDirection(direction);
  object->setPositionWithTileCoordinate(area->calcPositionFromTile(tile), tile);
  object->setIsPlaceEnabled(true);
  object->backup();
  // The player may have ended the move before the answer came.
  if (area->getEditedFixedObject() != object) {
    object->reorder2(object->calcZOrder());
    return area->refreshAStarMapAll();
  }
  area->placeEditedFixedObject(object);
  area->setState(Area::kSelect);
  Game::getInstance()->refreshUI();
}

void sendMove(const char* endpoint, FixedObject* object, FixedObject* under) {
  const Point tile = object->getTileCoordinate();
  const int direction = object->getDirection();
  std::map<std::string, Json::Value> fields = objectFields(*object);
  fields["new_x"] = static_cast<int>(tile.x);
  fields["new_y"] = static_cast<int>(tile.y);
  fields["new_direct"] = direction;
  if (under) {
    fields["put_object_no"] = under->getNo();
    fields["put_object_key"] = under->getObjectKey();
  }
  const Ptr<FixedObject> moved = object, replaced = under;
  // If the server refuses, the replaced object comes back when the player taps the refresh button.
  if (replaced) replaced->getArea()->unplaceFixedObject(replaced, true);
  moved->setCtrEnabled(false);
  const auto release = [moved] { moved->setCtrEnabled(true); };
  const GameRequest request{
      .endpoint = endpoint, .fields = fields, .busy = Busy::WheelOver, .ended = release};
  GameRequest::send(request, [=](int result, const Json::Value& answer) {
    if (result != Result::Ok) return offerRefresh(result);
    const Point stored(Value::integer(answer, "x"), Value::integer(answer, "y"));
    if (stored != tile) assertLine("moved to another place");
    if (replaced) putIntoInventory(*replaced);
    putDown(moved, tile, direction);
  });
}

void leaveArea(FixedObject* object, const Json::Value& answer) {
  LocalPushManager::Instance().unset(object->getObjectKey());
  object->getArea()->unplaceFixedObject(object, true);
  updatePopularity(*object, answer);
  storeCounts(answer);
}

}  // namespace

void actions::edit(FixedObject* object) { sendMove("edit_object.php", object, nullptr); }
void actions::change(FixedObject* object, FixedObject* under) {
  if (!under->getRequest().isPending()) sendMove("change_object.php", object, under);
}

void actions::sell(FixedObject* object) {
  ObjectAction action{
      .endpoint = "sell_object.php", .refusalPopups = {{7, kSoldOutFirst}}, .refused = saysNothing};
  action.done = [=](const Json::Value& answer) {
    const int64_t gold = Value::number(answer, "reward_gold");
    if (gold != object->getData().getSellCostGold()) assertLine("sold for another price");
    addGold(gold);
    leaveArea(object, answer);
  };
  send(object, action);
}

void actions::putAway(FixedObject* object) {
  ObjectAction action{.endpoint = "put_inven.php", .refusalPopups = {{8, kStoreEmptyFirst}}};
  action.done = [=](const Json::Value& answer) {
    ObjectInven::Instance().add(Value::integer(answer, "object_no"), 1);
    leaveArea(object, answer);
  };
  send(object, action);
}

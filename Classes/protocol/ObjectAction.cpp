#include "protocol/ObjectAction.h"

#include "data/User.h"
#include "engine/base/Value.h"
#include "platform/PlatformCalls.h"
#include "protocol/GameHttpClientHelper.h"
#include "protocol/GameRequest.h"
#include "protocol/GameRequests.h"
#include "protocol/Rewards.h"
#include "scene/Game.h"
#include "world/FixedObject.h"

namespace {

// The answer has waited for the bar.
void apply(const ObjectAction& action, const Json::Value& answer) {
  const int result = Value::integer(answer, "result");
  if (result == 1) return action.done(answer);
  action.refused(result);
}

void receive(FixedObject* object, const ChangeKey& change, const ObjectAction& action,
             const HttpResponse& response) {
  int code = 0;
  Json::Value answer;
  const int key = static_cast<int>(change.value());
  const bool isAwaited = object && object->getKey() == key;  // else it has been undone: too late an answer
  const bool isLost = !GameHttpClientHelper::ParseData(response, code, answer) || !isAwaited;
  if (isLost) change.lost();
  const bool leavesDoubt = !isLost && change.answered();
  const Game* game = Game::getInstance();
  if (!game || game->getState() == Game::kLeaving) return;
  if (isLost) {
    if (isAwaited) object->getRequest().fail();
    if (action.refreshWhenLost) offerRefresh(0);
    return;
  }
  if (!checkResult(Value::integer(answer, "result")) || Value::integer(answer, "key") != key) return;
  object->getRequest().answer(answer,
                              [action](FixedObject&, const Json::Value& kept) { apply(action, kept); });
  if (leavesDoubt) askTotals();
}

}  // namespace

std::map<std::string, Json::Value> objectFields(const FixedObject& object) {
  return {{"object_key", object.getObjectKey()}, {"object_no", object.getNo()}};
}

void send(FixedObject* object, const ObjectAction& action) {
  if (object->getRequest().isPending()) return;
  Json::Value request(Json::objectValue);
  for (const auto& [name, value] : objectFields(*object)) request[name] = value;
  for (const auto& [name, value] : action.fields) request[name] = value;
  const ChangeKey change(action.endpoint, request, action.again, object->getObjectKey());
  const int key = static_cast<int>(change.value());
  request["user_id"] = LoginUser::Instance().getID();
  request["user_key"] = LoginUser::Instance().getUserKey();
  request["key"] = key;
  for (const auto& [name, value] : action.state) request[name] = value;

  if (action.now) action.now();
  object->getRequest().start(key, [undo = action.undo, change = action.change](FixedObject&) {
    if (undo) undo();
  });
  GameHttpClientHelper::Send(
      action.endpoint, request,
      [object = WeakPtr<FixedObject>(object), change, action](const HttpResponse& response) {
        receive(object.get(), change, action, response);
      },
      std::to_string(key));
}

void offerRefresh(int) {
  if (Game* game = Game::getInstance()) game->showRefreshButton();
}

std::function<void(int)> explain(const std::map<int, int>& popupByResult,
                                 const std::function<void(int)>& otherwise) {
  return [=](int result) {
    auto popup = popupByResult.find(result);
    if (popup == popupByResult.end()) return otherwise(result);
    showToastPLT(popupText(popup->second));
  };
}

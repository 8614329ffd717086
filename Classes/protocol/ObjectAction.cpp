#include "protocol/ObjectAction.h"

#include "core/Contract.h"
#include "core/MyUtil.h"
#include "data/User.h"
#include "engine/base/Value.h"
#include "platform/PlatformCalls.h"
#include "protocol/Exchange.h"
#include "protocol/GameRequest.h"
#include "protocol/Rewards.h"
#include "scene/Game.h"
#include "world/FixedObject.h"

namespace {

void apply(const ObjectAction& action, const Json::Value& answer) {
  const int result = Value::integer(answer, "result");
  if (result == Result::Ok) return action.done(answer);
  const auto popup = action.refusalPopups.find(result);
  if (popup == action.refusalPopups.end()) return action.refused(result);
  showToastPLT(popupText(popup->second));
}

void receive(FixedObject* object, const ObjectAction& action, const Exchange::Reply& reply) {
  const Game* game = Game::getInstance();
  if (!game || game->getState() == Game::kLeaving) return;
  if (reply.isLost) {
    if (object) object->getRequest().fail();
    return enterAnew();
  }
  if (!checkResult(Value::integer(reply.answer, "result"))) return;
  if (!object) return offerRefresh(0);
  object->getRequest().answer(reply.answer,
                              [action](FixedObject&, const Json::Value& kept) { apply(action, kept); });
}

}  // namespace

std::map<std::string, Json::Value> objectFields(const FixedObject& object) {
  return {{"object_key", object.getObjectKey()}, {"object_no", object.getNo()}};
}

void send(FixedObject* object, const ObjectAction& action) {
  if (object->getRequest().isPending()) return;
  const int key = static_cast<int>(MyUtil::gettimekey());
  Json::Value request;
  request["user_id"] = LoginUser::Instance().getID();
  request["user_key"] = LoginUser::Instance().getUserKey();
  request["key"] = key;
  for (const auto& [name, value] : objectFields(*object)) request[name] = value;
  for (const auto& [name, value] : action.fields) request[name] = value;

  if (action.now) action.now();
  object->getRequest().start(key, [undo = action.undo](FixedObject&) {
    if (undo) undo();
  });
  const auto replied = [object = WeakPtr<FixedObject>(object), action](const Exchange::Reply& reply) {
    receive(object.get(), action, reply);
  };
  sendRepeatedly({.endpoint = action.endpoint, .fields = request, .replied = replied});
}

void offerRefresh(int) {
  if (Game* game = Game::getInstance()) game->showRefreshButton();
}

// Help between buddies: care for plots, and crews for stoves. Visitors offer help, and owners accept it.
#include "app/GameCenterAdaptor.h"
#include "app/LocalPushManager.h"
#include "core/Contract.h"
#include "data/BuddyManager.h"
#include "data/NotifyManager.h"
#include "data/User.h"
#include "popup/TextPopups.h"
#include "protocol/AnswerList.h"
#include "protocol/Drops.h"
#include "protocol/GameRequest.h"
#include "protocol/GameRequests.h"
#include "protocol/ObjectAction.h"
#include "protocol/ObjectActions.h"
#include "protocol/PlacedObjects.h"
#include "protocol/PlayerLists.h"
#include "protocol/Rewards.h"
#include "scene/Game.h"
#include "world/AreaFarm.h"
#include "world/AreaStore.h"
#include "world/FixedObjectCook.h"
#include "world/FixedObjectGrow.h"

namespace {

constexpr int kStarted = 3, kOfferEnded = 4;  // "state" in the answer after the player accepts help

// The record of the visited buddy; null during a visit to somebody who is no buddy.
BuddyInfo* host() { return BuddyManager::Instance().get(BuddyUser::Instance().getID()); }
void setCareEnable(bool enable) {
  if (BuddyInfo* buddy = host()) buddy->setCareEnable(enable);
}
void setCrewEnable(bool enable) {
  if (BuddyInfo* buddy = host()) buddy->setCrewEnable(enable);
}
void fetchOffers() { requests::getRequestInfo(BuddyUser::Instance().getID()); }

void helpedByPlayer(FixedObject* object, const Json::Value& answer) {
  const User& player = LoginUser::Instance();
  object->setCareUser(player.getID(), player.getNickname());
  object->setCareState(Value::integer(answer, "state"));
}

void setCrew(User& user, const Json::Value& answer) {
  user.setCrew(Value::integer(answer, "current_crew_count"), Value::integer(answer, "max_crew_count"));
}

void readOffers(const Area& area, const Json::Value& answer, const char* list) {
  forEachEntry(answer, list, [&](const Json::Value& entry) {
    FixedObject* object = area.findFixedObjectContainsObjectKeyWithNo(Value::integer(entry, "object_key"),
                                                                      Value::integer(entry, "object_no"));
    if (!object || object->getCareState() == FixedObject::kCareRunning) return;
    const std::string buddy = Value::text(entry, "buddy_id");
    object->setCareUser(buddy, Value::text(entry, "nickname"));
    object->setCareState(FixedObject::kCareRequested);
    usePhotoOf(buddy);
  });
}

}  // namespace

void actions::requestCare(FixedObjectGrow* plot) {
  ObjectAction action{.endpoint = "request_care.php",
                      .fields = {{"buddy_id", BuddyUser::Instance().getID()}}};
  action.now = [] { setCareEnable(false); };
  action.undo = [] { setCareEnable(true); };
  action.done = [=](const Json::Value& answer) {
    const Json::Value& results = Value::member(answer, "results");
    helpedByPlayer(plot, results);
    const int item = Value::integer(results, "reward_item", -1);
    if (item < 0) return storeCounts(results);
    dropItem(*plot, item, Value::member(answer, "pickup"));
  };
  action.refused = [](int result) {
    constexpr int kTaken = 2, kNotAllowed = 3;
    if (result == kTaken) return fetchOffers();
    if (result == kNotAllowed) return setCareEnable(false);
    offerRefresh(result);
  };
  send(plot, action);
}

void actions::acceptCare(FixedObjectGrow* plot) {
  ObjectAction action{.endpoint = "accept_care.php"};
  action.done = [=](const Json::Value& answer) {
    if (Value::integer(answer, "state") == kStarted) {
      plot->startCare(Value::number(answer, "care_start_time"), plot->getGrowFinishTime());
    } else {
      plot->setCareState(FixedObject::kCarePossible);
    }
    storeCounts(answer);
  };
  send(plot, action);
}

void actions::requestCrew(FixedObjectCook* stove) {
  ObjectAction action{.endpoint = "request_crew.php",
                      .fields = {{"buddy_id", BuddyUser::Instance().getID()}}};
  action.now = [] { setCrewEnable(false); };
  action.undo = [] { setCrewEnable(true); };
  action.done = [=](const Json::Value& answer) {
    helpedByPlayer(stove, answer);
    setCrew(LoginUser::Instance(), answer);
    storeCounts(answer);
  };
  action.refused = [=](int result) {
    constexpr int kTaken = 2, kNotAllowed = 4, kFull = 5, kEnough = 6, kTooLate = 7;
    User& player = LoginUser::Instance();
    switch (result) {
      case kTaken:
        return fetchOffers();
      case kNotAllowed:
      case kEnough:
        return setCrewEnable(false);
      case kFull:
        return player.setCrew(player.getMaxCrewCount(), player.getMaxCrewCount());
      case kTooLate:
        return stove->setCareState(FixedObject::kCareTimedOut);
      default:
        return offerRefresh(result);
    }
  };
  send(stove, action);
}

void actions::rejectCrew(FixedObjectCook* stove) {
  ObjectAction action{.endpoint = "reject_crew.php"};
  action.done = [=](const Json::Value& answer) {
    stove->endBalloon(FixedObject::kAvatar);
    stove->setCareState(Value::integer(answer, "state"));
    storeCounts(answer);
  };
  send(stove, action);
}

void actions::acceptCrew(FixedObjectCook* stove) {
  ObjectAction action{.endpoint = "accept_crew.php"};
  action.done = [=](const Json::Value& answer) {
    const int state = Value::integer(answer, "state");
    if (state == kOfferEnded) {
      stove->setCareState(FixedObject::kCarePossible);
    } else if (state == kStarted) {
      const int64_t start = Value::number(answer, "start_time");
      const int64_t end = Value::number(answer, "end_time");
      stove->resetCook();
      stove->startCook(start, end);
      stove->startCare(start, end);
      LocalPushManager::Instance().setCookComplete(stove->getObjectKey(), end, stove->getData().getName());
    } else {
      messageBox("accept_crew : 1", "stateError");
    }
    storeCounts(answer);
  };
  send(stove, action);
}

void requests::getRequestInfo(const std::string& userId) {
  const GameRequest request{.endpoint = "get_request_info.php",
                            .fields = {{"user_id", userId}},
                            .hasSession = false,
                            .isChange = false};
  GameRequest::send(request, [](int result, const Json::Value& answer) {
    if (result == 0) return offerRefresh(result);
    Game* game = Game::getInstance();
    setCrew(game->getGameUser(), answer);
    readOffers(*game->getFarm(), answer, "care_list");
    readOffers(*game->getStore(), answer, "crew_list");
    game->updatePhoto();
  });
}

void requests::addBuddy(const std::string& userId) {
  const GameRequest request{
      .endpoint = "add_buddy.php", .fields = {{"buddy_id", userId}}, .busy = Busy::PlatformWheel};
  GameRequest::send(request, [](int result, const Json::Value& answer) {
    constexpr int kWithdrawn = 3, kListFull = 4;
    Game* game = Game::getInstance();
    const std::string nickname = Value::text(answer, "nickname");
    if (result == kWithdrawn) return game->addChild(WithdrawUserPopup::create(game, game, nickname));
    if (result == kListFull) {
      return game->addChild(BuddyFullPopup::create(game, game, GameCenterAdaptor::GetMaxFriendCount()));
    }
    if (result != Result::Ok) {
      logLine("Fail to add buddy! (%d)", result);
      return game->showRefreshButton();
    }
    addListedBuddy(answer);
    NotifyManager::Instance().add(FriendAddNotify{Value::text(answer, "buddy_id"), nickname});
    storeCounts(answer);
    catchUp();  // puts the new friend into its place in the row
  });
}

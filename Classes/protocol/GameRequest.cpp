#include "protocol/GameRequest.h"

#include <memory>

#include "app/GameCenterAdaptor.h"
#include "app/GameCenterManager.h"
#include "core/MyUtil.h"
#include "data/User.h"
#include "engine/base/Value.h"
#include "engine/scene/Director.h"
#include "gamecenter/core/GCGameCenterInfo.h"
#include "gamecenter/login/GCWithdrawLayer.h"
#include "gamecenter/widgets/GCLoadingCircle.h"
#include "scene/Game.h"
#include "ui/Gauge.h"

namespace {

constexpr int kWheelZ = 11;

// The wheel that turns while a request is under way.
class Waiting {
 public:
  explicit Waiting(Busy busy) : busy_(busy), game_(Game::getInstance()) {
    if (busy_ == Busy::PlatformWheel) GCLoadingCircle::Show();
    if (busy_ == Busy::Unseen || !game_) return;
    sign_ = busy_ == Busy::PlatformWheel ? Node::create() : MyProgressWheel::wheel();
    if (!sign_) return;
    const Size window = Director::instance().getWinSize();
    sign_->setPosition(window.width / 2, window.height / 2);
    game_->addChild(sign_, kWheelZ, Game::kWheelTag);
    if (busy_ != Busy::WheelOver) game_->cover(sign_);
  }
  ~Waiting() { end(); }
  void end() {
    if (busy_ == Busy::PlatformWheel) GCLoadingCircle::Hide();
    busy_ = Busy::Unseen;
    if (!sign_) return;
    const Ptr<Node> sign = std::exchange(sign_, nullptr);
    sign->removeFromParent();
    if (!game_) return;
    game_->uncover(sign);
    game_->wheelEnded();
  }

 private:
  Busy busy_;
  WeakPtr<Game> game_;
  Ptr<Node> sign_;
};

void showLoss(const GameRequest& request) {
  if (request.lost) return request.lost();
  if (request.isChange) return enterAnew();
  if (request.busy != Busy::Unseen) GameCenterAdaptor::NetworkErrorPopup(request.afterLoss);
}

}  // namespace

void GameRequest::send(const GameRequest& request, const Answered& answered) {
  const User& player = LoginUser::Instance();
  Json::Value fields;
  fields["user_id"] = player.getID();
  if (request.hasSession) fields["user_key"] = player.getUserKey();
  if (request.hasKey || request.isChange) fields["key"] = MyUtil::gettimekey();
  for (const auto& [name, value] : request.fields) fields[name] = value;

  auto waiting = std::make_shared<Waiting>(request.busy);
  const auto replied = [=](const Exchange::Reply& reply) {
    waiting->end();
    if (request.ended) request.ended();
    if (reply.isLost) return showLoss(request);
    const int result = Value::integer(reply.answer, "result");
    if (result < request.commonFrom || checkResult(result)) answered(result, reply.answer);
  };
  sendRepeatedly(
      {request.endpoint, fields, request.isChange, request.patience, request.needsAnswer, replied});
}

void enterAnew() {
  static std::weak_ptr<Waiting> told;
  const WeakPtr<Game> game = Game::getInstance();
  if (!game || game->getState() == Game::kLeaving || !told.expired()) return;
  const auto cover = std::make_shared<Waiting>(Busy::Wheel);
  told = cover;
  game->setZOrder(1);  // above a page of the game center, if one is open
  GameCenterAdaptor::NetworkErrorPopup([game, cover] {
    if (!game) return;
    if (game->isVisiting()) return game->returnHome();
    game->reconnect();
  });
}

bool isWheelTurning() {
  return Game::getInstance()->getChildByTag(Game::kWheelTag) || GCLoadingCircle::IsBusy();
}

bool checkResult(int result) {
  constexpr int kLoggedOutPopup = 204;
  if (result < Result::SystemCheck || result > Result::LoggedOut) return true;
  if (result == Result::LoggedOut && !GCGameCenterInfo::Instance().GetGuestStatus()) forgetAccount();
  Game* game = Game::getInstance();
  if (!game) return false;
  game->removeLoadingBar();
  if (result == Result::LoggedOut) {
    if (game->getChildByTag(kLoggedOutPopup)) return false;
    Popup* notice = Popup::create(game, nullptr, kLoggedOutPopup);
    if (notice) notice->setTag(kLoggedOutPopup);
    Popup::ask(game, notice,
               [game](int) { GameCenterManager::Instance().goGCLogoutPage(game, /*invisible=*/true); });
    game->setZOrder(1);  // above a page of the game center, if one is open
    return false;
  }
  game->ctrBtn(false);
  if (result == Result::SystemCheck) GameCenterAdaptor::SystemCheckPopup();
  if (result == Result::DataUpdate) GameCenterAdaptor::DataUpdatePopup();
  if (result == Result::AppUpdate) GameCenterAdaptor::AppUpdatePopup();
  return false;
}

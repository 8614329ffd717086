#include "minigame/RouletteGame.h"

#include <algorithm>
#include <cmath>

#include "core/MyUtil.h"
#include "core/TextFormat.h"
#include "data/DataManager.h"
#include "engine/base/Value.h"
#include "engine/scene/Action.h"
#include "ui/MyView.h"

namespace {
constexpr int kHelpText = 1807;
constexpr NoteLook kLook{"roule_popup.png", "roule_popup_title.png", "roule_", "roule_object_bg.png",
                         "roule_object_bg2.png"};

std::vector<RouletteData> sectors() {
  std::vector<RouletteData> all;
  DataManager::Instance().runQueryRoulette("SELECT * FROM rouletteData", all);
  return all;
}
}  // namespace

int stopAngle(int startAngle, int endAngle) {
  const auto turn = [](int angle) { return (angle % 360 + 360) % 360; };
  const int width = turn(turn(endAngle) - turn(startAngle));
  const int margin = std::clamp(width / 8, 1, 5);
  return (turn(startAngle) +
          (width > 2 ? MyUtil::random_int(margin, width - margin) : MyUtil::random_int(0, 359))) %
         360;
}

RouletteGame* RouletteGame::create(const Ended& ended) { return make<RouletteGame>(ended); }

bool RouletteGame::init(const Ended& ended) {
  if (!MiniGame::init(ended, SoundManager::kTreasureMusic, "", kLook)) return false;
  hasKeys_ = false;
  Sprite* rays = Sprite::createWithFrame("roule_background.png");
  if (!rays) return false;
  addBackground(rays);
  const Point middle{rays->getContentSize().width / 2, rays->getContentSize().height / 2};
  wheel_ = MyView::createSharedSprite(rays, "roule_circle.png", middle);
  wheel_->setRotation(22.5f);   // the middle of a sector
  wheel_->setKeepsSides(true);  // else it would turn anticlockwise in Arabic
  MyView::createSharedSprite(rays, "roule_pointer.png", middle + Point{0, 200});
  hub_ = MyView::createSharedSprite(rays, "roule_timer.png", middle);
  const auto [w, h] = hub_->getContentSize();
  clock_ =
      MyView::createMLabel(hub_, "", {w - 16, 0}, HAlign::Center, kCaptionFont, 18, kCentre, {w / 2, h / 2});
  clock_->setTextColor({255, 255, 255});
  start_ = MyView::createMenuItem({.frame = "roule_button"}, {this, &RouletteGame::turn});
  MyView::addChildNode(menuOf(rays), start_, middle);
  start_->setVisible(false);
  hub_->setVisible(false);
  exit_ = createExitButton("roule_exit");
  MyView::addChildNode(menuOf(this), exit_, {getContentSize().width - 100, 43});
  return true;
}

void RouletteGame::onEnter() {
  MiniGame::onEnter();
  fetchState();
  tellUntilTicked("ROULLET_HELP", DataManager::text(kHelpTitle), DataManager::text(kHelpText));
}

void RouletteGame::fetchState() {
  unschedule(&RouletteGame::countDown);
  fetch("roulette_info.php", {this, &RouletteGame::stateFetched});
}

void RouletteGame::stateFetched(int result, const Json::Value& answer) {
  if (result != Result::Ok) return;
  showAmounts(answer);
  time_.start(Value::number(answer, "remain_time"));
  const bool mayTurn = Value::integer(answer, "play_flage") > 0;
  start_->setVisible(mayTurn);
  hub_->setVisible(!mayTurn);
  if (mayTurn || time_.remaining() == 0) return;
  schedule(&RouletteGame::countDown, 0.25f);
  countDown(0);
}

void RouletteGame::showAmounts(const Json::Value& answer) {
  constexpr float kFromMiddle = 162, kRoom = 96;
  const Point middle{wheel_->getContentSize().width / 2, wheel_->getContentSize().height / 2};
  wheel_->removeAllChildren();
  for (const RouletteData& sector : sectors()) {
    const int64_t amount = Value::number(answer, fillText("qty_%d", {sector.sectorNo}).c_str());
    if (amount <= 0) continue;
    const int width = (sector.endAngle - sector.startAngle + 360) % 360;
    const float turned = -(sector.startAngle + width / 2.0f), angle = turned * static_cast<float>(M_PI) / 180;
    BitmapLabel* label = MyView::createNumber(amount, "fonts/numw_16x20.fnt", true);
    label->setRotation(turned);
    label->setScale(std::min(1.0f, kRoom / label->getContentSize().width));
    MyView::addChildNode(wheel_, label, {0.5f, 0.5f},
                         middle + Point{std::sin(angle), std::cos(angle)} * kFromMiddle);
  }
}

void RouletteGame::countDown(float) {
  const int64_t remaining = time_.remaining();
  clock_->setString(fillText(DataManager::text(kTimeText), {MyUtil::secToTimeTTF(remaining)}));
  if (remaining == 0) fetchState();
}

void RouletteGame::turn() {
  sound(SoundManager::kButton);
  send("roulette_play.php", {this, &RouletteGame::drawn});
}

void RouletteGame::drawn(int result, const Json::Value& answer) {
  if (result != Result::Ok) return fetchState();
  constexpr int kTurns = 5;
  constexpr float kSeconds = 10;
  const Prize prize = readPrize(answer);
  takePrize(prize);
  int angle = stopAngle(0, 0);
  for (const RouletteData& sector : sectors()) {
    if (sector.sectorNo == Value::integer(answer, "win_no"))
      angle = stopAngle(sector.startAngle, sector.endAngle);
  }
  fetchState();
  exit_->setVisible(false);
  ctrBtn(false);
  setKeypadEnabled(true);  // the back key works while the wheel turns
  const int now = static_cast<int>(wheel_->getRotation()) % 360;
  const float way = static_cast<float>(360 * kTurns + angle - now);
  wheel_->runAction(Actions::sequence({Actions::elasticOut(Actions::rotateBy(kSeconds, way), kSeconds),
                                       Actions::call({this, [=, this](Node*) {
                                                        exit_->setVisible(true);
                                                        ctrBtn(true);
                                                        showPrize(this, kLook, prize, nullptr);
                                                      }})}));
}

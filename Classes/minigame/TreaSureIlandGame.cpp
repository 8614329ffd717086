#include "minigame/TreaSureIlandGame.h"

#include <algorithm>

#include "core/MyUtil.h"
#include "core/TextFormat.h"
#include "data/DataManager.h"
#include "data/User.h"
#include "engine/base/Value.h"
#include "minigame/TreasureTrade.h"
#include "ui/MyView.h"

namespace {
constexpr int kHelpText = 1805, kCompleteTitle = 251, kCompleteText = 1812;
constexpr NoteLook kLook{"tr_popup.png", "tr_popup_title.png", "tr_", "tr_object_bg.png",
                         "tr_object_bg2.png"};

// The id of the player who has closed the merchant's window, until the server has been told.
std::string partedWithMerchant;
}  // namespace

TreaSureIlandGame* TreaSureIlandGame::create(const Ended& ended) { return make<TreaSureIlandGame>(ended); }

bool TreaSureIlandGame::init(const Ended& ended) {
  if (!MiniGame::init(ended, SoundManager::kTreasureMusic, "minigame_treasureiland_sam", kLook)) return false;
  hasKeys_ = false;
  map_ = Sprite::createWithFrame("tr_map_1.png");
  if (map_) map_->setKeepsSides(true);
  if (!map_) return false;
  map_->setScale(0.5f);
  addBackground(map_, /*keepsSides=*/true);
  // On a narrow screen the map is shifted to keep the islands visible.
  constexpr float kOpenSea = 24, kIslandsLeft = 34;
  const float hidden = (map_->getContentSize().width / 2 - getContentSize().width) / 2;
  map_->setPositionX(map_->getPositionX() + std::clamp(hidden - kOpenSea, 0.0f, kIslandsLeft));
  const std::pair<const char*, Point> sights[] = {
      {"plane", {487, 737}}, {"duck", {605, 157}}, {"boat", {727, 286}}, {"shark", {1448, 799}}};
  for (const auto& [name, place] : sights) {
    if (Node* sight = createSeaAnimation(name)) MyView::addChildNode(map_, sight, place);
  }
  std::vector<TreaSureIlandData> rows;
  DataManager::Instance().runQueryiLandData("SELECT * FROM treasureIland", rows);
  for (const TreaSureIlandData& row : rows) {
    TreasureIsland* island = TreasureIsland::create(row, {this, &TreaSureIlandGame::tapped});
    map_->addChild(island);
    addControl(island->getMenu());
    islands_.emplace_back(island);
  }
  ship_ = TreasureShip::create();
  map_->addChild(ship_, 1);

  const auto [w, h] = getContentSize();
  clock_ = LabelSprite::createWithSpriteFrameName("tr_time.png", "", LabelTypeManager::Instance()->labelType1,
                                                  false, {118, 30});
  clock_->setLabelPosition({101, 20});
  MyView::addChildNode(this, clock_, {w - 100, h - 35});
  MyView::addChildNode(menuOf(this), createExitButton("tr_exit"), {w - 100, 43});
  return true;
}

void TreaSureIlandGame::onEnter() {
  MiniGame::onEnter();
  fetchState();
  tellUntilTicked("TR_HELP", DataManager::text(kHelpTitle), DataManager::text(kHelpText));
}

void TreaSureIlandGame::fetchState() {
  unschedule(&TreaSureIlandGame::countDown);
  fetch("treasure_info.php", {this, &TreaSureIlandGame::stateFetched},
        {{"merchant_gone", partedWithMerchant == LoginUser::Instance().getID() ? 1 : 0}});
}

void TreaSureIlandGame::stateFetched(int result, const Json::Value& answer) {
  if (result != Result::Ok) return;
  partedWithMerchant.clear();
  const int next = Value::integer(answer, "next_spot"), voyage = Value::integer(answer, "state");
  time_.start(Value::number(answer, "remain_time"));
  wholeTime_ = Value::number(answer, "end_time");
  sailing_ = voyage == kSailing;
  waiting_ = sailing_ || time_.remaining() > 0;
  ship_->anchorAt(Value::integer(answer, "now_spot"));
  for (TreasureIsland* island : islands_) {
    const int spot = island->getSpot();
    island->setState(spot < next || voyage == kComplete ? TreasureIsland::kPassed
                     : spot > next                      ? TreasureIsland::kAhead
                     : voyage == kReady                 ? TreasureIsland::kNext
                     : voyage == kArrived               ? TreasureIsland::kArrived
                                                        : TreasureIsland::kPassed);
  }
  if (voyage == kComplete)
    tellUntilTicked("TREASURE_COMPLETEKEY", DataManager::uiText(kCompleteTitle),
                    DataManager::text(kCompleteText));
  schedule(&TreaSureIlandGame::countDown, 0.25f);
  countDown(0);
}

void TreaSureIlandGame::countDown(float) {
  const int64_t remaining = time_.remaining();
  clock_->setString(fillText(DataManager::text(kTimeText), {MyUtil::secToTimeTTF(remaining)}));
  clock_->regulateFontSize();
  clock_->setVisible(remaining > 0);
  if (sailing_) ship_->sail(remaining, wholeTime_);
  if (waiting_ && remaining == 0) fetchState();
}

void TreaSureIlandGame::tapped(Node* island) {
  sound(SoundManager::kButton);
  const TreasureIsland::State state = static_cast<TreasureIsland*>(island)->getState();
  if (state == TreasureIsland::kNext) send("treasure_move_spot.php", {this, &TreaSureIlandGame::leave});
  if (state == TreasureIsland::kArrived)
    send("treasure_arrival_reward.php", {this, &TreaSureIlandGame::boxOpened});
}

void TreaSureIlandGame::leave(int, const Json::Value&) { fetchState(); }

void TreaSureIlandGame::boxOpened(int result, const Json::Value& answer) {
  if (result != Result::Ok) return fetchState();
  const Prize prize = readPrize(answer);
  const bool merchantComes = Value::integer(answer, "merchant_flag") > 0;
  takePrize(prize);
  CustomSuperAnimNode* effect = createSeaAnimation("effect");
  if (effect) MyView::addChildNode(this, effect, {getContentSize().width / 2, getContentSize().height / 2});
  for (TreasureIsland* island : islands_) {
    if (island->getState() == TreasureIsland::kArrived) island->setState(TreasureIsland::kPassed);
  }
  playSection(effect, "ready", {this, [=, this](Node* shown) {
                                  if (shown) shown->removeFromParent();
                                  showPrize(this, kLook, prize, [=, this] { goOn(merchantComes); });
                                }});
}

void TreaSureIlandGame::goOn(bool merchantComes) {
  if (!merchantComes) return fetchState();
  openAbove(TreasureTrade::create(kLook), 1, kNoTag);
}

void TreaSureIlandGame::restore(BaseLayer* child) {
  if (dynamic_cast<TreasureTrade*>(child)) partedWithMerchant = LoginUser::Instance().getID();
  MiniGame::restore(child);
  fetchState();
}

#include "minigame/DiceGame.h"

#include <algorithm>

#include "core/DownFileUtils.h"
#include "engine/scene/Action.h"
#include "ui/MyView.h"

namespace {
constexpr Size kBoard{950, 1440};
constexpr float kSection = 480;
// The places of the tiles on the lowest third of the board. The other thirds look the same.
constexpr Point kWay[] = {{198, 98},  {279, 100}, {356, 94},  {430, 88},  {506, 94},  {560, 134}, {555, 192},
                          {502, 225}, {429, 232}, {359, 219}, {290, 217}, {222, 232}, {194, 286}, {235, 333},
                          {308, 343}, {381, 340}, {455, 326}, {530, 315}, {600, 312}, {670, 321}, {735, 327}};
constexpr int kWayTiles = static_cast<int>(std::size(kWay));
}  // namespace

DiceBoard* DiceBoard::create() { return make<DiceBoard>(); }

bool DiceBoard::init() {
  if (!Node::init()) return false;
  setContentSize(kBoard);
  for (float y = 0; y < kBoard.height; y += kSection)
    MyView::createSharedSprite(this, "dice_bg.png", {0, 0}, {0, y});
  piece_ = CustomSuperAnimNode::create(
      "bike.sam", DownFileUtils::Instance().getFixedFullPath("aniImage/minigame/dice/bike.plist"));
  if (!piece_) return false;
  MyView::addChildNode(this, piece_, {0.5f, 0}, {0, 0});
  placePiece(0);
  return true;
}

Point DiceBoard::getTilePosition(int tile) {
  tile = std::clamp(tile, 0, kLast);
  return kWay[tile % kWayTiles] + Point{0, kSection * static_cast<float>(tile / kWayTiles)};
}

void DiceBoard::placePiece(int tile) {
  piece_->stopAllActions();
  piece_->PlaySection("left_hold");
  tile_ = goal_ = std::clamp(tile, 0, kLast);
  piece_->setPosition(getTilePosition(tile_));
  face(tile_ + 1);
}

// The animation shows the courier riding to the left, so it is flipped on the way to the right.
void DiceBoard::face(int tile) { piece_->setFlippedX(getTilePosition(tile).x >= piece_->getPositionX()); }

void DiceBoard::movePiece(int tile, const std::function<void()>& arrived) {
  const bool rides = tile_ < goal_;
  goal_ = std::min(tile, kLast);
  arrived_ = arrived;
  if (rides) return;  // `step` is already running and goes on to the new goal
  if (goal_ > tile_) piece_->PlaySection("left_move");
  step();
}

void DiceBoard::step() {
  if (tile_ >= goal_) {
    piece_->PlaySection("left_hold");
    const std::function<void()> arrived = std::exchange(arrived_, nullptr);
    if (arrived) arrived();
    return;
  }
  face(++tile_);
  piece_->runAction(Actions::sequence(
      {Actions::moveTo(0.5f, getTilePosition(tile_)), Actions::call({this, &DiceBoard::step})}));
}

DiceGame* DiceGame::create(int startTile) { return make<DiceGame>(startTile); }

bool DiceGame::init(int startTile) {
  if (!initWithColor({0, 0, 0, 255})) return false;
  setKeepsSides(true);
  board_ = DiceBoard::create();
  if (!board_) return false;
  const auto [w, h] = getContentSize();
  view_ = ScrollView::create({kBoard.width, kSection});
  view_->setDirection(ScrollDirection::Vertical);
  view_->setPosition(w / 2 - kBoard.width / 2, 0);
  view_->addChild(board_);
  view_->setScrolledSize(kBoard);
  addChild(view_);
  MyView::createSharedSprite(this, "dice_statetable.png", {0, 1}, {4, h - 4});
  placePiece(startTile);
  movePiece(DiceBoard::kLast);
  return true;
}

void DiceGame::placePiece(int tile) {
  unschedule(&DiceGame::follow);
  board_->placePiece(tile);
  follow(0);
}

void DiceGame::movePiece(int tile) {
  schedule(&DiceGame::follow);
  board_->movePiece(tile, [this] { unschedule(&DiceGame::follow); });
}

void DiceGame::follow(float) {
  const float height = getContentSize().height;
  const float y = height / 2 - board_->getPiece()->getPositionY();
  view_->setContentOffset({view_->getContentOffset().x, std::clamp(y, height - kBoard.height, 0.0f)});
}

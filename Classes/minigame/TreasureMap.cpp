#include "minigame/TreasureMap.h"

#include <algorithm>
#include <cmath>

#include "core/DownFileUtils.h"
#include "data/DataManager.h"
#include "ui/MyView.h"

CustomSuperAnimNode* createSeaAnimation(const std::string& name) {
  const std::string sheet = "aniImage/minigame/treasureiland/" + name + ".plist";
  auto* animation =
      CustomSuperAnimNode::create(name + ".sam", DownFileUtils::Instance().getFixedFullPath(sheet));
  if (animation) animation->Play();
  return animation;
}

// --- Islands

TreasureIsland* TreasureIsland::create(const TreaSureIlandData& data, const Callback<void(Node*)>& tapped) {
  return make<TreasureIsland>(data, tapped);
}

bool TreasureIsland::init(const TreaSureIlandData& data, const Callback<void(Node*)>& tapped) {
  if (!Node::init()) return false;
  spot_ = data.spot;
  setAnchorPoint(0.5f, 0.5f);
  setPosition(static_cast<float>(data.x), static_cast<float>(data.y));
  if (CustomSuperAnimNode* island = data.animation.empty() ? nullptr : createSeaAnimation(data.animation)) {
    setContentSize(island->getContentSize());
    MyView::addChildNode(this, island, {getContentSize().width / 2, getContentSize().height / 2});
  }
  const auto [w, h] = getContentSize();
  sign_ = createSeaAnimation("sign");
  const float top = sign_ ? std::max(h, h * 0.75f + sign_->getContentSize().height) : h;
  menu_ = Menu::create();
  addChild(menu_);
  MyView::addChildNode(menu_, MyView::createEmptyItem({w, top}, [tapped, this](Node*) { tapped(this); }),
                       {w / 2, top / 2});
  if (sign_) MyView::addChildNode(this, sign_, {0.5f, 0}, {w / 2, h * 0.75f});
  box_ = createSeaAnimation("box");
  if (box_) MyView::addChildNode(this, box_, {w / 2, h / 2 - 20});
  setState(kAhead);
  return true;
}

void TreasureIsland::setState(State state) {
  state_ = state;
  menu_->setVisible(state == kNext || state == kArrived);
  if (sign_) sign_->setVisible(state == kNext);
  if (box_) box_->setVisible(state == kArrived);
}

// --- Ship

TreasureShip* TreasureShip::create() { return make<TreasureShip>(); }

bool TreasureShip::init() {
  if (!Node::init()) return false;
  setAnchorPoint(0.5f, 0);
  std::vector<TreaSureShipData> rows;
  DataManager::Instance().runQueryShipData("SELECT * FROM treasureShip", rows);
  for (const TreaSureShipData& row : rows) {
    CustomSuperAnimNode* look = createSeaAnimation(row.animation);
    if (!look) continue;
    MyView::addChildNode(this, look, {0, 0}, {0, 0});
    looks_.emplace_back(row.no, look);
  }
  setVisible(false);
  return true;
}

void TreasureShip::anchorAt(int spot) {
  const DataManager& data = DataManager::Instance();
  std::vector<TreaSureShipSmallSpotData> points;
  data.runQueryShipSmallSpotData(
      "SELECT * FROM treasureSmallSpot WHERE spot = " + std::to_string(spot) + " ORDER BY spotOrder", points);
  way_.clear();
  for (const auto& point : points) way_.push_back({static_cast<float>(point.x), static_cast<float>(point.y)});
  std::vector<TreaSureShipBigSpotData> rows;
  data.runQueryShipBigSpotData("SELECT * FROM treasureBigSpot WHERE spot = " + std::to_string(spot), rows);
  for (const auto& [no, look] : looks_) {
    look->setVisible(!rows.empty() && rows.front().shipNo == no);
    if (look->isVisible()) setContentSize(look->getContentSize());
  }
  if (!way_.empty()) setPosition(way_.front());
  setVisible(!way_.empty());
}

void TreasureShip::sail(int64_t remaining, int64_t whole) {
  if (way_.size() < 2 || whole < 1) return;
  const double share = std::clamp(1 - static_cast<double>(remaining) / static_cast<double>(whole), 0.0, 1.0);
  const double along = share * static_cast<double>(way_.size() - 1);
  const size_t from = std::min(static_cast<size_t>(along), way_.size() - 2);
  setPosition(way_[from] +
              (way_[from + 1] - way_[from]) * static_cast<float>(along - static_cast<double>(from)));
}

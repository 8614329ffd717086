#include "world/Character.h"

#include <algorithm>

#include "core/DownFileUtils.h"
#include "core/SoundManager.h"
#include "data/DataManager.h"
#include "engine/base/Log.h"
#include "engine/scene/Action.h"
#include "world/Area.h"
#include "world/Balloon.h"
#include "world/CharBalloon.h"

namespace {

constexpr const char* kSections[] = {"ready",        "cook",       "nosell",     "sell",      "move",
                                     "move_takeout", "move_table", "move_angry", "table_eat", "start",
                                     "out",          "back",       "refused"};
constexpr char kBack[] = "_rb", kLegs[] = "table_eat_leg_rb";
constexpr float kMarkHeight = 12;
constexpr float kTextTime = 3, kMarkTime = 1;
constexpr int kWordsTag = 1;
constexpr int kAboveMarks = 10000;  // puts words in front of the balloons over objects

bool isMirrored(int direction) { return direction == 1 || direction == 3; }
bool showsBack(int direction) { return direction >= 2; }

int directionTo(AStar::Tile from, AStar::Tile to) {
  if (to.y < from.y) return 2;
  if (to.y > from.y) return 0;
  return to.x > from.x ? 1 : 3;
}

Rect placeOf(const Node& words) {
  const float width = words.getContentSize().width * words.getScale();
  const float height = words.getContentSize().height * words.getScale();
  return {words.getPosition() - Point{width / 2, 0}, {width, height}};
}

// Removes the words of other characters where `words` would cover them.
void hushBelow(Node* words) {
  const std::vector<Ptr<Node>> balloons = words->getParent()->getChildren();
  for (const Ptr<Node>& other : balloons) {
    if (other != words && other->getTag() == kWordsTag && other->isVisible() &&
        placeOf(*other).intersects(placeOf(*words)))
      other->removeFromParent();
  }
}

void lower(Node* mark) { mark->setAnchorPoint(0.5f, 0); }

// Raises the balloons over objects that `words` would hide, for as long as most words stay.
void raiseAbove(Node* words) {
  const Rect place = placeOf(*words);
  for (Node* mark : words->getParent()->getChildren()) {
    const Point foot = mark->getPosition();
    const float height = mark->getContentSize().height;
    if (!dynamic_cast<Balloon*>(mark) || !place.contains(foot + Point{0, height / 2})) continue;
    mark->setAnchorPoint(0.5f, (foot.y - place.maxY()) / height);
    mark->stopAllActions();
    mark->runAction(Actions::sequence({Actions::delay(kTextTime), Actions::call(lower)}));
  }
}

}  // namespace

ChaObject::~ChaObject() { clearBalloon(); }

bool ChaObject::init(int no, Area* area) {
  data_ = DataManager::Instance().getChaObjData(no);
  if (!Node::init() || !data_) return false;
  area_ = area;
  animation_ = createAnimation();
  if (!animation_) return false;
  setContentSize(animation_->getContentSize());
  addChild(animation_);
  refreshSuperAnim();
  return true;
}

CustomSuperAnimNode* ChaObject::createAnimation() const {
  const std::string sheet = DownFileUtils::Instance().getFluidFullPath(data_->getTextureFilePath());
  CustomSuperAnimNode* animation = CustomSuperAnimNode::create(data_->getImageName() + ".sam", sheet);
  if (animation) animation->setAnchorPoint(0.5f, 0);
  return animation;
}

CustomSuperAnimNode* ChaObject::createLeg() const {
  CustomSuperAnimNode* legs = showsBack(direction_) ? createAnimation() : nullptr;
  if (!legs) return nullptr;
  legs->PlaySection(kLegs);
  legs->setFlippedX(isMirrored(direction_));
  return legs;
}

std::string ChaObject::findSection() const {
  const std::string side = showsBack(direction_) ? kBack : "", section = kSections[look_] + side;
  return look_ == kWaitsInVain && !animation_->hasSection(section) ? kSections[kStands] + side : section;
}

void ChaObject::refreshSuperAnim() {
  const std::string section = findSection();
  if (animation_->getSection() != section) {
    if (look_ == kStands || look_ == kCooks || look_ == kEats) {
      animation_->PlayOutOfStep(section);
    } else {
      animation_->PlaySection(section);
    }
  }
  animation_->setFlippedX(isMirrored(direction_));
}

void ChaObject::setLook(Look look) {
  look_ = look;
  refreshSuperAnim();
}

void ChaObject::setDirection(int direction) {
  direction_ = direction;
  refreshSuperAnim();
}

void ChaObject::setState(int state) {
  state_ = state;
  stateElapsed_ = 0;
}

void ChaObject::playSound() {
  if (data_->getSoundFilePath() != "nopath")
    SoundManager::Instance().playSound(data_->getSoundFilePath(), false);
}

void ChaObject::setOpacity(uint8_t opacity) {
  Node::setOpacity(opacity);
  animation_->setOpacity(opacity);
}

void ChaObject::setColor(const Color& color) {
  Node::setColor(color);
  animation_->setColor(color);
}

void ChaObject::setVisible(bool visible) {
  Node::setVisible(visible);
  if (!visible) clearBalloon();
}

void ChaObject::onExit() {
  logLine("ChaObjectexit");
  clearBalloon();
  unscheduleAll();
  Node::onExit();
}

// --- Walking

void ChaObject::setPositionWithTileCoordinate(const Point& position, const Point& tile) {
  setPosition(position);
  tile_ = tile;
}

Point ChaObject::findPositionFromTileCoordinate(const Point& tile) const {
  return area_ ? area_->calcPositionFromTile(tile) + Point{0, area_->getTileSize().height / 2} : Point{};
}

int ChaObject::calcZOrder() const {
  const int half = area_ ? static_cast<int>(area_->getTileSize().height) / 2 : 0;
  return half > 0 ? static_cast<int>(128 - getPositionY() / static_cast<float>(half)) : 0;
}

void ChaObject::toMove(const Point& tile) {
  if (!area_) return;
  AStar finder;
  finder.setMap(area_->getAStarMapField(), area_->getMapWidth(), area_->getMapHeight());
  auto whole = [](const Point& p) { return AStar::Tile{static_cast<int>(p.x), static_cast<int>(p.y)}; };
  std::vector<AStar::Tile> path = finder.findPathAround(whole(tile_), whole(tile));
  if (path.empty()) return;
  path_ = std::move(path);
  pathIndex_ = static_cast<int>(path_.size()) - 1;
  stopAllActions();
  goOn();
}

void ChaObject::goOn() {
  if (--pathIndex_ < 0) return glideTo(getPosition(), 0);
  const AStar::Tile from = path_[pathIndex_ + 1], to = path_[pathIndex_];
  setDirection(directionTo(from, to));
  glideTo(findPositionFromTileCoordinate({static_cast<float>(to.x), static_cast<float>(to.y)}),
          kSecondsPerTile);
}

void ChaObject::glideTo(const Point& position, float seconds) {
  schedule(&ChaObject::followMe);
  runAction(
      Actions::sequence({Actions::moveTo(seconds, position), Actions::call({this, &ChaObject::stepDone})}));
}

void ChaObject::stepDone() {
  if (pathIndex_ >= 0) {
    tile_ = {static_cast<float>(path_[pathIndex_].x), static_cast<float>(path_[pathIndex_].y)};
    setZOrder(calcZOrder());
    if (pathIndex_ > 0) return goOn();
    pathIndex_ = -1;
  }
  unschedule(&ChaObject::followMe);
  setLook(kStands);
  arrived();
}

// --- Balloons

void ChaObject::followMe(float) {
  Node* layer = area_ ? area_->getBalloonLayer() : nullptr;
  for (int slot = 0; layer && slot < kBalloons; ++slot) {
    Node* balloon = balloons_[slot];
    if (!balloon || !balloon->getParent()) continue;
    const Point above{0, getContentSize().height + (slot == kText ? 0 : kMarkHeight)};
    balloon->setPosition(layer->convertToNodeSpace(convertToWorldSpace(above)));
    // Zooming in does not enlarge the words.
    if (slot == kText) balloon->setScale(std::min(1.f, 0.8f / area_->getScale()));
    balloon->setZOrder(calcZOrder() + (slot == kText ? kAboveMarks : 0));
  }
}

void ChaObject::startBalloon(Balloon slot, Node* balloon, std::vector<Action*> steps) {
  if (!area_) return;
  endBalloon(slot);
  balloons_[slot] = balloon;
  balloon->setVisible(false);
  area_->getBalloonLayer()->addChild(balloon);
  followMe(0);
  steps.push_back(Actions::removeSelf());
  balloon->runAction(Actions::sequence(std::move(steps)));
}

void ChaObject::endBalloon(int slot) {
  if (const Ptr<Node> balloon = std::exchange(balloons_[slot], nullptr)) balloon->removeFromParent();
}

void ChaObject::clearBalloon() {
  for (int slot = 0; slot < kBalloons; ++slot) endBalloon(slot);
}

void ChaObject::startBalloonText(const std::string& text, float delay) {
  if (text.empty()) return;
  Node* words = CharBalloon::createText(text);
  words->setTag(kWordsTag);
  startBalloon(kText, words,
               {Actions::delay(delay), Actions::call(hushBelow), Actions::call(raiseAbove),
                Actions::show(true), Actions::delay(kTextTime)});
}

void ChaObject::startBalloonTextByType(Word word, float delay) {
  startBalloonText(data_->getWordRand(word), delay);
}

void ChaObject::startBalloonTextByTouch() {
  static constexpr Word kWords[] = {kSayReady,     kSayCook,      kSayNoSell,      kSaySell,   kSayInCounter,
                                    kSayInCounter, kSayOutHungry, kSayOutWithFood, kSayOutFed, kSayInCounter,
                                    kSayToTable,   kSayOrder,     kSayOrder,       kSayEat};
  if (state_ >= 0 && state_ < static_cast<int>(std::size(kWords))) startBalloonTextByType(kWords[state_], 0);
}

void ChaObject::startBalloonFood(int slot, int foodNo, int price, float delay) {
  auto hush = [this](Node*) { endBalloon(kText); };
  startBalloon(static_cast<Balloon>(kFood + slot), CharBalloon::createFood(foodNo, price),
               {Actions::delay(delay), Actions::call(hush), Actions::show(true), Actions::delay(kMarkTime)});
}

void ChaObject::startBalloonTip(int gold) {
  auto praise = [this](Node*) { startBalloonTextByType(kSayEat, 0); };
  startBalloon(kTip, CharBalloon::createTip(gold),
               {Actions::show(true), Actions::delay(kMarkTime), Actions::call(praise)});
}

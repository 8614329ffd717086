#include "world/FixedObject.h"

#include <algorithm>

#include "core/DownFileUtils.h"
#include "core/MyUtil.h"
#include "core/SoundManager.h"
#include "data/DataManager.h"
#include "data/Inven.h"
#include "engine/base/Log.h"
#include "engine/graphics/ParticleSystem.h"
#include "ui/Gauge.h"
#include "ui/IconFactory.h"
#include "ui/MyView.h"
#include "world/Area.h"
#include "world/Balloon.h"

namespace {

constexpr int kAnimationZ = -16;
constexpr int kParticleZ = -10, kLastingTag = -10, kPassingTag = -9;
constexpr int kLastingEffects = 4;
constexpr Color kWhite{255, 255, 255}, kGrey{128, 128, 128}, kRed{255, 0, 0};
constexpr Color kLeftWall{236, 234, 230};  // lies in the shade
constexpr const char* kUnderConstruction = "build";

// How an animation shows a direction: the ending of the section's name, and whether the picture is mirrored.
struct Facing {
  const char* suffix;
  bool mirrored;
};
Facing findFacing(const FixedObjData& data, int direction) {
  static constexpr const char* kOwnPictures[] = {"", "_r", "_rb", "_lb"};
  static constexpr const char* kTwoPictures[] = {"", "", "_rb", "_rb"};
  const int count = data.getDirectionCount();
  if ((count != 2 && count != 4) || direction >= count) return {"", false};
  if (data.getImageCount() == count) return {kOwnPictures[direction], false};
  return {kTwoPictures[direction], direction % 2 == 1};
}

}  // namespace

FixedObject::FixedObject() = default;
FixedObject::~FixedObject() {
  endProgressBar();
  for (int slot = 0; slot < kSlots; ++slot) endBalloon(static_cast<BalloonSlot>(slot));
}

bool FixedObject::init(AreaDelegate* delegate, Area* area, int no, bool fromStorage) {
  data_ = DataManager::Instance().getFixedObjData(no);
  if (!data_ || !Node::init()) return false;
  if (getFixedType() < kBottomTile || getFixedType() > kField) {
    logLine("object %d lies on no layer", no);
    return false;
  }
  delegate_ = delegate;
  area_ = area;
  if (area) hotspot_ = {0, area->getTileSize().height * static_cast<float>(data_->getHeight()) / 2};
  direction_ = data_->getBaseDirection();
  fromStorage_ = fromStorage;
  installed_ = fromStorage || !data_->getIsInstallMenu();
  replaceSuperAnim(getSuperAnimFileName());
  return true;
}

// --- State

void FixedObject::setState(int state) {
  state_ = state;
  refresh();
}

void FixedObject::setIsInstalled(bool installed) {
  installed_ = installed;
  refresh();
}

void FixedObject::setIsRunabled(bool runabled) {
  runabled_ = runabled;
  refreshColor();
}

void FixedObject::setIsBuyEnabled(bool enabled) {
  buyEnabled_ = enabled;
  refreshColor();
}

void FixedObject::setIsPlaceEnabled(bool enabled) {
  placeEnabled_ = enabled;
  refreshColor();
}

void FixedObject::refreshColor() {
  const Color& usual = isHanging() && direction_ == 1 ? kLeftWall : kWhite;
  setColor(!buyEnabled_ || !placeEnabled_ ? kRed : runabled_ ? usual : kGrey);
  if (menu_) menu_->showTick(placeEnabled_);
}

void FixedObject::refresh() { refreshSuperAnim(getSuperAnimStateLabel(state_)); }

void FixedObject::setCareUser(const std::string& id, const std::string& nickname) {
  careUserId_ = id;
  careUserNickname_ = nickname;
}

void FixedObject::setTimes(int64_t start, int64_t finish) {
  growStart_ = start;
  growFinish_ = finish;
  growRemain_ = std::max<int64_t>(finish - MyUtil::gettimeofdaysec(), 0);
}

void FixedObject::setCareTimes(int64_t start, int64_t end) {
  careStart_ = start;
  careEnd_ = end;
  careRemain_ = end - MyUtil::gettimeofdaysec();
}

int FixedObject::getCompletePercent() const {
  if (state_ == kDone) return 100;
  const int64_t total = growFinish_ - growStart_;
  if (state_ != kRunning || total == 0) return 0;
  return static_cast<int>(std::clamp<int64_t>((total - growRemain_) * 100 / total, 0, 100));
}

// --- Look

std::string FixedObject::getSuperAnimFileName() const { return data_->getImageName(); }
const char* FixedObject::getSuperAnimStateLabel(int) const { return "ready"; }
Point FixedObject::getSuperAnimAnchorPoint() const { return {0.5f, 0.5f}; }
Point FixedObject::getSuperAnimPosition() const { return hotspot_; }
Point FixedObject::getMoveHandlePosition() const {
  return {0, hotspot_.y + static_cast<float>(data_->getCenterY())};
}

CustomSuperAnimNode* FixedObject::createAnimation(const std::string& name) const {
  return CustomSuperAnimNode::create(name + ".sam",
                                     DownFileUtils::Instance().getFluidFullPath(data_->getTextureFilePath()));
}

void FixedObject::replaceSuperAnim(const std::string& name) {
  removeChild(animation_);
  animation_ = createAnimation(name);
  if (!animation_) return;
  animation_->setAnchorPoint(getSuperAnimAnchorPoint());
  animation_->setPosition(getSuperAnimPosition());
  animation_->setOpacity(getOpacity());
  animation_->setColor(getColor());
  addChild(animation_, kAnimationZ, kAnimationZ);
  setContentSize(animation_->getContentSize());
  refreshSuperAnim(getSuperAnimStateLabel(state_));
}

void FixedObject::refreshSuperAnim(const std::string& label) {
  if (!animation_) return;
  const Facing facing = findFacing(*data_, direction_);
  if (installed_) animation_->setFlippedX(facing.mirrored);
  const std::string section = installed_ ? label + facing.suffix : kUnderConstruction;
  if (animation_->getSection() == section) return;
  animation_->resetCallback();
  const bool still = installed_ && label == "ready" && !data_->getIsAni();
  if (still || label == "event") {
    animation_->PlaySection(section);
  } else {
    animation_->PlayOutOfStep(section);
  }
  if (still) animation_->pauseAnimation();
}

void FixedObject::playEventAnim() {
  refreshSuperAnim("event");
  if (animation_) animation_->setCallback({this, &FixedObject::stopEventAnim});
}

void FixedObject::stopEventAnim(Node*) { refresh(); }

void FixedObject::playSound() {
  const std::string& sound = data_->getSoundFilePath();
  if (installed_ && sound != "null") SoundManager::Instance().playSound(sound, false);
}

void FixedObject::startParticle(int effect) {
  ParticleSystem* particles = ParticleFactory::create(effect);
  if (!particles) return;
  const bool lasts = effect < kLastingEffects;
  if (lasts) endParticle();
  particles->setPosition(getMoveHandlePosition());
  addChild(particles, kParticleZ, lasts ? kLastingTag : kPassingTag);
}

void FixedObject::endParticle() {
  logLine("endParticle");
  removeChildByTag(kLastingTag);
}

Sprite* FixedObject::createIcon(float scale) const {
  return IconFactory::createFixedObjectIcon(getNo(), scale);
}

void FixedObject::setOpacity(uint8_t opacity) {
  Node::setOpacity(opacity);
  for (Node* child : getChildren()) child->setOpacity(opacity);
}

void FixedObject::setColor(const Color& color) {
  Node::setColor(color);
  for (Node* child : getChildren()) child->setColor(color);
}

// The outline lies on the floor, behind all pictures of the object.
void FixedObject::visit(Renderer& renderer, const Transform& parent) {
  if (drawSpace_ && area_) outlineSpace(renderer, parent * getParentTransform());
  Node::visit(renderer, parent);
}

void FixedObject::outlineSpace(Renderer& renderer, const Transform& world) const {
  const Size tile = area_->getTileSize(), half{tile.width / 2, tile.height / 2};
  const auto width = static_cast<float>(data_->getWidth()), height = static_cast<float>(data_->getHeight());
  const Point left{-width * half.width, width * half.height},
      right{height * half.width, height * half.height};
  renderer.outline({left + right, right, {0, 0}, left}, 2, world, {58, 40, 18, 80});
}

bool FixedObject::hasBalloonAt(Touch* touch) const {
  return std::ranges::any_of(
      balloons_, [&](const Balloon* balloon) { return balloon && balloon->containsTouch(touch); });
}

bool FixedObject::containsTouch(Touch* touch) {
  return hasBalloonAt(touch) || (menu_ && menu_->containsTouch(touch)) ||
         (animation_ && animation_->containsTouch(touch));
}

// --- Place

void FixedObject::setPositionWithTileCoordinate(const Point& position, const Point& tile) {
  setPosition(position);
  tile_ = tile;
}

void FixedObject::setPosition(const Point& position) {
  Node::setPosition(position);
  followMe();
}

bool FixedObject::isAtItsWall() const {
  return direction_ == 0 ? static_cast<int>(tile_.y) == data_->getHeight() - 1
                         : static_cast<int>(tile_.x) == data_->getWidth() - 1;
}

void FixedObject::setDirection(int direction) {
  if (direction == direction_ || direction < 0) return;
  direction_ = direction;
  refresh();
  refreshColor();
}

void FixedObject::rotate() {
  if (!installed_ || isHanging()) return;
  setDirection((direction_ + 1) % std::max(data_->getDirectionCount(), 1));
}

int FixedObject::calcZOrder() const {
  const int half = area_ ? static_cast<int>(area_->getTileSize().height) / 2 : 0;
  return half > 0 ? static_cast<int>(128 - (getPositionY() + hotspot_.y) / static_cast<float>(half)) : 0;
}

void FixedObject::reorder2(int z) {
  setZOrder(z);
  for (Balloon* balloon : balloons_) {
    if (balloon) balloon->setZOrder(z);
  }
  if (bar_) bar_->setZOrder(z);
}

void FixedObject::placeToAStarMap(PathGrid& grid) const {
  const int right = static_cast<int>(tile_.x), bottom = static_cast<int>(tile_.y);
  const PathGrid::Cell cell = isWalkable() ? PathGrid::kWalkable : PathGrid::kBlocked;
  for (int i = 0; i < data_->getWidth(); ++i) {
    for (int j = 0; j < data_->getHeight(); ++j) grid.set(right - i, bottom - j, cell);
  }
}

// --- Being placed or moved

void FixedObject::backup() { old_ = {getPosition(), tile_, direction_}; }
bool FixedObject::isModified() const { return old_ != Place{getPosition(), tile_, direction_}; }
void FixedObject::undo() {
  setDirection(old_.direction);
  setPositionWithTileCoordinate(old_.position, old_.tile);
}

FixedObject* FixedObject::findUnderObject() const {
  return area_ ? area_->findFixedObjectUnder(this) : nullptr;
}

void FixedObject::showMenu(ObjectMenu::Kind kind) {
  if (menu_ || !area_) return;
  menu_ = ObjectMenu::create(this, delegate_, kind);
  menu_->showTick(placeEnabled_);
  menu_->setHandlePosition(getMoveHandlePosition());
}

void FixedObject::hideMenu(ObjectMenu::Kind kind) {
  if (menu_ && menu_->getKind() == kind) std::exchange(menu_, nullptr)->close();
}

void FixedObject::raiseMenu(float above) const {
  if (menu_) menu_->setHandlePosition(getMoveHandlePosition(), above);
}

int64_t FixedObject::getCostForAllInstall() const {
  if (!area_) return 0;
  const int missing = area_->calcMaxInstallFixedObjectCount(getNo()) -
                      area_->calcFixedObjectCountByNo(getNo()) - ObjectInven::Instance().getNum(getNo());
  return int64_t{data_->getCost()} * missing;
}

// --- The progress bar during a request to the server

void FixedObject::setCtrEnabled(bool enabled) {
  ctrEnabled_ = enabled;
  if (menu_) menu_->setVisible(enabled);
}

void FixedObject::startProgressBar() {
  setCtrEnabled(false);
  for (Balloon* balloon : balloons_) {
    if (balloon) balloon->setVisible(false);
  }
  if (!area_) return;
  if (bar_) bar_->removeFromParent();
  bar_ = MyProgressBarNet::create();
  bar_->setAnchorPoint(0.5f, 0);
  area_->getProgressLayer()->addChild(bar_, getZOrder());
  followMe();
}

void FixedObject::endProgressBar() {
  if (bar_) std::exchange(bar_, nullptr)->removeFromParent();
  for (Balloon* balloon : balloons_) {
    if (balloon) balloon->setVisible(true);
  }
  setCtrEnabled(true);
}

void FixedObject::setProgress(float value, float maximum) {
  if (bar_) bar_->setValue(value, maximum);
}

// --- Balloons

Balloon* FixedObject::createBalloon(BalloonSlot slot) const {
  switch (slot) {
    case kReady:
      return Balloon::create("balloon_ellipsis.png");
    case kAvatar:
      return Balloon::createAvatar(careUserId_);
    case kCareEnable:
      return Balloon::create("balloon_care_enable.png");
    case kCareRequest:
      return Balloon::create("balloon_care_request.png");
    case kCrewEnable:
      return Balloon::create("balloon_crew_enable.png");
    case kCrewDisable:
      return Balloon::create("balloon_crew_disable.png");
    case kIncome:
      return Balloon::create("balloon_foodsell.png");
    default:
      return nullptr;
  }
}

void FixedObject::startBalloon(BalloonSlot slot) {
  endBalloon(slot);
  balloons_[slot] = area_ ? createBalloon(slot) : nullptr;
  if (!balloons_[slot]) return;
  balloons_[slot]->setVisible(!bar_);
  area_->getBalloonLayer()->addChild(balloons_[slot], getZOrder());
  followMe();
}

void FixedObject::endBalloon(BalloonSlot slot) {
  if (balloons_[slot]) std::exchange(balloons_[slot], nullptr)->removeFromParent();
}

Point FixedObject::getBalloonPoint() const {
  return {0, getContentSize().height / 2 + hotspot_.y + static_cast<float>(data_->getBalloonY())};
}

void FixedObject::followMe() {
  if (!area_) return;
  for (Balloon* balloon : balloons_) {
    if (balloon)
      balloon->setPosition(MyView::getRelativePosition(this, getBalloonPoint(), area_->getBalloonLayer()));
  }
  if (bar_)
    bar_->setPosition(MyView::getRelativePosition(this, getBalloonPoint(), area_->getProgressLayer()));
  if (menu_) menu_->setHandlePosition(getMoveHandlePosition());
}

void FixedObject::onEnter() {
  Node::onEnter();
  followMe();
}

void FixedObject::onExit() {
  if (menu_) std::exchange(menu_, nullptr)->close();
  Node::onExit();
}

// The base class of guests, crew, delivery scooters and passers-by: how they look, walk and speak.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "core/CustomSuperAnimNode.h"
#include "world/AStar.h"

class Area;
class ChaObjData;

class ChaObject : public Node {
 public:
  enum State {
    // States of crew and staff
    kReady,
    kCook,
    kNoSell,
    kSell,
    // States of guests
    kNew,
    kEntering,
    kLeavingHungry,
    kLeavingWithFood,
    kLeavingFed,
    kToCounter,
    kToChair,
    kRefused,
    kServed,
    kEating,
    // States of delivery scooters, besides kReady
    kDrivingOut,
    kAway,
    kComingBack
  };
  // The occasions on which characters speak, in the order of the types of CharWordData.
  enum Word {
    kSayReady,
    kSayCook,
    kSayNoSell,
    kSaySell,
    kSayInCounter,
    kSayOrder,
    kSayToTable,
    kSayEat,
    kSayOutHungry,
    kSayOutWithFood,
    kSayOutFed
  };
  static constexpr float kSecondsPerTile = 0.5f;

  ~ChaObject() override;
  bool init(int no, Area* area);  // `area` may be null

  Area* getArea() const { return area_.get(); }
  int getState() const { return state_; }
  virtual void setState(int state);
  float getRemainStateTimeSec() const { return stateWait_ - stateElapsed_; }
  float getRemainMoveTimeSec() const { return static_cast<float>(pathIndex_ + 1) * kSecondsPerTile; }

  // --- Place. Directions: 0 down to the left, 1 down to the right, 2 up to the right, 3 up to the left.
  const Point& getTileCoordinate() const { return tile_; }
  void setPositionWithTileCoordinate(const Point& position, const Point& tile);
  Point findPositionFromTileCoordinate(const Point& tile) const;  // the middle of the tile
  int calcZOrder() const;
  int getDirection() const { return direction_; }
  void setDirection(int direction);

  // Walks towards the tile, and calls `arrived` at the end of the way.
  void toMove(const Point& tile);

  // --- Words and marks over the character's head
  void startBalloonTextByType(Word word, float delay);
  void startBalloonTextByTouch();  // says words that fit the character's state
  // `slot` is the type of the food, 0 to 2. Each type has a balloon of its own.
  void startBalloonFood(int slot, int foodNo, int price, float delay);
  void startBalloonTip(int gold);
  void clearBalloon();

  void playSound();
  bool containsTouch(Touch* touch) { return animation_->containsTouch(touch); }
  // Returns the legs of a seated character as a separate animation, to be drawn behind the chair. Returns
  // null if the character faces the viewer.
  CustomSuperAnimNode* createLeg() const;

  void setVisible(bool visible) override;
  void setOpacity(uint8_t opacity) override;
  void setColor(const Color& color) override;
  void onExit() override;

 protected:
  // Each look is a section of the animation.
  enum Look {
    kStands,
    kCooks,
    kHasNothing,
    kSells,
    kWalks,
    kWalksWithBag,
    kWalksToTable,
    kWalksAngrily,
    kEats,
    kDrivesOut,
    kIsOut,
    kDrivesBack,
    kWaitsInVain
  };
  void setLook(Look look);
  virtual void arrived() {}
  // Moves in a straight line, then calls `stepDone`.
  void glideTo(const Point& position, float seconds);
  virtual void stepDone();
  CustomSuperAnimNode* getAnimation() const { return animation_; }

  float stateElapsed_ = 0, stateWait_ = 0;  // seconds

 private:
  enum Balloon { kText, kTip, kFood, kBalloons = kFood + 3 };
  CustomSuperAnimNode* createAnimation() const;
  std::string findSection() const;
  void refreshSuperAnim();
  void goOn();
  void startBalloon(Balloon slot, Node* balloon, std::vector<Action*> steps);
  void startBalloonText(const std::string& text, float delay);
  void endBalloon(int slot);
  void followMe(float elapsed);

  const ChaObjData* data_ = nullptr;
  WeakPtr<Area> area_;
  Ptr<CustomSuperAnimNode> animation_;
  int state_ = kReady, direction_ = 0;
  Look look_ = kStands;
  Point tile_;
  std::vector<AStar::Tile> path_;  // the goal first
  int pathIndex_ = -1;             // the next tile in path_; -1 while not walking
  std::array<Ptr<Node>, kBalloons> balloons_;
};

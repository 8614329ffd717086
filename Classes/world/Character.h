// Guests, crew, delivery cars and passers-by. The base class makes them walk over the area's tiles and speak;
// the classes derived from it decide what they do.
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
    kReady,  // crew, and parked cars
    kCook,
    kNoSell,
    kSell,
    kNew,  // guests
    kEntering,
    kLeavingHungry,
    kLeavingWithFood,
    kLeavingFed,
    kToCounter,
    kToChair,
    kRefused,
    kServed,
    kEating,
    kDrivingOut,  // delivery cars
    kAway,
    kComingBack
  };
  // When the characters speak, numbered as in the records.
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
  bool init(int no, Area* area);  // false without a record or an animation; the area may be null

  Area* getArea() const { return area_.get(); }
  int getState() const { return state_; }
  virtual void setState(int state);
  float getRemainStateTimeSec() const { return stateWait_ - stateElapsed_; }
  float getRemainMoveTimeSec() const { return static_cast<float>(pathIndex_ + 1) * kSecondsPerTile; }

  // --- Place. Directions: 0 down to the left, 1 down to the right, 2 up to the right, 3 up to the left.
  const Point& getTileCoordinate() const { return tile_; }  // whole numbers
  void setPositionWithTileCoordinate(const Point& position, const Point& tile);
  Point findPositionFromTileCoordinate(const Point& tile) const;  // the middle of the tile
  int calcZOrder() const;
  int getDirection() const { return direction_; }
  void setDirection(int direction);

  // Walks there, or part of the way when there is none; then `arrived` is called, at the earliest in the next
  // frame. Without a free tile beside it nothing happens.
  void toMove(const Point& tile);

  // --- Words and marks over its head
  void startBalloonTextByType(Word word, float delay);
  void startBalloonTextByTouch();                                       // what its state makes it say
  void startBalloonFood(int slot, int foodNo, int price, float delay);  // slots 0 to 2
  void startBalloonTip(int gold);                                       // then it praises the food
  void clearBalloon();

  void playSound();
  bool containsTouch(Touch* touch) { return animation_->containsTouch(touch); }
  // The legs of a character who sits with the back to the viewer, to be drawn behind the chair; else null.
  CustomSuperAnimNode* createLeg() const;

  void setVisible(bool visible) override;
  void setOpacity(uint8_t opacity) override;
  void setColor(const Color& color) override;
  void onExit() override;

 protected:
  // Sections of the animation; "_rb" behind them shows the back.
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
    kWaitsInVain  // just stands when the animation lacks this section
  };
  void setLook(Look look);
  virtual void arrived() {}
  // In a straight line, through everything; then `stepDone` is called.
  void glideTo(const Point& position, float seconds);
  virtual void stepDone();
  CustomSuperAnimNode* getAnimation() const { return animation_; }

  float stateElapsed_ = 0, stateWait_ = 0;  // counted by the states that take time

 private:
  enum Balloon { kText, kTip, kFood, kBalloons = kFood + 3 };
  CustomSuperAnimNode* createAnimation() const;
  std::string findSection() const;
  void refreshSuperAnim();
  void goOn();
  void startBalloon(Balloon slot, Node* balloon, std::vector<Action*> steps);
  void startBalloonText(const std::string& text, float delay);  // an empty one changes nothing
  void endBalloon(int slot);
  void followMe(float elapsed);

  const ChaObjData* data_ = nullptr;
  WeakPtr<Area> area_;
  Ptr<CustomSuperAnimNode> animation_;
  int state_ = kReady, direction_ = 0;
  Look look_ = kStands;
  Point tile_;
  std::vector<AStar::Tile> path_;  // the goal first
  int pathIndex_ = -1;             // of the tile it is walking to; -1 when it is not
  std::array<Ptr<Node>, kBalloons> balloons_;
};

// The base class of all objects on an area: stoves, tables, plots, buildings, wallpaper. Derived classes
// add what each kind does.
#pragma once

#include <string>
#include <vector>

#include "core/CustomSuperAnimNode.h"
#include "data/ObjectData.h"
#include "engine/scene/Node.h"
#include "world/AreaDelegate.h"
#include "world/ObjectMenu.h"
#include "world/ObjectRequest.h"

class Area;
class Balloon;
class MyProgressBarNet;
class PathGrid;
class Sprite;

class FixedObject : public Node {
 public:
  // What a touch on the object does.
  enum ProcessType {
    kPlain,
    kTouchReward,
    kGrow,
    kCook,
    kHarvestBuilding,
    kStoreBuilding,
    kStorage,
    kKeepTable,
    kMessageBoard
  };
  enum CareState { kNoCare, kCarePossible, kCareRequested, kCareRunning, kCareDone, kCareTimedOut };
  enum State { kIdle, kRunning, kDone };  // for objects that grow, cook or give rewards
  enum FixedType { kBottomTile = 1, kWallTile, kWallDeco, kField };

  // Returns an object of the class that belongs to `no`; null for an unknown `no`.
  static FixedObject* create(AreaDelegate* delegate, Area* area, int no, int objectKey, bool fromStorage);

  FixedObject();
  ~FixedObject() override;
  virtual bool init(AreaDelegate* delegate, Area* area, int no, bool fromStorage);

  // --- Identity ---
  const FixedObjData& getData() const { return *data_; }
  int getNo() const { return data_->getNo(); }
  int getFixedType() const { return data_->getFixedType(); }
  Area* getArea() const { return area_.get(); }
  virtual ProcessType getProcessType() const { return kPlain; }
  int getObjectKey() const { return objectKey_; }  // the server's key; 0: not known to the server
  void setObjectKey(int key) { objectKey_ = key; }
  bool getIsFromStorage() const { return fromStorage_; }

  // --- State ---
  int getState() const { return state_; }
  virtual void setState(int state);
  bool getIsInstalled() const { return installed_; }
  void setIsInstalled(bool installed);
  bool getIsRunabled() const { return runabled_; }
  virtual void setIsRunabled(bool runabled);  // false for a blocked counter: shown in grey
  void setIsBuyEnabled(bool enabled);         // false: shown in red
  bool getIsPlaceEnabled() const { return placeEnabled_; }
  void setIsPlaceEnabled(bool enabled);  // false: shown in red
  virtual void refresh();

  // --- Growing, cooking, and help by buddies. Times are seconds of the server's clock. ---
  int64_t getGrowFinishTime() const { return growFinish_; }
  int64_t getGrowRemainTime() const { return growRemain_; }
  int getCareState() const { return careState_; }
  virtual void setCareState(int state) { careState_ = state; }
  const std::string& getCareUserId() const { return careUserId_; }
  const std::string& getCareUserNickname() const { return careUserNickname_; }
  void setCareUser(const std::string& id, const std::string& nickname);
  // What the server tells about an object that grows or cooks.
  struct Growth {
    int state = 0;
    int64_t start = 0, end = 0;
    int careState = 0;
    std::string careUserId, careUserNickname;
    int64_t careStart = 0;
  };
  virtual void setGrow(const Growth& growth) {}
  virtual void process(int64_t now) {}  // called once a second
  int getCompletePercent() const;

  // --- Place ---
  // Of the tiles that the object covers, returns the one with the largest x and y.
  const Point& getTileCoordinate() const { return tile_; }
  void setPositionWithTileCoordinate(const Point& position, const Point& tile);
  void setPosition(const Point& position) override;
  int getDirection() const { return direction_; }
  virtual void setDirection(int direction);
  void rotate();
  bool isHanging() const { return getFixedType() == kWallTile || getFixedType() == kWallDeco; }
  bool isAtItsWall() const;  // stands or hangs at the wall that its direction names
  const Point& getHotspot() const { return hotspot_; }
  int calcZOrder() const;
  void reorder2(int z);  // sets the z order of the object, its balloons and its progress bar
  void placeToAStarMap(PathGrid& grid) const;
  int getAStarDepth() const { return aStarDepth_; }  // for counters: tiles on the way from the door
  void setAStarDepth(int depth) { aStarDepth_ = depth; }

  // --- Being placed or moved ---
  void backup();  // remembers the place, for `undo`
  void undo();
  bool isModified() const;  // moved or turned since `backup`
  bool getIsFocused() const { return focused_; }
  void setIsFocused(bool focused) { focused_ = focused; }
  void setIsDrawSpace(bool drawn) { drawSpace_ = drawn; }  // outlines the tiles under the object
  FixedObject* findUnderObject() const;  // the floor tile or wallpaper that this one would replace, or null
  void showInsertMenu() { showMenu(ObjectMenu::kInsert); }
  void hideInsertMenu() { hideMenu(ObjectMenu::kInsert); }
  void showEditMenu() { showMenu(ObjectMenu::kEdit); }
  void hideEditMenu() { hideMenu(ObjectMenu::kEdit); }
  void raiseMenu(float above) const;            // until the object moves
  virtual Point getMoveHandlePosition() const;  // the middle of the ring of buttons round the object
  int64_t getCostForAllInstall() const;
  static int GetAreaTypeByType(int recordType);

  // --- The request to the server about the object ---
  ObjectRequest& getRequest() { return request_; }
  int getKey() const { return request_.getKey(); }
  bool isCtrEnabled() const { return ctrEnabled_; }
  void setCtrEnabled(bool enabled);
  void startProgressBar();
  void endProgressBar();
  void setProgress(float value, float maximum);

  // --- Look and sound ---
  virtual bool containsTouch(Touch* touch);
  void playSound();
  bool hasEventAnim() const { return data_->getIsTouchEvent(); }
  void playEventAnim();
  void startParticle(int effect);  // takes a ParticleFactory::Effect
  void endParticle();              // ends an effect of care or crew; other effects end by themselves
  Sprite* createIcon(float scale) const;
  void setOpacity(uint8_t opacity) override;
  void setColor(const Color& color) override;
  void visit(Renderer& renderer, const Transform& parent) override;
  void onEnter() override;
  void onExit() override;

  // --- Balloons ---
  enum BalloonSlot {
    kReady,
    kState,  // shows the food or material to collect
    kAvatar,
    kCareEnable,
    kCareRequest,
    kCrewEnable,
    kCrewDisable,
    kCount,
    kIncome,
    kSlots
  };
  Balloon* getBalloon(BalloonSlot slot) const { return balloons_[slot]; }
  Balloon* getStateBalloon() const { return balloons_[kState]; }
  bool hasBalloonAt(Touch* touch) const;
  void startBalloon(BalloonSlot slot);
  void endBalloon(BalloonSlot slot);
  void followMe();  // moves balloons, progress bar and menu to the object

 protected:
  virtual std::string getSuperAnimFileName() const;             // without the file extension
  virtual const char* getSuperAnimStateLabel(int state) const;  // name of the animation's section
  virtual Point getSuperAnimAnchorPoint() const;
  virtual Point getSuperAnimPosition() const;
  virtual bool isWalkable() const { return data_->getClashType() == 0; }
  void refreshSuperAnim(const std::string& label);
  void replaceSuperAnim(const std::string& name);
  virtual Balloon* createBalloon(BalloonSlot slot) const;
  CustomSuperAnimNode* createAnimation(const std::string& name) const;
  CustomSuperAnimNode* getAnimation() const { return animation_; }
  void setTimes(int64_t start, int64_t finish);  // of growing or cooking
  void setCareTimes(int64_t start, int64_t end);

  int64_t growStart_ = 0, growFinish_ = 0, growRemain_ = 0;
  int64_t careStart_ = 0, careEnd_ = 0, careRemain_ = 0;

 private:
  void showMenu(ObjectMenu::Kind kind);
  void hideMenu(ObjectMenu::Kind kind);
  void refreshColor();
  void outlineSpace(Renderer& renderer, const Transform& world) const;
  Point getBalloonPoint() const;
  void stopEventAnim(Node* animation);

  const FixedObjData* data_ = nullptr;
  WeakPtr<Area> area_;
  AreaDelegate* delegate_ = nullptr;
  int objectKey_ = 0, state_ = 0, direction_ = 0, careState_ = 0, aStarDepth_ = 0;
  bool fromStorage_ = false, installed_ = false, runabled_ = true, buyEnabled_ = true, placeEnabled_ = true;
  bool focused_ = false, drawSpace_ = false, ctrEnabled_ = true;
  std::string careUserId_, careUserNickname_;
  Point tile_, hotspot_;
  struct Place {
    Point position, tile;
    int direction = 0;
    bool operator==(const Place&) const = default;
  } old_;
  Ptr<CustomSuperAnimNode> animation_;
  Ptr<Balloon> balloons_[kSlots];
  Ptr<MyProgressBarNet> bar_;
  Ptr<ObjectMenu> menu_;
  ObjectRequest request_{*this};
};

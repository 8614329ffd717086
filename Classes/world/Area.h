// A tile map with everything that stands and walks on it: the farm or the restaurant.
//
// An object that the player is adding is called "inserted". A placed object that the player is moving is
// called "edited".
#pragma once

#include <array>
#include <string>
#include <vector>

#include "data/Inven.h"
#include "data/User.h"
#include "engine/graphics/TileMap.h"
#include "ui/BaseLayer.h"
#include "world/AStar.h"
#include "world/AreaDelegate.h"
#include "world/FixedObject.h"
#include "world/PathGrid.h"

class ChaObject;

class Area : public BaseLayer, public IAreaLevelObserver, public IObjectInvenObserver {
 public:
  enum Type { kFarm, kStore };
  enum State { kNormal, kInsert, kSelect, kEdit };
  using Objects = std::vector<Ptr<FixedObject>>;

  ~Area() override;
  int getType() const { return type_; }
  int getState() const { return state_; }
  virtual void setState(int state);
  int getMapLevel() const { return mapLevel_; }
  void setMapLevel(int level);
  int getMapWidth() const { return mapWidth_; }  // in tiles
  int getMapHeight() const { return mapHeight_; }
  virtual void setWeather(int weather) {}
  int getPollution() const { return pollution_; }
  int getPurify() const { return purify_; }
  int getStorageVolume() const { return storageVolume_; }
  virtual void step(float elapsed);  // called once a second
  virtual void clear() {}

  // --- Tiles and camera ---
  Size getTileSize() const;
  Point calcPositionFromTile(const Point& tile) const;  // the position of an object on the tile
  bool checkTileCoordinate(const Point& tile) const;
  // Returns the tile for placing the object at `world`, a point of the window, but keeps the whole object
  // within the map. Turns wallpaper and wall decorations to fit the nearer wall.
  Point findTileCoordinate(const Point& world, FixedObject* object) const;
  void setScale(float scale) override;
  void setScaleWithCenter(float scale, const Point& center);
  bool isMinScale() const { return getScale() == minScale_; }
  // Scrolls until everything that stands here can be seen, or else to its middle.
  void showThings();
  // Scrolls until the HUD covers none of the buttons round the object.
  void bringIntoView(const FixedObject& object);
  void moveBack();  // after placing, unless that would hide what was placed last
  void resetTouch();

  // --- Layers ---
  Node* getObjectLayer() const { return getLayer(FixedObject::kField); }
  Node* getBalloonLayer() const { return balloonLayer_; }
  Node* getProgressLayer() const { return progressLayer_; }
  Node* getMenuLayer() const { return menuLayer_; }
  void showObjects() { setObjectsVisible(true); }
  void hideObjects() { setObjectsVisible(false); }
  virtual void showDecoObjects() {}
  virtual void hideDecoObjects() {}

  // --- Finding objects ---
  const Objects& getFixedObjects() const { return all_; }
  const Objects& getFixedObjects(int fixedType) const { return byType_[fixedType - 1]; }
  FixedObject* findFixedObjectContainsObjectKeyWithNo(int objectKey, int no) const;
  FixedObject* findFieldFixedObjectAtTileByNo(int x, int y, int no) const;
  FixedObject* findFieldFixedObjectAtTileByType(int x, int y, int recordType) const;
  FixedObject* findFieldFixedObjectAtTileByTypeWithDirection(int x, int y, int recordType,
                                                             int direction) const;
  std::vector<FixedObject*> findFixedObjectsByNo(int no) const;
  std::vector<FixedObject*> findFixedObjectsByType(int recordType) const;
  int calcFixedObjectCountByNo(int no) const;
  int calcFixedObjectCountByType(int recordType) const;
  FixedObject* findFixedObjectNear(FixedObject* object) const;  // another object with the same `no`, or null

  // --- Placing by the game ---
  // For many objects, pass refresh = false, and call refreshAStarMapAll and updateAreaInfo at the end.
  void placeFixedObject(FixedObject* object, const Point& tile, bool refresh);
  void unplaceFixedObject(FixedObject* object, bool refresh);
  // Removes all objects of this type. Those that the server knows go to the inventory.
  void storeFixedObjectByType(int recordType, bool refresh);
  virtual void refreshAStarMapAll();
  virtual void updateAreaInfo() {}

  // --- Placing by the player ---
  void insertFixedObject(FixedObject* object);  // in the middle of the window
  void insertFixedObject(FixedObject* object, const Point& tile);
  void uninsertFixedObject();
  void placeInsertedFixedObject();
  FixedObject* getInsertedFixedObject() const { return inserted_; }
  void editFixedObject(FixedObject* object);
  void uneditFixedObject();
  void placeEditedFixedObject(FixedObject* object);
  FixedObject* getEditedFixedObject() const { return edited_; }
  void setFixedObjectPositionWithCheck(FixedObject* object, const Point& position, const Point& tile);
  bool isEnableSpace(const FixedObject* object) const;
  // Returns the floor tile or wallpaper that `object` would replace, or null.
  FixedObject* findFixedObjectUnder(const FixedObject* object) const;
  // Returns false while a request about a placed object of `fixedType` is under way.
  bool isAllInstallObjectEnable(int fixedType) const;
  int calcMaxInstallFixedObjectCount(int no) const;
  bool isBlankedTile(const FixedObject* object, const Point& tile) const;  // `tile` is free for `object`

  // --- Characters, rewards, clouds of dust ---
  void insertChaObject(ChaObject* character, const Point& tile);
  void insertDropObject(DropObject* drop, const Point& position, float delay);
  void removeDropObject(DropObject* drop);
  void startFogEffect(const Point& position);
  PathGrid& getAStarMapField() { return field_; }

  // --- On a visit: hide and show the offers to help ---
  void limitCareRequest();
  void unlimitCareRequest();
  void limitCrewRequest();
  void unlimitCrewRequest();

  void onTouchesBegan(const std::vector<Touch*>& touches) override;
  void onTouchesMoved(const std::vector<Touch*>& touches) override;
  void onTouchesEnded(const std::vector<Touch*>& touches) override;
  void onAreaLevelUpdate(int farmLevel, int storeLevel) override;
  void onObjectInvenUpdate(int no, int count) override;

 protected:
  // The area's layers from back to front.
  enum Depth {
    kBottomPicture,
    kTopPicture,
    kRiver,
    kWallMap,
    kFieldMap,
    kWallTiles,
    kWallDecos,
    kBottomTiles,
    kObjects,
    kDoor,
    kParkingSpot,
    kStreet,
    kClouds,
    kBalloons,
    kProgress,
    kMenus
  };

  Area() = default;
  bool init(AreaDelegate* delegate, int type, const std::string& fieldMap, const std::string& wallMap,
            Sprite* top, Sprite* bottom);
  Point calcCornerOfTile(int x, int y) const;
  virtual void layOut() {}  // called when the map has changed
  // Scales and places the background pictures.
  void layOutPictures(float above, float below);
  virtual void setObjectsVisible(bool visible);
  virtual ChaObject* findCharObjectContainsTouch(Touch* touch) { return nullptr; }
  virtual void releaseFixedObject(FixedObject* object) {}  // called before the object is removed

  AreaDelegate* delegate_ = nullptr;
  int mapLevel_ = 0, mapWidth_ = 0, mapHeight_ = 0;
  int pollution_ = 0, purify_ = 0, storageVolume_ = 0;
  User* user_ = nullptr;  // the area's owner
  Rect view_;             // what the camera may show
  PathGrid field_;

 private:
  bool loadMaps(int width, int height);
  void layOutCamera();
  Point clampPosition(const Point& position) const;
  FixedObject* getCarried() const;  // the object being placed or moved
  void pinch(const Touch* first, const Touch* second);
  void comeCloser(float elapsed);
  void tap(Touch* touch);
  void selectStaffAt(Touch* touch);
  FixedObject* findFixedObjectContainsTouch(Touch* touch, std::initializer_list<int> fixedTypes) const;
  Node* getLayer(int fixedType) const { return layers_[fixedType - 1]; }
  const PathGrid* findGrid(const FixedObject* object) const;
  PathGrid* findGrid(const FixedObject* object);
  void refreshAStarMap(int fixedType);
  void addFixedObjectArray(FixedObject* object);
  void dropFixedObject(FixedObject* object);
  void checkPlace(FixedObject* object);
  void putDown(FixedObject* object);
  void refreshAll();
  template <class Test>
  FixedObject* findFieldFixedObjectAt(int x, int y, Test test) const;

  int type_ = kFarm, state_ = kNormal;
  std::string fieldFile_, wallFile_;
  Ptr<TileMap> fieldMap_, wallMap_;
  Ptr<TileLayer> ground_;
  Ptr<Sprite> top_, bottom_;
  std::array<Ptr<Node>, 4> layers_;  // one for each FixedObject::FixedType
  Ptr<Node> balloonLayer_, progressLayer_, menuLayer_;
  float minScale_ = 1;
  bool taps_ = false;  // whether a finger that is lifted can still be a tap; two fingers that move end this
  Point closerTo_;
  Point moved_;      // how far placing has scrolled
  Point carriedTo_;  // where in the window the object being placed was last
  Ptr<FixedObject> selected_, inserted_, edited_;
  Objects all_;
  std::array<Objects, 4> byType_;
  PathGrid bottomTiles_;
  std::array<PathGrid, 2> wallTiles_, wallDecos_;  // 0: the right wall, 1: the left wall
};

// The ring of buttons round an object that is being placed or moved, with a handle to drag the object.
#pragma once

#include "engine/graphics/Sprite.h"
#include "world/AreaDelegate.h"

class FixedObject;
class MenuItem;
class Touch;

class ObjectMenu : public Sprite {
 public:
  enum Kind { kInsert, kEdit };  // for placing, for moving
  enum Tag { kPlace, kCancel, kTurn, kFillArea, kMove, kCancelMove, kTurnMoved, kSell, kPutAway };
  static float scaleFor(float area);  // the menu's scale on the screen, in an area of that scale
  static ObjectMenu* create(FixedObject* object, FixedObjectMenuDelegate* delegate, Kind kind);
  bool init(FixedObject* object, FixedObjectMenuDelegate* delegate, Kind kind);
  Kind getKind() const { return kind_; }
  // In the object's coordinates. The buttons stand that much above the handle.
  void setHandlePosition(const Point& position, float above = 0);
  void showTick(bool fits);                // grey when the object has no room where it is
  bool containsTouch(Touch* touch) const;  // whether the touch is on the handle
  void setVisible(bool visible) override;
  void close();

 private:
  void addButtons(FixedObjectMenuDelegate* delegate);
  void addPrice();
  void addSellPrice();
  bool isOffered(int tag) const;

  WeakPtr<FixedObject> object_;
  Ptr<Sprite> handle_;
  Ptr<MenuItem> tick_;
  Kind kind_ = kInsert;
};

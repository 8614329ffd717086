// What the areas and the objects on them tell the scene, or a test in its place.
#pragma once

class DropObject;
class FixedObject;
class Node;

class FixedObjectMenuDelegate {
 public:
  virtual ~FixedObjectMenuDelegate() = default;
  // A button of the object's own menu, by ObjectMenu::Tag.
  virtual void fixedObjectMenuCallback(FixedObject* object, int tag) = 0;
};

class DropObjectDelegate {
 public:
  virtual ~DropObjectDelegate() = default;
  virtual void dropObjectCallback(DropObject* drop) = 0;  // it has been picked up
};

class AreaDelegate : public FixedObjectMenuDelegate, public DropObjectDelegate {
 public:
  virtual void touch_result(Node* object) = 0;  // a tap on a placed object
  virtual void touch_result_empty() = 0;        // a tap on nothing while an object is being moved
  virtual void endObjectStateWindow() = 0;      // a drag, or a tap on nothing
  // The area has been zoomed out to its smallest scale, where no controls show, or in again.
  virtual void removeUIAll() = 0;
  virtual void refreshUI() = 0;
};

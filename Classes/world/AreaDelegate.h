// What areas and their objects tell the game's scene.
#pragma once

class DropObject;
class FixedObject;
class Node;

class FixedObjectMenuDelegate {
 public:
  virtual ~FixedObjectMenuDelegate() = default;
  // `tag` is an ObjectMenu::Tag.
  virtual void fixedObjectMenuCallback(FixedObject* object, int tag) = 0;
};

class DropObjectDelegate {
 public:
  virtual ~DropObjectDelegate() = default;
  virtual void dropObjectCallback(DropObject* drop) = 0;  // the reward `drop` has been picked up
};

class AreaDelegate : public FixedObjectMenuDelegate, public DropObjectDelegate {
 public:
  virtual void touch_result(Node* object) = 0;  // a tap on a placed object
  virtual void touch_result_empty() = 0;        // a tap that cancels moving an object
  virtual void endObjectStateWindow() = 0;      // closes the window about an object
  virtual void removeUIAll() = 0;               // hides the HUD
  virtual void refreshUI() = 0;                 // shows the HUD again
};

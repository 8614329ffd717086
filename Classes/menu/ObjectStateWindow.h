// The panel at the foot of the screen that tells about the object that was touched, and what can be done with
// it. The scene keeps it and goes on below it.
#pragma once

#include "engine/ui/Menu.h"
#include "ui/BaseLayer.h"

class FixedObject;
class FixedObjectKeepTable;
class Label;
class Sprite;

class ObjectStateWindow : public BaseLayer {
 public:
  // Buttons. All but the first two are about the buddy who helps here.
  enum { kNone = -1, kFinish, kSellFood, kBefriend, kVisit, kMessage, kProfile };
  static ObjectStateWindow* create();
  using BaseLayer::init;
  bool init() override;
  void setSelectedObject(FixedObject* object);
  FixedObject* getSelectedObject() const { return object_.get(); }
  int getSelectedMenuItemTag() const { return selected_; }
  int getCompleteCost() const { return completeCost_; }  // in coupons, as it was when the object was chosen
  int getSellCost() const { return sellCost_; }
  void onExit() override;

 private:
  void refresh(float elapsed);
  void showFood(const FixedObjectKeepTable& table);
  void showHelper();
  void addButton(MenuItem* item, int tag, const Point& position);
  void menuCallback(Node* item);

  WeakPtr<FixedObject> object_;
  Ptr<Sprite> panel_;
  Ptr<Node> content_;  // of the object shown
  Ptr<Menu> buttons_;
  Ptr<Label> count_, time_, progress_;
  int selected_ = kNone, completeCost_ = 0, sellCost_ = 0;
};

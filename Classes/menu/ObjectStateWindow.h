// The panel at the foot of the screen that describes the touched object and has buttons for it.
#pragma once

#include "engine/ui/Menu.h"
#include "ui/BaseLayer.h"

class FixedObject;
class FixedObjectKeepTable;
class Label;
class NineSlice;

class ObjectStateWindow : public BaseLayer {
 public:
  // The buttons from kBefriend on are about the player who helps with the object.
  enum { kNone = -1, kFinish, kSellFood, kBefriend, kVisit, kMessage, kProfile };
  static ObjectStateWindow* create();
  using BaseLayer::init;
  bool init() override;
  void setSelectedObject(FixedObject* object);
  FixedObject* getSelectedObject() const { return object_.get(); }
  int getSelectedMenuItemTag() const { return selected_; }
  int getCompleteCost() const { return completeCost_; }  // in coupons
  int getSellCost() const { return sellCost_; }
  void onExit() override;

 private:
  void refresh(float elapsed);
  void showFood(const FixedObjectKeepTable& table, float top);
  void showHelper();
  void addButton(MenuItem* item, int tag, const Point& position);
  void menuCallback(Node* item);

  WeakPtr<FixedObject> object_;
  Ptr<NineSlice> panel_;
  Ptr<Node> content_;
  Ptr<Menu> buttons_;
  Ptr<Label> count_, time_, progress_;
  int selected_ = kNone, completeCost_ = 0, sellCost_ = 0;
};

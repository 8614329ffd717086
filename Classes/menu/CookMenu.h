// Shows a stove's dish and the materials that it needs. A button starts the cooking.
#pragma once

#include "ui/ButtonWindow.h"
#include "ui/SheetUse.h"

class FixedObjectCook;

class CookMenu : public ButtonWindow {
 public:
  enum { kCook = 1 };
  static CookMenu* create(FixedObjectCook* stove);
  bool init(FixedObjectCook* stove);

  FixedObjectCook* getFixedObject() const { return stove_.get(); }
  // Such as "Chicken 2/6" when the player has 2 of the 6 that the dish needs; empty when nothing is missing.
  std::string getMissingMaterials() const;
  void tellMissing();
  void restore(BaseLayer* child) override;
  void onEnter() override;
  void onExit() override;

 private:
  Sprite* createBalloon() const;
  Sprite* createSlot(int material) const;
  FixedSheet sheet_{"images/cookmenu.plist"};
  WeakPtr<FixedObjectCook> stove_;
};

// What a stove makes of the player's materials, with the button that puts the dish on.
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
  std::string getMissingMaterials() const;  // "Chicken 2/6"; empty when there is enough
  void tellMissing();                       // over the window, which stays
  void restore(BaseLayer* child) override;
  void onEnter() override;
  void onExit() override;

 private:
  Sprite* createLabel() const;
  Sprite* createBalloon() const;
  Sprite* createSlot(int material) const;
  FixedSheet sheet_{"images/cookmenu.plist"};
  WeakPtr<FixedObjectCook> stove_;
};

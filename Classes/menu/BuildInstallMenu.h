// Shows the items that it takes to finish a building. Missing items can be bought one by one.
#pragma once

#include <array>

#include "data/Inven.h"
#include "engine/graphics/Label.h"
#include "ui/ButtonWindow.h"
#include "ui/SheetUse.h"

class FixedObject;

class BuildInstallMenu : public ButtonWindow, public IItemInvenObserver {
 public:
  enum { kComplete = 4 };
  static BuildInstallMenu* create(FixedObject* object);
  bool init(FixedObject* object);
  FixedObject* getSelectedFixedObject() const { return object_.get(); }
  void onEnter() override;
  void onExit() override;
  void onItemInvenUpdate(int, int) override { refresh(); }

 protected:
  void menuCallback(MenuItem* item) override;

 private:
  struct Slot {
    int itemNo = 0, need = 0;
    Ptr<BitmapLabel> count;
    Ptr<MenuItem> buy;
  };
  Node* createHint() const;
  Sprite* createSlot(Slot& slot) const;
  void refresh();
  FixedSheet sheet_{"images/buildinstallmenu.plist"};
  WeakPtr<FixedObject> object_;
  std::array<Slot, 3> slots_;
  Ptr<Node> hint_;
  Ptr<MenuItem> complete_;
};

// Shows how much of each material the player has, and how full the storage for materials is.
#pragma once

#include <array>

#include "ui/PanelWindow.h"
#include "ui/SheetUse.h"

class BitmapLabel;
class ClipSprite;
class MenuItem;

class MaterialInvenMenu : public PanelWindow {
 public:
  static MaterialInvenMenu* create();
  using PanelWindow::init;
  bool init() override;
  // The material whose button "Sell" has closed the window; -1 if it was closed in another way.
  int getSellMaterialType() const { return selling_; }
  void onEnter() override;

 protected:
  void close() override { end(-1); }

 private:
  static constexpr int kMaterials = 4;
  struct Row {
    Ptr<BitmapLabel> count;
    Ptr<MenuItem> sell;
  };
  Node* createRow(int material);
  Node* createGauge();
  void refresh();
  void end(int selling);
  FixedSheet sheet_{"images/materialinven.plist"};
  std::array<Row, kMaterials> rows_;
  Ptr<ClipSprite> fill_;
  Ptr<BitmapLabel> volume_;
  int selling_ = -1;
};

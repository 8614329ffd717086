// Shows what the eggs of the egg machine can contain. A tap on an egg opens a list of its prizes.
#pragma once

#include <functional>
#include <vector>

#include "engine/ui/TableView.h"
#include "minigame/MiniGameNote.h"

class EggCatalogue : public BaseLayer, public TableViewDataSource, public TableViewDelegate {
 public:
  static EggCatalogue* create(const std::function<void(const Prize&)>& tapped);
  bool init(const std::function<void(const Prize&)>& tapped);
  void close();

  bool onTouchBegan(Touch* touch) override;
  int numberOfCells(TableView*) override { return static_cast<int>(prizes_.size()); }
  Size cellSize(TableView*, int) override;
  TableViewCell* cellAtIndex(TableView* table, int index) override;
  void tableCellTouched(TableView*, TableViewCell* cell) override;
  void scrollViewDidScroll(ScrollView*) override { showArrows(); }

 private:
  void toggle(Node* egg);
  void open(MenuItem* egg);
  void showArrows();
  std::function<void(const Prize&)> tapped_;
  std::vector<Prize> prizes_;
  int openEgg_ = 0;
  Ptr<Node> strip_;
  Ptr<TableView> table_;
  Ptr<Sprite> left_, right_;
};

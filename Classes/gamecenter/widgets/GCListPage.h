// A panel over the darkened screen with a list to choose from: the first row is a heading, the others are
// buttons. The close button, the back key and a tap beside the panel call `menuCallback`.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/graphics/Sprite.h"
#include "engine/ui/Menu.h"
#include "engine/ui/TableView.h"
#include "ui/BaseLayer.h"

class GCListPage : public BaseLayer, public TableViewDataSource, public TableViewDelegate {
 public:
  virtual void menuCallback(Node* sender) = 0;
  void agree(Node* sender);
  void cancel(Node* sender);
  void OnError();  // says that the server cannot be reached

  void addRetainItem(Node* row) { rows_.push_back(row); }
  void clearRetain() { rows_.clear(); }

  int numberOfCells(TableView* table) override { return static_cast<int>(rows_.size()); }
  Size cellSize(TableView* table, int index) override;
  TableViewCell* cellAtIndex(TableView* table, int index) override;
  void tableCellTouched(TableView* table, TableViewCell* cell) override;

  void onExit() override;
  bool onTouchBegan(Touch* touch) override;
  void onTouchEnded(Touch* touch) override;
  bool onKeyReleased(Key key) override;

 protected:
  static constexpr float kWidth = 346;
  bool build(const std::string& sheet, const std::string& title, const std::string& question,
             float rowHeight);
  virtual void ask(MenuItem* row) = 0;  // called when the player taps a button of the list
  void askFirst(const std::string& question, std::function<void()> yes);
  void showNotice(const std::string& text);
  void setBusy(bool busy);  // shows or hides the loading circle
  void deselect();
  void reloadRows() { table_->reloadData(); }

 private:
  float footBelow(int index) const;
  std::vector<Ptr<Node>> rows_;
  Ptr<TableView> table_;
  Ptr<NineSlice> panel_;
  Ptr<MenuItem> selected_;
  std::function<void()> yes_;
  float rowHeight_ = 0;
  bool busy_ = false, touchedOutside_ = false;
};

// A panel over the darkened screen with a list to choose from: the first row tells what is asked, the others
// are buttons. The back key and a tap beside the panel close it, as its close button does.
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
  virtual void menuCallback(Node* sender) = 0;  // the close button
  void agree(Node* sender);                     // to the question about the choice
  void cancel(Node* sender);
  void OnError();  // no way on without the server: the page rests, and the player may begin anew

  void addRetainItem(Node* row) { rows_.push_back(row); }
  void clearRetain() { rows_.clear(); }

  int numberOfCells(TableView* table) override { return static_cast<int>(rows_.size()); }
  Size cellSize(TableView* table, int index) override { return {kWidth, rowHeight_}; }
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
  virtual void ask(MenuItem* row) = 0;  // a button was tapped
  // Asks about the choice; the page rests until the answer comes.
  void askFirst(const std::string& question, std::function<void()> yes);
  void say(const std::string& text);
  void setBusy(bool busy);  // a request is under way
  void deselect();          // no button is chosen any more
  void reloadRows() { table_->reloadData(); }

 private:
  std::vector<Ptr<Node>> rows_;
  Ptr<TableView> table_;
  Ptr<Sprite> panel_;
  Ptr<MenuItem> selected_;  // the button tapped last
  std::function<void()> yes_;
  float rowHeight_ = 0;
  bool busy_ = false, touchedOutside_ = false;
};

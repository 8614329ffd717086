// A panel over the darkened screen with a list to choose from: the first row tells what is asked, the others
// are buttons. The back key and a tap beside the panel close it, as its close button does.
#pragma once

#include <string>
#include <vector>

#include "engine/graphics/Sprite.h"
#include "engine/ui/Menu.h"
#include "engine/ui/TableView.h"
#include "ui/BaseLayer.h"
#include "ui/Popup.h"

class GCListPage : public BaseLayer,
                   public TableViewDataSource,
                   public TableViewDelegate,
                   public PopupDelegate {
 public:
  ~GCListPage() override;
  virtual void menuCallback(Node* sender) = 0;  // the close button
  void cancel(Node* sender);                    // the question about the choice was answered with no
  void ExitGame(Node* sender);
  void OnError();  // the servers cannot be reached: the game ends
  void ctrBtn(bool enabled) override;
  void popupCallback(Popup* popup, int tag) override;

  void addRetainItem(Node* item);
  void clearRetain();

  int numberOfCells(TableView* table) override { return static_cast<int>(rows_.size()); }
  Size cellSize(TableView* table, int index) override;
  TableViewCell* cellAtIndex(TableView* table, int index) override;
  void tableCellTouched(TableView* table, TableViewCell* cell) override;

  bool onTouchBegan(Touch* touch) override;
  void onTouchEnded(Touch* touch) override;
  bool onKeyReleased(Key key) override;

 protected:
  bool build(const std::string& sheet, const std::string& title, const std::string& question,
             float rowHeight);
  virtual void ask(MenuItem* row) = 0;  // a row was tapped: is the player sure?
  void showPopup(const std::string& text, const ItemCallback& yes, const ItemCallback& no = nullptr);
  MenuItem* getSelected() const { return selected_; }
  TableView* getTable() const { return table_; }

 private:
  void close();
  std::vector<Ptr<Node>> rows_;
  Ptr<TableView> table_;
  Ptr<Sprite> panel_;
  Ptr<Menu> closeMenu_;
  Ptr<MenuItem> selected_;  // the button tapped last
  float rowHeight_ = 0;
};

// A window that takes the whole screen: an awning with a close button, and a wooden panel below it.
#pragma once

#include "engine/ui/TableView.h"
#include "ui/BaseLayer.h"

class PanelWindow : public BaseLayer {
 public:
  void onEnter() override;
  bool onKeyReleased(Key key) override;

 protected:
  static constexpr float kPanelHeight = 355;

  using BaseLayer::init;
  bool init(const char* awning);
  Node* panel() const { return panel_; }
  void addTitle(const char* picture, int uiText);  // `uiText` is the title's number in uitextT
  // `window` is the data source and the delegate of the list.
  template <class Window>
  TableView* addList(Window* window, const Size& size, float bottom) {
    return addList(window, window, size, bottom);
  }
  // A list that fills the panel. Its cells have `kRowGap` below the row, and the first also room for the sign
  // with the title above it.
  template <class Window>
  TableView* addRows(Window* window) {
    return addList(window, {rowSize().width, kPanelHeight - 14}, 8);
  }
  static constexpr float kRowGap = 10;
  Size rowSize() const;
  Size rowCell(int index) const;
  virtual void close() { returnBack(this); }  // called by the close button and the back key

 private:
  TableView* addList(TableViewDataSource* source, TableViewDelegate* delegate, const Size& size,
                     float bottom);
  Ptr<Node> panel_;
};

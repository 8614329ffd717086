// Long lists with a "more" button under the last row, which calls `ReqMore` of the page:
//
//   list_ = GCListLayer<PostRow, GCMoreNode<PostsPage>, Post>::Layer({800, 313});
//   list_->Add(posts);
#pragma once

#include <string>
#include <vector>

#include "core/GCTextUtil.h"
#include "engine/ui/ScrollView.h"
#include "gamecenter/core/GCMake.h"

// Returns the `Page` that contains `row`, or null.
template <class Page>
Page* PageOf(const Node* row) {
  Node* node = row->getParent();
  while (node && !dynamic_cast<Page*>(node)) node = node->getParent();
  return dynamic_cast<Page*>(node);
}

class GCBaseMoreNode : public Node {
 public:
  virtual bool Init();
  virtual void More() {}
  void OnMore(Node* sender) { More(); }
};

template <class Page>
class GCMoreNode : public GCBaseMoreNode {
 public:
  void More() override { PageOf<Page>(this)->ReqMore(); }
};

template <class Row>
void TapRow(Row* row) {
  row->Activate();
}

class TapScrollView : public ScrollView {
 public:
  bool onTouchBegan(Touch* touch) override;
  void onTouchEnded(Touch* touch) override;

 protected:
  virtual bool tap(Node* row) = 0;  // false if the node is not a row
  // `dragged`: the touch has scrolled the view.
  virtual bool isTap(const Touch& touch, bool dragged, float seconds) const;

 private:
  GCTimer tapTimer_;
  bool stopped_ = false;
};

template <class Row>
class ScrollViewEx : public TapScrollView {
 protected:
  bool tap(Node* node) override {
    auto* row = dynamic_cast<Row*>(node);
    if (row) TapRow(row);
    return row;
  }
};

// The base of GCListLayer and GCList2Layer: all that does not depend on the kind of row.
class GCPagedLayer : public Layer, public ScrollViewDelegate {
 public:
  static constexpr float kFoot = 8;  // free below the last row
  int pageSize = 20;
  Ptr<GCBaseMoreNode> moreNode;  // the "more" button; null while the list shows none

  void Delete(Node* row);
  void Clear();
  size_t RowCount() const;
  std::vector<Ptr<Node>> Rows() const;  // without the "more" button
  ScrollView* GetScrollView() const { return view_; }
  void scrollViewDidScroll(ScrollView* view) override;

 protected:
  bool build(const Ptr<ScrollView>& view, const Size& size, float columnOffset);
  void grow(const std::vector<Ptr<Node>>& rows, const Ptr<GCBaseMoreNode>& more);
  virtual void rowsChanged() = 0;

 private:
  void arrange();
  Ptr<ScrollView> view_;
  float columnOffset_ = 0;  // 0: one column
};

template <class Row, class More, class Record, class View>
class GCPagedList : public GCPagedLayer {
 public:
  WeakPtr<Row> lastNode;
  int LastIndex() const { return lastNode ? lastNode->GetIndex() : 0; }  // 0: the list is empty

  void Add(const std::vector<Record>& page) {
    std::vector<Ptr<Node>> rows;
    for (const Record& record : page) {
      Ptr<Row> row(new Row);
      row->Init(record);
      rows.push_back(row);
    }
    const bool full = static_cast<int>(page.size()) >= pageSize;
    Ptr<GCBaseMoreNode> more = full ? moreNode : nullptr;
    if (full && !more) {
      more = new More;
      more->Init();
    }
    grow(rows, more);
  }

 protected:
  void rowsChanged() override {
    const std::vector<Ptr<Node>> rows = Rows();
    lastNode = rows.empty() ? nullptr : static_cast<Row*>(rows.back().get());
  }
};

template <class Row, class More, class Record, class View = ScrollView>
class GCListLayer : public GCPagedList<Row, More, Record, View> {
 public:
  static GCListLayer* Layer(const Size& view) { return gcMake<GCListLayer>(view); }
  bool Init(const Size& view) { return this->build(new View, view, 0); }
};

// A list with two columns, whose middles are `columnOffset` left and right of the middle of the list. Two
// rows side by side need the same height.
template <class Row, class More, class Record, class View = ScrollView>
class GCList2Layer : public GCPagedList<Row, More, Record, View> {
 public:
  static GCList2Layer* Layer(const Size& view, float columnOffset) {
    return gcMake<GCList2Layer>(view, columnOffset);
  }
  bool Init(const Size& view, float columnOffset) { return this->build(new View, view, columnOffset); }
};

// GCListLayer and GCList2Layer for rows that the player can tap: a tap calls `Activate` of the row.
template <class Row, class More, class Record>
using GCListLayerEx = GCListLayer<Row, More, Record, ScrollViewEx<Row>>;
template <class Row, class More, class Record>
using GCList2LayerEx = GCList2Layer<Row, More, Record, ScrollViewEx<Row>>;

// Creates a list, adds it to `page` and keeps it in `list`:
// AddList(this, list_, FromCentre(-400, -190), {800, 340}).
template <class List, class... Column>
void AddList(Node* page, Ptr<List>& list, const Point& place, const Size& view, Column... offset) {
  list = List::Layer(view, offset...);
  list->setPosition(place);
  page->addChild(list);
}

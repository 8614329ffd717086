// Tests the game center's long lists: loading page by page, deleting rows, keeping the scroll position.
#include "data/DataManager.h"
#include "gamecenter/widgets/GCList.h"
#include "support/StageTest.h"
#include "ui/NodeHelpers.h"

namespace {

constexpr float kRow = 50, kView = 300;

class NumberRow : public Node {
 public:
  bool Init(int value) {
    number = value;
    setContentSize({200, kRow});
    return true;
  }
  void Activate() { tapped = number; }
  int number = 0;
  static inline int tapped = -1;
};

class GameCenterListTest : public StageTest {
 protected:
  using List = GCListLayerEx<NumberRow, GCBaseMoreNode, int>;
  void SetUp() override {
    StageTest::SetUp();
    LoadPVRCCZ("gc_common_1");
    NumberRow::tapped = -1;
  }
  template <class AnyList>
  AnyList* shown(AnyList* list) {
    play->scene()->addChild(list);
    play->frame();
    return list;
  }
  static std::vector<int> numbers(int from, int count) {
    std::vector<int> page;
    while (count-- > 0) page.push_back(from++);
    return page;
  }
  // Returns how far the first row's upper edge is above the view's lower edge.
  static float top(GCPagedLayer* list) {
    return list->GetScrollView()->getContentOffset().y + list->GetScrollView()->getScrolledSize().height;
  }
};

TEST_F(GameCenterListTest, GrowsPageByPage) {
  List* list = shown(List::Layer({800, kView}));
  list->Add({});
  EXPECT_FALSE(list->moreNode);
  list->Add(numbers(0, 20));
  ASSERT_TRUE(list->moreNode);
  const float more = list->moreNode->getContentSize().height;
  EXPECT_EQ(kView, top(list));
  EXPECT_EQ(20 * kRow + more + List::kFoot, list->GetScrollView()->getScrolledSize().height);

  list->GetScrollView()->setContentOffset({0, -100});
  const float before = top(list);
  list->Add(numbers(20, 20));
  list->Add({});
  EXPECT_FALSE(list->moreNode);
  EXPECT_EQ(before, top(list));
  EXPECT_EQ(40u, list->RowCount());
  EXPECT_EQ(39, list->lastNode->number);
}

TEST_F(GameCenterListTest, DeletedRowsLeaveNoGap) {
  List* list = shown(List::Layer({800, kView}));
  list->Add(numbers(0, 8));
  list->GetScrollView()->setContentOffset({0, 0});  // scrolls to the end
  list->Delete(list->lastNode.get());
  EXPECT_EQ(6, list->lastNode->number);
  EXPECT_EQ(0, list->GetScrollView()->getContentOffset().y);
  while (list->lastNode) list->Delete(list->lastNode.get());
  EXPECT_EQ(0u, list->RowCount());
  EXPECT_EQ(kView, top(list));
}

TEST_F(GameCenterListTest, TwoColumnsShareTheirHeight) {
  auto* list = shown(GCList2Layer<NumberRow, GCBaseMoreNode, int>::Layer({800, kView}, 140));
  list->Add(numbers(0, 5));
  EXPECT_EQ(3 * kRow + List::kFoot, list->GetScrollView()->getScrolledSize().height);
  EXPECT_EQ((Point{260, List::kFoot + kRow / 2}), list->lastNode->getPosition());
}

TEST_F(GameCenterListTest, AThousandRowsDrawWhatIsInSight) {
  List* list = shown(List::Layer({800, kView}));
  list->pageSize = 2000;
  list->Add(numbers(0, 1000));
  list->GetScrollView()->setContentOffset({0, -500 * kRow});
  size_t visible = 0;
  for (const auto& row : list->Rows()) visible += row->isVisible();
  EXPECT_LE(visible, 7u);
  play->tap(Point{400, 25});
  EXPECT_EQ(499, NumberRow::tapped);
}

TEST_F(GameCenterListTest, ATouchThatStopsTheListIsNoTap) {
  struct AcceptsAllTaps : ScrollViewEx<NumberRow> {
    bool isTap(const Touch&, bool, float) const override { return true; }
  };
  auto* list = shown(GCListLayer<NumberRow, GCBaseMoreNode, int, AcceptsAllTaps>::Layer({800, kView}));
  list->pageSize = 2000;
  list->Add(numbers(0, 1000));
  play->drag({400, 50}, {400, 250}, 0.1f);
  NumberRow::tapped = -1;
  play->tap(Point{400, 150});
  EXPECT_EQ(-1, NumberRow::tapped);
  play->wait(0.5f);
  play->tap(Point{400, 150});
  EXPECT_NE(-1, NumberRow::tapped);
}

}  // namespace

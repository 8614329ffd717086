// Buttons, lists and text fields, played with touches.
#include <SDL.h>
#include <gtest/gtest.h>

#include <functional>
#include <memory>
#include <random>
#include <string>
#include <vector>

#include "engine/scene/Director.h"
#include "engine/ui/Menu.h"
#include "engine/ui/TableView.h"
#include "engine/ui/TextField.h"
#include "support/StageTest.h"

namespace {

Node* picture(float width, float height) { return ColorLayer::create({0, 0, 0, 0}, width, height); }

struct Hands : StageTest {
  Scene* scene() { return play->scene(); }
  void frame() { play->frame(); }
  void wait(float seconds) { play->wait(seconds); }
  void press(const Point& place) {
    finger = place;
    Input::instance().touchBegan(1, place);
    frame();
  }
  void move(const Point& place) {
    finger = place;
    Input::instance().touchMoved(1, place);
    frame();
  }
  void lift() {
    Input::instance().touchEnded(1, finger);
    frame();
  }
  void tap(const Point& place) { play->tap(place); }
  void drag(const Point& from, const Point& to, float seconds) { play->drag(from, to, seconds); }

  Point finger;
};

struct Ui : Hands {
  MenuItem* button(int tag, const Point& at, const ItemCallback& callback = nullptr) {
    auto* item = MenuItem::create(
        picture(60, 40), picture(60, 40), picture(60, 40),
        callback ? callback : [this](Node* sender) { tapped.push_back(sender->getTag()); });
    item->setTag(tag);
    item->setPosition(at);
    return item;
  }
  std::vector<int> taken() { return std::exchange(tapped, {}); }
  using Tags = std::vector<int>;
  Tags tapped;
};

TEST_F(Ui, ButtonAnswersWhenTheFingerLiftsOnIt) {
  auto* item = button(7, {100, 100});
  scene()->addChild(Menu::create({item}));
  frame();

  press({100, 100});
  EXPECT_TRUE(item->getSelectedImage()->isVisible());
  move({300, 300});
  EXPECT_TRUE(item->getNormalImage()->isVisible());
  EXPECT_FALSE(item->getSelectedImage()->isVisible());
  move({110, 110});
  lift();
  EXPECT_EQ(taken(), Tags{7});

  press({100, 100});
  move({300, 300});
  lift();
  EXPECT_EQ(taken(), Tags{});
  EXPECT_FALSE(item->isSelected());
}

TEST_F(Ui, OnlyUsableItemsTakeTouches) {
  scene()->addChild(Menu::create({button(1, {100, 100})}));
  auto* top = button(2, {100, 100});
  auto* menu = Menu::create({top});
  scene()->addChild(menu);
  struct Case {
    const char* name;
    std::function<void(bool on)> change;
  } cases[] = {
      {"item disabled", [&](bool on) { top->setEnabled(on); }},
      {"item hidden", [&](bool on) { top->setVisible(on); }},
      {"menu off", [&](bool on) { menu->setEnabled(on); }},
      {"menu hidden", [&](bool on) { menu->setVisible(on); }},
      {"no size left", [&](bool on) { menu->setScale(on ? 1 : 0); }},
  };
  for (auto& c : cases) {
    SCOPED_TRACE(c.name);
    c.change(false);
    tap({100, 100});
    EXPECT_EQ(taken(), Tags{1});
    c.change(true);
    tap({100, 100});
    EXPECT_EQ(taken(), Tags{2});
    press({100, 100});
    c.change(false);
    lift();
    c.change(true);
    EXPECT_EQ(taken(), Tags{});
    EXPECT_FALSE(top->isSelected());
  }
  top->setEnabled(false);
  Ptr<Node> kept = top;
  top->removeFromParent();
  menu->addChild(top);
  EXPECT_FALSE(top->isEnabled());
  EXPECT_TRUE(top->getDisabledImage()->isVisible());
}

TEST_F(Ui, ButtonsFollowPannedAndScaledParents) {
  auto* map = Node::create();
  map->setPosition(-200, 50);
  map->setScale(0.5f);
  map->addChild(Menu::create({button(1, {800, 200})}));
  scene()->addChild(map);
  tap({200, 150});
  tap({200 + 14, 150 + 9});
  EXPECT_EQ(taken(), (Tags{1, 1}));
  tap({200 + 16, 150});
  tap({200, 150 + 11});
  EXPECT_EQ(taken(), Tags{});
}

TEST_F(Ui, CallbacksMayRemoveWhatCalledThem) {
  Node* host = nullptr;
  struct Case {
    const char* name;
    std::function<void(Node* item)> act;
  } cases[] = {
      {"itself", [](Node* item) { item->removeFromParent(); }},
      {"its menu", [](Node* item) { item->getParent()->removeFromParent(); }},
      {"all around it", [&](Node*) { host->removeFromParent(); }},
      {"its own callback", [](Node* item) { static_cast<MenuItem*>(item)->setCallback(nullptr); }},
      {"the scene", [](Node*) { Director::instance().replaceScene(Scene::create()); }},
  };
  for (auto& c : cases) {
    SCOPED_TRACE(c.name);
    host = Node::create();
    int calls = 0;
    host->addChild(Menu::create({button(1, {100, 100}, [&calls, act = c.act](Node* item) {
      act(item);
      ++calls;  // the callback must live until it returns, whatever `act` removes
    })}));
    scene()->addChild(host);
    tap({100, 100});
    frame();
    tap({100, 100});
    EXPECT_EQ(calls, 1);
  }
}

TEST_F(Ui, ToggleMovesOnThenCalls) {
  std::vector<int> seen;
  ToggleItem* toggle = nullptr;
  toggle = ToggleItem::create({button(1, {}), button(2, {}), button(3, {})}, [&](Node* sender) {
    EXPECT_EQ(sender, toggle);
    seen.push_back(toggle->getSelectedIndex());
    if (seen.size() == 4) toggle->setSelectedIndex(0);
  });
  toggle->setPosition(200, 200);
  scene()->addChild(Menu::create({toggle}));
  for (int i = 0; i < 4; ++i) tap({200, 200});
  EXPECT_EQ(seen, (std::vector<int>{1, 2, 0, 1}));
  EXPECT_EQ(toggle->getSelectedIndex(), 0);
  EXPECT_TRUE(toggle->getItems()[0]->isVisible());
  EXPECT_FALSE(toggle->getItems()[1]->isVisible());
  EXPECT_EQ(taken(), Tags{});
}

TEST_F(Ui, MenusLayTheirItemsOut) {
  auto* menu = Menu::create({button(1, {}), button(2, {}), button(3, {})});
  menu->getChildByTag(2)->setVisible(false);
  menu->alignVertically(10);
  EXPECT_EQ(menu->getChildByTag(1)->getPosition(), (Point{0, 50}));
  EXPECT_EQ(menu->getChildByTag(3)->getPosition(), (Point{0, -50}));
  menu->alignHorizontally(0);
  EXPECT_EQ(menu->getChildByTag(1)->getPosition(), (Point{-60, 0}));
  EXPECT_EQ(menu->getChildByTag(2)->getPosition(), (Point{0, 0}));
}

// --- Scroll views

struct Scrolling : Ui {
  ScrollView* view(float contentHeight, ScrollDirection direction = ScrollDirection::Vertical) {
    auto* view = ScrollView::create({200, 200});
    view->setDirection(direction);
    view->setPosition(100, 100);
    view->setScrolledSize({200, contentHeight});
    view->setContentOffset({0, 200 - contentHeight});
    view->addChild(Menu::create({button(1, {100, contentHeight - 20})}));
    scene()->addChild(view);
    frame();
    return view;
  }
  static constexpr Point kButton{200, 280};
};

TEST_F(Scrolling, DragFromAButtonScrollsAndTapsNothing) {
  auto* list = view(1000);
  tap(kButton);
  EXPECT_EQ(taken(), Tags{1});
  drag(kButton, {200, 380}, 0.5f);
  EXPECT_EQ(taken(), Tags{});
  EXPECT_NEAR(list->getContentOffset().y, -800 + 90, 30);
  wait(2);
  // The button is now scrolled out of sight, beyond the view's upper edge.
  float up = list->getContentOffset().y + 800;
  tap({kButton.x, kButton.y + up});
  EXPECT_EQ(taken(), Tags{});
}

TEST_F(Scrolling, ContentRestsWithinItsRange) {
  struct Case {
    const char* name;
    float height, drag;
    bool bounces;
    float most;  // how far the content may go beyond its end
  } cases[] = {
      {"shorter than the view", 120, 150, true, 0},
      {"as long as the view", 200, -150, true, 0},
      {"pulled below the top", 1000, -150, true, 60},
      {"without bounce", 1000, -150, false, 0},
  };
  for (auto& c : cases) {
    SCOPED_TRACE(c.name);
    auto* list = view(c.height);
    list->setBounceable(c.bounces);
    const float top = 200 - c.height;
    press({120, 200});
    move({120, 200 + c.drag / 2});
    move({120, 200 + c.drag});
    float out = std::abs(list->getContentOffset().y - top);
    EXPECT_LE(out, c.most);
    EXPECT_EQ(out > 0, c.most > 0);
    lift();
    wait(2);
    EXPECT_EQ(list->getContentOffset().y, top);
    list->removeFromParent();
  }
}

TEST_F(Scrolling, AFlickGlidesOnAndATouchStopsIt) {
  auto* list = view(5000);
  drag({120, 120}, {120, 260}, 0.1f);
  float lifted = list->getContentOffset().y;
  wait(0.2f);
  float later = list->getContentOffset().y;
  EXPECT_GT(later, lifted + 50);
  press({120, 200});
  wait(0.3f);
  EXPECT_NEAR(list->getContentOffset().y, later, 40);
  lift();
  drag({120, 120}, {120, 260}, 0.1f);
  list->setContentOffset({0, -1000});
  wait(0.3f);
  EXPECT_EQ(list->getContentOffset().y, -1000);
}

TEST_F(Scrolling, OfNestedViewsTheOneAlongTheDragFollows) {
  auto* outer = view(1000);
  auto* inner = ScrollView::create({200, 100});
  inner->setDirection(ScrollDirection::Horizontal);
  inner->setScrolledSize({900, 100});
  inner->setPosition(0, 820);
  inner->addChild(Menu::create({button(2, {50, 50})}));
  outer->addChild(inner);
  frame();
  for (Point from : {Point{150, 170}, Point{250, 140}}) {  // on the inner button, and beside the button
    inner->setContentOffset({});
    outer->setContentOffset({0, -800});
    drag(from, {from.x - 100, from.y + 5}, 0.5f);
    EXPECT_LT(inner->getContentOffset().x, -60);
    EXPECT_EQ(outer->getContentOffset().y, -800);
    wait(2);
    inner->setContentOffset({});
    drag(from, {from.x - 5, from.y + 100}, 0.5f);
    EXPECT_EQ(inner->getContentOffset().x, 0);
    EXPECT_GT(outer->getContentOffset().y, -740);
    wait(2);
  }
  EXPECT_EQ(taken(), Tags{});
}

// --- Table views

struct Tables : Ui, TableViewDataSource, TableViewDelegate {
  int numberOfCells(TableView*) override { return static_cast<int>(rows.size()); }
  Size cellSize(TableView*, int) override { return {200, 50}; }
  TableViewCell* cellAtIndex(TableView* table, int index) override {
    ++asked;
    TableViewCell* cell = table->dequeueCell();
    if (cell) {
      cell->removeChildByTag(123);
    } else {
      cell = TableViewCell::create();
      ++made;
    }
    rows[index]->removeFromParent();
    cell->addChild(rows[index], 0, 123);
    return cell;
  }
  void tableCellTouched(TableView*, TableViewCell* cell) override {
    Node* row = cell->getChildByTag(123);
    tapped.push_back(row ? row->getUserNumber() : -1);
  }
  void tableCellHighlight(TableView*, TableViewCell*) override { ++lit; }
  void tableCellUnhighlight(TableView*, TableViewCell*) override { --lit; }

  TableView* table(int count) {
    for (int i = 0; i < count; ++i) {
      rows.push_back(picture(200, 50));
      rows.back()->setUserNumber(i);
    }
    auto* table = TableView::create(this, {200, 200});
    table->setVerticalFillOrder(TableOrder::TopDown);
    table->setDelegate(this);
    table->setPosition(100, 100);
    table->reloadData();
    scene()->addChild(table);
    frame();
    return table;
  }
  std::vector<Ptr<Node>> rows;
  int asked = 0, made = 0, lit = 0;
};

TEST_F(Tables, OnlyRowsInSightExist) {
  auto* list = table(1000);
  EXPECT_EQ(asked, 4);
  EXPECT_EQ(list->getScrolledSize().height, 50000);
  for (int i = 0; i < 20; ++i) {
    drag({150, 120}, {150, 280}, 0.05f);
    frame();
  }
  wait(3);
  EXPECT_LE(made, 7);
  EXPECT_LE(list->getContainer()->getChildCount(), 5u);
  EXPECT_GT(list->getContentOffset().y, -49800 + 2000);
  list->setContentOffset({0, 0});
  tap({150, 110});
  EXPECT_EQ(taken(), Tags{999});
}

TEST_F(Tables, TapsChooseRowsAndDragsDoNot) {
  auto* list = table(10);
  tap({150, 290});
  tap({150, 240});
  EXPECT_EQ(taken(), (Tags{0, 1}));
  press({150, 290});
  EXPECT_EQ(lit, 1);
  move({150, 295});
  move({150, 330});
  EXPECT_EQ(lit, 0);
  lift();
  EXPECT_EQ(taken(), Tags{});
  wait(2);
  list->setContentOffset({0, -300});
  rows[2]->addChild(Menu::create({button(77, {100, 25})}));
  tap({200, 175});
  tap({110, 175});
  EXPECT_EQ(taken(), (Tags{77, 2}));
}

TEST_F(Tables, ATapMeansTheRowThatWasTouched) {
  auto* list = table(10);
  press({150, 290});
  rows.insert(rows.begin(), picture(200, 50));
  rows.front()->setUserNumber(50);
  list->reloadData();
  lift();
  EXPECT_EQ(taken(), Tags{0});
  press({150, 290});
  rows.clear();
  list->reloadData();
  lift();
  EXPECT_EQ(lit, 0);
  EXPECT_EQ(taken(), Tags{});
  EXPECT_EQ(list->getContainer()->getChildCount(), 0u);
}

TEST_F(Tables, HorizontalTablesStartAtZeroAndGoNegative) {
  auto* list = table(10);
  list->setDirection(ScrollDirection::Horizontal);
  list->reloadData();
  EXPECT_EQ(list->getContentOffset(), Point{});
  EXPECT_EQ(list->getMinOffset().x, -1800);
  list->setContentOffset({-1800, 0});
  tap({150, 110});
  EXPECT_EQ(taken(), Tags{9});
  rows.resize(2);
  list->reloadData();
  EXPECT_EQ(list->getContentOffset().x, -200);
}

TEST_F(Tables, AMirroredSceneBeginsAtTheRight) {
  auto* list = table(10);
  list->setDirection(ScrollDirection::Horizontal);
  list->reloadData();
  Node* map = Node::create();
  map->setKeepsSides(true);
  map->setPosition(20, 0);
  scene()->addChild(map);
  const Point first{150, 110}, way{200, 0};
  const float width = scene()->getContentSize().width;
  Node::setMirrored(true);
  EXPECT_FLOAT_EQ(list->convertToWorldSpace({}).x, width - list->getPositionX());
  EXPECT_FLOAT_EQ(map->convertToWorldSpace({}).x, 20);
  const Point there{width - first.x, first.y};
  tap(there);
  EXPECT_EQ(taken(), Tags{0});
  play->drag(there, there + way);
  EXPECT_LT(list->getContentOffset().x, -100);
  Node::setMirrored(false);
}

// Three fingers touch a table view at random, while it is hidden, removed and filled anew.
TEST_F(Tables, SurvivesAnyPlay) {
  std::mt19937 random(7);
  auto chance = [&](int n) { return static_cast<int>(random() % n); };
  auto* list = table(30);
  int acts = 0;
  auto act = [&](Node* button) {
    ++acts;
    switch (chance(4)) {
      case 0:
        list->reloadData();
        break;
      case 1:
        list->refreshVisibleCells();
        break;
      case 2:
        button->getParent()->getParent()->removeFromParent();
        break;
      case 3:
        if (rows.size() > 5) rows.pop_back();
        list->reloadData();
    }
  };
  for (auto& row : rows) row->addChild(Menu::create({button(1, {100, 25}, act)}));
  Ptr<Node> held = list;
  auto restore = [&] {
    if (!list->getParent()) scene()->addChild(list);
    list->setVisible(true);
    list->setTouchEnabled(true);
  };
  auto& input = Input::instance();
  for (int i = 0; i < 2000; ++i) {
    int id = chance(3);
    Point place(80.f + chance(240), 80.f + chance(240));
    input.touchBegan(id, place);
    for (int events = chance(4); events > 0; --events) {
      frame();
      switch (chance(20)) {
        case 0:
          list->setVisible(false);
          break;
        case 1:
          list->setTouchEnabled(false);
          break;
        case 2:
          list->removeFromParent(false);
          break;
        case 3:
          input.touchCancelled(id);
          break;
        case 4:
          input.touchMoved(chance(3), {place.x, place.y + chance(100)});
          break;
        default:
          input.touchMoved(id, {place.x, place.y + chance(8)});
      }
    }
    if (chance(4)) input.touchEnded(id, place);
    frame();
    restore();
  }
  for (int id = 0; id < 3; ++id) input.touchEnded(id, {0, 0});
  wait(3);
  EXPECT_GT(acts, 20);
  EXPECT_EQ(lit, 0);
  EXPECT_EQ(list->getActiveTouches().size(), 0u);
  taken();
  list->reloadData();
  tap({110, 290});
  EXPECT_EQ(taken(), Tags{0});
}

// --- Typing

struct Typing : Hands, EditBoxDelegate, TextFieldDelegate {
  void editBoxBegan(EditBox*) override { log += "began "; }
  void editBoxChanged(EditBox*, const std::string& text) override { log += "[" + text + "] "; }
  void editBoxEnded(EditBox*, EditEnd how) override { log += how == EditEnd::Return ? "done " : "lost "; }
  void editBoxReturn(EditBox*) override { log += "return "; }
  bool onTextFieldInsert(TextField*, const std::string& text) override { return text == "!"; }
  bool onTextFieldDetach(TextField*) override {
    log += "left ";
    return false;
  }

  EditBox* box() {
    auto* box = EditBox::create({200, 40}, nullptr);
    box->setPosition(200, 200);
    box->setDelegate(this);
    scene()->addChild(box);
    frame();
    return box;
  }
  std::string played() { return std::exchange(log, ""); }
  void type(const std::string& text) { play->type(text); }
  void compose(const std::string& text) {
    Input::instance().composeText(text);
    frame();
  }
  void key(Key key) {
    Input::instance().keyReleased(key);
    frame();
  }
  std::string log;
};

TEST_F(Typing, EditBoxTakesWhatFits) {
  auto* field = box();
  field->setMaxLength(4);
  tap({200, 200});
  EXPECT_TRUE(field->isOpen());
  SDL_StopTextInput();  // as when the player of a phone hides the keyboard
  tap({200, 200});
  EXPECT_TRUE(SDL_IsTextInputActive());
  type(" 밥é");
  compose("ㅎ");
  compose("하");
  type("한");
  type("🍚🍜");
  EXPECT_EQ(field->getText(), "밥é한🍚");
  EXPECT_EQ(played(), "began [밥é] [밥éㅎ] [밥é하] [밥é한] [밥é한🍚] ");
  key(Key::Backspace);
  key(Key::Backspace);
  EXPECT_EQ(field->getText(), "밥é");
  played();
  compose("글");
  key(Key::Enter);  // accepts the text being composed, and closes the field
  EXPECT_EQ(field->getText(), "밥é글");
  EXPECT_EQ(played(), "[밥é글] [밥é글] done return ");
  EXPECT_FALSE(field->isOpen());
}

TEST_F(Typing, LeavingWhileTypingClosesTheInput) {
  auto* field = box();
  auto* other = box();
  other->setPosition(400, 400);
  other->setOpacity(0);  // an invisible field takes taps too
  for (const auto& child : other->getChildren()) child->setVisible(false);
  field->open();
  tap({400, 400});
  EXPECT_TRUE(other->isOpen());
  EXPECT_EQ(played(), "began lost began ");
  other->removeFromParent();
  EXPECT_EQ(Input::instance().getTextInputTarget(), nullptr);
  EXPECT_EQ(played(), "lost ");
  type("late");
  EXPECT_EQ(played(), "");
}

TEST_F(Typing, TextFieldShowsItsPlaceholderWhileEmpty) {
  auto* field = TextField::create("name", "", 20);
  ASSERT_TRUE(field);
  field->setDelegate(this);
  scene()->addChild(field);
  float hint = field->getContentSize().width;
  EXPECT_GT(hint, 0);
  EXPECT_TRUE(field->attachInput());
  type("a longer text");
  type("!");  // refused by the delegate
  EXPECT_EQ(field->getString(), "a longer text");
  EXPECT_GT(field->getContentSize().width, hint);
  field->setString("");
  EXPECT_EQ(field->getContentSize().width, hint);
  const std::function<void()> ends[] = {[&] { key(Key::Enter); }, [&] { field->removeFromParent(); }};
  for (const auto& end : ends) {
    EXPECT_TRUE(field->attachInput());
    end();
    EXPECT_FALSE(field->isAttached());
    EXPECT_EQ(played(), "left ");
  }
}

struct Page : Node, TableViewDataSource, TableViewDelegate, EditBoxDelegate, TextFieldDelegate {
  int numberOfCells(TableView*) override { return 100; }
  Size cellSize(TableView*, int) override { return {200, 50}; }
  TableViewCell* cellAtIndex(TableView*, int) override { return TableViewCell::create(); }
  void tableCellTouched(TableView*, TableViewCell*) override {}
};

TEST_F(Ui, ListsAndFieldsSurviveTheirDelegate) {
  Ptr<Page> page = new Page;
  TableView* table = TableView::create(page, {200, 100});
  table->setDelegate(page);
  EditBox* box = EditBox::create({200, 40}, nullptr);
  box->setDelegate(page);
  TextField* field = TextField::create("name", "", 20);
  field->setDelegate(page);
  for (Node* node : std::initializer_list<Node*>{table, box, field}) scene()->addChild(node);
  frame();
  page = nullptr;
  drag({100, 80}, {100, 20}, 0.1f);
  table->reloadData();
  box->open();
  EXPECT_TRUE(field->attachInput());
  play->type("rice");
  EXPECT_EQ(field->getString(), "rice");
}

}  // namespace

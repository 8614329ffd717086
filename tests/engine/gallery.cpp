// Shows all that the engine can draw, and all its controls, on one screen. The test uses the controls and
// saves a picture as build/gallery.png: look at the picture after every change of the drawing code.
#include <gtest/gtest.h>

#include "Pack.h"
#include "engine/graphics/Label.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/graphics/RenderTarget.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/SuperAnimNode.h"
#include "engine/graphics/TileMap.h"
#include "engine/scene/Action.h"
#include "engine/scene/Director.h"
#include "engine/scene/Layer.h"
#include "engine/ui/Menu.h"
#include "engine/ui/TableView.h"
#include "engine/ui/TextField.h"
#include "support/Play.h"

namespace {
constexpr const char* kFont = "client_fonts/NotoSans-Regular.ttf";
const std::string kImages = "download/files/fixedImage/", kFluid = "download/files/fluidImage/";
// Strings of one file are constructed in the order of their definitions, so this line must stay
// below the one that defines kFluid.
const std::string kNumbers = kFluid + "fonts/numw_22x30.fnt";
const ColorA kInk(58, 40, 18), kCream(255, 244, 220), kCard(251, 227, 180), kEdge(201, 143, 74);
// The position of a name is also the number of its picture, because cellAtIndex uses the same
// index % 6 for both. Another dish needs a picture with the next number and a new divisor here and
// in addLists.
const std::string kDishes[] = {"Pizza", "Paella", "Shrimp", "Noodles", "Salad", "Cake"};

// The anchor is the lower left corner, so the place given to put is where the text's box begins,
// not its middle. A caller that wants to turn a label about its middle has to set the anchor
// again, as addTexts does.
Label* text(const std::string& words, float size, const Size& box = {}, HAlign horizontal = HAlign::Left,
            VAlign vertical = VAlign::Top) {
  Label* label = Label::create(words, kFont, size, box, horizontal, vertical);
  label->setTextColor(kInk);
  label->setAnchorPoint(0, 0);
  return label;
}

Sprite* dish(int number) {
  return Sprite::createWithFrame("gallery_dish_" + std::to_string(number) + ".png");
}

// Calls the renderer's shape functions directly. The points are in the node's own coordinates and
// world carries them to the screen, so the node can be put anywhere.
class Sketch : public Node {
 public:
  void draw(Renderer& renderer, const Transform& world) override {
    // A thick and a thin line cross over the same 60 by 40 field, which makes a wrong width or a
    // mirrored axis easy to see.
    renderer.line({0, 0}, {60, 40}, 6, world, {228, 87, 61});
    renderer.line({0, 40}, {60, 0}, 2, world, {79, 159, 208});
    for (int i = 0; i < 4; ++i) {
      // The dots grow while they climb: the first has size 4 at height 4, the last size 10 at
      // height 37.
      renderer.dot({75, static_cast<float>(4 + i * 11)}, static_cast<float>(4 + 2 * i), world,
                   {111, 174, 61});
    }
    // Only the four corners of the diamond are listed; the first one is not repeated at the end.
    renderer.outline({{90, 20}, {120, 36}, {150, 20}, {120, 4}}, 2, world, {0, 0, 0});
  }
};

// Cuts its children off at its content size. A window therefore needs setContentSize before it can
// show anything.
class Window : public Node {
 public:
  void visit(Renderer& renderer, const Transform& parent) override {
    // The clip is given in the node's own coordinates, so the node's transform is multiplied in
    // here. The base visit below still gets the plain parent transform that this method received.
    renderer.pushClip({{}, getContentSize()}, parent * getParentTransform());
    Node::visit(renderer, parent);
    // Each pushClip needs its popClip, or the nodes drawn after this window would be cut off too.
    renderer.popClip();
  }
};

// One node plays three parts: it is the background, it supplies the rows of its own table, and it
// hears when a row is touched. The add methods each fill one or more cards, and the callbacks made
// in addControls and the table's touches all report through status, where the test reads them.
class Gallery : public ColorLayer, public TableViewDataSource, public TableViewDelegate {
 public:
  bool init() override {
    if (!initWithColor(kCream)) return false;
    addPictures();
    addTexts();
    addDrawing();
    addControls();
    addLists();
    addMotion();
    return true;
  }

  // Thirty rows of height 30 make 900 units in a view 186 high, so the table has to scroll and
  // reuse its cells.
  int numberOfCells(TableView*) override { return 30; }
  Size cellSize(TableView*, int) override { return {130, 30}; }
  // Builds a row from a used cell if the table has one to spare, otherwise from a new one. Index
  // 7, for example, shows dish 1 and the words "Paella 8".
  TableViewCell* cellAtIndex(TableView* table, int index) override {
    TableViewCell* cell = table->dequeueCell();
    if (!cell) cell = TableViewCell::create();
    // A reused cell still carries the picture and name of its former row; without this they would
    // lie under the new ones.
    cell->removeAllChildren();
    put(cell, dish(index % 6), 18, 15)->setScale(0.3f);
    put(cell, text(kDishes[index % 6] + " " + std::to_string(index + 1), 13), 38, 6);
    return cell;
  }
  void tableCellTouched(TableView*, TableViewCell* cell) override {
    // Counts from 1, like the number that cellAtIndex prints in the row.
    status->setString("Row " + std::to_string(cell->getIndex() + 1));
  }

  // Null until addControls has run. The button and toggle callbacks write to it without a check,
  // which works because they run only on a touch, after init.
  Label* status = nullptr;
  EditBox* edit = nullptr;
  TableView* table = nullptr;

 private:
  // Places a child, adds it and returns it with its own type, so that callers can go on setting it
  // up. A null child makes the test fail with a message and gives null back. EXPECT is used
  // because googletest's ASSERT macros need a function that returns void.
  template <class T>
  static T* put(Node* parent, T* child, float x, float y) {
    EXPECT_TRUE(child) << "a thing of the gallery is missing";
    if (!child) return nullptr;
    child->setPosition(x, y);
    parent->addChild(child);
    return child;
  }

  // The border is made of two layers: the paper lies on the edge colour and is one unit smaller on
  // every side. Everything put on the returned paper is measured from (x + 1, y + 1), which
  // matters for the places that the test taps.
  Node* card(const std::string& title, float x, float y, float width, float height) {
    put(this, ColorLayer::create(kEdge, width, height), x, y);
    Node* paper = put(this, ColorLayer::create(kCard, width - 2, height - 2), x + 1, y + 1);
    put(paper, text(title, 10), 6, height - 18)->setOpacity(150);
    return paper;
  }

  void addPictures() {
    Node* paper = card("sprites: plain, flipped, tinted, faded, turned, scaled", 8, 396, 330, 76);
    for (int i = 0; i < 6; ++i) {
      Sprite* sprite =
          put(paper, Sprite::createWithFrame("gallery_animal_0.png"), static_cast<float>(30 + i * 54), 30);
      // Only the last sprite shows scaling; the others share one scale so that each differs from
      // the first in a single property.
      sprite->setScale(i == 5 ? 0.35f : 0.6f);
      if (i == 1) sprite->setFlippedX(true);
      if (i == 2) sprite->setColor({255, 140, 120});
      if (i == 3) sprite->setOpacity(90);
      if (i == 4) sprite->setRotation(30);
    }
    paper = card("nine-slices", 344, 396, 220, 76);
    const Size sizes[] = {{36, 50}, {76, 40}, {64, 54}};
    float x = 8;
    for (const Size& size : sizes) {
      NineSlice* slice = put(paper, NineSlice::createWithFrame("gallery_panel.png"), x, 30);
      // With the anchor at the left middle, x is the left edge and slices of different heights
      // share one centre line. The edges fall at 8, 8 + 36 + 10 = 54 and 54 + 76 + 10 = 140.
      slice->setAnchorPoint(0, 0.5f);
      slice->setContentSize(size);
      x += size.width + 10;
    }
    paper = card("number font", 570, 396, 275, 76);
    put(paper, BitmapLabel::create(kNumbers, "1,250"), 65, 30);
    BitmapLabel* small = put(paper, BitmapLabel::create(kNumbers, "12h30m"), 200, 30);
    small->setScale(0.7f);
    small->setOpacity(160);
  }

  void addTexts() {
    Node* paper = card("texts", 8, 232, 330, 158);
    // The lines cover Latin, Korean, Japanese, Chinese, Cyrillic and Arabic. The character 直
    // stands in both the Japanese and the Chinese line because the two languages share its code
    // point but draw it differently. The Arabic line ends in a number, which mixes both writing
    // directions.
    const char* lines[] = {"Welcome to the kitchen",  "주방에 오신 것을 환영합니다",
                           "キッチンへようこそ 直す", "欢迎来到厨房 直",
                           "Добро пожаловать",        "مرحبا بكم في المطبخ 12"};
    for (int i = 0; i < 6; ++i) put(paper, text(lines[i], 14), 8, static_cast<float>(118 - i * 22));
    Label* label = put(paper, text("Outline", 26), 205, 108);
    label->setTextColor({255, 255, 255});
    label->enableOutline(kInk, 2);
    label = put(paper, text("Shadow", 26), 205, 74);
    label->setTextColor({228, 87, 61});
    label->enableShadow({0, 0, 0, 160}, {2, -3}, 3);
    label = put(paper, text("Both, faded 🍕", 15), 205, 50);
    label->setTextColor({251, 214, 110});
    label->enableOutline(kInk, 2);
    label->enableShadow({0, 0, 0, 160}, {0, -3}, 1);
    // Opacity is set on top of outline, shadow and an emoji, so the picture shows how all of them
    // fade together.
    label->setOpacity(170);
    label = put(paper, text("turned", 14), 240, 26);
    // Replaces the corner anchor from text, so the label turns about its middle and (240, 26) is
    // its centre.
    label->setAnchorPoint(0.5f, 0.5f);
    label->setRotation(-12);

    paper = card("wrapping and alignment in fixed boxes", 344, 232, 220, 158);
    const std::string story =
        "The cow eats all the flowers of the garden, and the cook is sad. He buys new ones.";
    // Each cream layer has the size and place of the text box put over it, so wrong wrapping or
    // alignment shows against its edges.
    put(paper, ColorLayer::create(kCream, 98, 74), 6, 62);
    put(paper, text(story, 11, {98, 74}, HAlign::Left, VAlign::Top), 6, 62);
    put(paper, ColorLayer::create(kCream, 98, 74), 112, 62);
    put(paper,
        text("요리사가 만든 맛있는 음식을 친구들과 함께", 11, {98, 74}, HAlign::Center, VAlign::Center), 112,
        62);
    put(paper, ColorLayer::create(kCream, 98, 50), 6, 6);
    put(paper, text("right and bottom", 11, {98, 50}, HAlign::Right, VAlign::Bottom), 6, 6);
    put(paper, ColorLayer::create(kCream, 98, 50), 112, 6);
    put(paper, text("أكلت البقرة كل أزهار الحديقة", 11, {98, 50}, HAlign::Right, VAlign::Top), 112, 6);
  }

  void addDrawing() {
    Node* paper = card("lines, dots, outline; clip; off-screen target", 570, 232, 275, 158);
    put(paper, make<Sketch>(), 12, 92);
    Window* window = put(paper, make<Window>(), 190, 82);
    window->setContentSize({70, 50});
    // Fills the window exactly, while the dish and the words below reach over its edges. Anything
    // seen outside the blue was not clipped.
    put(window, ColorLayer::create({79, 159, 208}, 70, 50), 0, 0);
    put(window, dish(0), 60, 40)->setRotation(45);
    put(window, text("cut off here", 14), 10, -8);

    RenderTarget* target = put(paper, RenderTarget::create(120, 70), 12, 8);
    target->begin({111, 174, 61, 120});
    // The dish gets no parent, so the transform alone places it: scaled to 0.7 and moved to (34,
    // 36) within the 120 by 70 target.
    target->draw(dish(1), Transform{0.7f, 0, 0, 0.7f, 34, 36});
    target->draw(dish(2), Transform{0.5f, 0, 0, 0.5f, 90, 30});
    target->end();
    RenderTarget* small = put(paper, RenderTarget::create(120, 70), 150, 8);
    small->begin({255, 255, 255, 255});
    // Draws one target's picture into another, so it has to come after the first target's end.
    small->draw(target->getSprite());
    small->end();
    small->getSprite()->setScale(0.7f);
  }

  void addControls() {
    Node* paper = card("buttons, toggle, typing", 8, 8, 330, 218);
    auto picture = [](const char* end) {
      return Sprite::createWithFrame("gallery_btn" + std::string(end) + ".png");
    };
    // status is still null here. The callback captures this, not the label, and so finds the label
    // that is assigned further down.
    MenuItem* cook = MenuItem::create(picture(""), picture("_pressed"), picture("_disabled"),
                                      [this](Node*) { status->setString("Cooked"); });
    MenuItem* held = MenuItem::create(picture(""), picture("_pressed"), picture("_disabled"), nullptr);
    // Held down by code, so that the picture shows the pressed state without a finger on the
    // button.
    held->select();
    MenuItem* off = MenuItem::create(picture(""), picture("_pressed"), picture("_disabled"), nullptr);
    off->setEnabled(false);
    auto check = [](const char* state) {
      return MenuItem::create(Sprite::createWithFrame("gallery_check_" + std::string(state) + ".png"),
                              nullptr, nullptr, nullptr);
    };
    // The order of the items gives the index: 0 is off and 1 is on. One tap from the start
    // therefore reports "On".
    ToggleItem* toggle = ToggleItem::create({check("off"), check("on")}, [this](Node* item) {
      status->setString(static_cast<ToggleItem*>(item)->getSelectedIndex() ? "On" : "Off");
    });
    toggle->setName("toggle");
    put(paper, Menu::create({cook, held, off, toggle}), 0, 0);
    cook->setPosition(80, 166);
    held->setPosition(80, 108);
    off->setPosition(80, 50);
    // With the paper at (9, 9) this is (199, 175) on the screen, the very point that the test
    // taps. Moving the card or the items means changing the taps as well.
    toggle->setPosition(190, 166);
    status = put(paper, text("Touch something", 14), 216, 156);

    edit = put(paper, EditBox::create({150, 34}, ColorLayer::create(kCream, 150, 34)), 240, 100);
    edit->setPlaceholder("Your name");
    edit->setFontColor(kInk);
    edit->setFontSize(14);
    edit->setMaxLength(12);
    TextField* field = put(paper, TextField::create("A text field", kFont, 14), 240, 50);
    field->setPlaceholderColor({143, 87, 38, 255});
  }

  void addLists() {
    Node* paper = card("scroll view and table view", 344, 8, 300, 218);
    put(paper, ColorLayer::create(kCream, 140, 186), 6, 8);
    ScrollView* scroll = put(paper, ScrollView::create({140, 186}), 6, 8);
    // Larger than the view of 140 by 186 in both directions, so it can be scrolled both ways.
    scroll->setScrolledSize({240, 300});
    for (int i = 0; i < 12; ++i) {
      // Three columns at 40, 120 and 200, and four rows at 40, 114, 188 and 262.
      put(scroll, dish(i % 6), static_cast<float>(40 + i % 3 * 80), static_cast<float>(40 + i / 3 * 74))
          ->setScale(0.8f);
    }
    put(paper, ColorLayer::create(kCream, 140, 186), 152, 8);
    table = put(paper, TableView::create(this, {140, 186}), 152, 8);
    table->setDirection(ScrollDirection::Vertical);
    table->setVerticalFillOrder(TableOrder::TopDown);
    table->setDelegate(this);
    // Comes last, when direction, order and delegate are set, so the rows are laid out with the
    // final settings.
    table->reloadData();
  }

  void addMotion() {
    Node* paper = card("particles, frames, map, animation", 650, 8, 195, 218);
    Window* night = put(paper, make<Window>(), 8, 112);
    night->setContentSize({80, 80});
    put(night, ColorLayer::create(kInk, 80, 80), 0, 0);
    put(night, ParticleSystem::create(kImages + "particles/get_xp.plist"), 40, 38)->getSettings().duration =
        -1;
    // A spread of 40 to both sides of x = 40 covers the whole width of the window, from 0 to 80.
    put(night, ParticleSystem::createSnow(), 40, 80)->getSettings().positionVariance = {40, 0};
    Sprite* spinner = put(paper, Sprite::createWithFrame("gallery_spinner_0.png"), 140, 152);
    std::vector<Ptr<SpriteFrame>> frames;
    for (int i = 0; i < 12; ++i) {
      frames.push_back(SpriteFrameCache::instance().get("gallery_spinner_" + std::to_string(i) + ".png"));
    }
    // Twelve frames of 0.06 seconds make one turn in 0.72 seconds.
    spinner->runAction(Actions::repeatForever(Actions::animate(frames, 0.06f)));
    TileMap* map = put(paper, TileMap::create(kFluid + "tilemaps/farm_field.tmx"), 8, 8);
    map->setScale(0.055f);
    SuperAnimNode* cook = new SuperAnimNode();
    put(paper, cook, 156, 64);
    // The animation's bytes come through the reader that the test installs before it makes the
    // gallery.
    EXPECT_TRUE(cook->init("employee_bruno.sam", kFluid + "aniImage/character/employee.plist"));
    EXPECT_TRUE(cook->playSection("cook"));
  }
};

TEST(Gallery, PlaysAndLooksRight) {
  Play play;
  // Must come before the gallery is made, because its init already asks for these frames by name.
  // Without them nothing else here makes sense, so the test stops.
  ASSERT_TRUE(SpriteFrameCache::instance().add(kImages + "images/gallery.plist")) << "make the content first";
  auto animations = readPack(kFluid + "rpk/character_sam.rpk");
  // The reader refers to the local animations, which is why it is taken out again at the end of
  // the test. Empty bytes count as not found.
  setSuperAnimReader([&](const std::string& name, std::string& bytes) {
    bytes = animations[name];
    return !bytes.empty();
  });
  Ptr<Gallery> gallery = make<Gallery>();
  play.scene()->addChild(gallery);
  play.wait(1);
  play.tap(Point{80, 166});
  EXPECT_TRUE(play.sees("Cooked")) << play.texts();
  play.tap(Point{199, 175});
  EXPECT_TRUE(play.sees("On")) << play.texts();
  // Scrolls the table by 100 units. Which row then lies under the next tap depends on the
  // scrolling, so only the word "Row" is checked.
  play.drag({550, 60}, {550, 160});
  play.wait(1);
  play.tap(Point{550, 100});
  EXPECT_TRUE(play.sees("Row")) << play.texts();
  play.tap(Point{240, 108});
  play.type("Mina");
  EXPECT_EQ(gallery->edit->getText(), "Mina");
  play.wait(0.5f);
  // Taken after all the touches, so the picture also shows the toggle switched on, the scrolled
  // table and the typed name.
  EXPECT_TRUE(play.shot(std::string(CONTENT_DIR) + "../gallery.png"));
  setSuperAnimReader(nullptr);
}
}  // namespace

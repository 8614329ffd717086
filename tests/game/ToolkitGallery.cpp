// Saves pictures of buttons, labels, lists, popups and other parts of screens.
// Uses all languages and window shapes, or only the given ones:
//   toolkit_gallery DIRECTORY [en ko ar ... narrow wide]
#include <cstdio>
#include <filesystem>

#include "../support/Shapes.h"
#include "Toolkit.h"
#include "core/DownFileUtils.h"
#include "data/DataManager.h"
#include "engine/scene/Director.h"
#include "popup/MissionClearPopups.h"
#include "ui/DrawLayer.h"
#include "ui/Gauge.h"
#include "ui/IconFactory.h"
#include "ui/ListLayer.h"
#include "ui/MyView.h"
#include "ui/NodeHelpers.h"
#include "ui/Scrollbar.h"
#include "ui/SplashPage.h"
#include "ui/ValueTable.h"

namespace {

const Point kMiddle{0.5f, 0.5f};

// Puts nodes side by side, row by row, from the upper left.
class Shelf {
 public:
  explicit Shelf(Node* parent) : parent_(parent) {}
  void put(Node* node) {
    if (!node) {
      printf("a widget is missing after %.0f, %.0f\n", x_, y_);
      return;
    }
    const Size size{node->getContentSize().width * node->getScaleX(),
                    node->getContentSize().height * node->getScaleY()};
    if (x_ + size.width > parent_->getContentSize().width - 8) next();
    parent_->addChild(node);
    const Point anchor = node->isPlacedByCorner() ? Point{} : node->getAnchorPoint();
    node->setPosition(x_ + anchor.x * size.width, y_ - (1 - anchor.y) * size.height);
    x_ += size.width + 12;
    row_ = std::max(row_, size.height);
  }
  void next() {
    x_ = 10;
    y_ -= row_ + 10;
    row_ = 0;
  }

 private:
  Node* parent_;
  float x_ = 10, y_ = 470, row_ = 0;
};

void buttons(ToolkitScreen* s) {
  Shelf shelf(s);
  LabelTypeManager& styles = *LabelTypeManager::Instance();
  for (int no : {176, 183}) {
    shelf.put(MyView::createMenuItem({.normal = "popup_btn_couponcharge.png",
                                      .text = DataManager::uiText(no),
                                      .style = styles.labelType4}));
  }
  for (int no : {182, 168, 180, 185, 187, 179, 172}) {
    shelf.put(SpriteMenuItem("popup_btn_evaluate", DataManager::uiText(no), styles.labelType1, nullptr));
  }
  shelf.put(MyView::createCheckBox(nullptr));
  ToggleItem* checked = MyView::createCheckBox(nullptr);
  checked->setSelectedIndex(1);
  shelf.put(checked);
  shelf.put(MyView::createMenuItem(kCloseLook));
  MenuItem* pressed = MyView::createMenuItem(kCloseLook);
  pressed->select();
  shelf.put(pressed);
  shelf.next();
  for (int type : {0, 1, 2}) shelf.put(MyView::createCostButton79(type, 1250, nullptr));
  shelf.put(MyView::createCouponButtonL(1250, nullptr));
  shelf.put(MyView::createCouponButtonComplete(1500, nullptr));
  shelf.put(MyView::createCouponButtonSell(15, nullptr));
  shelf.next();
  for (int64_t price : {int64_t{50}, int64_t{1234567}}) shelf.put(GoldMenuItemValueTable::create(price));
  shelf.put(CouponMenuItemValueTable::create(30));
  shelf.put(CashMenuItemValueTable::create(5900));
  shelf.put(CashMenuItemValueTable::createUSD(2.99f));
}

void texts(ToolkitScreen* s) {
  Shelf shelf(s);
  LabelTypeManager& t = *LabelTypeManager::Instance();
  for (cFontDefinition* style :
       {t.labelType0, t.labelType1, t.labelType2, t.labelType3, t.labelType5, t.labelType6, t.labelType7,
        t.labelType9, t.labelType10, t.labelType11, t.labelType12, t.labelType15}) {
    shelf.put(
        MyView::createSharedSprite(nullptr, "menu_titletable_s.png", DataManager::uiText(1), style, {}));
  }
  LabelSprite* outlined =
      MyView::createSharedSprite(nullptr, "menu_titletable_l.png", DataManager::uiText(2), t.labelType5, {});
  outlined->enableStroke({58, 40, 18}, 2);
  shelf.put(outlined);
  LabelSprite* shaded =
      MyView::createSharedSprite(nullptr, "menu_titletable_l.png", DataManager::uiText(2), t.labelType5, {});
  shaded->enableShadow({2, -2}, 0.6f, 1);
  shelf.put(shaded);
  shelf.next();
  shelf.put(MyView::createMLabel(nullptr, DataManager::Instance().getTipDataRand()->getText(), {420, 0},
                                 HAlign::Center, kMiddle, {}));
}

void numbers(ToolkitScreen* s) {
  Shelf shelf(s);
  for (const char* name : {"numw_14x18", "numw_16x20", "numw_22x30", "numwb_14x18", "numb_10x14",
                           "numb_13x20", "numb_object", "numy_18x26"}) {
    const std::string font = std::string("fonts/") + name + ".fnt";
    shelf.put(MyView::createNumberWithIconGold(1234567, font));
    shelf.put(MyView::createNumberWithIconCoupon(89, font));
    shelf.put(MyView::createNumberWithIconXp(-50, font));
    shelf.put(MyView::createNumberFraction(3, 10, font, false));
    shelf.put(MyView::createNumberPercent(45, font));
    shelf.put(MyView::createTimeWithIcon(93784, font));
    shelf.put(MyView::createBMSLabel(nullptr, "E^G^H^I^N^+*-.$", font, kMiddle, {}));
    shelf.next();
  }
}

void gauges(ToolkitScreen* s) {
  Shelf shelf(s);
  for (int value : {0, 30, 60, 90}) {
    MyProgressBarNet* bar = MyProgressBarNet::create();
    bar->setValue(static_cast<float>(value), 90);
    shelf.put(bar);
  }
  shelf.next();
  for (int value : {0, 50, 100}) {
    ColorGauge* gauge = ColorGauge::create({143, 87, 38}, {111, 174, 61}, {150, 14});
    gauge->setValue(value, 100);
    shelf.put(gauge);
    MyGaugeColor* color = MyGaugeColor::gauge({80, 10}, 100, {251, 214, 110});
    color->setValue(value);
    shelf.put(color);
  }
  shelf.next();
  for (int value : {10, 70, 100}) {
    ClipSprite* clip = ClipSprite::create("popup_labeltable.png");
    clip->setValue(value, 100);
    shelf.put(clip);
  }
  shelf.next();
  shelf.put(MyProgressWheel::wheel());
  shelf.put(ControlBar::create(nullptr, 280, 7));
  DrawLayer* lines = DrawLayer::create(300, 100);
  for (int i = 0; i < 5; ++i) {
    const auto at = static_cast<float>(i);
    lines->appendLine({0, at * 20 + 10}, {180, 90 - at * 20}, 6, {228, 87, 61});
    lines->appendPoint(200 + at * 20, 50, 4 + at * 3, Color{79, 159, 208});
  }
  lines->setLineColor(2, Color{111, 174, 61});
  shelf.put(lines);
}

void windows(ToolkitScreen* s) {
  using Window = Sprite* (*)(Node*, MenuItem**, int, const ItemCallback&);
  int i = 0;
  for (Window create : {&MyView::createWinYellow, &MyView::createWinDarkYellow, &MyView::createWinBlue,
                        &MyView::createWinViolet, &MyView::createWinPopupS, &MyView::createWinPopupL}) {
    Node* corner = Node::create();
    corner->setScale(0.36f);
    corner->setContentSize({700, 480});
    corner->setPosition(20 + static_cast<float>(i % 3) * 270, i < 3 ? 270.0f : 60.0f);
    s->addChild(corner);
    MenuItem* close = nullptr;
    create(corner, &close, 0, nullptr);
    corner->addChild(Menu::create({close}));
    ++i;
  }
}

void lists(ToolkitScreen* s) {
  auto row = [](const std::string& text) {
    return MyView::createMenuItem(
        {.normal = "popup_btn_evaluate.png", .selected = "popup_btn_evaluate_pressed.png", .text = text});
  };
  ListLayer* down = ListLayer::layer(s, 2, 5, {172, 60}, {8, 8}, true, true, false);
  ListLayer* across = ListLayer::layer(s, 2, 2, {172, 60}, {8, 8}, false, true, true);
  for (int i = 0; i < 30; ++i) {
    down->addListItem(row(DataManager::uiText(8 + i % 26)), {0, 1}, i, i == 29);
    across->addListItem(row(std::to_string(i)), {0, 1}, i, i == 29);
  }
  down->setPosition(20, 60);
  across->setPosition(420, 200);
  s->addChild(down);
  s->addChild(across);
}

void icons(ToolkitScreen* s) {
  Shelf shelf(s);
  IconFactory::preloadFixedObjectIcon();
  std::vector<int> numbers;
  const DataManager& data = DataManager::Instance();
  auto three = [&](const char* table) {
    data.runQuery(std::string("SELECT no FROM ") + table + " ORDER BY no LIMIT 3", numbers);
    return numbers;
  };
  data.runQuery("SELECT min(no) FROM fixedObjectT GROUP BY type", numbers);
  for (int no : numbers) shelf.put(IconFactory::createFixedObjectIcon(no, 0.6f));
  for (int no : three("expandT")) shelf.put(IconFactory::createAreaExpandIcon(no, 0.6f));
  for (int no : three("collectionT")) shelf.put(IconFactory::createCollectionIcon(no, 0.6f));
  for (int no : three("chargeT")) shelf.put(IconFactory::createChargeIcon(no, 0.6f));
  for (int no : three("itemT")) shelf.put(IconFactory::createItemIcon(no, 0.6f));
  for (int no : three("missionT")) shelf.put(IconFactory::createMissionIcon(no, 0.6f));
  data.runQuery("SELECT no FROM growObjectT WHERE groupType=3 LIMIT 3", numbers);
  for (int no : numbers) shelf.put(IconFactory::createFoodIcon(no, 0.6f));
  shelf.put(IconFactory::createEmptyFoodIcon(0, 0.6f));
  for (int type = 0; type < 4; ++type) shelf.put(IconFactory::createMaterialIconByType(type, 0.6f));
}

void particles(ToolkitScreen* s) {
  for (int i = 0; i <= 10; ++i) {
    ParticleSystem* effect = ParticleFactory::create(i);
    effect->setPosition(80 + static_cast<float>(i % 6) * 130, i < 6 ? 340.0f : 140.0f);
    s->addChild(effect);
  }
}

void splash(ToolkitScreen* s) {
  s->addChild(SplashPage::create(DownFileUtils::Instance().getFixedFullPath("images/splash_0.png")));
}

void eventMission(ToolkitScreen* s) {
  std::vector<int> objects;
  DataManager::Instance().runQuery("SELECT min(no) FROM fixedObjectT WHERE type=9", objects);
  struct Unasked : EventMissionClearPopup {
    void onEnter() override { Popup::onEnter(); }
  };
  Unasked* popup = make<Unasked>(s, s);
  popup->setReward({.gold = 3000, .coupon = 5}, objects.at(0), 1);
  s->addChild(popup);
}

constexpr std::pair<const char*, void (*)(ToolkitScreen*)> kPages[] = {
    {"popup_EventMissionClear", eventMission},
    {"buttons", buttons},
    {"texts", texts},
    {"numbers", numbers},
    {"gauges", gauges},
    {"windows", windows},
    {"lists", lists},
    {"icons", icons},
    {"splash", splash},
    {"particles", particles}};

std::vector<PopupCase> popupLayouts() {
  std::vector<PopupCase> cases;
  const std::string title = DataManager::uiText(115), text = DataManager::Instance().getTipData(8)->getText();
  for (int type = 0; type <= 10; ++type) {
    cases.push_back({"layout_" + std::to_string(type), 0, [=](ToolkitScreen* s) {
                       Ptr<Popup> popup(new Popup);
                       popup->init(s, s, 0, title, text, type, true);
                       keepForFrame(popup);
                       return popup.get();
                     }});
    cases.push_back({"older_" + std::to_string(type), 0, [=](ToolkitScreen*) {
                       Ptr<PopupOld> popup(new PopupOld);
                       popup->init(0, type, title, text, true);
                       keepForFrame(popup);
                       return popup.get();
                     }});
  }
  return cases;
}

void takePictures(const Shape& shape, const std::string& folder) {
  std::filesystem::create_directories(folder);
  ToolkitPlay play(shape.language, shape.width, shape.height);
  auto take = [&](const std::string& name, const ColorA& ground, const std::function<void()>& build) {
    play.newScreen();
    play.screen().addChild(ColorLayer::create(ground), -1);
    build();
    play.wait(0.2f);
    if (!play.shot(folder + name + ".png")) printf("no picture %s\n", (folder + name).c_str());
  };
  for (const auto& [name, build] : kPages) {
    take(name, {255, 244, 220}, [&, page = build] { page(&play.screen()); });
  }
  for (const auto& popups : {popupLayouts(), textPopups(), picturePopups(), windowPopups(), tablePopups()}) {
    for (const PopupCase& popup : popups) {
      take("popup_" + popup.name, {167, 214, 118},
           [&] { play.screen().addChild(popup.open(&play.screen())); });
    }
  }
}

}  // namespace

int main(int count, char** words) {
  if (count < 2) {
    puts("toolkit_gallery DIRECTORY [en ko ar ... narrow wide]");
    return 2;
  }
  for (const Shape& shape : allShapes()) {
    const bool named = std::any_of(words + 2, words + count, [&](char* w) { return shape.name == w; });
    if (count == 2 || named) takePictures(shape, std::string(words[1]) + "/" + shape.name + "/");
  }
}

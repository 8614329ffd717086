// Tests popups, lists, gauges, bars and MyView, and which of several open screens gets touches and keys.
#include <gtest/gtest.h>

#include <map>

#include "Toolkit.h"
#include "core/ConfigManager.h"
#include "core/DownFileUtils.h"
#include "core/LanguageUtil.h"
#include "core/Languages.h"
#include "core/ResourcePack.h"
#include "data/DataManager.h"
#include "engine/base/Log.h"
#include "engine/base/Utf8.h"
#include "engine/scene/Director.h"
#include "engine/services/SettingsStore.h"
#include "gamecenter/core/GCGameCenterInfo.h"
#include "gamecenter/widgets/GCPopup.h"
#include "minigame/DiceGame.h"
#include "minigame/RouletteGame.h"
#include "popup/BonusPopups.h"
#include "popup/GiftPopups.h"
#include "popup/HelpPopups.h"
#include "popup/MissionClearPopups.h"
#include "popup/RemovalWarnings.h"
#include "popup/TextPopups.h"
#include "protocol/GameRequest.h"
#include "ui/ButtonWindow.h"
#include "ui/Gauge.h"
#include "ui/IconFactory.h"
#include "ui/ListLayer.h"
#include "ui/MyView.h"
#include "ui/NodeHelpers.h"
#include "ui/Scrollbar.h"
#include "ui/SheetUse.h"
#include "ui/ValueTable.h"

namespace {

using Answers = std::vector<std::pair<int, int>>;
constexpr int kBackKey = -1;

std::vector<Ptr<MenuItem>> buttonsOf(Node* root) {
  std::vector<Ptr<MenuItem>> found;
  for (const Ptr<Node>& child : root->getChildren()) {
    if (!child->isVisible()) continue;
    if (auto* item = dynamic_cast<MenuItem*>(child.get())) {
      const bool isCheckBox =  // also true for the text beside a check box
          dynamic_cast<ToggleItem*>(item) || dynamic_cast<Label*>(item->getNormalImage());
      if (!isCheckBox) found.push_back(item);
    } else {
      for (const auto& button : buttonsOf(child)) found.push_back(button);
    }
  }
  return found;
}

Point middleOf(Node* node) {
  const Size& size = node->getContentSize();
  return node->convertToWorldSpace({size.width / 2, size.height / 2});
}

// --- Popups

// Opens a popup and presses the button with the index `button`, or the back key if the index is negative.
void answer(ToolkitPlay& play, const PopupCase& popup, int button) {
  ToolkitScreen& screen = play.screen();
  const size_t children = screen.getChildCount();
  Node* node = popup.open(&screen);
  ASSERT_TRUE(node);
  WeakPtr<Node> alive = node;
  if (dynamic_cast<Popup*>(node)) {
    screen.addChild(node);
  } else {
    screen.openAbove(dynamic_cast<BaseLayer*>(node), 0, 1);
  }
  play.wait(0.1f);
  EXPECT_FALSE(screen.isControlEnabled());
  EXPECT_EQ(textsOutside(node), "");

  int tag = kBackKey;
  if (button < 0) {
    if (dynamic_cast<OfferPopup*>(node)) tag = 0;  // the back key presses the close button
    play.back();
  } else {
    const auto buttons = buttonsOf(node);
    ASSERT_LT(button, static_cast<int>(buttons.size()));
    tag = buttons[button]->getTag();
    play.tap(middleOf(buttons[button]));
  }
  play.wait(0.1f);
  EXPECT_EQ(screen.answers, (Answers{{popup.no, tag}}));
  EXPECT_TRUE(screen.isControlEnabled());
  EXPECT_EQ(screen.getChildCount(), children);
  EXPECT_EQ(screen.backs + screen.below, 0) << "the screen below heard it too";
  EXPECT_FALSE(alive) << "still in memory";
  screen.answers.clear();
}

void answerInEveryWay(ToolkitPlay& play, const std::vector<PopupCase>& popups) {
  for (const PopupCase& popup : popups) {
    SCOPED_TRACE(popup.name);
    Node* sample = popup.open(&play.screen());
    ASSERT_TRUE(sample);
    const int buttons = static_cast<int>(buttonsOf(sample).size());
    for (int button = -1; button < buttons; ++button) answer(play, popup, button);
  }
}

class Popups : public testing::TestWithParam<int> {};

TEST_P(Popups, OpenAnswerEveryButtonAndLeaveNothingBehind) {
  ToolkitPlay play(GetParam());
  answerInEveryWay(play, textPopups());
  answerInEveryWay(play, picturePopups());
  answerInEveryWay(play, windowPopups());
  answerInEveryWay(play, tablePopups());
  std::vector<PopupCase> older = tablePopups();
  for (PopupCase& popup : older)
    popup.open = [no = popup.no](ToolkitScreen*) -> Node* { return PopupOld::create(no); };
  answerInEveryWay(play, older);
}

INSTANTIATE_TEST_SUITE_P(, Popups, testing::Values(kEnglish, kKorean, kArabic));

TEST(Popup, ButtonsOfEachLayoutCarryTheTagsThatTheScreensRead) {
  ToolkitPlay play;
  const std::vector<std::vector<int>> tags[] = {
      {{}, {1}, {2}, {2, 3}, {}, {5, 6}, {7}, {8}, {11, 12}, {10, 9}, {0}, {}},
      {{}, {1}, {2}, {2, 3}, {}, {5}, {6}, {7}, {10, 11}, {8, 9}, {}, {}}};
  for (int type = -1; type < static_cast<int>(tags[0].size()); ++type) {
    Ptr<Popup> popup(new Popup);
    Ptr<PopupOld> old(new PopupOld);
    ASSERT_TRUE(popup->init(&play.screen(), &play.screen(), 9, "Title", "Text", type, false));
    ASSERT_TRUE(old->init(9, type, "Title", "Text", false));
    int kind = 0;
    for (Node* node : std::initializer_list<Node*>{popup, old}) {
      std::vector<int> found;
      float right = 0;
      for (const auto& button : buttonsOf(node)) {
        found.push_back(button->getTag());
        EXPECT_GT(middleOf(button).x, right) << "left to right";
        right = middleOf(button).x;
      }
      EXPECT_EQ(found, type < 0 ? std::vector<int>() : tags[kind][type]) << type;
      ++kind;
    }
  }
}

TEST(Popup, FillsTextsOnlyWithWhatTheyExpect) {
  ToolkitPlay play;
  ToolkitScreen* s = &play.screen();
  auto shown = [&](Popup* popup) {
    s->addChild(popup);
    std::string texts = play.texts();
    popup->removeFromParent();
    play.frame();
    return texts;
  };
  EXPECT_NE(shown(ObjectAllInstallCheckGoldPopup::create(s, s, 5'000'000'000)).find("5,000,000,000"),
            std::string::npos);
  EXPECT_NE(shown(CouponGiftCompletePopup::create(s, s, "%n%s%d", 30, 1)).find("%n%s%d will"),
            std::string::npos)
      << "a name is no format";
  EXPECT_NE(shown(WithdrawUserPopup::create(s, s, "100% Rosa")).find("100% Rosa"), std::string::npos);
  EXPECT_FALSE(PurchaseCheckPopup::create(s, s, 987654));
  EXPECT_FALSE(ObjectSellCheckPopup::create(s, s, -1));
  EXPECT_FALSE(Popup::create(s, s, 999));
  EXPECT_EQ(PurchaseCheckPopup::create(s, s, 101)->getItemNo(), 101);
}

TEST(Popup, AYesWithAHandlerDoesNotReachTheListener) {
  ToolkitPlay play;
  ToolkitScreen* s = &play.screen();
  int calls = 0;
  for (int tag : {2, 3}) {
    Popup* popup = CouponUseCheckPopup::createWithHandler(s, s, 7, [&](Node*) {
      ++calls;
      EXPECT_TRUE(s->isControlEnabled());
    });
    s->addChild(popup);
    play.wait(0.1f);
    for (const auto& button : buttonsOf(popup)) {
      if (button->getTag() != tag) continue;
      play.tap(middleOf(button));
    }
  }
  EXPECT_EQ(calls, 1);
  EXPECT_EQ(s->answers, (Answers{{1000, 3}}));
  EXPECT_EQ(s->getChildCount(), 1u);

  int answer = 0;
  Popup::ask(s, CouponUseCheckPopup::create(s, s, 7), [&](int button) {
    answer = button;
    EXPECT_EQ(s->getChildCount(), 1u) << "the popup has gone";
    EXPECT_TRUE(s->isControlEnabled());
  });
  play.back();
  EXPECT_EQ(answer, Popup::kBackKey);
  EXPECT_EQ(s->answers.size(), 1u);
}

TEST(Popup, ATickEndsTheWarningsOfOneKindOfObject) {
  ToolkitPlay play;
  ToolkitScreen* s = &play.screen();
  auto silenced = [] {
    std::string kinds;
    for (int kind : {0, 1, 2}) kinds += ObjectRemoveWarningPopup::IsNotSeeAgain(kind) ? "1" : "0";
    return kinds;
  };
  for (int kind : {0, 1, 2}) ConfigManager::Instance().setWarning(kind, false);
  auto* popup = ObjectRemoveWarningPopup::create(s, s, 409);  // warns before a stove goes into the storage
  s->addChild(popup);
  play.wait(0.1f);
  const Point box = play.middle() + Point{0, 4};  // the words beside it
  play.tap(box);
  EXPECT_EQ(silenced(), "010") << "for selling too";
  play.tap(box);
  EXPECT_EQ(silenced(), "000");
  play.tap(box);
  play.back();
  EXPECT_EQ(silenced(), "010");
  ConfigManager::Instance().setWarning(1, false);
}

std::string numbersIn(Node* node) {
  std::map<float, std::string> found;
  std::function<void(Node*)> look = [&](Node* at) {
    if (auto* number = dynamic_cast<BitmapLabel*>(at)) found[middleOf(at).x] = number->getString();
    for (const Ptr<Node>& child : at->getChildren()) look(child);
  };
  look(node);
  std::string all;
  for (const auto& [x, text] : found) all += text + " ";
  return all;
}

TEST(Popup, ShowsOnlyTheRewardsThereAre) {
  ToolkitPlay play;
  ToolkitScreen* s = &play.screen();
  const DailySubMission part{.no = 1, .reward = {.gold = 1500}};
  const DailyMission day{.no = 1, .reward = {.gold = 500, .coupon = 3}}, nothing;
  EXPECT_EQ(numbersIn(DailySubMissionClearPopup::create(s, s, &part)), "B^1,500 ");
  EXPECT_EQ(numbersIn(DailyMissionClearPopup::create(s, s, &day)), "500 3 ");
  EXPECT_EQ(numbersIn(DailyMissionClearPopup::create(s, s, &nothing)), "");
  EXPECT_EQ(numbersIn(ComebackBonusPopup::create(ComebackBonusNotify{0, 12000})), "12,000 ");
  auto* event = EventMissionClearPopup::create(s, s);
  event->setReward({.gold = 30, .coupon = 2}, 0, 5);
  event->setReward({.coupon = 2}, 10101, 0);
  EXPECT_EQ(numbersIn(event), "2 ") << "a second answer takes the place of the first";
}

TEST(Popup, AGiftSpeaksForItselfWhenItsSenderSaysNothing) {
  ToolkitPlay play;
  auto shown = [&](const GiftNotify& gift) {
    play.newScreen();
    play.screen().addChild(PopupGiftAccept::create(gift));
    return play.texts();
  };
  const std::string plain = shown({.nickname = "100% Rosa", .count = 3000});
  EXPECT_NE(plain.find("100% Rosa sent you 3,000 gold."), std::string::npos) << plain;
  const std::string own = shown({.title = "Hello", .message = "%s for you", .nickname = "Rosa", .count = 3});
  EXPECT_NE(own.find("Hello"), std::string::npos);
  EXPECT_NE(own.find("%s for you"), std::string::npos);
}

TEST(Popup, GoesByItselfWhenNobodyListens) {
  ToolkitPlay play;
  play.screen().addChild(Popup::create(&play.screen(), nullptr, 300));
  play.wait(0.1f);
  play.back();
  EXPECT_EQ(play.screen().getChildCount(), 1u);
}

TEST(Popup, ALostLoginSignsOutLinkedAccountsOnly) {
  ToolkitPlay play;
  SettingsStore& settings = SettingsStore::instance();
  for (bool guest : {true, false}) {
    GCGameCenterInfo::Instance().SetFaceBookStatus(!guest);
    settings.setText("client_user_id", "17");
    settings.setBool("gc_login", true);
    EXPECT_FALSE(checkResult(99));
    EXPECT_EQ(settings.getText("client_user_id"), guest ? "17" : "");
    EXPECT_EQ(settings.getBool("gc_login"), guest);
  }
}

// --- Which screen gets touches and keys

class LateWindow : public ButtonWindow {
 public:
  bool init() override { return ButtonWindow::init(Node::create(), kHalfDim); }
  void onEnter() override {
    ButtonWindow::onEnter();
    showLate(0);
  }
  float getSize() const { return body()->getScale(); }
};

TEST(Window, IsNotClosedBeforeItWasSeen) {
  ToolkitPlay play;
  const Ptr<LateWindow> window = make<LateWindow>();
  play.screen().openAbove(window, 0, 1);
  play.frame();
  for (const bool closes : {false, true}) {
    play.engine().input().keyReleased(Key::Back);
    play.frame();
    EXPECT_EQ(closes, !window->getParent());
    play.wait(0.6f);
  }
}

TEST(Window, IsNotClosedByAKeyFromTheSlowFrameThatShowedIt) {
  ToolkitPlay play;
  play.back();
  const Ptr<LateWindow> window = make<LateWindow>();
  play.screen().openAbove(window, 0, 1);
  play.frame();
  play.frame(0.3f);
  play.engine().input().keyReleased(Key::Back);
  play.frame();
  EXPECT_TRUE(window->getParent());
}

TEST(Window, HasItsFullSizeAfterASlowFrame) {
  ToolkitPlay play;
  const Ptr<LateWindow> window = make<LateWindow>();
  play.screen().openAbove(window, 0, 1);
  play.frame();
  play.frame(0.3f);
  play.wait(0.5f);
  EXPECT_EQ(window->getSize(), 1);
}

TEST(Controls, ComeBackOnlyWhenNothingIsOpenAbove) {
  ToolkitPlay play;
  ToolkitScreen* s = &play.screen();
  Popup* first = Popup::create(s, s, 300);
  Popup* second = Popup::create(s, s, 301);
  s->addChild(first);
  s->addChild(second);
  s->ctrBtn(false);  // as when a request begins
  s->ctrBtn(true);   // as when its answer comes
  play.wait(0.1f);
  play.tap(Point{5, 5});
  EXPECT_FALSE(s->isControlEnabled());
  EXPECT_EQ(s->below, 0);

  play.back();
  EXPECT_EQ(s->answers, (Answers{{301, kBackKey}}));
  EXPECT_FALSE(s->isControlEnabled());
  play.back();
  EXPECT_EQ(s->answers.size(), 2u);
  EXPECT_TRUE(s->isControlEnabled());
  EXPECT_EQ(s->backs, 0);
  play.back();
  EXPECT_EQ(s->backs, 1);
  play.tap(Point{5, 5});
  EXPECT_EQ(s->below, 1);
}

TEST(Controls, StayOffUnderAWindowWhenAPopupAboveItCloses) {
  ToolkitPlay play;
  ToolkitScreen* s = &play.screen();
  auto* window = make<ToolkitScreen>();
  s->openAbove(window, 5, 1);
  s->addChild(Popup::create(s, s, 300));
  play.wait(0.1f);
  play.back();
  EXPECT_EQ(s->answers.size(), 1u);
  EXPECT_FALSE(s->isControlEnabled());
  play.back();
  EXPECT_EQ(window->backs, 1);
  BaseLayer::returnBack(window);
  EXPECT_TRUE(s->isControlEnabled());
  EXPECT_EQ(s->getChildCount(), 1u);

  s->openAbove(make<ToolkitScreen>(), 0, 1);
  EXPECT_FALSE(s->isControlEnabled());
  s->removeChildByTag(1);
  EXPECT_TRUE(s->isControlEnabled());
}

TEST(Controls, StayOffWhileAnAnsweredPopupStaysOpen) {
  ToolkitPlay play;
  ToolkitScreen* s = &play.screen();
  s->keepsPopups = true;
  s->addChild(Popup::create(s, s, 300), 0, 1);
  for (int answered : {1, 2}) {
    play.wait(0.1f);
    play.back();
    EXPECT_EQ(static_cast<int>(s->answers.size()), answered);
    s->ctrBtn(true);
    EXPECT_FALSE(s->isControlEnabled());
    s->removeChildByTag(1);
    EXPECT_TRUE(s->isControlEnabled());
    if (answered == 1) s->openAbove(PopupOld::create(500), 0, 1);
  }
}

struct Panel : ToolkitScreen {
  void onEnter() override {
    ToolkitScreen::onEnter();
    ctrBtn(true);
  }
};

TEST(Controls, OfAPanelFollowItsScreen) {
  ToolkitPlay play;
  ToolkitScreen* s = &play.screen();
  s->addChild(Popup::create(s, s, 300));
  Panel* panel = make<Panel>();
  s->addControl(panel);
  s->addChild(panel);
  play.wait(0.1f);
  EXPECT_FALSE(panel->isControlEnabled()) << "a popup is open";
  play.back();
  EXPECT_TRUE(panel->isControlEnabled());

  ToolkitScreen* late = make<ToolkitScreen>();
  late->ctrBtn(false);
  s->addControl(late);
  s->addChild(late);
  s->ctrBtn(false);
  s->ctrBtn(true);
  EXPECT_FALSE(late->isControlEnabled());
  late->ctrBtn(true);
  EXPECT_TRUE(late->isControlEnabled());

  panel->addChild(Popup::create(panel, panel, 300));
  EXPECT_FALSE(s->isControlEnabled()) << "what opens above a panel covers its screen";
  EXPECT_FALSE(late->isControlEnabled());
  play.wait(0.1f);
  play.back();
  EXPECT_EQ(panel->answers.size(), 1u);
  EXPECT_TRUE(s->isControlEnabled() && panel->isControlEnabled() && late->isControlEnabled());
}

TEST(Controls, BelongToTheLatestOfSeveralWindows) {
  ToolkitPlay play;
  ToolkitScreen* s = &play.screen();
  Panel* sale = make<Panel>();
  s->openAbove(sale, 7, 1);
  sale->addChild(Popup::create(sale, sale, 300), 0, 3);
  auto* question = sale->getChild<Popup>(3);
  Panel* present = make<Panel>();
  s->openAbove(present, 2, 2);
  EXPECT_GE(present->getZOrder(), sale->getZOrder());
  EXPECT_TRUE(present->isControlEnabled());
  EXPECT_FALSE(sale->isControlEnabled() || question->isControlEnabled());
  sale->ctrBtn(true);
  EXPECT_FALSE(sale->isControlEnabled());

  s->removeChild(present);
  EXPECT_TRUE(question->isControlEnabled());
  EXPECT_FALSE(sale->isControlEnabled() || s->isControlEnabled());
  play.wait(0.1f);
  play.back();
  EXPECT_TRUE(sale->isControlEnabled());
  s->removeChild(sale);
  EXPECT_TRUE(s->isControlEnabled());
}

TEST(Controls, ComeBackWhenAPageOfTheSceneLeaves) {
  ToolkitPlay play;
  ToolkitScreen* s = &play.screen();
  ToolkitScreen* page = make<ToolkitScreen>();
  play.scene()->addChild(page);
  s->cover(page);
  s->ctrBtn(true);
  EXPECT_FALSE(s->isControlEnabled());
  page->removeFromParent();
  EXPECT_TRUE(s->isControlEnabled());
}

TEST(Controls, TakeNoSingleButton) {
  ToolkitPlay play;
  std::string line;
  setLogListener([&](LogPriority, const std::string&, const std::string& text) { line += text; });
  play.screen().addControl(MyView::createEmptyItem({10, 10}, nullptr));
  setLogListener(nullptr);
  EXPECT_NE(line.find("addControl"), std::string::npos);
}

TEST(Controls, ChangeOnceHoweverOftenTheyAreTold) {
  ToolkitPlay play;
  ToolkitScreen* s = &play.screen();
  for (bool on : {true, true, false, false, true, true}) s->ctrBtn(on);
  EXPECT_EQ(s->switches, 2);
  play.back();
  EXPECT_EQ(s->backs, 1);
}

TEST(Controls, HearNothingWhileTheWheelSpins) {
  ToolkitPlay play;
  ToolkitScreen* s = &play.screen();
  MyProgressWheel* wheel = MyProgressWheel::wheel();
  MyView::addChildNode(s, wheel, play.middle());
  play.frame();
  play.tap(Point{5, 5});
  play.back();
  EXPECT_EQ(s->below + s->backs, 0);
  wheel->removeFromParent();
  play.tap(Point{5, 5});
  play.back();
  EXPECT_EQ(s->below + s->backs, 2);
}

// --- Lists

struct ListCase {
  bool vertical;
  int items;
  float way;       // how far the finger moves along the list
  int tapped;      // the index of the item that counts as tapped, or -1
  float scrolled;  // how far the list moves, unless its end stops it earlier
};

TEST(List, TellsATapFromADragAndKeepsWithinItsContent) {
  const ListCase cases[] = {
      {true, 30, 0, 2, 0},    {true, 30, 12, 2, 12},      {true, 30, 12.5f, -1, 12.5f},
      {true, 30, -50, -1, 0}, {true, 30, 9000, -1, 9000}, {true, 4, 100, -1, 0},
      {true, 7, 0, 2, 0},     {false, 30, 12, 1, 12},     {false, 30, 9000, -1, 9000},
  };
  ToolkitPlay play;
  for (const ListCase& c : cases) {
    SCOPED_TRACE(testing::Message() << c.vertical << " " << c.items << " " << c.way);
    play.newScreen();
    ToolkitScreen* s = &play.screen();
    ListLayer* list = c.vertical ? ListLayer::layer(s, 2, 2, {172, 60}, {8, 8}, true, false, false)
                                 : ListLayer::layer(s, 2, 2, {172, 60}, {8, 8}, false, false, false);
    for (int i = 0; i < c.items; ++i) {
      Node* item = Node::create();
      item->setContentSize({172, 60});
      list->addListItem(item, {0, 1}, i, i + 1 == c.items);
    }
    if (c.vertical && c.items == 30) {
      EXPECT_EQ(list->getContentSize().height, 128);
    }
    list->setPosition(100, 100);
    s->addChild(list);
    play.frame();
    // The finger starts on the item in the lower left corner: index 2 in a vertical list, otherwise 1.
    const Point from{150, 120};
    const Point way = c.vertical ? Point{0, c.way} : Point{-c.way, 0};
    const Point before = list->getItemArray()[0]->convertToWorldSpace({});
    play.drag(from, from + way);
    EXPECT_EQ(s->tapped, c.tapped < 0 ? std::vector<int>() : std::vector<int>{c.tapped});
    const Point moved = list->getItemArray()[0]->convertToWorldSpace({}) - before;
    const float most = c.vertical ? 13 * 68 : 13 * 180;
    EXPECT_FLOAT_EQ(c.vertical ? moved.y : -moved.x, std::min(c.scrolled, most));
  }
}

TEST(ReadFromRight, AnswersNumbersListsAndSlidersBeginAtTheRight) {
  ToolkitPlay play(kArabic);
  ToolkitScreen* s = &play.screen();
  constexpr int kYesOrNo = 3;
  Ptr<Popup> popup(new Popup);
  ASSERT_TRUE(popup->init(s, s, 9, "Title", "Text", kYesOrNo, false));
  const ItemCallback answered = [](Node*) {};
  const Ptr<Node> question = GCPopup::Popup("Text", answered, answered);
  for (const Ptr<Node>& asks : {Ptr<Node>(popup), question}) {
    s->addChild(asks);
    play.frame();
    const auto buttons = buttonsOf(asks);
    ASSERT_EQ(buttons.size(), 2U);
    EXPECT_GT(middleOf(buttons[0]).x, middleOf(buttons[1]).x);
    asks->removeFromParent();
  }
  EXPECT_EQ(MyView::createBMSLabel(s, "*6^^^B^20", "fonts/numb_object.fnt", {}, {})->getString(),
            "20^B^^^*6");

  ListLayer* list = ListLayer::layer(s, 2, 1, {100, 40}, {0, 0}, false, false, false);
  for (int i = 0; i < 5; ++i) {
    Node* item = Node::create();
    item->setContentSize({100, 40});
    list->addListItem(item, {0, 1}, i, i == 4);
  }
  s->addChild(list);
  play.frame();
  const auto at = [s](float x, float y) { return s->convertToWorldSpace({x, y}); };
  EXPECT_GT(at(50, 20).x, at(150, 20).x);
  play.tap(at(50, 20));
  play.drag(at(150, 20), at(-50, 20));
  play.tap(at(50, 20));
  EXPECT_EQ(s->tapped, (std::vector<int>{0, 2}));

  ControlBar* bar = ControlBar::create(nullptr, 280, 7);
  bar->setPosition(20, 100);
  s->addChild(bar);
  play.frame();
  play.drag(at(20, 102), at(300, 102));
  EXPECT_EQ(bar->getIndex(), 7);
}

TEST(List, ShowsTheRowsInItsWindowOnly) {
  ToolkitPlay play;
  ToolkitScreen* s = &play.screen();
  ListLayer* list = ListLayer::layer(s, 1, 3, {100, 40}, {0, 10}, true, true, true);
  for (int i = 0; i < 100; ++i) {
    list->addListItem(MyView::createEmptyItem({100, 40}, nullptr), {0, 1}, i, i == 99);
  }
  // Windows grow from half their size when they open. `frame` is like a window at the first moment.
  Node* frame = Node::create();
  frame->setScale(0.5f);
  frame->setPosition(300, 200);
  frame->addChild(list);
  s->addChild(frame);
  auto shown = [&] {
    std::vector<int> tags;
    for (const Ptr<Node>& item : list->getItemArray()) {
      if (item->isVisible()) tags.push_back(item->getTag());
    }
    return tags;
  };
  EXPECT_EQ(shown(), (std::vector<int>{0, 1, 2}));
  play.drag({320, 210}, {320, 210 + 25 * 10.2f});
  EXPECT_EQ(shown(), (std::vector<int>{10, 11, 12, 13}));
  list->removeListItemByTag(11);
  EXPECT_EQ(shown(), (std::vector<int>{10, 12, 13, 14}));
  for (int i = 4; i < 100; ++i) list->removeListItemByTag(i);
  EXPECT_EQ(shown(), (std::vector<int>{1, 2, 3})) << "a shorter list comes back into the window";

  auto* item = dynamic_cast<MenuItem*>(list->getItemArray()[2].get());
  item->setEnabled(false);
  play.tap(middleOf(item));
  EXPECT_TRUE(s->tapped.empty());
  play.tap(middleOf(list->getItemArray()[3]));
  EXPECT_EQ(s->tapped, (std::vector<int>{3}));
  list->removeAllListItem();
  play.tap(Point{320, 210});
  EXPECT_EQ(s->below, 1) << "a touch beside the items is left to others";
}

TEST(List, FollowsOneFingerAndSleepsWithItsScreen) {
  ToolkitPlay play;
  ToolkitScreen* s = &play.screen();
  ListLayer* list = ListLayer::layer(s, 1, 3, {100, 40}, {}, true, true, false);
  auto fill = [&] {
    list->removeAllListItem();
    for (int i = 0; i < 9; ++i)
      list->addListItem(MyView::createEmptyItem({100, 40}, nullptr), {0, 1}, i, i == 8);
  };
  fill();
  s->addChild(list);
  play.frame();
  auto item = [&](int i) { return dynamic_cast<MenuItem*>(list->getItemArray()[i].get()); };
  Input& fingers = play.engine().input();
  fingers.touchBegan(1, {50, 110});
  fingers.touchBegan(2, {50, 20});
  play.frame();
  EXPECT_TRUE(item(0)->isSelected());
  EXPECT_FALSE(item(2)->isSelected());
  fingers.touchEnded(2, {50, 20});
  play.frame();
  EXPECT_TRUE(s->tapped.empty());
  fingers.touchEnded(1, {50, 110});
  play.frame();
  EXPECT_EQ(s->tapped, std::vector<int>{0});

  fingers.touchBegan(1, {50, 110});
  play.frame();
  fill();
  fingers.touchEnded(1, {50, 110});
  play.frame();
  EXPECT_EQ(s->tapped.size(), 1u);

  s->addChild(Popup::create(s, s, 300));
  play.wait(0.1f);
  play.tap(Point{50, 110});
  EXPECT_EQ(s->tapped.size(), 1u);
  play.back();
  play.tap(Point{50, 110});
  EXPECT_EQ(s->tapped.size(), 2u);

  play.drag({50, 20}, {50, 110});
  list->removeAllListItem();
  Node* text = Node::create();
  text->setContentSize({100, 30});
  list->setListText(text, {0, 1}, 0);
  EXPECT_TRUE(text->isVisible());
  EXPECT_EQ(text->convertToWorldSpace({}).y, 90) << "a short text stands at the top";
}

TEST(Table, TellsWhenAFingerIsOnItAndWhenNoMore) {
  struct Rows : TableViewDataSource, TableViewExDelegate {
    int numberOfCells(TableView*) override { return 20; }
    Size cellSize(TableView*, int) override { return {200, 40}; }
    TableViewCell* cellAtIndex(TableView*, int) override { return TableViewCell::create(); }
    void tableCellTouched(TableView*, TableViewCell*) override { heard += "cell "; }
    void tableViewExTouchBegan(TableView*) override { heard += "began "; }
    void tableViewExTouchEnded(TableView*) override { heard += "ended "; }
    std::string heard;
  } rows;
  ToolkitPlay play;
  TableViewEx* table = TableViewEx::create(&rows, {200, 200});
  table->setDelegate(&rows);
  table->setPosition(100, 100);
  play.screen().addChild(table);
  play.frame();
  play.tap(Point{50, 50});
  EXPECT_EQ(rows.heard, "");
  play.tap(Point{150, 150});
  EXPECT_EQ(rows.heard, "began ended cell ");
  rows.heard.clear();
  play.wait(0.4f);
  play.engine().input().touchBegan(1, {150, 150});
  play.frame();
  table->setTouchEnabled(false);
  play.frame();
  EXPECT_EQ(rows.heard, "began ended ") << "a cancelled touch";
}

// --- Gauges and bars

TEST(Gauge, FillsUpToItsValue) {
  ToolkitPlay play;
  ClipSprite* clip = ClipSprite::create("popup_labeltable.png");
  const float full = clip->getContentSize().width;
  const struct {
    int64_t value, maximum;
    bool visible;
    float width;
  } cases[] = {{50, 100, true, full / 2}, {200, 100, true, full}, {0, 100, true, 0},
               {-5, 100, true, 0},        {5, 0, false, 0},       {1LL << 40, 1LL << 41, true, full / 2}};
  for (const auto& c : cases) {
    clip->setValue(c.value, c.maximum);
    EXPECT_EQ(clip->isVisible(), c.visible);
    EXPECT_EQ(c.visible ? clip->getClipRect().size.width : 0, c.width);
  }
  auto front = [](Node* gauge) { return gauge->getChildren().back(); };
  ColorGauge* colors = ColorGauge::create({0, 0, 0}, {255, 0, 0}, {150, 10});
  MyGaugeColor* bar = MyGaugeColor::gauge({108, 8}, 200, {255, 0, 0});
  for (int value : {0, -3}) {
    colors->setValue(value, 100);
    bar->setValue(value);
    EXPECT_FALSE(front(colors)->isVisible());
    EXPECT_FALSE(front(bar)->isVisible());
  }
  colors->setValue(33, 100);
  bar->setValue(100);
  EXPECT_EQ(front(colors)->getContentSize().width, 49);
  EXPECT_EQ(front(bar)->getContentSize().width, 54);
  EXPECT_EQ(bar->getPercent(), 50);

  const struct {
    float value, maximum;
    const char* text;
  } percents[] = {{30, 60, "50%"}, {60, 60, "100%"}, {70, 60, "100%"}, {1, 3, "33%"}, {-1, 0, "0%"}};
  MyProgressBarNet* net = MyProgressBarNet::create();
  MyView::addChildNode(&play.screen(), net, {200, 200});
  for (const auto& p : percents) {
    net->setValue(p.value, p.maximum);
    EXPECT_TRUE(play.sees(p.text)) << p.text;
  }
}

TEST(Bar, FollowsTheFingerThatStartsOnItsKnob) {
  struct Listener : ControlBarDelegate {
    void ControlBarMoved(int index) override { last = index; }
    int last = -1;
  } listener;
  ToolkitPlay play;
  ControlBar* bar = ControlBar::create(&listener, 280, 7);
  bar->setPosition(100, 200);
  play.screen().addChild(bar);
  play.frame();
  play.drag({200, 202}, {300, 202});
  EXPECT_EQ(listener.last, -1);
  bar->setIndex(5);
  play.drag({100, 202}, {200, 240});
  EXPECT_EQ(bar->getIndex(), 2);
  play.drag({200, 202}, {900, 202});
  EXPECT_EQ(listener.last, 7);
  bar->setEnabled(false);
  play.drag({380, 202}, {100, 202});
  EXPECT_EQ(bar->getIndex(), 7);
  bar->setEnabled(true);
  play.drag({380, 202}, {0, 202});
  EXPECT_EQ(listener.last, 0);
}

TEST(Bar, LeavesTouchesBesideItsKnobToOthers) {
  ToolkitPlay play;
  MyScrollbarControl* bar = MyScrollbarControl::bar(280, 7);
  bar->setPosition(100, 200);
  play.screen().addChild(bar);
  play.screen().addControl(bar);
  play.frame();
  play.tap(Point{300, 100});
  EXPECT_EQ(play.screen().below, 1);
  play.drag({100, 202}, {200, 240});
  EXPECT_EQ(bar->getIndex(), 2);
}

// --- Numbers, texts, buttons, sheets, mini-games and icons

TEST(Builder, WritesNumbersInTheSignsOfTheNumberFonts) {
  ToolkitPlay play;
  const std::string font = "fonts/numw_14x18.fnt";
  BitmapLabel* label = MyView::createNumber(0, font, false);
  auto updated = [&](int width) {
    EXPECT_EQ(width, static_cast<int>(label->getContentSize().width));
    return label->getString();
  };
  const std::pair<std::string, std::string> cases[] = {
      {MyView::createNumberWithIconGold(1234567, font)->getString(), "B^1,234,567"},
      {MyView::createNumberWithIconLevel(1234, font)->getString(), "N^1234"},
      {MyView::createNumberWithIconPlus(1500, font)->getString(), "+^1500"},
      {updated(MyView::updateNumberWithPlus(label, 1500)), "+^1,500"},
      {MyView::createNumber(-1234, font, true)->getString(), "-1,234"},
      {MyView::createNumberFraction(1500, 3000, font, true)->getString(), "1,500/3,000"},
      {updated(MyView::updateNumber(label, 3.5, true)), "3.50"},
      {updated(MyView::updateNumber(label, "%d/%d", 3, 4)), "3/4"},
      {updated(MyView::updateNumber(label, "x%d", 1500, true)), "1,500"},
      {updated(MyView::updateNumber(label, "x%d", 1500, false)), "x1500"},
      {updated(MyView::updateNumber(label, int64_t{5'000'000'000}, true)), "5,000,000,000"},
      {updated(MyView::updateNumberPercent(label, 45)), "45%"},
      {updated(MyView::updateTimeWithIcon(label, 3900)), "A^1h^05m"},
  };
  for (const auto& [text, expected] : cases) EXPECT_EQ(text, expected);
  const std::pair<const char*, std::string> languages[] = {{"fr", "A^2j^01h"}, {"ar", "س01^ي2^A"}};
  for (const auto& [language, expected] : languages) {
    LanguageUtil::Instance().changeCurrentLanguage(findLanguage(language));
    EXPECT_EQ(updated(MyView::updateTimeWithIcon(label, 2 * 86400 + 3600)), expected);
  }
  LanguageUtil::Instance().changeCurrentLanguage(findLanguage("hu"));
  EXPECT_EQ(updated(MyView::updateNumberWithLevel(label, 12)), "12" + Utf8::fromUtf16({levelSign(11)}));
  LanguageUtil::Instance().changeCurrentLanguage(findLanguage("ja"));
  EXPECT_EQ(updated(MyView::updateTimeWithIcon(label, 3900)), "A^1時間05分");
  LanguageUtil::Instance().changeCurrentLanguage(kEnglishLanguage);
  EXPECT_EQ(GoldMenuItemValueTable::create(5'000'000'000)->getValue(), 5e9);
}

TEST(Builder, ShrinksTextsToTheirRoom) {
  ToolkitPlay play;
  auto* styles = LabelTypeManager::Instance();
  const struct {
    const char* text;
    Size box;
  } cases[] = {{"OK", {172, 60}}, {"A very long word of welcome", {172, 60}}, {"Wide and low", {300, 14}}};
  for (const auto& c : cases) {
    for (cFontDefinition* style : {styles->labelType0, styles->labelType1, styles->labelType8}) {
      LabelSprite* sprite = LabelSprite::createWithSpriteFrameName("", c.text, style, true, c.box);
      const Size& size = sprite->getLabel()->getContentSize();
      const float font = sprite->getLabel()->getFontSize();
      EXPECT_TRUE((size.width <= c.box.width && size.height <= c.box.height) || font <= 9) << c.text;
    }
  }
  auto fitted = [&](const char* text, const Size& box) {
    return LabelSprite::createWithSpriteFrameName("", text, styles->labelType1, true, box)
        ->getLabel()
        ->getFontSize();
  };
  EXPECT_EQ(fitted("OK", {172, 60}), 26);
  for (const char* text : {"확인", "موافق"})
    EXPECT_EQ(fitted(text, {172, 29}), fitted("OK", {172, 29})) << text;
  EXPECT_FALSE(LabelSprite::createWithSpriteFrameName("no such.png", "OK", styles->labelType1));
}

TEST(Story, StandsInItsWindowAsAWhole) {
  ToolkitPlay play;
  for (int language = 1; language <= kLanguageCount; ++language) {
    LanguageUtil::Instance().changeCurrentLanguage(language);
    DataManager::reloadData();
    for (int no = 1001; const MissionData* mission = DataManager::Instance().getMissionData(no); ++no) {
      for (const MissionStory& story : mission->stories) {
        if (story.text.size() < 200) continue;
        const Label* words =
            MyView::createMLabel(nullptr, story.text, {310, 0}, HAlign::Left, kTextFont, 20, {}, {});
        EXPECT_LE(words->getContentSize().height, 246) << languageCode(language) << ": " << story.text;
      }
    }
  }
  LanguageUtil::Instance().changeCurrentLanguage(kEnglishLanguage);
}

TEST(Builder, MakesButtonsAndCheckBoxes) {
  ToolkitPlay play;
  ToolkitScreen* s = &play.screen();
  std::vector<int> indexes;
  auto note = [&](Node* item) { indexes.push_back(dynamic_cast<ToggleItem*>(item)->getSelectedIndex()); };
  ToggleItem* box = MyView::createCheckBox(note);
  MyView::addChildNode(nullptr, box, {200, 200});
  s->addChild(Menu::create({box}));
  play.tap(Point{200, 200});
  play.tap(Point{200, 200});
  EXPECT_EQ(indexes, (std::vector<int>{1, 0}));

  LabelTypeManager* styles = LabelTypeManager::Instance();
  EXPECT_EQ(MyView::createSharedSprite(s, "popup_btn_ok.png", "", styles->labelType1, {0, 0})->getTag(), 55);
  EXPECT_EQ(
      MyView::createSharedSprite(s, "popup_btn_ok.png", "", styles->labelType1, {0, 0}, {}, 1, 7)->getTag(),
      7);
  EXPECT_FALSE(MyView::createSharedSprite(s, "no such.png", {0, 0}));
  for (int type : {0, 1, 2}) {
    const auto* price = MyView::createCostButton79(type, 30, nullptr)->getChild<BitmapLabel>(0);
    EXPECT_EQ(price ? price->getString() : "", std::vector<std::string>({"B^30", "C^30", ""})[type]);
  }
}

TEST(Sheets, StayAsLongAsAWindowUsesThem) {
  ToolkitPlay play;
  const SpriteFrameCache& frames = SpriteFrameCache::instance();
  const std::string sheet = DownFileUtils::Instance().getFixedFullPath("images/cookmenu.plist");
  auto first = std::make_unique<SheetUse>(sheet);
  auto second = std::make_unique<SheetUse>(sheet);
  first = nullptr;
  EXPECT_TRUE(frames.has("cookmenu_table.png"));
  second = nullptr;
  EXPECT_FALSE(frames.has("cookmenu_table.png"));
}

TEST(Dice, TheCourierRidesTileByTileToTheLastOne) {
  ToolkitPlay play;
  RpkCache::sharedRpkCache().addMemFilesWithFile(
      DownFileUtils::Instance().getFluidFullPath("rpk/minigame_dice_sam.rpk"));
  DiceGame* dice = DiceGame::create(DiceBoard::kLast - 3);
  ASSERT_TRUE(dice);
  play.screen().addChild(dice);
  const DiceBoard* board = dice->getBoard();
  play.wait(0.7f);
  EXPECT_EQ(board->getTile(), DiceBoard::kLast - 1) << "on the way to the second";
  play.wait(1);
  EXPECT_EQ(board->getTile(), DiceBoard::kLast);
  EXPECT_EQ(board->getPiece()->getPosition(), DiceBoard::getTilePosition(DiceBoard::kLast));
  dice->movePiece(3);
  play.wait(0.7f);
  EXPECT_EQ(board->getTile(), DiceBoard::kLast) << "never back";
  dice->placePiece(3);
  dice->throwDice(2);
  play.wait(1.5f);
  EXPECT_EQ(board->getPiece()->getPosition(), DiceBoard::getTilePosition(5));
}

TEST(Roulette, StopsInsideTheFieldAndOffItsBorders) {
  const struct {
    int start, end, nearest, farthest;
  } fields[] = {{0, 45, 5, 40}, {315, 0, 5, 40}, {330, 30, 5, 55}, {10, 13, 1, 2}, {10, 12, 0, 359}};
  for (const auto& field : fields) {
    for (int turn = 0; turn < 500; ++turn) {
      const int angle = stopAngle(field.start, field.end);
      const int inside = (angle - field.start + 360) % 360;
      EXPECT_TRUE(angle >= 0 && angle < 360 && inside >= field.nearest && inside <= field.farthest)
          << angle << " of " << field.start << " to " << field.end;
    }
  }
}

TEST(Icons, ComeFromTheirRecords) {
  ToolkitPlay play;
  EXPECT_TRUE(IconFactory::createCollectionIcon(1, 0.5f));
  EXPECT_TRUE(IconFactory::createChargeIcon(200, 1));
  EXPECT_TRUE(IconFactory::createChargeIcon(-7, 1)) << "gold stands in";
  EXPECT_FALSE(IconFactory::createFoodIcon(-1, 1));
  EXPECT_FALSE(IconFactory::createItemIcon(987, 1));
  EXPECT_FALSE(ParticleFactory::create(11));
  EXPECT_FALSE(ParticleFactory::create(-1));
}

}  // namespace

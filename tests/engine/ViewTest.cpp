// The window: where it shows the game, how input reaches the game, and what scripts see on the screen.
#include <SDL.h>
#include <gtest/gtest.h>

#ifdef __SANITIZE_ADDRESS__
extern "C" size_t __sanitizer_get_current_allocated_bytes();
#else
#include <malloc.h>
#endif

#include <algorithm>

#include "engine/base/Clock.h"
#include "engine/graphics/Label.h"
#include "engine/scene/Director.h"
#include "engine/ui/Menu.h"
#include "engine/ui/ScrollView.h"
#include "support/Play.h"

namespace {
Play playWith(int width, int height) {
  LaunchOptions options = Play::defaults();
  options.width = width;
  options.height = height;
  return Play(options);
}

size_t usedBytes() {
#ifdef __SANITIZE_ADDRESS__
  return __sanitizer_get_current_allocated_bytes();
#else
  return mallinfo2().uordblks;
#endif
}

void expectNear(const Point& a, const Point& b) {
  EXPECT_NEAR(a.x, b.x, 0.01);
  EXPECT_NEAR(a.y, b.y, 0.01);
}
}  // namespace

TEST(Window, ShowsTheDesignAreaInItsMiddle) {
  const Play play = playWith(1600, 600);
  View& view = *Director::instance().getView();
  view.setDesignSize({900, 480});
  EXPECT_FLOAT_EQ(view.getPixelsPerPoint(), 1.25f);
  expectNear(view.toWorld({237.5f, 600}), {0, 0});  // the window has room left and right of the scene
  expectNear(view.toView({900, 480}), {1362.5f, 0});
  SDL_SetWindowSize(view.getWindow(), 900, 600);  // room above and below the scene
  SDL_PumpEvents();
  EXPECT_FLOAT_EQ(view.getPixelsPerPoint(), 1);
  expectNear(view.toWorld({0, 540}), {0, 0});
}

TEST(Window, EventsBecomeTouchesKeysAndText) {
  Play play;
  std::string heard;
  Node* node = Node::create();
  play.scene()->addChild(node);
  const Ptr<TouchListener> touches = TouchListener::create(node);
  const auto at = [&](const char* what, Touch* touch) {
    heard += what + std::to_string(std::lround(touch->getLocation().x)) + "," +
             std::to_string(std::lround(touch->getLocation().y)) + " ";
  };
  touches->began = [&](Touch* touch) {
    at("+", touch);
    return true;
  };
  touches->moved = [&](Touch* touch) { at(">", touch); };
  touches->ended = [&](Touch* touch) { at("-", touch); };
  play.engine().input().add(touches);
  const Ptr<KeyListener> keys = KeyListener::create(node);
  keys->released = [&](Key key) {
    heard += "key" + std::to_string(static_cast<int>(key)) + " ";
    return true;
  };
  play.engine().input().add(keys);
  struct Page : TextInputTarget {
    std::string& heard;
    explicit Page(std::string& h) : heard(h) {}
    void onTextInserted(const std::string& text) override { heard += "'" + text + "' "; }
    void onTextDeleted() override { heard += "<- "; }
    void onTextKey(Key) override { heard += "enter "; }
  } page(heard);

  const auto send = [&](SDL_Event event) {
    play.engine().handleEvent(&event);
    play.frame();
  };
  const auto key = [&](SDL_Keycode code) {
    for (const Uint32 type : {SDL_KEYDOWN, SDL_KEYUP}) {
      SDL_Event event{.type = type};
      event.key.keysym.sym = code;
      send(event);
    }
  };
  SDL_Event mouse{.type = SDL_MOUSEBUTTONDOWN};
  mouse.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_LEFT, .x = 150, .y = 720};
  send(mouse);
  mouse.motion = {.type = SDL_MOUSEMOTION, .state = SDL_BUTTON_LMASK, .x = 300, .y = 0};
  send(mouse);
  SDL_Event finger{.type = SDL_FINGERDOWN};
  finger.tfinger = {.type = SDL_FINGERDOWN, .fingerId = 77, .x = 0.5f, .y = 0.5f};
  send(finger);
  mouse.button = {.type = SDL_MOUSEBUTTONUP, .button = SDL_BUTTON_LEFT, .x = 300, .y = 0};
  send(mouse);
  finger.type = SDL_FINGERUP;
  send(finger);
  EXPECT_EQ(heard, "+100,0 >200,480 +427,240 -200,480 -427,240 ");

  heard.clear();
  key(SDLK_ESCAPE);
  play.engine().input().openTextInput(&page, {0, 0, 10, 10});
  SDL_Event text{.type = SDL_TEXTINPUT};
  SDL_strlcpy(text.text.text, "héé", sizeof text.text.text);
  send(text);
  key(SDLK_BACKSPACE);
  key(SDLK_RETURN);
  key(SDLK_AC_BACK);
  EXPECT_EQ(heard, "key6 'héé' <- enter key6 ");
  play.engine().input().closeTextInput(&page);
}

TEST(Window, TheWheelScrollsListsAndPinchesElsewhere) {
  Play play;
  ScrollView* list = ScrollView::create({300, 200});
  list->setScrolledSize({300, 1000});
  list->setDirection(ScrollDirection::Vertical);
  play.scene()->addChild(list);
  Node* map = Node::create();
  play.scene()->addChild(map, -1);
  const Ptr<TouchListener> fingers = TouchListener::create(map);
  size_t most = 0;
  fingers->allMoved = [&](const std::vector<Touch*>& touches) { most = std::max(most, touches.size()); };
  play.engine().input().add(fingers);

  SDL_Event event{.type = SDL_MOUSEWHEEL};
  event.wheel.preciseY = -1;
  event.wheel.mouseX = 150;
  event.wheel.mouseY = 600;
  list->setContentOffset({0, -800});  // scrolls to the top
  play.engine().handleEvent(&event);
  play.wait(1);
  EXPECT_NEAR(list->getContentOffset().y, -740, 15);
  list->setDirection(ScrollDirection::Horizontal);
  list->setScrolledSize({1000, 200});
  list->setContentOffset({0, 0});
  play.engine().handleEvent(&event);
  play.wait(1);
  EXPECT_NEAR(list->getContentOffset().x, -60, 15);
  event.wheel.preciseX = 1;  // together with the other axis: two notches
  play.engine().handleEvent(&event);
  play.wait(1);
  EXPECT_NEAR(list->getContentOffset().x, -180, 30);
  play.engine().handleEvent(&event);
  for (int i = 0; i < 3; ++i) play.frame(0.2f);  // on a slow computer
  const float scrolled = list->getContentOffset().x;
  play.engine().input().touchBegan(1, {200, 100});
  play.engine().input().touchMoved(1, {100, 100});
  play.frame();
  EXPECT_NEAR(list->getContentOffset().x, scrolled - 90, 1) << "the list follows the finger at once";
  play.engine().input().touchCancelled(1);
  EXPECT_EQ(most, 0u);

  play.engine().handleEvent(&event);
  play.frame();
  SDL_Event click{.type = SDL_MOUSEBUTTONDOWN};
  click.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_LEFT, .x = 150, .y = 600};
  play.engine().handleEvent(&click);
  play.frame();
  EXPECT_EQ(list->getActiveTouches().size(), 1u);  // only the mouse: the click counts
  click.type = SDL_MOUSEBUTTONUP;
  play.engine().handleEvent(&click);

  event.wheel.mouseX = 900;
  play.engine().handleEvent(&event);
  play.frame();
  EXPECT_EQ(most, 2u);
}

TEST(Window, TellsWhatIsOnTheScreen) {
  Play play;
  const auto label = [](const std::string& text, float y) {
    Label* label = Label::create(text, "", 20);
    label->setPosition(100, y);
    return label;
  };
  ScrollView* list = ScrollView::create({300, 200});
  play.scene()->addChild(list, 0, 7);
  list->addChild(label("in the list", 100));
  list->addChild(label("scrolled away", 300));
  play.scene()->addChild(label("outside", 600));
  Node* hidden = Node::create();
  hidden->setVisible(false);
  hidden->addChild(label("hidden", 400));
  play.scene()->addChild(hidden);
  int taps = 0;
  MenuItem* item = MenuItem::create(label("Buy", 0), nullptr, nullptr, [&](Node*) { ++taps; });
  item->setPosition(400, 300);
  play.scene()->addChild(Menu::create({item}));

  EXPECT_TRUE(play.sees("in the list"));
  for (const char* text : {"scrolled", "outside", "hidden"}) EXPECT_FALSE(play.sees(text)) << text;
  EXPECT_FALSE(play.tap("hidden"));
  EXPECT_TRUE(play.tap("Buy"));
  EXPECT_EQ(taps, 1);
  const auto items = play.engine().tree();
  EXPECT_EQ(items[0].type, "Scene");
  EXPECT_EQ(items[1].type, "ScrollView");
  EXPECT_EQ(items[1].tag, 7);
  EXPECT_EQ(items[1].box, Rect(0, 0, 300, 200));
  EXPECT_EQ(std::count_if(items.begin(), items.end(), [](auto& i) { return i.touchable; }), 1);
}

// The graphics driver takes memory now and then: therefore only the round with the smallest growth counts.
TEST(Window, DrawingForLongTakesNoMemory) {
  Play play;
  for (int i = 0; i < 200; ++i) play.scene()->addChild(ColorLayer::create({200, 0, 0}, 40, 40));
  play.wait(2);
  int64_t least = INT64_MAX;
  for (int round = 0; round < 4; ++round) {
    const auto before = static_cast<int64_t>(usedBytes());
    for (int i = 0; i < 150; ++i) play.frame();
    least = std::min(least, static_cast<int64_t>(usedBytes()) - before);
  }
  EXPECT_LT(least, 4 << 20);
}

TEST(Window, CanBeLaunchedAgain) {
  for (int round = 0; round < 2; ++round) {
    Play play;
    EXPECT_EQ(Clock::epochMillis(), Play::kStart + 16);
    bool called = false;
    play.engine().post([&] { called = true; });
    play.engine().post([] { Director::instance().end(); });
    play.engine().post([] { FAIL() << "called after the end"; });
    play.frame();
    EXPECT_TRUE(called);
    EXPECT_FALSE(play.isOpen());
  }
  EXPECT_FALSE(Clock::isSteered());
}

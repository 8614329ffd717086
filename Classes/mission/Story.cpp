#include "mission/Story.h"

#include <algorithm>

#include "core/TextFormat.h"
#include "data/DataManager.h"
#include "ui/ListLayer.h"
#include "ui/MyView.h"
#include "ui/NodeHelpers.h"

namespace {
constexpr Point kMiddle{0.5f, 0.5f};
constexpr Color kName{156, 57, 2};
constexpr float kTextWidth = 310, kTextHeight = 246, kDelay = 0.2f;
}  // namespace

Story* Story::create(int missionNo, Type type) { return make<Story>(missionNo, type); }

bool Story::init(int missionNo, Type type) {
  const MissionData* mission = DataManager::Instance().getMissionData(missionNo);
  if (!mission || !BaseLayer::init()) return false;
  missionNo_ = missionNo;
  setOpacity(128);
  const MissionStory& story = mission->stories[type];
  const float middle = getContentSize().width / 2;
  const std::string person = fillText("story_npc_%02d.png", {story.npcKind});
  constexpr float kLeftOfFace = 60;  // a narrow window cuts off no more than that
  readPictureFromRight(
      MyView::createSharedSprite(this, person.c_str(), {0, 0}, {std::max(middle - 444, -kLeftOfFace), 0}));
  const Point corner{middle - 160, 393};
  Sprite* table = MyView::createSharedSprite(this, "story_texttable.png", {0, 1}, corner);
  readPictureFromRight(table);
  const Size size = table->getContentSize();
  Sprite* plate =
      MyView::createSharedSprite(this, "story_nametable.png", {0, 1}, {corner.x + 89, corner.y + 46});
  MyView::createSLabel(plate, story.npcName, kCaptionFont, 28, kMiddle,
                       {plate->getContentSize().width / 2, plate->getContentSize().height / 2},
                       {plate->getContentSize().width - 60, plate->getContentSize().height})
      ->setTextColor(kName);

  // Short words stand in the middle, long ones scroll.
  Label* words =
      MyView::createMLabel(nullptr, story.text, {kTextWidth, 0}, HAlign::Left, kTextFont, 20, {0, 1}, {});
  const Size box = words->getContentSize();
  ListLayer* list = ListLayer::layer(this, 1, 1, {box.width, kTextHeight}, {0, 0}, true, false, false);
  const float lower = std::max(0.0f, (kTextHeight - box.height) / 2);
  MyView::addChildNode(this, list, {0, 0}, {corner.x + 88, corner.y - size.height + 38 - lower});
  list->setListText(words, {0, 1}, 0);

  MenuItem* close = MyView::createMenuItem(kCloseLook, [this](Node*) { returnBack(this); });
  Menu* menu = Menu::create({close});
  close->setAnchorPoint(1, 1);
  close->setPosition(corner.x + size.width + 26, corner.y + 30);
  addChild(menu);
  addControl(menu);
  return true;
}

void Story::onEnter() {
  BaseLayer::onEnter();
  ctrBtn(true);
  setVisible(false);
  scheduleOnce(
      "show", [this](float) { setVisible(true); }, kDelay);
}

bool Story::onKeyReleased(Key key) {
  if (key != Key::Back) return false;
  returnBack(this);
  return true;
}

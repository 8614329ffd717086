#include "mission/Story.h"

#include <algorithm>

#include "core/TextFormat.h"
#include "data/DataManager.h"
#include "ui/ListLayer.h"
#include "ui/MyView.h"
#include "ui/NodeHelpers.h"

namespace {
constexpr float kMiddle = 227;  // of the balloon without its tail
constexpr float kTextWidth = 346, kTextHeight = 246, kDelay = 0.2f;
}  // namespace

Story* Story::create(int missionNo, Type type) { return make<Story>(missionNo, type); }

bool Story::init(int missionNo, Type type) {
  const MissionData* mission = DataManager::Instance().getMissionData(missionNo);
  Sprite* table = Sprite::createWithFrame("story_texttable.png");
  if (!mission || !table) return false;
  const auto [w, h] = table->getContentSize();
  readPictureFromRight(table);
  if (!ButtonWindow::init(table, kHalfDim, {w / 2 - 160, 153 - h / 2})) return false;
  missionNo_ = missionNo;
  const MissionStory& story = mission->stories[type];
  const std::string person = fillText("story_npc_%02d.png", {story.npcKind});
  constexpr float kLeftOfFace = 60, kBelowScreen = 8;
  const float left = std::max(getContentSize().width / 2 - 444, -kLeftOfFace);
  readPictureFromRight(MyView::createSharedSprite(this, person.c_str(), {0, 0}, {left, -kBelowScreen}));
  body()->setZOrder(1);
  addTitle("popup_labeltable.png", story.npcName)->getParent()->setPositionX(kMiddle);

  Label* words =
      MyView::createMLabel(nullptr, story.text, {kTextWidth, 0}, HAlign::Left, kTextFont, 20, {0, 1}, {});
  balanceLines(words);
  const Size box = words->getContentSize();
  ListLayer* list = ListLayer::layer(this, 1, 1, {box.width, kTextHeight}, {0, 0}, true, false, false);
  // Centres a short text vertically.
  const float lower = std::max(0.0f, (kTextHeight - box.height) / 2);
  MyView::addChildNode(body(), list, {0, 0}, {kMiddle - box.width / 2, 38 - lower});
  list->setListText(words, {0, 1}, 0);
  addCloseButton();
  return true;
}

void Story::onEnter() {
  ButtonWindow::onEnter();
  setVisible(false);
  scheduleOnce(
      "show", [this](float) { setVisible(true); }, kDelay);
}

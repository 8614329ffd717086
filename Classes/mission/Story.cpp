#include "mission/Story.h"

#include <algorithm>

#include "core/TextFormat.h"
#include "data/DataManager.h"
#include "ui/ListLayer.h"
#include "ui/MyView.h"
#include "ui/NodeHelpers.h"

namespace {
// The balloon grows downwards, so that tail and close button keep their places.
constexpr float kWidth = 406, kTextWidth = 346, kMostText = 246;
constexpr float kAbove = 46, kBelow = 34;    // the air above and below the text
constexpr float kTopEdge = 100, kTail = 66;  // above the middle of the screen, and below that edge
constexpr float kDelay = 0.2f;
}  // namespace

Story* Story::create(int missionNo, Type type) { return make<Story>(missionNo, type); }

bool Story::init(int missionNo, Type type) {
  const MissionData* mission = DataManager::Instance().getMissionData(missionNo);
  NineSlice* balloon = NineSlice::createWithFrame("story_texttable.png");
  if (!mission || !balloon) return false;
  const MissionStory& story = mission->stories[type];
  Label* words =
      MyView::createMLabel(nullptr, story.text, {kTextWidth, 0}, HAlign::Left, kTextFont, 20, {0, 1}, {});
  balanceLines(words);
  const Size box = words->getContentSize();
  const float seen = std::min(box.height, kMostText), height = kAbove + seen + kBelow;
  balloon->setContentSize({kWidth, height});
  if (!ButtonWindow::init(balloon, kHalfDim, {82, kTopEdge - height / 2})) return false;
  missionNo_ = missionNo;
  const std::string person = fillText("story_npc_%02d.png", {story.npcKind});
  constexpr float kLeftOfFace = 60, kBelowScreen = 8;
  const float left = std::max(getContentSize().width / 2 - 444, -kLeftOfFace);
  readPictureFromRight(MyView::createSharedSprite(this, person.c_str(), {0, 0}, {left, -kBelowScreen}));
  body()->setZOrder(1);
  readPictureFromRight(MyView::createSharedSprite(balloon, "story_tail.png", {1, 0.5f}, {6, height - kTail}));
  addTitle("popup_labeltable.png", story.npcName);

  ListLayer* list = ListLayer::layer(this, 1, 1, {box.width, seen}, {0, 0}, true, false, false);
  MyView::addChildNode(balloon, list, {0, 0}, {(kWidth - box.width) / 2, kBelow});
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

#include "mission/AwardClearWindow.h"

#include <algorithm>

#include "core/SoundManager.h"
#include "core/TextFormat.h"
#include "data/DataManager.h"
#include "mission/RewardIcons.h"
#include "popup/PopupPieces.h"
#include "ui/MyView.h"

namespace {
constexpr int kMarkText = 51;
}  // namespace

AwardClearWindow* AwardClearWindow::create(const AwardClearNotify& award) {
  return make<AwardClearWindow>(award);
}

bool AwardClearWindow::init(const AwardClearNotify& award) {
  const AwardData* data = DataManager::Instance().getAwardData(award.no);
  if (!data || !ButtonWindow::init(
                   createShiningTable("awardclear_table.png", "awardclear_table2.png", "awardclear_ani"),
                   kHalfDim, {0, -12}))
    return false;
  const auto [w, h] = body()->getContentSize();
  const std::string medal = fillText("awardclear_medal_%d.png", {award.level - 1});
  MyView::createSharedSprite(body(), medal.c_str(), {w / 2 - 100, h - 90});
  // A long text is moved to the right so that it doesn't cover the medal.
  auto addText = [&](const std::string& text, const char* font, float size, float below) {
    const float left = w / 2 - 62;
    Label* label = MyView::createSLabel(body(), text, font, size, {0.5f, 1}, {w / 2 + 48, h - below});
    fitLabel(label, {w - 12 - left, 34});
    label->setPositionX(std::max(label->getPositionX(), left + label->getContentSize().width / 2));
  };
  addText(data->getName(), kCaptionFont, 24, 54);
  addText(fillText(data->getDesc(), {award.targetCount}), kTextFont, 18, 88);
  MyView::createSharedSprite(body(), "awardclear_label_reward.png", {w / 2, 214});
  RewardIcons rewards;
  rewards.add("awardclear_reward_xp.png", award.xp);
  rewards.add("awardclear_reward_gold.png", award.gold);
  rewards.addObject(award.objectNo);
  rewards.placeOn(body(), 134);
  LabelSprite* mark =
      MyView::createSharedSprite(body(), "awardclear_mark.png", DataManager::uiText(kMarkText),
                                 LabelTypeManager::Instance()->labelType5, {0, 1}, {0, h});
  mark->setLabelRotation(-45);
  mark->setLabelPosition({58, 95});
  addCloseButton();
  return true;
}

void AwardClearWindow::onEnter() {
  ButtonWindow::onEnter();
  showLate(SoundManager::kAchieve);
}

#include "mission/AwardClearWindow.h"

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
  addTitle("popup_labeltable.png", data->getName());
  const std::string medal = fillText("awardclear_medal_%d.png", {award.level - 1});
  MyView::createSharedSprite(body(), medal.c_str(), {w / 2, h - 76});
  MyView::createSLabel(body(), fillText(data->getDesc(), {award.targetCount}), kTextFont, 18, kCentre,
                       {w / 2, h - 137}, {w - 60, 30});
  MyView::createSharedSprite(body(), "awardclear_label_reward.png", {w / 2, 212});
  RewardIcons rewards;
  rewards.add("awardclear_reward_xp.png", award.xp);
  rewards.add("awardclear_reward_gold.png", award.gold);
  rewards.addObject(award.objectNo);
  rewards.placeOn(body(), 132);
  LabelSprite* mark =
      LabelSprite::createWithSpriteFrameName("awardclear_mark.png", DataManager::uiText(kMarkText),
                                             LabelTypeManager::Instance()->labelType5, false, {84, 34});
  mark->setLabelRotation(-45);
  mark->setLabelPosition({43, 107});
  MyView::addChildNode(body(), mark, {0, 1}, {0, h});
  addCloseButton();
  return true;
}

void AwardClearWindow::onEnter() {
  ButtonWindow::onEnter();
  showLate(SoundManager::kAchieve);
}

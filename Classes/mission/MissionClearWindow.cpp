#include "mission/MissionClearWindow.h"

#include "core/SoundManager.h"
#include "data/DataManager.h"
#include "engine/base/Log.h"
#include "mission/RewardIcons.h"
#include "popup/PopupPieces.h"
#include "ui/IconFactory.h"
#include "ui/MyView.h"

namespace {
constexpr int kTitleText = 703;
}  // namespace

MissionClearWindow* MissionClearWindow::create(const MissionClearNotify& mission) {
  return make<MissionClearWindow>(mission);
}

bool MissionClearWindow::init(const MissionClearNotify& mission) {
  if (!ButtonWindow::init(createShiningTable("msclear_table.png", "msclear_table2.png", "missionclear_ani"),
                          kHalfDim, {0, -12}))
    return false;
  const auto [w, h] = body()->getContentSize();
  addTitle("popup_labeltable.png", DataManager::text(kTitleText));
  if (Sprite* icon = IconFactory::createMissionIcon(mission.no, 1))
    MyView::addChildNode(body(), icon, {w / 2, h - 70});
  if (const MissionData* data = DataManager::Instance().getMissionData(mission.no))
    MyView::createSLabel(body(), data->getName(), kCaptionFont, 23, kCentre, {w / 2, h - 126}, {w - 60, 34});
  MyView::createSharedSprite(body(), "msclear_rewardtable.png", {w / 2, 104});
  MyView::createSharedSprite(body(), "msclear_label_reward.png", {w / 2, 182});
  RewardIcons rewards;
  rewards.add("msclear_reward_xp.png", mission.xp);
  rewards.add("msclear_reward_gold.png", mission.gold);
  rewards.add("msclear_reward_coupon.png", mission.coupon);
  rewards.placeOn(body(), 119);
  addCloseButton();
  return true;
}

void MissionClearWindow::onEnter() {
  ButtonWindow::onEnter();
  showLate(SoundManager::kMissionComplete);
}

void MissionClearWindow::onExit() {
  logLine("missionclearexit");
  SoundManager::Instance().playSound(SoundManager::kMenuClose, false);
  ButtonWindow::onExit();
}

#include "mission/MissionMenu.h"

#include <algorithm>
#include <ranges>
#include <utility>

#include "core/SoundManager.h"
#include "engine/base/Log.h"
#include "engine/scene/Action.h"
#include "ui/IconFactory.h"
#include "ui/MyView.h"

namespace {

constexpr Size kCell{80, 58};
constexpr int kRows = 4, kNew = 0, kStarted = 1;
constexpr float kGatherTime = 1;

class MissionItem : public Node, public IMissionObserver {
 public:
  ~MissionItem() override { mission_->detach(this); }
  bool init(Mission* mission) {
    mission_ = mission;
    mission_->attach(this);
    setContentSize(kCell);
    mark_ = Sprite::createWithFrame("ms_icon_new.png");
    icon_ = IconFactory::createMissionIcon(mission->getNo(), 1);
    for (Sprite* picture : {mark_.get(), icon_.get()}) {
      if (!picture) continue;
      picture->setScale(0.9f);
      MyView::addChildNode(this, picture, {kCell.width / 2, kCell.height / 2});
    }
    onUpdate(mission->getState());
    return true;
  }
  void onUpdate(int state) override {
    if (mark_) mark_->setVisible(state == kNew);
    if (icon_) icon_->setVisible(state != kNew);
  }

 private:
  Ptr<Mission> mission_;
  Ptr<Sprite> mark_, icon_;
};

}  // namespace

MissionMenu* MissionMenu::create(const Callback<void(int)>& touched) { return make<MissionMenu>(touched); }
MissionMenu::~MissionMenu() { MissionManager::Instance().detach(this); }

bool MissionMenu::init(const Callback<void(int)>& touched) {
  if (!BaseLayer::init()) return false;
  touched_ = touched;
  list_ = ListLayer::layer(this, 1, kRows, kCell, {0, 0}, true, false, true);
  MyView::addChildNode(this, list_, {0, 0}, {4, getContentSize().height - 388});
  MissionManager::Instance().attach(this);
  return true;
}

void MissionMenu::fill() {
  for (const Ptr<Mission>& mission : MissionManager::Instance().getList()) {
    const int no = mission->getNo();
    const bool waits = std::count(waiting_.begin(), waiting_.end(), no) > 0;
    const bool open = mission->getState() == kNew || mission->getState() == kStarted;
    const auto& shown = list_->getItemArray();
    if (open && !waits &&
        std::none_of(shown.begin(), shown.end(), [=](Node* n) { return n->getTag() == no; }))
      add(mission);
  }
}

Node* MissionMenu::add(Mission* mission) {
  Node* item = make<MissionItem>(mission);
  list_->addListItem(item, {0, 1}, mission->getNo(), true);
  return item;
}

void MissionMenu::onMissionUpdate(const MissionList& added, const MissionList& removed) {
  for (const Mission* mission : removed) {
    std::erase(waiting_, mission->getNo());
    list_->removeListItemByTag(mission->getNo());
  }
  if (added.empty()) return;
  if (waiting_.empty()) scheduleOnce(&MissionMenu::showWaiting, kGatherTime);
  for (const Mission* mission : added) waiting_.push_back(mission->getNo());
}

void MissionMenu::showWaiting(float) {
  for (int no : std::exchange(waiting_, {})) {
    Mission* mission = MissionManager::Instance().getMissionByNo(no);
    if (!mission) continue;
    Node* item = add(mission);
    list_->reveal(item);
    item->setScale(0.2f);
    item->runAction(Actions::sequence({Actions::scaleTo(0.2f, 1.2f), Actions::scaleTo(0.2f, 0.8f),
                                       Actions::scaleTo(0.1f, 1.1f), Actions::scaleTo(0.1f, 0.9f),
                                       Actions::scaleTo(0.1f, 1)}));
  }
  SoundManager::Instance().playSound(SoundManager::kMissionCreate, false);
  showsNew_ = true;
}

void MissionMenu::onEnter() {
  BaseLayer::onEnter();
  for (Node* item : list_->getItemArray()) item->setScale(1);
  fill();
  // When the player has read the new missions at the end, the list shows its top again.
  const auto& missions = MissionManager::Instance().getList();
  const bool isRead =
      std::ranges::none_of(missions | std::views::reverse | std::views::take(kRows),
                           [](const Mission* mission) { return mission->getState() == kNew; });
  if (isRead && std::exchange(showsNew_, false) && list_->getItemCount() > 0)
    list_->reveal(list_->getItemArray().front());
  if (!waiting_.empty()) {  // at once, before a finger is on its way to one
    unschedule(&MissionMenu::showWaiting);
    showWaiting(0);
  }
  ctrBtn(true);
}

void MissionMenu::onExit() {
  logLine("missionmenuexit");
  BaseLayer::onExit();
}

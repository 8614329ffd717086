#include "mission/DailyMissionDescWindow.h"

#include "app/GameCenterAdaptor.h"
#include "core/Contract.h"
#include "core/MyUtil.h"
#include "core/TextFormat.h"
#include "data/DataManager.h"
#include "data/NotifyManager.h"
#include "data/Totals.h"
#include "data/User.h"
#include "engine/base/Log.h"
#include "engine/base/Value.h"
#include "popup/MissionClearPopups.h"
#include "protocol/GameRequest.h"
#include "protocol/GameRequests.h"
#include "ui/IconFactory.h"
#include "ui/MyView.h"
#include "ui/NodeHelpers.h"

namespace {

constexpr Size kRow{555, 75};
constexpr Size kStampRoom{94, 28};
constexpr float kEdge = 22.5f, kRewards = 156, kRewardStep = 130;  // the rows, and the rewards in them
constexpr int kTitleRow = 1102;
constexpr int kTimeText = 1400, kRewardText = 200, kAllRewardText = 201, kTakeText = 198, kTakenText = 199;
constexpr const char* kNumbers = "fonts/numw_16x20.fnt";
enum TaskState { kReady = 2, kTaken };
enum MissionState { kRunning = 1, kCompleted, kCleared };

std::vector<BitmapLabel*> rewardLabels(const MissionReward& reward) {
  std::vector<BitmapLabel*> labels;
  if (reward.xp > 0) labels.push_back(MyView::createNumberWithIconXp(reward.xp, kNumbers));
  if (reward.gold > 0) labels.push_back(MyView::createNumberWithIconGold(reward.gold, kNumbers));
  if (reward.coupon > 0) labels.push_back(MyView::createNumberWithIconCoupon(reward.coupon, kNumbers));
  return labels;
}

std::string timeText(const std::string& left) {
  const TextData* text = DataManager::Instance().getTextData(kTimeText);
  return fillText(text ? text->getText() : "%s", {left});
}

DailyMission* mission() { return DailyMissionManager::Instance().getMissionByNo(kDailyMissionNo); }

}  // namespace

DailyMissionDescWindow* DailyMissionDescWindow::create() { return make<DailyMissionDescWindow>(); }
DailyMissionDescWindow::DailyMissionDescWindow() { DailyMissionManager::Instance().attach(this); }
DailyMissionDescWindow::~DailyMissionDescWindow() { DailyMissionManager::Instance().detach(this); }

bool DailyMissionDescWindow::init() {
  if (!ButtonWindow::init("todaymsdesc_table.png", kHalfDim, {0, -12})) return false;
  const auto [w, h] = body()->getContentSize();
  if (const PopupData* row = DataManager::Instance().getPopupData(kTitleRow))
    addTitle("menu_titletable_l.png", row->getTitle());
  Sprite* balloon = MyView::createSharedSprite(body(), "todaymsdesc_npcballoon.png", {0, 1}, {141, h - 42});
  readPictureFromRight(balloon);
  time_ = MyView::createSLabel(body(), "", kTextFont, 18, kCentre, {w / 2, h - 64});
  addCloseButton();
  addControl(this);
  return true;
}

void DailyMissionDescWindow::onEnter() {
  ButtonWindow::onEnter();
  load();
  schedule(&DailyMissionDescWindow::countDown, 0.2f);
}

void DailyMissionDescWindow::load() {
  GameRequest::send({.endpoint = "get_dailymission_info.php",
                     .busy = Busy::PlatformWheel,
                     .hasKey = false,
                     .isChange = false,
                     .afterLoss = {this, [this] { end(kClose); }}},
                    Callback<void(int, const Json::Value&)>(this, &DailyMissionDescWindow::receive));
}

void DailyMissionDescWindow::onExit() {
  logLine("dailymissionexit");
  DailyMissionManager::Instance().clearList();
  dayLeft_.stop();
  ButtonWindow::onExit();
}

void DailyMissionDescWindow::receive(int result, const Json::Value& answer) {
  if (result != Result::Ok) return GameCenterAdaptor::NetworkErrorPopup(nullptr);
  const auto rewardOf = [](const Json::Value& from) {
    return MissionReward{0, Value::number(from, "reward_gold"), Value::number(from, "reward_coupon")};
  };
  const int64_t left = Value::number(answer, "end_time");
  counts_ = left > 0;
  dayLeft_.start(left);
  DailyMission mission{kDailyMissionNo, kRunning, rewardOf(answer), {}};
  for (const Json::Value& task : Value::member(answer, "submission_list"))
    mission.subMissions.push_back({Value::integer(task, "no"), Value::integer(task, "state"),
                                   Value::integer(task, "count"), Value::integer(task, "total"),
                                   rewardOf(task)});
  if (mission.isClear()) mission.state = kCleared;
  DailyMissionManager::Instance().clearList();
  DailyMissionManager::Instance().addMission(std::move(mission));
  countDown(0);
}

void DailyMissionDescWindow::countDown(float) {
  if (!counts_) return;
  const int64_t left = dayLeft_.remaining();
  time_->setString(timeText(MyUtil::secToTimeTTF(left)));
  if (left > 0 || !isControlEnabled()) return;  // the new day's tasks wait while a popup is open
  counts_ = false;
  load();
}

// --- The list of tasks

void DailyMissionDescWindow::onDailyMissionUpdate(DailyMissionManager::List&) {
  if (!mission()) return;
  if (content_) body()->removeChild(content_);
  content_ = Node::create();
  body()->addChild(content_);
  addRewards(mission()->reward);
  float top = body()->getContentSize().height - 101;
  for (const DailySubMission& task : mission()->subMissions) {
    addTask(task, top);
    top -= kRow.height;
  }
}

void DailyMissionDescWindow::addRewards(const MissionReward& reward) {
  const std::vector<BitmapLabel*> labels = rewardLabels(reward);
  if (labels.empty()) return;
  MyView::createSLabel(content_, DataManager::uiText(kAllRewardText), kCaptionFont, 14, {0, 0.5f},
                       {kEdge + 12, 45}, {kRewards - 24, 20});
  float x = kEdge + kRewards;
  for (BitmapLabel* label : labels) {
    MyView::addChildNode(content_, label, {0, 0.5f}, {x, 45});
    x += kRewardStep;
  }
}

void DailyMissionDescWindow::addTask(const DailySubMission& task, float top) {
  const int look = task.state == kReady ? 1 : task.state == kTaken ? 2 : 0;
  const std::string table = fillText("todaymsdesc_listtable_%d.png", {look});
  Sprite* row = MyView::createSharedSprite(content_, table.c_str(), {0.5f, 1},
                                           {body()->getContentSize().width / 2, top});
  LabelTypeManager& styles = *LabelTypeManager::Instance();
  if (Sprite* icon = IconFactory::createDailySubMissionIcon(task.no, 0.7f))
    MyView::addChildNode(row, icon, {37, 31.5f});
  const DailySubMissionData* data = DataManager::Instance().getDailySubMissionData(task.no);
  MyView::createSLabel(
      row, fillText("%s (%d/%d)", {data ? data->getName() : "", task.targetCount, task.targetTotal}),
      kTextFont, 18, {0, 0.5f}, {68, 45}, {look > 0 ? 350.0f : 470.0f, 24});
  MyView::createSLabel(row, DataManager::uiText(kRewardText), kCaptionFont, 14, {0, 0.5f}, {68, 19},
                       {kRewards - 80, 20});
  float x = kRewards;
  for (BitmapLabel* label : rewardLabels(task.reward)) {
    MyView::addChildNode(row, label, {0, 0.5f}, {x, 19});
    x += kRewardStep;
  }
  if (look > 0) MyView::createSharedSprite(row, "todaymsdesc_listmark_check.png", {7, 57});
  if (task.state == kTaken) {
    LabelSprite* stamp = LabelSprite::createWithSpriteFrameName("todaymsdesc_listmark_clear.png",
                                                                DataManager::uiText(kTakenText),
                                                                styles.labelType5, false, kStampRoom);
    stamp->setLabelRotation(-10);
    MyView::addChildNode(row, stamp, {485, 31.5f});
  }
  if (task.state != kReady) return;
  MenuItem* take = MyView::createMenuItem({.normal = "todaymsdesc_listbtn_reward.png",
                                           .text = DataManager::uiText(kTakeText),
                                           .style = styles.labelType11},
                                          [this, no = task.no](Node*) { collect(no); });
  take->setPosition(489, 31.5f);
  Menu* menu = Menu::create({take});
  row->addChild(menu);
  addControl(menu);
}

// --- Rewards

void DailyMissionDescWindow::collect(int taskNo) {
  const GameRequest request{
      .endpoint = "get_dailymission_subreward.php", .fields = {{"no", taskNo}}, .busy = Busy::PlatformWheel};
  GameRequest::send(request, [self = WeakPtr(this)](int result, const Json::Value& answer) {
    if (self) self->collected(result, answer);
  });
}

void DailyMissionDescWindow::collected(int result, const Json::Value& answer) {
  if (result != Result::Ok) return GameCenterAdaptor::NetworkErrorPopup(nullptr);
  {
    const NewTotals totals;
    LoginUser::Instance().setGold(Value::number(answer, "gold"));
    LoginUser::Instance().setCoupon(Value::number(answer, "coupon"));
  }
  if (!areTotalsCurrent()) afterChanges(requests::getNotify);
  DailySubMission* task = mission() ? mission()->findSubMission(Value::integer(answer, "no")) : nullptr;
  if (!task) return;
  task->state = kTaken;
  if (Value::integer(answer, "dailymission_end") > 0) mission()->state = kCompleted;
  const DailySubMission taken = *task;
  DailyMissionManager::Instance().notify();
  --NotifyManager::Instance().dailySubMissions;
  Popup* popup = DailySubMissionClearPopup::create(this, nullptr, &taken);
  if (!popup) return celebrateDay();
  Popup::ask(this, popup, [this](int) { celebrateDay(); });
}

void DailyMissionDescWindow::celebrateDay() {
  if (!mission() || mission()->state != kCompleted) return;
  mission()->state = kCleared;
  DailyMissionManager::Instance().notify();
  Popup::ask(this, DailyMissionClearPopup::create(this, nullptr, mission()), [this](int) { end(kBackKey); });
}

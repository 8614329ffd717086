#include "menu/BuddyMenu.h"

#include <algorithm>

#include "app/GameCenterAdaptor.h"
#include "app/GameCenterManager.h"
#include "core/Contract.h"
#include "core/SoundManager.h"
#include "core/TextFormat.h"
#include "data/DataManager.h"
#include "engine/base/Log.h"
#include "popup/TextPopups.h"
#include "scene/Game.h"
#include "scene/HudButtons.h"
#include "ui/MyView.h"
#include "ui/UserPhoto.h"

namespace {

constexpr Size kCell{74, 128};
constexpr float kLeft = 87, kBesides = 254;
constexpr float kMarks = 20;  // above the name
constexpr int kRanks = 3;
constexpr int kFriendsText = 70, kSocialText = 90;
float lastOffset = 0;  // where the row was scrolled to when it last closed, even in an earlier scene

class BuddyCell : public Node, public IBuddyObserver {
 public:
  ~BuddyCell() override {
    if (buddy_) buddy_->detach(this);
  }
  bool init(BuddyInfo* buddy, int rank) {
    buddy_ = buddy;
    Sprite* table =
        UserPhoto::createWithTable(buddy ? buddy->getId() : "", buddy ? buddy->getNickName() : "");
    if (!table) return false;
    size_ = table->getContentSize();
    MyView::addChildNode(this, table, {0, 0}, {0, 0});
    if (!buddy) return true;
    buddy->attach(this);
    if (rank >= 1 && rank <= kRanks) {
      const std::string mark = fillText("menuitem_mark_rank_%d.png", {rank});
      MyView::createSharedSprite(this, mark.c_str(), {1, 0}, {size_.width - 2, kMarks});
    }
    onBuddyInfoUpdate(buddy);
    return true;
  }
  void onBuddyInfoUpdate(BuddyInfo* buddy) override {
    if (marks_) removeChild(marks_);
    marks_ = Node::create();
    addChild(marks_, 1);
    const auto [w, h] = size_;
    if (buddy->getCareEnable())
      MyView::createSharedSprite(marks_, "friend_balloon_care.png", {0, 1}, {0, h + 26});
    if (buddy->getCrewEnable() && LoginUser::Instance().isCrewEnable())
      MyView::createSharedSprite(marks_, "friend_balloon_crew.png", {1, 1}, {w, h + 26});
    if (buddy->getNew()) MyView::createSharedSprite(marks_, "friend_mark_new.png", {0, 0}, {2, kMarks});
  }

 private:
  Ptr<BuddyInfo> buddy_;
  Ptr<Node> marks_;
  Size size_;
};

Menu* createButton(Node* parent, const char* frame, int text, const Point& place,
                   const ItemCallback& pressed) {
  MenuItem* item = MyView::createMenuItem(
      {.frame = frame, .text = DataManager::uiText(text), .box = kRoundCaptionBox, .label = kRoundCaption},
      pressed);
  item->setAnchorPoint(0, 0);
  Menu* menu = Menu::create({item});
  item->setPosition(0, 0);
  menu->setPosition(place);
  parent->addChild(menu);
  return menu;
}

}  // namespace

BuddyMenu* BuddyMenu::create(Game* game) { return make<BuddyMenu>(game); }
BuddyMenu::~BuddyMenu() {
  BuddyManager::Instance().detach(this);
  LoginUser::Instance().detachCrew(this);
}

bool BuddyMenu::init(Game* game) {
  if (!BaseLayer::init()) return false;
  game_ = game;
  places_ = std::max(0, static_cast<int>((getContentSize().width - kBesides) / kCell.width));
  const float width = static_cast<float>(places_) * kCell.width;
  list_ = TableViewEx::create(this, {width, kCell.height});
  list_->setDirection(ScrollDirection::Horizontal);
  list_->setDelegate(this);
  list_->setPosition(kLeft, 4);
  addChild(list_);
  addControl(list_);
  addControl(createButton(this, "btn_friend", kFriendsText, {4, 4}, [this](Node*) {
    if (refuseGuest()) return;
    SoundManager::Instance().playSound(open_ ? SoundManager::kMenuClose : SoundManager::kMenuOpen, false);
    if (open_) return close();
    open();
  }));
  social_ = createButton(this, "friend_tarvaneon", kSocialText, {kLeft + width + 3, 4}, [this](Node*) {
    if (!refuseGuest()) showSocialPage();
  });
  addControl(social_);
  addControl(this);
  list_->setVisible(false);
  social_->setVisible(false);
  BuddyManager::Instance().attach(this);
  LoginUser::Instance().attachCrew(this);
  load();
  return true;
}

void BuddyMenu::load() {
  buddies_ = BuddyManager::Instance().getList();
  std::stable_partition(buddies_.begin(), buddies_.end(),
                        [](BuddyInfo* b) { return b->getType() == UserType::Promotion; });
  for (const auto& buddy : buddies_) PhotoDB::Instance().addUse(buddy->getId());
  list_->reloadData();
}

bool BuddyMenu::refuseGuest() {
  if (!GameCenterAdaptor::IsGuestUser()) return false;
  game_->addChild(GuestUserPopup::create(game_.get(), game_.get()));
  return true;
}

void BuddyMenu::showSocialPage() {
  close();
  GameCenterManager::Instance().goGCSocialPage(game_.get(), game_->getGameUser().getID());
}

void BuddyMenu::open() {
  if (open_) return;
  Input::instance().noteChange();
  game_->resetSubMenus();
  game_->startHideUIStep();
  open_ = true;
  list_->setVisible(true);
  social_->setVisible(true);
  list_->setContentOffset({std::max(lastOffset, list_->getMinOffset().x), 0});
}

void BuddyMenu::close() {
  if (!open_) return;
  Input::instance().noteChange();
  lastOffset = list_->getContentOffset().x;
  open_ = false;
  list_->setVisible(false);
  social_->setVisible(false);
}

bool BuddyMenu::onTouchBegan(Touch* touch) {
  if (!open_ || !isShown() || list_->containsWorldPoint(touch->getLocation())) return false;
  // Closes a moment later: as long as the row is open, the farm and the restaurant ignore the touch.
  scheduleOnce(
      "close",
      [this](float) {
        close();
        game_->showUI();
      },
      0);
  return false;
}

void BuddyMenu::onEnter() {
  BaseLayer::onEnter();
  ctrBtn(true);
}

void BuddyMenu::onExit() {
  logLine("buddymenuexit");
  close();
  BaseLayer::onExit();
}

// --- The cells of the row: one for each friend, then at least one without a friend

int BuddyMenu::numberOfCells(TableView*) { return std::max(places_, static_cast<int>(buddies_.size()) + 1); }
Size BuddyMenu::cellSize(TableView*, int) { return kCell; }

TableViewCell* BuddyMenu::cellAtIndex(TableView* table, int index) {
  TableViewCell* cell = table->dequeueCell();
  if (!cell) cell = TableViewCell::create();
  cell->removeAllChildren();
  BuddyInfo* buddy = index < static_cast<int>(buddies_.size()) ? buddies_[index].get() : nullptr;
  const auto promotions = std::count_if(buddies_.begin(), buddies_.end(),
                                        [](BuddyInfo* b) { return b->getType() == UserType::Promotion; });
  if (Node* item = make<BuddyCell>(buddy, index + 1 - static_cast<int>(promotions))) cell->addChild(item);
  return cell;
}

void BuddyMenu::tableCellTouched(TableView*, TableViewCell* cell) {
  MenuItem::click();
  const int index = cell->getIndex();
  if (index >= static_cast<int>(buddies_.size())) return showSocialPage();
  if (index < 0) return;
  const std::string id = buddies_[index]->getId();
  if (BuddyManager::Instance().isWithdrawBuddy(id))
    return game_->addChild(WithdrawUserPopup::create(game_.get(), game_.get(), id));
  close();
  game_->visitBuddy(id);
}

void BuddyMenu::tableViewExTouchBegan(TableView*) { game_->stopHideUIStep(true); }
void BuddyMenu::tableViewExTouchEnded(TableView*) { game_->startHideUIStep(); }

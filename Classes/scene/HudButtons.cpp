#include "scene/HudButtons.h"

#include "core/Marrowgate3.h"
#include "core/MyUtil.h"
#include "ui/MyView.h"
#include "ui/UserPhoto.h"

namespace {
constexpr const char* kNewMark = "avartar_mark_new.png";
}  // namespace

// --- Avatar

AvatarMenu* AvatarMenu::create(const ItemCallback& pressed) { return make<AvatarMenu>(pressed); }
AvatarMenu::~AvatarMenu() { LoginUser::Instance().detachMessage(this); }

bool AvatarMenu::init(const ItemCallback& pressed) {
  MenuItem* item = MyView::createMenuItem({.normal = "avatar_table.png"}, pressed);
  if (!Node::init() || !item) return false;
  item->setAnchorPoint(0, 0);
  item->setPosition(0, 0);
  setContentSize(item->getContentSize());
  menu_ = Menu::create({item});
  addChild(menu_);
  if (!Marrowgate3::isVisiting()) LoginUser::Instance().attachMessage(this);
  return true;
}

void AvatarMenu::setUser(const std::string& userId, const std::string& nickname) {
  const Size& size = getContentSize();
  if (photo_) photo_->removeFromParent();
  if (name_) name_->removeFromParent();
  photo_ = UserPhoto::create(userId, {64, 64});
  MyView::addChildNode(this, photo_, {0.5f, 1}, {size.width / 2, size.height - 8});
  name_ = MyView::createNickname(this, nickname, 12, {0.5f, 0.5f}, {size.width / 2, 10}, size.width - 10);
}

void AvatarMenu::onMessageUpdate(int count) {
  if (!mark_) {
    mark_ = MyView::createSharedSprite(this, kNewMark, {0, 1}, {-2, getContentSize().height + 2}, 1);
  }
  if (mark_) mark_->setVisible(count > 0);
}

// --- Mini-games

MiniGameButton* MiniGameButton::create(const char* frame, const std::string& text,
                                       const ItemCallback& pressed) {
  return make<MiniGameButton>(frame, text, pressed);
}

bool MiniGameButton::init(const char* frame, const std::string& text, const ItemCallback& pressed) {
  item_ = MyView::createMenuItem({.frame = frame, .text = text, .box = {46, 19}, .label = {30, 17}}, pressed);
  if (!Node::init() || !item_) return false;
  const Size size = item_->getContentSize();
  setContentSize(size);
  item_->setPosition(size.width / 2, size.height / 2);
  item_->setVisible(false);
  newMark_ = MyView::createSharedSprite(item_, kNewMark, {1, 1}, {size.width, size.height});
  if (newMark_) newMark_->setVisible(false);
  menu_ = Menu::create({item_});
  addChild(menu_);

  lock_ = MyView::createSharedSprite(this, "mini_lock.png", {0.5f, 1}, {size.width / 2, size.height});
  if (!lock_) return false;
  lock_->setVisible(false);
  level_ = MyView::createNumberWithIconLevel(0, "fonts/numw_14x18.fnt");
  MyView::addChildNode(lock_, level_, {lock_->getContentSize().width / 2, 17});
  return true;
}

void MiniGameButton::setStatus(bool shown, int fromLevel, bool isNew) {
  setVisible(shown);
  fromLevel_ = fromLevel;
  isNew_ = isNew;
  refresh();
}

void MiniGameButton::refresh() {
  const bool open = LoginUser::Instance().getLevel() >= fromLevel_;
  item_->setVisible(open);
  lock_->setVisible(!open);
  if (open && newMark_) newMark_->setVisible(isNew_);
  if (!open) {
    MyView::updateNumberWithLevel(level_, fromLevel_);
    MyView::fitNumber(level_, lock_->getContentSize().width - 28);
  }
}

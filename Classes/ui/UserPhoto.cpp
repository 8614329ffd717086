#include "ui/UserPhoto.h"

#include "core/Contract.h"
#include "core/MyUtil.h"
#include "data/BuddyManager.h"
#include "ui/MyView.h"
#include "ui/NodeHelpers.h"

bool Photo::init(const std::string& name, Sprite* picture, const Size& size) {
  setName(name);
  setAnchorPoint(0.5f, 0.5f);
  setContentSize(size);
  setImage(picture);
  return Node::init();
}

void Photo::setContentSize(const Size& size) {
  Node::setContentSize(size);
  fill();
}

void Photo::setImage(Sprite* picture) {
  if (picture_) picture_->removeFromParent();
  picture_ = picture;
  if (!picture) return;
  picture->setAnchorPoint(0.5f, 0.5f);
  addChild(picture);
  fill();
}

void Photo::fill() {
  if (!picture_) return;
  const Size& size = getContentSize();
  FitSprite(picture_, size.width, size.height);
  picture_->setPosition(size.width / 2, size.height / 2);
}

UserPhoto* UserPhoto::create(const std::string& userId) { return make<UserPhoto>(userId); }
UserPhoto* UserPhoto::create(const std::string& userId, const Size& size) {
  Ptr<UserPhoto> photo(new UserPhoto);
  if (!photo->initWithSize(userId, size)) return nullptr;
  keepForFrame(photo);
  return photo;
}

bool UserPhoto::init(const std::string& userId) {
  Sprite* picture = PhotoDB::Instance().getPhoto(userId);
  return Photo::init(userId, picture, picture ? picture->getContentSize() : Size());
}
bool UserPhoto::initWithSize(const std::string& userId, const Size& size) {
  return Photo::init(userId, PhotoDB::Instance().getPhoto(userId), size);
}

void UserPhoto::onUserPhotoUpdate(const std::string& userId) {
  if (userId == getName()) setImage(PhotoDB::Instance().getPhoto(userId));
}

Sprite* UserPhoto::createWithTable(const std::string& userId, const std::string& nickname) {
  const BuddyInfo* buddy = BuddyManager::Instance().get(userId);
  const char* picture = "friend_avatartable_nor.png";
  if (buddy && buddy->getType() == UserType::Promotion) {
    picture = "friend_avatartable_gm.png";
  } else if (buddy && buddy->getRelation() == Relation::Friend) {
    picture = "friend_avatartable_nor2.png";
  }
  Sprite* frame = Sprite::createWithFrame(picture);
  if (!frame) return nullptr;
  const Size size = frame->getContentSize();
  UserPhoto* photo = create(userId, {64, 64});
  photo->setAnchorPoint(0.5f, 1);
  photo->setPosition(size.width / 2, size.height - 5);
  frame->addChild(photo);
  MyView::createNickname(frame, nickname, 12, {0.5f, 0.5f}, {size.width / 2, 11}, size.width - 10);
  return frame;
}

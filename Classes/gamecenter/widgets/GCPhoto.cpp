#include "gamecenter/widgets/GCPhoto.h"

#include "engine/base/Log.h"
#include "gamecenter/core/GCMake.h"
#include "gamecenter/pages/GCMiniProfile.h"
#include "gamecenter/widgets/GCPhotoManager.h"
#include "ui/NodeHelpers.h"

GCPhoto* GCPhoto::Photo(const std::string& userId, const std::string& url, const std::string& standIn,
                        float inset, bool urlOnly) {
  return gcMake<GCPhoto>(userId, url, standIn, inset, urlOnly);
}
GCPhoto* GCPhoto::Photo(const std::string& userId, const std::string& url, float size, float inset,
                        bool withStandIn, bool urlOnly) {
  return gcMake<GCPhoto>(userId, url, size, inset, withStandIn, urlOnly);
}

bool GCPhoto::Init(const std::string& userId, const std::string& url, const std::string& standIn, float inset,
                   bool urlOnly) {
  standIn_ = Sprite::createWithFrame(standIn);
  const float size = standIn_ ? standIn_->getContentSize().width : 0;
  return build(userId, url, size, size - inset, urlOnly);
}

bool GCPhoto::Init(const std::string& userId, const std::string& url, float size, float inset,
                   bool withStandIn, bool urlOnly) {
  if (withStandIn) standIn_ = Sprite::createWithFrame("gc_nophoto_board.png");
  if (standIn_) FitSprite(standIn_, size);
  return build(userId, url, size, size - inset, urlOnly);
}

bool GCPhoto::build(const std::string& userId, const std::string& url, float size, float photoSize,
                    bool urlOnly) {
  if (standIn_) addChild(standIn_);
  userId_ = userId;
  photoUrl_ = url;
  photoSize_ = photoSize;
  urlOnly_ = urlOnly;
  tapMenu_ = Menu::create({EmptyMenuItem({size, size}, {this, &GCPhoto::Click})});
  addChild(tapMenu_);
  ReLoadPhoto();
  return true;
}

void GCPhoto::ReLoadPhoto() {
  GCPhotoManager& photos = GCPhotoManager::Instance();
  if (urlOnly_) return photos.LoadTexture(photoUrl_, this);
  photos.LoadTexture(userId_, photoUrl_, this);
}

void GCPhoto::LoadPhoto(Texture* texture) {
  if (photo_) photo_->removeFromParent();
  if (standIn_) standIn_->removeFromParent();
  standIn_ = nullptr;
  texture_ = texture;
  photo_ = Sprite::createWithTexture(texture);
  FitSprite(photo_, photoSize_);
  addChild(photo_, 1);
  if (frame_) return;
  frame_ = Sprite::createWithFrame("gc_prame_newprofile.png");
  if (!frame_) return;
  FitSprite(frame_, photoSize_ + 4);
  addChild(frame_, 2);
}

void GCPhoto::Click(Node* sender) { GCMiniProfileHandler::Open(this, userId_); }

void GCPhoto::onExit() {
  logLine("miniprofileexit");
  GCPhotoManager::Instance().Remove(photoUrl_, this);
  Node::onExit();
}

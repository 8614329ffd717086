#include "ui/NetImage.h"

#include "engine/base/Log.h"
#include "engine/graphics/Sprite.h"
#include "engine/graphics/Texture.h"
#include "protocol/GameHttpClientHelper.h"
#include "ui/NodeHelpers.h"

NetImage* NetImage::create(const std::string& url, const Size& size, const ShownCallback& shown) {
  return create(url, url.substr(url.rfind('/') + 1), size, shown);
}
NetImage* NetImage::create(const std::string& url, const std::string& fileName, const Size& size,
                           const ShownCallback& shown) {
  return make<NetImage>(url, fileName, size, shown);
}

bool NetImage::init(const std::string& url, const std::string& fileName, const Size& size,
                    const ShownCallback& shown) {
  url_ = url;
  shown_ = shown;
  setName(fileName);
  setContentSize(size);
  return Node::init();
}

void NetImage::onEnter() {
  Node::onEnter();
  if (Texture* known = TextureCache::instance().get(getName())) return setImage(known);
  GameHttpClientHelper::SendGetPhoto(url_, "", {this, &NetImage::receive});
}

void NetImage::onExit() {
  logLine("netimageexit");
  if (picture_) picture_->removeFromParent();
  picture_ = nullptr;
  Node::onExit();
}

void NetImage::receive(const HttpResponse& response) {
  std::string bytes, tag;
  if (!GameHttpClientHelper::ParseGetPhotoData(response, bytes, tag)) return shown_(this);
  const Image* image = Image::create(bytes);
  if (!image) return shown_(this);
  if (Texture* texture = TextureCache::instance().add(getName(), *image)) setImage(texture);
}

void NetImage::setImage(Texture* texture) {
  if (picture_) picture_->removeFromParent();
  picture_ = Sprite::createWithTexture(texture);
  FitSprite(picture_, getContentSize().width, getContentSize().height);
  picture_->setPosition(getContentSize().width / 2, getContentSize().height / 2);
  addChild(picture_);
  shown_(this);
}
